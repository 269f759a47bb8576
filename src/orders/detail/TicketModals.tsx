/*
 * Edits one ticket of an order: its holder, type, tags and notes in one dialog, its seat in
 * another. Both save through useUpdateTicket, which sends the change under the ticket's hash and
 * names what has to be refreshed afterwards. Where tags were changed, the edit dialog first merges
 * them with a fresh read of the order and only then hands the changes over. The notes between the
 * fields read the typed values through useForm, so they must be rendered inside FormDialog. They
 * compare these with the ticket that was passed in and tell the user what follows from the edit.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { ShownFailure } from "@/kernel/api/failures";
import type { Event } from "@/kernel/events/event";
import { queryClient } from "@/kernel/cache/query-client";
import { asListed } from "@/kernel/form/as-listed";
import { withEdits } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { FieldRow } from "@/kit/form/Field";
import { PhoneField, TagsField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { isValidEmail } from "@/kit/values/email-address";
import { labelled } from "@/kit/values/labelled";
import { sentenceList } from "@/kit/values/sentence-list";
import { sentences } from "@/kit/values/sentences";
import { tableTypesQuery } from "@/tickets/inventory-queries";
import { SeatField } from "@/tickets/SeatField";
import { TicketField } from "@/tickets/TicketPicker";
import { ForSaleNote } from "./ForSaleNote";
import { isVoid, refundableTotal, statusOf, typeIdOf, type OrderDetail, type OrderTicket } from "./order";
import { useOrderRights } from "./order-rights";
import { PriceStays } from "./PriceStays";
import { ResendAfterwards } from "./ResendAfterwards";
import { awaitsHolder, orderQuery, touchedBy, updateTicket, type OrderRef, type TicketChange } from "../order-service";
import type { OrderDialogProps } from "./OrderDialogs";

export interface TicketDialogProps extends OrderDialogProps {
  ticket: OrderTicket;
}

function useUpdateTicket(order: OrderRef, { ticketHash }: OrderTicket) {
  const { t } = useTranslation("orders", { keyPrefix: "modal.ticketEdit" });
  return useWrite({
    async write(change: TicketChange, attempt) {
      // updateTicket finds the ticket by its hash, so without one the write ends here with a
      // message and no request.
      if (!ticketHash) throw new ShownFailure(t("ticketHashMissing"));
      // A save with nothing changed makes no request, and its answer is undefined, which
      // awaitsHolder then receives. An emptied seat isn't such a case: { seatName: "" } has one
      // key and is sent.
      if (!Object.keys(change).length) return undefined;
      return updateTicket(order.eventId, ticketHash, change, attempt);
    },
    refreshes: touchedBy(order),
    success: (answer) => t(awaitsHolder(answer) ? "successUpdatedPending" : "successUpdated"),
  });
}

const ticketsOf = (order: OrderRef) => ({
  ...orderQuery(order),
  // `select` narrows what a reader of this query gets; the cache entry remains the whole order,
  // shared with the other uses of orderQuery.
  select: ({ tickets }: OrderDetail) => tickets,
});

/**
 * Serves both the dialog's initial values and its `now`, so the two have the same fields. Tags
 * aren't among them: the edit dialog adds them to the initial values alone and merges them on
 * saving.
 */
function valuesOf(ticket: OrderTicket) {
  const { id, firstName, lastName, email, phone, notes } = ticket;
  return { id, firstName, lastName, email, phone, notes, ticketTypeID: typeIdOf(ticket) };
}

interface TicketEditModalProps extends TicketDialogProps {
  event: Event;
  /** Where add-ons can be issued to this ticket. */
  addOns?: { isOutOfStock: boolean; onIssue: () => void };
}

