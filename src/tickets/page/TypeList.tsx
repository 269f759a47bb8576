/*
 * Lists an event's ticket or table types as draggable rows under a header that shows in wide
 * containers. The list takes its rows from the ordering it is given and hands a drag back to it as
 * two positions, so it keeps no order of its own. Each row draws its name, a line of details,
 * status, price and sales, and reports what the user wants done through onAction together with the
 * type concerned. The header and the rows share one column template, which is what keeps them
 * aligned.
 */
import { memo, useDeferredValue } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/events/event";
import { isEventCancelled } from "@/kernel/events/event-time";
import { formatLocaleDate } from "@/kernel/format/dates";
import { useLocale } from "@/kernel/format/useLocale";
import { Button } from "@/kit/Button";
import { cn } from "@/kit/cn";
import { SortableList } from "@/kit/drag/SortableList";
import { formatMoney } from "@/kit/money";
import type { TicketKind, TicketType } from "../ticket-type";
import { KINDS } from "./kinds";
import type { Ordering } from "./ordering/useOrdering";
import { SoldOfTotal, TypePrice, TypeStatusBadge } from "./type-figures";
import { TypeMenu } from "./TypeMenu";
import type { TypeAction } from "./useTypeActions";

export const COLUMNS = "tw:@3xl:grid-cols-[minmax(0,1fr)_7.5rem_9.5rem_minmax(8rem,0.45fr)_6rem] tw:@3xl:gap-x-6";

/** The rows that are drawn at once. A longer list's others follow without holding the page up. */
const FIRST_ROWS = 40;

/**
 * Passed on unchanged from the list to its rows.
 */
interface ListProps {
  event: Event;
  kind: TicketKind;
  onAction: (action: TypeAction, type: TicketType) => void;
}

/** Ticket types or table types in the order that buyers see, which the organiser drags. */
export function TypeList({
  ordering,
  busyId,
  ...list
}: ListProps & { ordering: Ordering<TicketType>; busyId?: string }) {
  // The deferred value is false in the first render and true in one that React runs afterwards at
  // low priority. With 100 types, 40 rows are drawn first and the other 60 follow.
  const { t } = useTranslation("events");
  const isWhole = useDeferredValue(true, false);
  // Counts the full list rather than the part drawn so far, so the rows' classes don't change when
  // the rest arrives. 40 types give false, 41 give true, and then the browser may skip rendering
  // rows that are off screen, using the intrinsic heights as placeholders.
  const isLong = ordering.rows.length > FIRST_ROWS;
  // The shortened list starts at index 0, so the positions that a drag reports fit ordering.rows
  // even before the remaining rows are drawn.
  return (
    <div className="tw:@container">
      <div
        aria-hidden
        className={cn(
          "tw:hidden tw:border-t tw:border-line tw:py-2 tw:pr-5 tw:pl-11 tw:text-xs tw:font-medium tw:text-ink-soft tw:@3xl:grid",
          COLUMNS,
        )}
      >
        <span>{t("common:name")}</span>
        <span>{t("common:status")}</span>
        <span>{t("common:price")}</span>
        <span>{t("eventTickets.colSold")}</span>
      </div>
      <SortableList
        aria-label={t(KINDS[list.kind].title)}
        items={isWhole ? ordering.rows : ordering.rows.slice(0, FIRST_ROWS)}
        getItemId={(type) => type.id}
        getItemLabel={(type) => type.displayName}
        disabled={ordering.isSaving || isEventCancelled(list.event)}
        onReorder={(_, { from, to }) => ordering.move(from, to)}
        className="tw:gap-0"
        itemClassName={cn(
          "tw:flex tw:items-start tw:gap-1.5 tw:rounded-none tw:border-t tw:border-line tw:py-3 tw:pr-3 tw:pl-2 tw:@3xl:items-center tw:@3xl:gap-2 tw:@3xl:pr-5 tw:@3xl:pl-3",
          isLong &&
            "tw:[contain-intrinsic-height:auto_92px] tw:[content-visibility:auto] tw:@3xl:[contain-intrinsic-height:auto_36px]",
        )}
        renderItem={(type, { handle }) => (
          <>
            {handle}
            <TypeRow {...list} type={type} isBusy={type.id === busyId} />
          </>
        )}
      />
    </div>
  );
}

