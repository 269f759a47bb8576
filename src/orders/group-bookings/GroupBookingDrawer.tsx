/*
 * Shows one group booking in a drawer, with its approvals, purchaser, cart and references, and
 * offers the actions that its status allows. The drawer loads the booking and passes it down to
 * the parts. Once the booking is paid, the actions and the cart also read its shop order, through
 * one shared hook, to tell what was refunded, who has come in and whether the tickets still match.
 * Cancelling and deciding an approval first check that what the user saw still holds.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { useStaying } from "@/kernel/lists/useStaying";
import { Button } from "@/kit/actions/Button";
import { Drawer } from "@/kit/dialogs/Drawer";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Card } from "@/kit/layout/Card";
import { formatPhoneDisplay } from "@/kit/phone/phone-numbers";
import { LoadState } from "@/kit/status/LoadState";
import { PersonCell } from "@/kit/table/PersonCell";
import { sentences } from "@/kit/values/sentences";
import { checkedInCountOf, isVoid, refundableTotal, ticketsAsSeen, typeIdOf, type OrderDetail } from "../detail/order";
import { isRefundedByHand } from "../detail/payment-method";
import { orderAddress, orderQuery } from "../order-service";
import { BookingStatusBadge, priceText, termsText, useLineNamer } from "./booking-display";
import { canChange, cancelGroupBooking, checkBill, decideGroupBookingApproval } from "./group-booking";
import { groupBookingQuery, touchedByBooking } from "./group-booking";
import type { ApprovalDecision, GroupBooking } from "./group-booking";
import { GroupBookingDialog } from "./GroupBookingDialog";
import { RaiseInvoiceDialog } from "./RaiseInvoiceDialog";

type Props = { booking: GroupBooking };

/**
 * The title, badge and footer are drawn outside `LoadState`, so they cope with a booking that
 * isn't there yet; the sections inside get a loaded one.
 */
export function GroupBookingDrawer({
  eventId,
  bookingId,
  onClose,
}: {
  eventId: string;
  bookingId: string;
  onClose: () => void;
}) {
  const { t } = useTranslation("groupBookings");
  const query = useQuery(groupBookingQuery(eventId, bookingId));
  const booking = query.data;
  // A booking that `canChange` turns down is passed as undefined, and the footer is drawn only for
  // what `useStaying` gives back. The id tells it which booking the value belongs to.
  const changeable = useStaying(booking && canChange(booking) ? booking : undefined, bookingId);
  return (
    <Drawer
      open
      title={booking?.companyName || t("detail.title")}
      headerActions={booking && <BookingStatusBadge status={booking.status} />}
      footer={changeable && <BookingActions booking={changeable} />}
      panelClassName="tw:w-[560px]"
      className="tw:flex tw:flex-col tw:gap-4 tw:*:shrink-0"
      onClose={onClose}
    >
      <LoadState of={query}>
        {(loaded) => (
          <>
            {loaded.approvals.length > 0 && <Approvals booking={loaded} />}
            <Purchaser booking={loaded} />
            <Cart booking={loaded} />
            <References booking={loaded} />
          </>
        )}
      </LoadState>
    </Drawer>
  );
}

/**
 * The booking calls it `shopOrderId`, the order's query and address `orderId`. Query and check
 * both go through here, so they mean the same order.
 */
const orderOf = ({ eventId, shopOrderId: orderId }: GroupBooking) => ({ eventId, orderId });

/**
 * Used by the actions and the cart at once; as both have the same query key, React Query shares
 * one cached order between them. Nothing is requested until the booking is paid and has an order
 * id.
 */
function usePaidOrder(booking: GroupBooking) {
  return useQuery({ ...orderQuery(orderOf(booking)), enabled: booking.status === "paid" && !!booking.shopOrderId });
}

/**
 * Edit is offered until the booking is invoiced or paid. An invoice can be raised for an approved
 * booking, or for a draft that requires no approval; a draft that requires one gets just cancel
 * and edit.
 */