export function TicketEditModal({ order, event, ticket, addOns, onClose }: TicketEditModalProps) {
  const { t } = useTranslation("orders");
  const rights = useOrderRights(event);
  const update = useUpdateTicket(order, ticket);
  const { firstName, email, tags } = ticket;
  /** Several people tag a ticket, so the tags go onto those that it has by now. */
  async function withTheirTags({ tags: own, ...changes }: TicketChange, known: string[]): Promise<TicketChange> {
    // Without tags among the changes there is nothing to merge, and the extra read is spared.
    if (!own) return changes;
    // A staleTime of 0 asks for the order again even if it is cached. If that fails, the error
    // ends the submit before `update` is called, so the other changes aren't sent without the
    // tags.
    const { tickets } = await queryClient.fetchQuery({ ...orderQuery(order), staleTime: 0 });
    // Where the ticket isn't found on the order any more, the last known tags stand in.
    const now = tickets.find(({ id }) => id === ticket.id)?.tags ?? known;
    // Three lists are needed to tell whose edit is whose. With ["vip"] known, ["vip", "late"] on
    // the ticket now and ["vip", "guest"] in the form, "guest" is this user's addition and "late"
    // somebody else's.
    return { ...changes, ...withEdits({ tags: now }, { tags: known }, { tags: own }) };
  }
  const tables = useQuery(tableTypesQuery(event.id)).data?.map(({ id }) => id);
  // Keeps the choice of types to the ticket's own kind. If "7" is the only table type, a ticket of
  // type "7" is offered just that one, and a ticket of type "3" all but that one. Until the table
  // types are loaded this is false for each type, so the filter holds nothing back.
  const isTable = (typeId: string) => !!tables?.includes(typeId);
  // May be empty where isPlxEvent is set and the ticket has no barcode; the dialog then takes the
  // title without an identifier.
  const identifier = event.isPlxEvent ? ticket.plx_barcode : ticket.id.toUpperCase();
  return (
    <FormDialog
      title={identifier ? t("modal.ticketEdit.editTitle", { identifier }) : t("modal.ticketEdit.editTitleFallback")}
      initialValues={{ ...valuesOf(ticket), tags }}
      // Two people who name another holder make one who doesn't exist, and the tickets go to the wrong address.
      undivided={[["firstName", "lastName", "email", "phone"]]}
      now={asListed(ticketsOf(order), ticket, valuesOf)}
      onSubmit={async (_, { changes, saved }) => update(await withTheirTags(changes, saved.tags))}
      onClose={onClose}
      actions={
        addOns && (
          <Button variant="tertiary" disabled={addOns.isOutOfStock} onClick={addOns.onIssue}>
            {t(addOns.isOutOfStock ? "modal.issueAddon.allGone" : "ticketCard.issueAddon")}
          </Button>
        )
      }
    >
      <FieldRow>
        <TextField name="firstName" label={t("modal.ticketEdit.firstName")} required={!!firstName} isFirst />
        <TextField name="lastName" label={t("modal.ticketEdit.lastName")} />
      </FieldRow>
      <FieldRow>
        <TextField
          name="email"
          inputMode="email"
          label={t("common:email")}
          required={!!email}
          check={(text) => !isValidEmail(text) && t("modal.resend.emailInvalid")}
        />
        <PhoneField name="phone" label={t("common:phone")} />
      </FieldRow>
      <ForSaleNote tickets={[ticket]} />
      <HolderNotes order={order} ticket={ticket} />
      <TicketField
        name="ticketTypeID"
        label={t("modal.ticketBulkUpdate.labelTicketType")}
        eventId={event.id}
        withTables
        filter={({ id }) => isTable(id) === isTable(typeIdOf(ticket))}
        required
        disabled={!rights.change || event.isPlxEvent}
      />
      <TypeChangeNotes eventId={event.id} ticket={ticket} />
      <TagsField name="tags" label={t("common:tags")} />
      <TextAreaField name="notes" label={t("ticketCard.notes")} rows={2} />
      <DefinitionList>
        <DefinitionItem label={t("modal.ticketEdit.barcode")}>
          {ticket.plx_barcode || t("ticketCard.barcodeNa")}
        </DefinitionItem>
      </DefinitionList>
    </FormDialog>
  );
}

/**
 * Says what stays as it was under another holder, such as a diet that was answered at checkout, or another address. The
 * one before still has the same code.
 */