/**
 * The memo compares props one by one. The list therefore passes isBusy instead of busyId, so a
 * change of the busy type redraws just the rows whose flag flips. It also relies on onAction and
 * event keeping their identity between renders.
 */
const TypeRow = memo(function TypeRow(props: ListProps & { type: TicketType; isBusy: boolean }) {
  const { event, kind, type, isBusy, onAction } = props;
  const { t } = useTranslation("events");
  // An empty string when nothing applies, in which case the paragraph is left out.
  const details = useDetails(type, kind);
  return (
    <div
      className={cn(
        "tw:grid tw:min-w-0 tw:grow tw:grid-cols-[minmax(0,1fr)_7rem] tw:items-center tw:gap-x-3 tw:gap-y-1.5",
        COLUMNS,
      )}
    >
      <div className="tw:min-w-0">
        <h3 className={cn("tw:m-0 tw:text-base tw:font-medium tw:wrap-anywhere", !type.active && "tw:text-ink-soft")}>
          {type.displayName}
        </h3>
        {details && <p className="tw:m-0 tw:text-xs tw:text-ink-soft">{details}</p>}
      </div>
      <div className="tw:col-span-2 tw:row-start-2 tw:flex tw:@3xl:col-span-1 tw:@3xl:row-auto">
        <TypeStatusBadge type={type} event={event} />
      </div>
      <div className="tw:row-start-3 tw:@3xl:row-auto">
        <TypePrice type={type} event={event} />
      </div>
      <div className="tw:row-start-3 tw:@3xl:row-auto">
        <SoldOfTotal type={type} />
      </div>
      <div className="tw:flex tw:items-center tw:justify-end tw:gap-1.5 tw:self-start tw:@3xl:self-center">
        <Button
          variant="tertiary"
          size="xs"
          isLoading={isBusy}
          disabled={isEventCancelled(event)}
          aria-label={`${t("common:edit")} ${type.displayName}`}
          onClick={() => onAction("edit", type)}
        >
          {t("common:edit")}
        </Button>
        <TypeMenu eventId={event.id} kind={kind} type={type} onAction={onAction} />
      </div>
    </div>
  );
});

/** What sets a type apart, in one line. */
function useDetails(type: TicketType, kind: TicketKind): string {
  const { t } = useTranslation("events", { keyPrefix: "eventTickets.details" });
  const locale = useLocale();
  // Cuts a timestamp to its date part, "2030-05-01T22:00:00Z" to "2030-05-01", so the time of day
  // has no say in which day is shown.
  const day = (date: string) => formatLocaleDate(date.slice(0, 10), locale);
  const { minGuests, maxGuests, depositPercent, salesStart, salesEnd, currencies, ticketHolds } = type;
  // Counts what is reserved but not yet sold. Holds of 10 with 4 sold and of 5 without a sales
  // figure give 6 + 5 = 11. Without holds it is undefined, and like 0 it adds no text.
  const held = ticketHolds?.reduce((total, { quantity, sales = 0 }) => total + quantity - sales, 0);
  // Conditions that fail leave a falsy entry, which the filter drops before joining. A table for 2
  // to 8 guests shows the range, while one with equal limits, or without a minimum, shows the
  // maximum alone. A deposit of 100 percent isn't mentioned, nor is a price of 0. The flag is
  // compared with false so that a type without it isn't described as following the previous one.
  return [
    kind === "table" && maxGuests && minGuests && minGuests < maxGuests
      ? t("guestRange", { min: minGuests, max: maxGuests })
      : kind === "table" && maxGuests && t("guests", { count: maxGuests }),
    kind === "table" && depositPercent && depositPercent < 100 && t("deposit", { percent: depositPercent }),
    type.flagSlidingScale && t("slidingScale"),
    type.flagAlwaysAvailable === false && t("afterPrevious"),
    salesStart && t("from", { date: day(salesStart) }),
    salesEnd && t("until", { date: day(salesEnd) }),
    held && t("held", { count: held }),
    type.seatMapId && t("seated"),
    ...(currencies ?? []).map(({ faceValue, currency }) => faceValue && formatMoney(faceValue, currency, locale)),
  ]
    .filter(Boolean)
    .join(" · ");
}