function BookingActions({ booking }: Props) {
  const { t } = useTranslation(["groupBookings", "orders"]);
  const format = useFormat();
  // One state for both dialogs, so opening one can't leave the other open.
  const [dialog, setDialog] = useState<"edit" | "invoice">();
  const close = () => setDialog(undefined);
  const { status, requiresApproval, bulkInvoiceId } = booking;
  const isPaid = status === "paid";
  // The cancel button is disabled during this order's first load, so that its question can mention
  // the money and the people checked in.
  const order = usePaidOrder(booking);
  // What could still be refunded, in minor units. `isPaid` is tested too, because a disabled query
  // can still return data from the cache. Without an order it is 0 and the question leaves the
  // sentence out.
  const kept = isPaid && order.data ? refundableTotal(order.data) : 0;
  const count = isPaid && order.data ? checkedInCountOf(order.data) : 0;
  // A booking keeps its invoice id after payment, so the id alone doesn't mean that the invoice is
  // still open. This picks the wording of the question.
  const hasOpenInvoice = !!bulkInvoiceId && !isPaid;
  const company = booking.companyName || t("detail.unnamedCompany");
  // The question is built from the booking and order on screen, and `write` checks these same
  // copies again, so that the user's yes applies to what was asked.
  const cancel = useWrite({
    // Both checks are awaited before the cancellation, so if one throws, nothing is cancelled. The
    // status is compared first, then the order's tickets.
    async write(_: void, attempt) {
      // The buyer may have paid since.
      await checkUnchanged(groupBookingQuery(booking.eventId, booking.id), booking, (now) => [now.status]);
      // Some of the group may have come in since.
      if (isPaid && order.data) await checkUnchanged(orderQuery(orderOf(booking)), order.data, ticketsAsSeen);
      // Reached only if neither check has thrown.
      return cancelGroupBooking(booking, attempt);
    },
    refreshes: touchedByBooking(booking.eventId),
    success: t("cancel.toast.cancelled"),
    failure: t("cancel.toast.error"),
    confirm: {
      title: t("cancel.title"),
      message: sentences(
        t(hasOpenInvoice ? "cancel.messageWithInvoice" : "cancel.message", { company }),
        kept > 0 &&
          t("orders:modal.cancel.keepsMoney", { amount: format.money(kept, order.data?.order.currency ?? "") }),
        count > 0 && t("orders:modal.cancel.checkedIn", { count }),
      ),
      confirmLabel: t("cancel.confirm"),
      cancelLabel: t("cancel.keep"),
      tone: "danger",
    },
  });
  return (
    <>
      <Button variant="secondary" className="tw:mr-auto" disabled={order.isLoading} onClick={() => cancel.start()}>
        {t("cancel.confirm")}
      </Button>
      {status !== "invoiced" && !isPaid && (
        <Button variant="tertiary" onClick={() => setDialog("edit")}>
          {t("common:edit")}
        </Button>
      )}
      {(status === "approved" || (status === "draft" && !requiresApproval)) && (
        <Button onClick={() => setDialog("invoice")}>{t("invoice.submit")}</Button>
      )}
      {dialog === "edit" && <GroupBookingDialog booking={booking} onClose={close} />}
      {dialog === "invoice" && <RaiseInvoiceDialog booking={booking} onClose={close} />}
      {cancel.dialog}
    </>
  );
}

/**
 * Drawn only for a booking that has approvals. The buttons appear on pending ones while the
 * booking can be changed. A draft that still requires approval also gets a hint below the list.
 */