function HolderNotes({ order, ticket }: Pick<TicketDialogProps, "order" | "ticket">) {
  const { t } = useTranslation("orders", { keyPrefix: "modal" });
  const { firstName, lastName, email, ticketTypeID } = useForm<ReturnType<typeof valuesOf>>().values;
  // Its holder may have come in since the panel was opened.
  const { data } = useQuery({ ...orderQuery(order), staleTime: 0 });
  // Empty until the order has been read, and for a ticket without captured answers; the sentence
  // about them is left out in both cases.
  const answers = data?.ticketDataCapture[ticket.ticketHash]?.map(({ name, value }) => labelled(name, value)) ?? [];
  // Another address alone is usually a mistyped one put right.
  if (firstName === ticket.firstName && lastName === ticket.lastName)
    return data && <OldAddressNotes order={data} ticket={ticket} />;
  // A change of type says it too.
  const isScanned = statusOf(ticket) === "checked in" && ticketTypeID === typeIdOf(ticket);
  // From here on the first or last name differs from the ticket's. The former holder's address is
  // mentioned only if there was one and the form now has another; if just the name was changed,
  // that sentence drops out.
  return (
    <div className="tw:text-sm tw:wrap-anywhere tw:text-ink-soft tw:empty:hidden">
      {sentenceList(
        "",
        answers.length > 0 && t("ticketEdit.answersStay", { answers: answers.join(" · ") }),
        isScanned && t("ticketBulkUpdate.staysCheckedIn"),
        !!ticket.email && email !== ticket.email && t("ticketEdit.tellFormerHolder", { email: ticket.email }),
      )}
    </div>
  );
}

/** A mistyped address stands on all tickets of an order, and on the order itself, where nobody can correct it. */
function OldAddressNotes({ order, ticket: { id, email: old } }: { order: OrderDetail; ticket: OrderTicket }) {
  const { t } = useTranslation("orders", { keyPrefix: "modal.ticketEdit" });
  // Read as it is typed, so the note waits for a complete address: a half-typed one fails
  // isValidEmail below and nothing is shown.
  const { email } = useForm<ReturnType<typeof valuesOf>>().values;
  // What was sold at the door may have no address at all.
  if (!old || old !== order.order.billingEmail || email === old || !isValidEmail(email)) return null;
  // Counts the tickets that keep the old address after this save. Of four with the same address,
  // one being edited and one void, it gives 2.
  const count = order.tickets.filter((other) => other.id !== id && other.email === old && !isVoid(other)).length;
  // Either sentence can be missing: the first needs other tickets with the old address, the second
  // an order with something left to refund. With neither, the empty paragraph is hidden by its
  // class.
  return (
    <p className="tw:text-sm tw:wrap-anywhere tw:text-ink-soft tw:empty:hidden">
      {sentences(
        count > 0 && t("othersKeepEmail", { count }),
        refundableTotal(order) > 0 && t("orderKeepsEmail", { email: old }),
      )}
    </p>
  );
}

function TypeChangeNotes({ eventId, ticket }: { eventId: string; ticket: OrderTicket }) {
  const from = typeIdOf(ticket);
  const { ticketTypeID: to, email } = useForm<ReturnType<typeof valuesOf>>().values;
  // An unchanged type shows neither note. Going from a type that costs 20 to one that costs 30
  // shows both, and between two of the same price only the second appears. ResendAfterwards gets
  // the typed address in place of the saved one, because it names the address in its text.
  return (
    <>
      <PriceStays eventId={eventId} from={[from]} to={to} />
      {!!to && to !== from && <ResendAfterwards tickets={[{ ...ticket, email }]} />}
    </>
  );
}

/**
 * Unlike the edit dialog, this sends its one value whether or not it was changed, trimmed, and an
 * empty seat goes out too. `now` has a projection of its own because valuesOf doesn't include the
 * seat. With isOtherSeat, the sentence about being checked in is left out.
 */
export function SeatEditModal({ order, ticket, onClose }: TicketDialogProps) {
  const { t } = useTranslation("orders", { keyPrefix: "ticketCard" });
  const update = useUpdateTicket(order, ticket);
  return (
    <FormDialog
      size="sm"
      title={t(ticket.seatName ? "changeSeat" : "assignSeat")}
      initialValues={{ seatName: ticket.seatName }}
      draftName={false}
      now={asListed(ticketsOf(order), ticket, ({ seatName }) => ({ seatName }))}
      onSubmit={({ seatName }) => update({ seatName: seatName.trim() })}
      onClose={onClose}
    >
      <SeatField name="seatName" label={t("seat")} eventId={order.eventId} ticket={ticket} />
      <ResendAfterwards tickets={[ticket]} isOtherSeat />
    </FormDialog>
  );
}
