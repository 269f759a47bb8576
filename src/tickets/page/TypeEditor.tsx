/*
 * Opens the ticket form for creating, editing or duplicating a type, or for creating time slots,
 * and does what follows a save. `initialValues` fills the form by purpose. `onSaved` places a copy
 * after its source, confirms with a toast and then splits: new types may lead to warnings about
 * promotions, add-ons and views that don't cover them, while edits of a type that has been bought
 * go to `tellBuyers`. The lookups after a save swallow their failures, so a failed one doesn't
 * make the save look failed.
 */
import { useQueryClient } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { isOffPage, useAlternativeViews } from "@/events/alternative-view-service";
import { useTellBuyers } from "@/events/useTellBuyers";
import type { Event } from "@/kernel/events/event";
import { useFormat } from "@/kernel/format/useFormat";
import { reportFailedWrite } from "@/kernel/store/notices";
import { showToast } from "@/kit/popups/toast";
import { promotionsQuery, type Promotion } from "@/marketing/promotion-service";
import { TicketTypeFormDialog } from "../form/TicketTypeFormDialog";
import { ticketTypeToPayload } from "../form/ticket-payload";
import { toTicketTypeFormValues, type TicketTypeFormValues } from "../form/ticket-values";
import { buildTimeSlots, planTimeSlots } from "../form/time-slots";
import { toAddOnEntries } from "../add-on";
import { addOnsQuery, tableTypesQuery, ticketTypesQuery, useEventTicketsQuery } from "../inventory-queries";
import { isTimeSlot, type TicketKind, type TicketType } from "../ticket-type";
import { DeleteTypeButton } from "./DeleteTypeButton";
import { KINDS } from "./kinds";
import { inSavedOrder, numbered, withDuplicateAfterSource } from "./ordering/order-history";
import { saveOrder } from "./ordering/save-order";
import { duplicateOf, freeName, includesAll, isForAll, salesOf, sharedSeatMap } from "./type-rules";

interface TypeEditorProps {
  event: Event;
  kind: TicketKind;
  purpose: "create" | "createSlots" | "edit" | "duplicate";
  /** The one that is edited or duplicated. */
  type: TicketType | undefined;
  types: readonly TicketType[];
  onClose: () => void;
}

/** Where the form's own title would say too little. */
const TITLES: Partial<Record<TypeEditorProps["purpose"], string>> = {
  createSlots: "ticket.timeSlots.create",
  duplicate: "eventTickets.duplicateTicketTypeTitle",
};

/** What holders have been promised of their entry, besides its start. */
function entryOf(values: TicketTypeFormValues): string {
  // Both sides of the comparison pass through the payload, so form values that would be sent alike
  // count as equal.
  const { checkInEnd, venueName, city, ticketScanRules } = ticketTypeToPayload(values);
  return JSON.stringify([checkInEnd, venueName, city, ticketScanRules]);
}

