/*
 * Fills one inventory row with the figures, status, details and menu of a ticket or table type.
 * Editing from the row and choosing from its menu both go through onAction, so the parent decides
 * what happens.
 */
import { memo } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { isEventCancelled } from "@/kernel/events/event-time";
import { useFormat } from "@/kernel/format/useFormat";
import { labelled } from "@/kit/values/labelled";
import { additionalPrices } from "../event-currencies";
import { usesSeatChart } from "../seating/chart/chart-service";
import { SaleStatus } from "../SaleStatus";
import type { TicketKind, TicketType } from "../ticket-type";
import { useTypeTerms, type TypeTerms } from "../useTypeTerms";
import { InventoryRow } from "./InventoryList";
import { Price, SoldOfTotal } from "./type-figures";
import { TypeMenu } from "./TypeMenu";
import type { TypeAction } from "./useTypeActions";

/**
 * The row receives the whole set of types for its sale status, and as previous the display name of
 * the type before it.
 */
interface TypeRowProps {
  event: Event;
  kind: TicketKind;
  type: TicketType;
  types: readonly TicketType[] | undefined;
  previous: string | undefined;
  isBusy: boolean;
  onAction: (action: TypeAction, type: TicketType) => void;
}

/**
 * Memoised, so the props should stay identical while nothing changes. As a plain string, previous
 * compares by value, whereas types and onAction compare by reference.
 */
export const TypeRow = memo(function TypeRow({ event, kind, type, types, previous, isBusy, onAction }: TypeRowProps) {
  // The previous name is merged into a copy of the type, because the terms are worked out from
  // both together.
  const details = useDetails(event, kind, { ...type, previous });
  return (
    <InventoryRow
      name={type.displayName}
      isActive={!!type.active}
      details={details}
      status={<SaleStatus of={type} event={event} types={types} />}
      price={<Price of={type} event={event} />}
      quantity={<SoldOfTotal type={type} />}
      menu={<TypeMenu eventId={event.id} kind={kind} type={type} onAction={onAction} />}
      isBusy={isBusy}
      isLocked={isEventCancelled(event)}
      onEdit={() => onAction("edit", type)}
    />
  );
});

/**
 * Returns the details as a list in display order. Unlike a joined text, it still contains the
 * falsy entries of conditions that don't hold, so InventoryRow has to cope with them.
 */
function useDetails(event: Event, kind: TicketKind, type: TicketType & TypeTerms) {
  const { t } = useTranslation("events", { keyPrefix: "eventTickets.details" });
  const { t: ofEvent } = useTranslation("events", { keyPrefix: "eventForm" });
  const format = useFormat();
  const termsOf = useTypeTerms();
  const { depositPercent, currencies, ticketHolds, checkInStart } = type;
  const isMapSold = !usesSeatChart(event) && !event.isPlxEvent;
  // Reserved minus sold, added up: a hold of 20 with 5 sold leaves 15. Both 0 and undefined
  // suppress the text.
  const held = ticketHolds?.reduce((total, { quantity, sales = 0 }) => total + quantity - sales, 0);
  // Seating is mentioned just for events that allow seat maps. A type with a map is called seated;
  // one without is called unseated if it is a ticket and isMapSold holds, and tables get no
  // remark.
  return [
    ...termsOf(type, kind),
    kind === "table" && depositPercent && depositPercent < 100 && t("deposit", { percent: depositPercent }),
    type.flagSlidingScale && t("slidingScale"),
    // They stay where they are when the event moves.
    checkInStart && labelled(ofEvent("doorsOpenTime"), format.venueTime(checkInStart)),
    held && t("held", { count: held }),
    event.flagSeatMapAllowed && (type.seatMapId ? t("seated") : kind === "ticket" && isMapSold && t("unseated")),
    ...additionalPrices(event, currencies).map(({ faceValue, currency }) => format.money(faceValue, currency)),
  ];
}
