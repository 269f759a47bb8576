/*
 * Lists programme items as selectable cards under a heading for each event day, and on request
 * under each venue within the day. The items are sorted by start, grouped by day, and then either
 * drawn directly or split by venue, with the same card renderer for both. Selection is held by the
 * parent: a card reports its id and is told whether it is the selected one. Whether an item
 * clashes is found here against the plans from usePlans, and the card only shows the result.
 */
import { useTranslation } from "react-i18next";
import { Badge } from "@/kit/badges/Badge";
import { cn } from "@/kit/cn";
import { EmptyState } from "@/kit/status/EmptyState";
import { groupBy } from "@/kit/values/group-by";
import { useCollection } from "@/workspace/useCollection";
import { eventDays } from "../event-days";
import type { ProgrammingItemRecord } from "../programming-items";
import { eventDateOf } from "../set-times";
import { groupItemsByVenue } from "./programme";
import { planOf, plannedWith, usePlans } from "./same-time";
import { useScheduleFormat } from "./useScheduleFormat";

interface ProgrammingItemListProps {
  programmingItems: readonly ProgrammingItemRecord[];
  /**
   * Null while nothing is selected, which matches no card.
   */
  selectedItemId: string | null;
  onSelectItem: (id: string) => void;
  groupByVenue?: boolean;
  emptyMessage?: string;
}

/** Programme items by their day. */
export function ProgrammingItemList(props: ProgrammingItemListProps) {
  const { programmingItems: items, selectedItemId, onSelectItem, groupByVenue = false, emptyMessage } = props;
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule" });
  const { longDayText } = useScheduleFormat();
  const days = useCollection(eventDays).rows;
  const plans = usePlans();
  // This return has to stay below the hooks, which must run in the same order on each render.
  if (!items.length)
    return (
      <EmptyState
        iconName="calendar-2"
        title={t("genericEmptyTitle")}
        description={emptyMessage ?? t("genericEmptyDescription")}
      />
    );

  // Cuts the start text into its first ten characters, the date, and characters 11 to 15, the
  // time: a start ending in "T01:30" gives "01:30". Both go to eventDateOf together with the
  // event's days, so the heading an item falls under is decided there and not by the calendar date
  // alone.
  const dayOf = ({ startAt }: ProgrammingItemRecord) =>
    eventDateOf(days, { date: startAt.slice(0, 10), startTime: startAt.slice(11, 16) });
  // Draws one list of cards, for a whole day or for one venue of it. An item is in conflict as
  // soon as plannedWith returns one plan or more for it.
  const cards = (some: readonly ProgrammingItemRecord[]) => (
    <ul className="tw:flex tw:flex-col tw:gap-2">
      {some.map((item) => (
        <li key={item.id}>
          <ProgrammingItemCard
            item={item}
            isInConflict={plannedWith(planOf(item), plans).length > 0}
            isSelected={item.id === selectedItemId}
            onSelect={onSelectItem}
          />
        </li>
      ))}
    </ul>
  );
  // Sorting comes before grouping so that cards within a day follow their start, and toSorted
  // leaves the parent's array untouched. The venue heading is softened by looking at the first
  // item's own label, because the heading itself then holds the translated text for having no
  // venue.
  return (
    <div className="tw:flex tw:flex-col tw:gap-5">
      {groupBy(
        items.toSorted((one, other) => one.startAt.localeCompare(other.startAt)),
        dayOf,
      ).map(([day, onDay]) => (
        <section key={day} className="tw:flex tw:flex-col tw:gap-2">
          <h3 className="tw:text-sm tw:font-semibold tw:text-ink-soft">
            {longDayText(day)} · {t("itemCount", { count: onDay.length })}
          </h3>
          {groupByVenue
            ? groupItemsByVenue(onDay, t("unassignedVenue")).map(({ venueLabel, items: atVenue }) => (
                <section key={venueLabel} className="tw:flex tw:flex-col tw:gap-2">
                  <h4
                    className={cn("tw:mt-1 tw:text-sm tw:font-medium", !atVenue[0]?.venueLabel && "tw:text-ink-soft")}
                  >
                    {venueLabel}
                  </h4>
                  {cards(atVenue)}
                </section>
              ))
            : cards(onDay)}
        </section>
      ))}
    </div>
  );
}

interface ProgrammingItemCardProps {
  item: ProgrammingItemRecord;
  /** Its place or people are needed elsewhere at that time. */
  isInConflict: boolean;
  isSelected: boolean;
  onSelect: (id: string) => void;
}

/**
 * One item as a toggle button. The whole card is the click target, so nothing inside it may be
 * interactive.
 */
function ProgrammingItemCard({ item, isInConflict, isSelected, onSelect }: ProgrammingItemCardProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule" });
  const { formatItemTimeRange } = useScheduleFormat();
  const { title, kind, venueLabel, capacity, requiresTicket, participants } = item;
  // Parts that don't apply are falsy and are filtered out before joining: no venue, a capacity of
  // 0 or none, no participants. With none left the line is empty and hides itself through its
  // empty:hidden class.
  const facts = [
    venueLabel,
    capacity && t("card.capacity", { capacity }),
    participants.length > 0 && t("card.participantCount", { count: participants.length }),
  ];
  // An untitled item is called by its kind. The kind's badge is then left out, as it would say the
  // same thing twice.
  return (
    <button
      type="button"
      aria-pressed={isSelected}
      onClick={() => onSelect(item.id)}
      className={cn(
        "tw:flex tw:w-full tw:flex-col tw:gap-0.5 tw:rounded-card tw:border tw:border-line tw:bg-surface tw:px-4 tw:py-3 tw:text-left tw:hover:border-line-strong",
        isSelected && "tw:border-accent tw:ring-1 tw:ring-accent",
      )}
    >
      <span className="tw:text-sm tw:text-ink-soft tw:tabular-nums">{formatItemTimeRange(item)}</span>
      <span className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-2 tw:gap-y-1">
        <span className="tw:font-semibold tw:wrap-anywhere">{title || t(`programmingKinds.${kind}`)}</span>
        {title && <Badge size="small" text={t(`programmingKinds.${kind}`)} />}
        {isInConflict && <Badge size="small" variant="danger" iconName="warning" text={t("conflicts.badge")} />}
        {requiresTicket && <Badge size="small" variant="orin" text={t("card.ticketRequired")} />}
      </span>
      <span className="tw:text-sm tw:text-ink-soft tw:empty:hidden">{facts.filter(Boolean).join(" · ")}</span>
    </button>
  );
}
