/*
 * Lists the sponsors in their display order and lets staff reorder, hide, show, edit or remove
 * them. Dragging and the menu's move actions both end in the same reorder write, which takes the
 * complete list in its new order. Editing is handed up to the parent, while the other actions are
 * written from here and name the showcase query to refresh. Each row pairs its menu with a summary
 * of the logo, tier, website and places where the sponsor appears.
 */
import { useTranslation } from "react-i18next";
import { asset } from "@/kernel/asset";
import { useWrite } from "@/kernel/form/useWrite";
import { RowMenu } from "@/kit/actions/Actions";
import { Badge } from "@/kit/badges/Badge";
import { SortableList } from "@/kit/drag/SortableList";
import { Card } from "@/kit/layout/Card";
import { toWebAddress } from "@/kit/values/web-address";
import type { EventSponsor } from "../event-sponsors";
import { sponsorWrites } from "./sponsor-writes";

interface Props {
  eventId: string;
  sponsors: EventSponsor[];
  onEdit: (sponsor: EventSponsor) => void;
}

export function SponsorList({ eventId, sponsors, onEdit }: Props) {
  const { t } = useTranslation("eventSponsors");
  const { refreshes, ...writes } = sponsorWrites(eventId);
  // Both ways of reordering check isPending first, so a second order isn't started while one is
  // still being saved. Each write carries the full list, so overlapping ones could overwrite each
  // other.
  const reorder = useWrite({ write: writes.reorder, refreshes, failure: t("orderFailed") });
  const toggleHidden = useWrite({
    write: writes.toggleHidden,
    refreshes,
    // The sponsor here is the one the action started with, so its hidden flag tells the state
    // before the change: true means it has just been shown again.
    success: (_, { hidden }) => t(hidden ? "shownAgain" : "hiddenNow"),
  });
  const remove = useWrite({
    write: writes.remove,
    refreshes,
    success: t("removed"),
    // Removal asks first, naming the sponsor. The question is drawn by remove.dialog at the end of
    // the card, so that element has to stay rendered.
    confirm: ({ name }) => ({
      title: t("removeTitle", { name }),
      message: t("removeMessage"),
      confirmLabel: t("remove"),
      tone: "danger",
    }),
  });
  // Puts the order being saved ahead of the loaded one, so a moved row doesn't jump back while the
  // write is under way. The menu's indexes refer to this array too, not to the sponsors prop.
  const shown = reorder.pendingInput ?? sponsors;
  // The first row can't move up, as its target would be -1, and the last can't move down, as its
  // target would equal the length.
  const mover = (from: number, to: number) => ({
    disabled: reorder.isPending || to < 0 || to >= shown.length,
    // Takes the row out, then inserts it at its target. With [A, B, C], moving C from 2 to 1 gives
    // [A, B] and then [A, C, B]. toSpliced returns copies, so the array from the query cache is
    // never changed in place.
    onClick: () => reorder.start(shown.toSpliced(from, 1).toSpliced(to, 0, shown[from]!)),
  });

  return (
    <Card title={t("list.title")} subtitle={t("list.hint")} data-walkthrough="event-sponsors-list">
      <SortableList
        aria-label={t("list.title")}
        items={shown}
        getItemId={({ id }) => id}
        getItemLabel={({ name }) => name}
        onReorder={(inOrder) => !reorder.isPending && reorder.start(inOrder)}
        itemClassName="tw:flex tw:items-center tw:gap-3 tw:border tw:border-line tw:bg-surface tw:p-2"
        renderItem={(sponsor, { handle, index }) => (
          <>
            {handle}
            <SponsorSummary sponsor={sponsor} />
            <RowMenu
              name={sponsor.name}
              actions={[
                { label: t("common:edit"), onClick: () => onEdit(sponsor) },
                { label: t("common:moveUp"), ...mover(index, index - 1) },
                { label: t("common:moveDown"), ...mover(index, index + 1) },
                // Showing it again confirms it, so only a confirmed sponsor may be hidden.
                sponsor.status === "confirmed" && { label: t("hide"), onClick: () => toggleHidden.start(sponsor) },
                sponsor.status === "hidden" && { label: t("show"), onClick: () => toggleHidden.start(sponsor) },
                { label: t("common:remove"), variant: "danger", onClick: () => remove.start(sponsor) },
              ]}
            />
          </>
        )}
      />
      {remove.dialog}
    </Card>
  );
}

function SponsorSummary({ sponsor }: { sponsor: EventSponsor }) {
  const { t } = useTranslation("eventSponsors");
  const { name, tier, hidden } = sponsor;
  // Without a logo the box shows the first character of the name. Array.from splits by code point,
  // so a leading emoji isn't cut in half as name[0] would do.
  const logo = asset(sponsor.displayLogoUrl ?? sponsor.logoUrl);
  // The link is rendered only if an address comes back, which also keeps new URL below from
  // throwing on an empty or unreadable one.
  const website = toWebAddress(sponsor.websiteUrl);
  return (
    <>
      <span
        aria-hidden
        className="tw:flex tw:h-12 tw:w-18 tw:shrink-0 tw:items-center tw:justify-center tw:overflow-hidden tw:rounded-lg tw:bg-canvas tw:font-semibold tw:text-ink-soft tw:max-sm:h-8 tw:max-sm:w-12"
      >
        {logo ? <img src={logo} alt="" className="tw:size-full tw:object-contain" /> : Array.from(name)[0]}
      </span>
      <div className="tw:flex tw:min-w-0 tw:grow tw:flex-wrap tw:items-center tw:justify-between tw:gap-x-3 tw:gap-y-1">
        <div className="tw:max-w-full tw:min-w-0">
          <p className="tw:truncate tw:font-medium">{name}</p>
          <p className="tw:truncate tw:text-sm tw:text-ink-soft">
            {t(`tiers.${tier}`, { defaultValue: tier })}
            {website && " · "}
            {website && (
              <a href={website} target="_blank" rel="noopener noreferrer" className="tw:link tw:underline">
                {new URL(website).host}
              </a>
            )}
          </p>
        </div>
        <div className="tw:flex tw:flex-wrap tw:gap-1">
          {hidden && <Badge variant="silver" text={t("places.hidden")} />}
          {!hidden && sponsor.showOnEventPage && <Badge variant="orin" text={t("places.eventPage")} />}
          {!hidden && sponsor.showOnTickets && <Badge variant="orin" text={t("places.tickets")} />}
        </div>
      </div>
    </>
  );
}
