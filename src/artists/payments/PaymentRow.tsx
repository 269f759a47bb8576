/*
 * Shows one payable of an event as a row: who is owed, what for, how much is left, what is wrong
 * with the order behind it, and the payments made so far. The row keeps no state and saves nothing
 * itself: its buttons call back to the parent, and its links lead to paying or to the order. Flags
 * worked out before the markup decide which buttons and amounts appear, while the lists of notes
 * may hold falsy entries that are dropped on rendering.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { InPaymentNote } from "@/banking/InPaymentNote";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { CollapsibleSection } from "@/kit/layout/CollapsibleSection";
import { NamedItem } from "@/kit/layout/NamedItem";
import { labelled } from "@/kit/values/labelled";
import { paidOf, paymentsOf, type PaymentDue } from "../payments-due";
import { useContractsLabels } from "../useContractsLabels";
import { goodsProblemOf, hasOtherInvoice, type PurchaseOrder } from "./orders";

interface PaymentRowProps {
  item: PaymentDue;
  /**
   * Allows marking as paid, reversing and removing. `payAt` works without it, so somebody who
   * can't edit may still get the pay button.
   */
  canEdit: boolean;
  /** What it is owed for, if that was ordered. */
  order?: PurchaseOrder;
  /** Where the user can pay it, if they may. */
  payAt?: string;
  /** Where they can cancel a payment that is prepared. */
  cancelAt?: string;
  onMarkPaid: () => void;
  /**
   * Gets the id of one payment from the history, not that of the item.
   */
  onReverse: (paymentId: string) => void;
  /**
   * Gets the id of the cost, which isn't always `item.payableId`.
   */
  onRemove: (costId: string) => void;
}

/** One amount that the event owes, with what was paid of it. */
export function PaymentRow({
  item,
  canEdit,
  order,
  payAt,
  cancelAt,
  onMarkPaid,
  onReverse,
  onRemove,
}: PaymentRowProps) {
  const { t, money, date } = useContractsLabels();
  const { t: sayGoods } = useTranslation("eventEquipment", { keyPrefix: "goodsCheck" });
  const { outstandingCents: outstanding, totalCents: total, currency, invoice, payments, dueDate } = item;
  // `||` also replaces an empty name, because this text is the accessible name of the whole
  // article.
  const payee = item.payee || t("payments.unnamed");
  const isOwed = outstanding > 0;
  // Owing 9,250 of 18,500 is part paid and shows both figures; owing all 18,500 shows just one.
  // With a null total there is nothing to compare, so the row shows only what is outstanding.
  const isPartPaid = isOwed && total !== null && outstanding < total;
  const paid = paidOf(item);
  // An item of another kind can carry a cost's id; failing that, a payable of the kind "cost" is
  // itself the cost. Null means that there is nothing to remove.
  const costId = item.costId ?? (item.payableKind === "cost" ? item.payableId : null);
  // Asks `paymentsOf` instead of `payments.length`, since a payment doesn't count there while the
  // full total is still outstanding. As a const, this also narrows `costId` for the call to
  // `onRemove`.
  const isRemovable = costId && !paymentsOf(item).length;
  // A deposit with 90,000 paid of a total of 50,000 gets the overpaid note, and no due date
  // because nothing is owed any more.
  const notes = [
    t(`payments.what.${item.what}`, { defaultValue: t("payments.what.other") }),
    item.performerName && t("payments.invoice.forAct", { name: item.performerName }),
    isOwed && dueDate && t("payments.dueOn", { date: date(dueDate) }),
    total !== null &&
      paid > total &&
      t("payments.overpaid", { paid: money(paid, currency), total: money(total, currency) }),
  ];
  // Falsy without an invoice, which skips the second line altogether. Comparing `agreedCents` with
  // null keeps an agreed amount of 0 in sight.
  const invoiceNotes = invoice && [
    t("payments.invoice.fromAgent"),
    invoice.number && t("payments.invoice.numbered", { number: invoice.number }),
    invoice.agreedCents !== null &&
      t("payments.invoice.agreed", { amount: money(invoice.agreedCents, invoice.agreedCurrency || currency) }),
  ];
  // Undefined until the goods are counted, so an order that is still awaited raises no warning.
  const goodsProblem = order && goodsProblemOf(order.goodsCheck);
  // Each text is also the React key, and links to the order by `item.payableId`. That is an
  // order's id only because the parent passes `order` for purchase orders alone.
  const problems = [
    order && hasOtherInvoice(order) && t("orders.invoiceMismatch"),
    goodsProblem && sayGoods(goodsProblem),
  ];
  return (
    <NamedItem as="article" aria-label={payee} className="tw:flex tw:flex-col tw:gap-3 tw:px-4 tw:py-3 tw:md:px-5">
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-4 tw:gap-y-2">
        <div className="tw:min-w-0 tw:grow tw:basis-64 tw:wrap-anywhere">
          <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
            <span className="tw:font-medium">{payee}</span>
            <StatusBadge status={item.state} texts="eventContracts:payments.state" />
          </div>
          {[notes, invoiceNotes].map(
            (line, place) =>
              line && (
                <p key={place} className="tw:text-sm tw:text-ink-soft">
                  {line.filter(Boolean).join(" · ")}
                </p>
              ),
          )}
          {item.state === "in_payment" && <InPaymentNote cancelAt={cancelAt} />}
          {problems.map(
            (problem) =>
              problem && (
                <p key={problem}>
                  <Link to={`?view=orders&order=${item.payableId}`} className="tw:text-sm tw:text-danger">
                    {problem}
                  </Link>
                </p>
              ),
          )}
        </div>
        {canEdit && isRemovable && (
          <Button size="sm" variant="ghost" className="tw:max-sm:order-last" onClick={() => onRemove(costId)}>
            {t("payments.removeCost")}
          </Button>
        )}
        <div className="tw:text-right tw:font-medium tw:tabular-nums">
          {isPartPaid
            ? t("payments.partPaid", { outstanding: money(outstanding, currency), total: money(total, currency) })
            : money(isOwed ? outstanding : total, currency)}
        </div>
        {isOwed && (canEdit || payAt) && (
          <div className="tw:flex tw:flex-wrap tw:gap-2">
            {payAt && (
              <Button size="sm" variant="tertiary" as={Link} to={payAt}>
                {t("payments.payWithVault")}
              </Button>
            )}
            {canEdit && (
              <Button size="sm" variant="tertiary" onClick={onMarkPaid}>
                {t("payments.markPaid")}
              </Button>
            )}
          </div>
        )}
      </div>
      {payments.length > 0 && (
        <CollapsibleSection title={t("payments.history", { count: payments.length })} defaultOpen={false}>
          <ul className="tw:flex tw:flex-col tw:gap-2">
            {payments.map((payment) => (
              <li key={payment.id} className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
                <span>
                  {[
                    t("payments.paidLine", {
                      amount: money(payment.amountCents, payment.currency),
                      date: date(payment.paidOn),
                      method: t(`payments.methods.${payment.method}`, { defaultValue: t("payments.methods.other") }),
                    }),
                    payment.reference,
                    payment.reversedReason && labelled(t("payments.reversed"), payment.reversedReason),
                  ]
                    .filter(Boolean)
                    .join(" · ")}
                </span>
                {canEdit && payment.reversible && !payment.reversedReason && (
                  <Button size="xs" variant="tertiary" onClick={() => onReverse(payment.id)}>
                    {t("payments.reverse")}
                  </Button>
                )}
              </li>
            ))}
          </ul>
        </CollapsibleSection>
      )}
    </NamedItem>
  );
}
