/*
 * Lists a brand's people a page at a time, with a search above and a drawer for the one who is
 * opened. The paged list supplies the rows, the search and the paging together, while the open
 * person is tracked apart from it by ref. A row only hands its ref upwards; the drawer then loads
 * the fuller record itself.
 */
import { useTranslation } from "react-i18next";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { Badge } from "@/kit/badges/Badge";
import { RowCard } from "@/kit/layout/RowCard";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { FilterBar } from "@/kit/table/FilterBar";
import { comma } from "@/kit/values/sentences";
import { brandPeopleWalkthrough } from "@/kit/walkthrough/definitions/venue-operations";
import { usePeopleLabels } from "@/people/usePeopleLabels";
import { useVenueWork } from "../work/venue-work";
import { Pager } from "./Pager";
import { peopleQuery, type BrandPerson } from "./people";
import { PersonDrawer } from "./PersonDrawer";

/** Everybody who has worked at the brand's events. */
export function PeoplePanel() {
  const { t } = useTranslation("eventPeople");
  const people = usePagedList(peopleQuery(useVenueWork().brandId));
  // The open person's ref can come from the address: ?person=crew:12 opens the drawer directly.
  // The drawer therefore must not rely on the person being among the rows of the current page.
  const opened = useOpenRecord("person");
  const { search } = people.filterBar;
  // Here the total is known, so whether more follows is worked out for the pager. With 45 people
  // and pages of 20, page 2 gives 45 > 40 and next stays enabled; page 3 gives 45 > 60 and it is
  // disabled.
  const { page, pageSize, total, onPageChange } = people.table.serverMode;
  const { anchors } = brandPeopleWalkthrough;
  // The drawer is keyed by the ref, so going from one person to another mounts a new one and an
  // editor left open for the first doesn't carry over.
  return (
    <>
      <p className="tw:max-w-[80ch] tw:text-ink-soft">{t("brand.intro")}</p>
      <FilterBar search={{ ...search, placeholder: t("brand.searchPlaceholder") }} walkthroughId={anchors.search} />
      <div data-walkthrough={anchors.list} aria-busy={people.isFetching} className="tw:flex tw:flex-col tw:gap-3">
        <LoadState
          of={people}
          failedTitle={t("errors.loadTitle")}
          empty={
            people.isNarrowed ? (
              <EmptyState title={t("brand.noMatchTitle")} description={t("brand.noMatchBody")} />
            ) : (
              <EmptyState title={t("brand.emptyTitle")} description={t("brand.emptyBody")} />
            )
          }
        >
          {(rows) => rows.map((person) => <PersonRow key={person.ref} person={person} onOpen={opened.open} />)}
        </LoadState>
      </div>
      <Pager page={page} hasMore={total > page * pageSize} isLoading={people.isFetching} onChange={onPageChange} />
      {opened.id && <PersonDrawer key={opened.id} personRef={opened.id} onClose={opened.close} />}
    </>
  );
}

function PersonRow({ person, onOpen }: { person: BrandPerson; onOpen: (ref: string) => void }) {
  // A kind without a translation is shown as the server's own word, since the kind is also passed
  // as the default text.
  const { t, recordLine } = usePeopleLabels();
  const { ref, name, events, latestEvent, kinds, record, skills } = person;
  return (
    <RowCard
      title={name}
      badge={kinds.map((kind) => (
        <Badge key={kind} variant="tertiary" size="small" text={t(`kinds.${kind}`, kind)} />
      ))}
      onOpen={() => onOpen(ref)}
    >
      <div>
        {[t("brand.events", { count: events }), latestEvent.name && t("brand.latest", { event: latestEvent.name })]
          .filter(Boolean)
          .join(" · ")}
      </div>
      <div>{recordLine(record)}</div>
      {skills.length > 0 && <div className="tw:text-ink">{skills.join(comma())}</div>}
    </RowCard>
  );
}
