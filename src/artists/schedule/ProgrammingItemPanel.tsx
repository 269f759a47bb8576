/*
 * Shows the details of one selected programme item, with its performers, clashes, signatures and
 * accessibility provisions. The related records come from whole collections and are narrowed to
 * this item on each render, so the panel keeps no copy of them. Both longer lists go through one
 * helper that cuts them off, says how many are left and links to the section where they are
 * managed. Editing, deleting and closing are left to the parent through callbacks, and the first
 * two are offered only to those who may manage the schedule.
 */
import { useEffect, useRef, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Icon } from "@/kit/icons/Icon";
import { capitalised } from "@/kit/values/capitalised";
import { accessibilityProvisions } from "@/site/accessibility-provisions";
import { ndaAccessTo, ndaSignatures } from "@/workspace/nda-signatures";
import { RecordPeople } from "@/workspace/RecordPeople";
import { sectionAddress, type SectionKey } from "@/workspace/sections";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { openableSections } from "@/workspace/workspace-section";
import { HubLink } from "../HubLink";
import { artists as artistList } from "../artists";
import type { ProgrammingItemRecord } from "../programming-items";
import { SameTimeNotice } from "../SameTimeNotice";
import { planOf } from "./same-time";
import { useScheduleFormat } from "./useScheduleFormat";

interface ProgrammingItemPanelProps {
  item: ProgrammingItemRecord;
  onEdit: () => void;
  onDelete: () => void;
  onClose: () => void;
}

/**
 * The limit for each list, used both for cutting it and for counting the rest. With 7 provisions,
 * 5 are listed and the text below speaks of 2 more, so both uses must share this number.
 */
const MOST_ROWS = 5;