/** The ticket and table form as this page opens it. */
export function TypeEditor({ event, kind, purpose, type, types, onClose }: TypeEditorProps) {
  const { t } = useTranslation("events");
  const client = useQueryClient();
  const navigate = useNavigate();
  const tellBuyers = useTellBuyers(event.id, "ticketType");
  const format = useFormat();
  const source = purpose === "duplicate" ? type : undefined;
  const views = useAlternativeViews(event.id, { enabled: purpose !== "edit" });
  const { data: listed = [] } = useEventTicketsQuery(event.id);
  // `copyName(1)` has no number in it, `copyName(2)` does.
  const copyName = (number: number) =>
    t(number > 1 ? "eventTickets.copyNameNumbered" : "eventTickets.copyName", { name: source?.displayName, number });

  function initialValues() {
    if (source) {
      const copy = duplicateOf(source, freeName(copyName, types), event.inventoryMode);
      // No view sells the copy, so the event's page would.
      const isForAView = !views.data || isOffPage(source.id, views.data);
      // Unknown views count as a reason to hide, since a visible copy could be bought on the
      // event's page before anyone noticed.
      return isForAView ? { ...copy, flagHidden: true, hidingOption: "always_hidden" } : copy;
    }
    if (purpose === "create" && kind === "ticket") return { seatMapId: sharedSeatMap(types) };
    if (purpose !== "createSlots") return type;
    const plan = planTimeSlots(event.startDate ?? "", event.endDate ?? "");
    return { flagTicketHasTimeSlots: true, timeSlots: buildTimeSlots(plan, plan.days) };
  }

  async function placeDuplicateAfterSource(sourceId: string, id: string) {
    // Read from the cache without a request, and an empty cache gives an empty list. Time slots
    // take no part in this order.
    const listed = client.getQueryData(ticketTypesQuery(event.id).queryKey)?.filter((one) => !isTimeSlot(one)) ?? [];
    const order = withDuplicateAfterSource(inSavedOrder(listed), sourceId, id);
    // The copy already exists by now, so a failure goes through `reportFailedWrite` and is then
    // dropped, which lets the rest of `onSaved` go on.
    if (order) await reportFailedWrite("order", saveOrder(client, event.id, kind, numbered(order))).catch(() => {});
  }

  /** Also by those who have come since the form was opened. */
  async function isBought(edited: TicketType) {
    const listing: Promise<TicketType[]> =
      kind === "table" ? client.fetchQuery(tableTypesQuery(event.id)) : client.fetchQuery(ticketTypesQuery(event.id));
    const listed = await listing.catch(() => []);
    // The listed entry is preferred; the edited one stands in when the list fails to load or lacks
    // it.
    const { sold, total } = salesOf([listed.find(({ id }) => id === edited.id) ?? edited]);
    // With a `total` of 0 the type's own figures don't decide and the event's do: 3 sold of 50
    // gives true, 0 of 50 false, 0 of 0 whatever `event.hasSales` says.
    return total ? sold > 0 : !!event.hasSales;
  }

  /** Codes work on the tickets that were chosen for them, also where those were all. */
  async function tellOfCodes(id: string | undefined, name: string) {
    const promotions = await client.fetchQuery(promotionsQuery(event.id)).catch(() => []);
    const lacksIt = ({ items }: Promotion) => !items.some(({ ticketTypeID }) => ticketTypeID === id);
    // One promotion is enough for the warning: `isForAll` holds for it, yet none of its items has
    // the new id.
    if (!promotions.some((promotion) => isForAll(promotion, types, event) && lacksIt(promotion))) return;
    const onClick = () => void navigate(`/event/${event.id}/promotions`);
    const action = { label: t("promotions.editTitle"), onClick };
    showToast(t("eventTickets.codesLackNewType", { name }), "warning", { autoClose: false, action });
  }

  /** So do add-ons, which may be for the source of a copy alone. */
  async function tellOfAddOns(name: string) {
    const addOns = toAddOnEntries(await client.fetchQuery(addOnsQuery(event.id)).catch(() => []));
    // For a copy, an add-on counts when it names the source; for a new type, when it names all of
    // `types`. One without a list of prerequisites is passed over.
    const lacking = addOns.filter(({ prerequisiteTicketTypeIds: needed }) =>
      source ? needed?.includes(source.id) : needed && includesAll(needed, types),
    );
    const names = format.and(lacking.map((addOn) => addOn.name));
    if (names) showToast(t("eventTickets.addOnsLackNewType", { name, addOns: names }), "warning", { autoClose: false });
  }

  /** A view sells single time slots, so the event's own page sells those that join their group. */
  function tellOfViews(name: string) {
    const slots = listed.filter(({ slotGroupName }) => !!name && slotGroupName === name);
    // `every` is true for an empty list, so without the length check the first slots of a group
    // would bring the warning too.
    if (slots.length && slots.every(({ id }) => isOffPage(id, views.data ?? [])))
      showToast(t("eventTickets.viewLacksNewSlots", { name }), "warning", { autoClose: false });
  }

  // Waits until the views have loaded or failed, since `initialValues` would hide any copy while
  // they are missing.
  if (source && !views.isFetched) return null;
  return (
    <TicketTypeFormDialog
      isOpen
      eventId={event.id}
      kind={kind}
      mode={purpose === "edit" ? "edit" : "create"}
      title={TITLES[purpose] && t(TITLES[purpose])}
      initialValues={initialValues()}
      extraAction={
        purpose === "edit" &&
        type &&
        !isTimeSlot(type) && <DeleteTypeButton eventId={event.id} kind={kind} type={type} onDeleted={onClose} />
      }
      existingTickets={types}
      onSaved={async ({ id, values }) => {
        // Awaited, so the order is settled before the toast. Time slots are skipped, as they have
        // no place in that order.
        if (source && id && !values.flagTicketHasTimeSlots) await placeDuplicateAfterSource(source.id, id);
        showToast(t(KINDS[kind][purpose === "edit" ? "updated" : "created"]));
        // The form needn't stay open for it.
        if (purpose !== "edit") {
          void tellOfCodes(id, values.displayName);
          void tellOfAddOns(values.displayName);
          if (!source && !values.flagHidden) tellOfViews(values.slotGroupName.trim());
        }
        // Only edits of a type with buyers go on. `tellBuyers` gets the old and the new start, and
        // separately whether other terms of entry changed.
        if (purpose !== "edit" || !type || !(await isBought(type))) return;
        const hasOtherEntry = entryOf(toTicketTypeFormValues(type)) !== entryOf(values);
        tellBuyers(type.checkInStart, values.checkInStart, hasOtherEntry);
      }}
      onClose={onClose}
    />
  );
}