function Approvals({ booking }: Props) {
  const { t } = useTranslation("groupBookings", { keyPrefix: "approvals" });
  const format = useFormat();
  // One write serves the whole list: the approval's id travels with the decision, so the dialog
  // and the toast fit the button that was pressed.
  const decide = useWrite({
    async write(decision: ApprovalDecision, attempt) {
      // Has to come before the decision, which is not sent if this check throws.
      await checkBill(booking);
      return decideGroupBookingApproval(booking, decision, attempt);
    },
    refreshes: { eventId: booking.eventId },
    // The decision is part of the key: "approved" leads to `toast.approved`, "rejected" to
    // `toast.rejected`.
    success: (_, { decision }) => t(`toast.${decision}`),
    failure: t("toast.error"),
    // The buttons pass the decision as "approved" or "rejected"; whatever isn't "approved" gets
    // the wording of a rejection, in the danger tone.
    confirm: ({ decision }) =>
      decision === "approved"
        ? { title: t("approveTitle"), message: t("approveMessage"), confirmLabel: t("approve") }
        : { title: t("rejectTitle"), message: t("rejectMessage"), confirmLabel: t("reject"), tone: "danger" },
  });
  return (
    <Card title={t("title")}>
      <ul className="tw:flex tw:flex-col tw:gap-3">
        {booking.approvals.map(({ id: approvalId, status, decidedBy, decidedAt }) => (
          <li key={approvalId} className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
            <span className="tw:grow">{t(`states.${status}`, { name: decidedBy })}</span>
            {decidedAt && <span className="tw:text-sm tw:text-ink-soft">{format.moment(decidedAt)}</span>}
            {status === "pending" && canChange(booking) && (
              <>
                <Button variant="tertiary" size="sm" onClick={() => decide.start({ approvalId, decision: "rejected" })}>
                  {t("reject")}
                </Button>
                <Button size="sm" onClick={() => decide.start({ approvalId, decision: "approved" })}>
                  {t("approve")}
                </Button>
              </>
            )}
          </li>
        ))}
      </ul>
      {booking.status === "draft" && booking.requiresApproval && (
        <p className="tw:mt-3 tw:text-sm tw:text-ink-soft">{t("askAgain")}</p>
      )}
      {decide.dialog}
    </Card>
  );
}

/**
 * The phone number is shown as stored if formatting it gives nothing. Consents are keyed by their
 * place in the list, and the label changes if the list was cut short.
 */
function Purchaser({ booking: { purchaser, consents, consentsTruncated } }: Props) {
  const { t } = useTranslation("groupBookings", { keyPrefix: "detail" });
  const format = useFormat();
  // A booking may have no purchaser, and then the whole card is left out.
  if (!purchaser) return null;
  return (
    <Card title={t("purchaser")} contentClassName="tw:flex tw:flex-col tw:gap-3">
      <PersonCell
        name={purchaser.name}
        email={purchaser.email}
        note={formatPhoneDisplay(purchaser.phone) || purchaser.phone}
      />
      {consents.length > 0 && (
        <DefinitionList>
          <DefinitionItem label={t(consentsTruncated ? "latestConsents" : "consents")} className="tw:col-span-full">
            {consents.map(({ source, at }, place) => (
              <div key={place}>
                {source} · {format.day(at)}
              </div>
            ))}
          </DefinitionItem>
        </DefinitionList>
      )}
    </Card>
  );
}

/** Once it is paid, an order's tickets can be refunded or exchanged, and its booking stays as it was invoiced. */
function holdsWhatWasBooked({ tickets }: OrderDetail, { lineItems }: GroupBooking): boolean {
  // One entry for each booked ticket: two of type A and one of B give A, A, B. Other kinds of
  // line, such as add-ons, give none.
  const booked = lineItems.flatMap(({ itemType, referenceId, quantity }) =>
    itemType === "ticket" ? Array.from({ length: quantity }, () => referenceId) : [],
  );
  // Void tickets are dropped, so a refund shows as a missing entry.
  const held = tickets.filter((ticket) => !isVoid(ticket)).map(typeIdOf);
  // Sorting first makes the order of the tickets irrelevant but keeps their numbers: A, A, B
  // against A, B differs after one refund, as does A, B, B after an exchange. `toSorted` works on
  // copies.
  return booked.toSorted().join() === held.toSorted().join();
}