/** What is known of a programme item, beside its list. */
export function ProgrammingItemPanel({ item, onEdit, onDelete, onClose }: ProgrammingItemPanelProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule" });
  const { permissions } = useWorkspace();
  const { formatItemTimeRange } = useScheduleFormat();
  const artists = useCollection(artistList).rows;
  // These can include signatures without a programmingItemId, which are marked as event-wide
  // below, while the others are marked as belonging to the item.
  const signatures = ndaAccessTo(useCollection(ndaSignatures).rows, item.id);
  // Provisions can belong to other kinds of record, so the kind is compared along with the id.
  const provisions = useCollection(accessibilityProvisions).rows.filter(
    ({ entityKind, entityId }) => entityKind === "programming_item" && entityId === item.id,
  );
  // Follows the order of the participants. A booking id with no matching artist row, for example
  // before the rows are there, yields an empty array, which flatMap drops, so no blank link
  // appears.
  const performers = item.participants.flatMap(
    ({ talentBookingId }) => artists.find(({ id }) => id === talentBookingId) ?? [],
  );
  // A provision without a count adds 0: counts of 2, none and 3 give 5. The sum is mentioned in
  // the summary only when it is above 0.
  const requests = provisions.reduce((sum, { attendeeRequestCount }) => sum + (attendeeRequestCount ?? 0), 0);
  // Every status other than "planned" counts as in place, so a newly added status would be counted
  // here too.
  const inPlace = provisions.filter(({ status }) => status !== "planned").length;
  // Falls back to the kind, so that the heading and the panel's accessible name are never blank
  // for an untitled item. RecordPeople below is given a different fallback, "this item".
  const title = item.title || t(`programmingKinds.${item.kind}`);
  // Lets the effect below scroll to the panel. That effect depends on the id, so it runs on
  // opening and when another item is chosen, but not when the same item is merely updated, which
  // would pull the page about while reading. With "nearest" a panel already in full view stays
  // where it is.
  const panel = useRef<HTMLElement>(null);
  // On a narrow page it stands under the list, where nobody would see it open.
  useEffect(() => void panel.current?.scrollIntoView({ block: "nearest" }), [item.id]);

  // The capacity is turned into a boolean first, since React would print a bare 0. The signatures
  // have no section at all when there are none, whereas accessibility keeps its section and says
  // that nothing is provided. The texts for the remaining rows are made even for short lists, with
  // a count of 0 or below, and PanelList shows them only past the limit.
  return (
    <aside
      ref={panel}
      aria-label={t("detailPanel.ariaLabel", { title })}
      className="tw:flex tw:scroll-my-4 tw:flex-col tw:gap-4 tw:rounded-card tw:border tw:border-line tw:bg-surface tw:p-4 tw:xl:sticky tw:xl:top-4"
    >
      <div className="tw:flex tw:items-start tw:gap-2">
        <div className="tw:min-w-0 tw:grow">
          <p className="tw:text-sm tw:text-ink-soft">{t(`programmingKinds.${item.kind}`)}</p>
          <h3 className="tw:text-lg tw:font-semibold tw:wrap-anywhere">{title}</h3>
        </div>
        <Button size="icon-compact" variant="ghost" aria-label={t("detailPanel.closeAriaLabel")} onClick={onClose}>
          <Icon name="cross" />
        </Button>
      </div>
      <div className="tw:flex tw:flex-col tw:gap-1">
        <span className="tw:tabular-nums">{formatItemTimeRange(item)}</span>
        <span className="tw:text-ink-soft">{item.venueLabel || t("unassignedVenue")}</span>
        {performers.map(({ id, name }) => (
          <HubLink key={id} hub={{ kind: "performer", id }}>
            {name}
          </HubLink>
        ))}
      </div>
      <SameTimeNotice plan={planOf(item)} />
      <div className="tw:flex tw:flex-wrap tw:gap-2 tw:empty:hidden">
        {!!item.capacity && <Badge text={t("detailPanel.capacity", { capacity: item.capacity })} />}
        {item.requiresTicket && <Badge variant="orin" text={t("detailPanel.ticketRequired")} />}
      </div>
      {[item.description, item.notes].filter(Boolean).map((text) => (
        <p key={text} className="tw:wrap-anywhere tw:whitespace-pre-line">
          {text}
        </p>
      ))}
      {signatures.length > 0 && (
        <PanelList
          title={t("detailPanel.ndaAccessTitle")}
          section="nda_signatures"
          more={t("detailPanel.moreNdaSignatures", { count: signatures.length - MOST_ROWS })}
        >
          {signatures.map(({ id, personName, organisation, programmingItemId }) => (
            <li key={id} className="tw:flex tw:justify-between tw:gap-2">
              <span className="tw:min-w-0 tw:truncate">{[personName, organisation].filter(Boolean).join(", ")}</span>
              <span className="tw:shrink-0 tw:text-ink-soft">
                {t(programmingItemId ? "detailPanel.perItem" : "detailPanel.eventWide")}
              </span>
            </li>
          ))}
        </PanelList>
      )}
      <PanelList
        title={t("detailPanel.accessibilityTitle")}
        section="accessibility"
        summary={
          provisions.length
            ? [
                `${inPlace} ${t("detailPanel.inPlace")}`,
                `${provisions.length} ${t("detailPanel.total")}`,
                requests > 0 && `${requests} ${t("detailPanel.attendeeRequests", { count: requests })}`,
              ]
                .filter(Boolean)
                .join(" · ")
            : t("detailPanel.noAccessibilityProvisions")
        }
        more={t("detailPanel.moreAccessibilityProvisions", { count: provisions.length - MOST_ROWS })}
      >
        {provisions.map(({ id, kind, providerName }) => (
          <li key={id}>{[capitalised(kind.replaceAll("_", " ")), providerName].filter(Boolean).join(", ")}</li>
        ))}
      </PanelList>
      <RecordPeople
        kind="programming_item"
        id={item.id}
        label={item.title || t("detailPanel.thisItem")}
        version={item.version}
      />
      {permissions.canManageSchedule && (
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          <Button size="sm" variant="tertiary" onClick={onEdit}>
            {t("actions.edit")}
          </Button>
          <Button size="sm" variant="secondary" onClick={onDelete}>
            {t("deleteModal.confirm")}
          </Button>
        </div>
      )}
    </aside>
  );
}

/**
 * What a cut-off list within the panel needs from its caller.
 */
interface PanelListProps {
  title: string;
  /** Where the list is kept. */
  section: SectionKey;
  summary?: string;
  /** Said of those that aren't shown. */
  more: string;
  /**
   * Has to be an array, as it is sliced and counted. Callers therefore pass a single mapped list
   * and nothing beside it.
   */
  children: ReactNode[];
}

/**
 * Shows the first rows and, only if there are more than the limit, the text about the rest: 5 rows
 * show no such text, 6 do. The link to the section appears only if openableSections has it, so no
 * link leads to a section that isn't listed there.
 */
function PanelList({ title, section, summary, more, children }: PanelListProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule.detailPanel" });
  // Needed for the link, as a section's address is made from the event and the section.
  const { eventId } = useWorkspace();
  return (
    <section className="tw:border-t tw:border-line tw:pt-3 tw:text-sm">
      <div className="tw:flex tw:items-baseline tw:justify-between tw:gap-2">
        <h4 className="tw:text-sm tw:font-semibold">{title}</h4>
        {openableSections.has(section) && (
          <Link to={sectionAddress(eventId, section)} className="tw:link">
            {t("manage")}
          </Link>
        )}
      </div>
      {summary && <p className="tw:text-ink-soft">{summary}</p>}
      <ul className="tw:mt-1 tw:flex tw:flex-col tw:gap-1">{children.slice(0, MOST_ROWS)}</ul>
      {children.length > MOST_ROWS && <p className="tw:mt-1 tw:text-ink-soft">{more}</p>}
    </section>
  );
}