/**
 * Lists what was booked, then the total, then the paid order's refunds. A line without a unit
 * price shows its quantity alone.
 */
function Cart({ booking }: Props) {
  const { t } = useTranslation(["groupBookings", "orders"]);
  const format = useFormat();
  const nameLine = useLineNamer();
  const { seats: quantity, unitPrice, priceCurrency, optionMatrixRecordId: referenceId } = booking;
  const paid = usePaidOrder(booking).data;
  // Gives a booking without line items one line made from its own seats and price, so that it is
  // drawn like the others. With no reference and an empty name, its label falls back to the
  // heading for seats.
  const single = { itemType: "ticket", referenceId, itemName: "", quantity, unitPrice, priceCurrency } as const;
  // The made-up line is for display only. The comparison with the order reads `booking.lineItems`
  // and is skipped when that is empty, as nothing would then count as booked.
  const lines = booking.lineItems.length ? booking.lineItems : [single];
  return (
    <Card title={t("form.cart.title")}>
      <DefinitionList layout="rows">
        {lines.map((line, place) => (
          <DefinitionItem key={place} label={line.referenceId ? nameLine(line) : line.itemName || t("columns.seats")}>
            {format.number(line.quantity)}
            {line.unitPrice && ` × ${priceText(format, line.unitPrice, line.priceCurrency)}`}
          </DefinitionItem>
        ))}
        <DefinitionItem label={t("columns.total")} className="tw:font-semibold">
          {priceText(format, booking.totalAmount, booking.totalCurrency)}
        </DefinitionItem>
        {paid?.refunds.map(({ id, createdAt, amount }) => (
          <DefinitionItem key={id} label={t("orders:payment.refundedOn", { date: format.day(createdAt) })}>
            {priceText(format, amount, paid.order.currency)}
          </DefinitionItem>
        ))}
      </DefinitionList>
      {paid && isRefundedByHand(paid) && (
        <p className="tw:mt-3 tw:text-sm tw:text-ink-soft">{t("orders:payment.refundedByHand")}</p>
      )}
      {paid && booking.lineItems.length > 0 && !holdsWhatWasBooked(paid, booking) && (
        <p className="tw:mt-3 tw:text-sm tw:text-ink-soft">{t("detail.orderChanged")}</p>
      )}
    </Card>
  );
}

/**
 * Text references keep their row even when they are empty, while links and notes appear only if
 * the booking has them.
 */
function References({ booking }: Props) {
  const { t } = useTranslation("groupBookings");
  const { eventId, shopOrderId: orderId, bulkInvoiceId, inventoryDelegationId, notes } = booking;
  // Without an id this returns the empty value itself, which React draws as nothing. The address
  // passed in is then built but not used.
  const link = (to: string, label: string, id: string) =>
    id && (
      <DefinitionItem label={label}>
        <Link to={to} className="tw:link">
          #{id}
        </Link>
      </DefinitionItem>
    );
  return (
    <Card title={t("detail.references")}>
      <DefinitionList className="tw:grid-cols-2">
        <DefinitionItem label={t("form.paymentTerms")}>{termsText(booking.paymentTerms, t)}</DefinitionItem>
        {(["poNumber", "budgetCode", "costCentre", "invoiceNumber"] as const).map((name) => (
          <DefinitionItem key={name} label={t(`form.${name}`)}>
            {booking[name] || null}
          </DefinitionItem>
        ))}
        {link(orderAddress({ eventId, orderId }), t("detail.order"), orderId)}
        {link(`/event/${eventId}/bulk-invoices/${bulkInvoiceId}`, t("detail.invoice"), bulkInvoiceId)}
        {link(`/event/${eventId}/delegations`, t("detail.delegation"), inventoryDelegationId)}
        {notes && (
          <DefinitionItem label={t("form.notes")} className="tw:col-span-full tw:whitespace-pre-wrap">
            {notes}
          </DefinitionItem>
        )}
      </DefinitionList>
    </Card>
  );
}
