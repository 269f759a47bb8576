/*
 * Draws the money side of an order in three sections: its add-ons in groups, the deposit of a
 * table order, and the payment with its discounts, refunds and charges. The amounts of the last
 * two arrive as decimal text and pass through one shared helper that converts and formats them.
 * Sections and rows without content are left out, so the caller can place all three for any order.
 */
import { useTranslation } from "react-i18next";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { labelled } from "@/kit/values/labelled";
import { comma } from "@/kit/values/sentences";
import { sumOf, type Order, type OrderAddOn, type OrderDetail } from "./order";
import { OrderStatusBadge } from "./OrderStatusBadge";
import { isRefundedByHand, paymentMethodLabel } from "./payment-method";
import { groupAddOns } from "./order-rules";
import { PanelList, PanelSection } from "./PanelSection";

export function OrderAddOnsList({ addOns, currency }: { addOns: OrderAddOn[]; currency: string }) {
  const { t } = useTranslation("orders");
  const format = useFormat();
  if (!addOns.length) return null;
  return (
    <PanelSection title={t("payment.addons")}>
      <PanelList>
        {groupAddOns(addOns, currency).map(({ key, name, status, members, total }) => {
          // Names the members that are called something else than their group. A group "Drink"
          // with members Beer, Beer and Drink reads "3 × Drink" with "Beer" listed twice below, as
          // repeated names are kept.
          const variants = members.filter((one) => one.name !== name).map((one) => one.name);
          // One message for each member that came from another order, so a group may mix resold
          // add-ons with others.
          const resales = members
            .filter((one) => one.resoldFromOrderId)
            .map(({ resellerName: name, resellerSurname: surname, resoldFromOrderId: orderId }) =>
              t("addonCard.resaleMessage", { name, surname, orderId }),
            );
          return (
            <li key={key}>
              <div className="tw:min-w-0 tw:grow">
                <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-2">
                  <span className="tw:font-medium">{`${members.length} × ${name}`}</span>
                  <OrderStatusBadge size="small" status={status} />
                </div>
                <div className="tw:text-sm tw:text-ink-soft">
                  {variants.join(comma())}
                  {resales.length > 0 && <div>{labelled(t("addonCard.resale"), resales.join(comma()))}</div>}
                </div>
              </div>
              <span className="tw:tabular-nums">{format.money(total, currency)}</span>
            </li>
          );
        })}
      </PanelList>
    </PanelSection>
  );
}

/**
 * Gives a formatter bound to the order's currency. It takes amounts as decimal text in order of
 * preference, shows the first that converts, and shows zero where none does.
 */
function useAmounts({ currency }: Order) {
  const format = useFormat();
  // Only null is passed over, so an amount of zero counts as found: ("0.00", "40.00") shows zero
  // and not 40. A test for truthiness in `find` would change that.
  return (...choices: string[]) =>
    format.money(choices.map((text) => decimalToMinor(text, currency)).find((minor) => minor !== null) ?? 0, currency);
}

export function TableOrderData({ order }: { order: Order }) {
  const { t } = useTranslation("orders", { keyPrefix: "tableData" });
  const money = useAmounts(order);
  // A guest count of at least 1 is what marks a table order here; others get no such section.
  if (order.guestCount < 1) return null;
  // The deposit falls back to the order's total cost when `currentDeposit` cannot be converted. A
  // fraction in the guest count is cut off, not rounded.
  return (
    <PanelSection title={t("title")}>
      <DefinitionList layout="rows">
        <DefinitionItem label={t("numberOfGuests")}>{Math.trunc(order.guestCount)}</DefinitionItem>
        <DefinitionItem label={t("currentDeposit")}>{money(order.currentDeposit, order.totalCost)}</DefinitionItem>
        <DefinitionItem label={t("pendingToPay")}>{money(order.pendingToPay)}</DefinitionItem>
      </DefinitionList>
    </PanelSection>
  );
}

export function OrderPayment({ detail, timeZone }: { detail: OrderDetail; timeZone?: string }) {
  const { order, refunds, charges } = detail;
  const { t } = useTranslation("orders");
  const format = useFormat();
  const money = useAmounts(order);
  // Table orders have their open amount in TableOrderData, which uses the opposite test on
  // `guestCount`. The two must stay in step, or the amount would show twice or not at all.
  const isOwing = order.guestCount < 1 && sumOf([order.pendingToPay], order.currency) > 0;
  // Pairs of label and value, listed without regard to gaps, since a row with an empty value is
  // dropped when drawn. A refund's label joins date, author and reason and skips what is missing,
  // so without an author only date and reason remain, with one dot between them. Refunds and
  // charges keep their rows even at zero, because `money` gives text for that too.
  const facts = [
    [t("filters.labels.paymentMethod"), paymentMethodLabel(order.paymentMethodDisplayType, t)],
    [t("detail.contactInfo.discountCode"), order.discountCode],
    [t("detail.contactInfo.promotionName"), order.promotion],
    ...refunds.map(({ createdAt, reason, createdBy, amount }) => [
      [
        t("payment.refundedOn", { date: format.day(createdAt, { timeZone }) }),
        createdBy && t("notes.by", { name: createdBy }),
        reason,
      ]
        .filter(Boolean)
        .join(" · "),
      money(amount),
    ]),
    ...charges.map(({ name, amount }) => [name, money(amount)]),
    [t("tableData.pendingToPay"), isOwing && money(order.pendingToPay)],
  ];
  // Rows are keyed by position, as labels can repeat, for instance with two refunds on one day.
  // Where `amountPaid` is empty, its row gives way to the note about fees under the list; the
  // total is shown in either case.
  return (
    <PanelSection title={t("payment.orderInformation")}>
      <DefinitionList layout="rows">
        {facts.map(
          ([label, value], at) =>
            value && (
              <DefinitionItem key={at} label={label}>
                {value}
              </DefinitionItem>
            ),
        )}
        <DefinitionItem label={t("payment.orderTotal")} className="tw:font-semibold">
          {money(order.totalCost)}
        </DefinitionItem>
        {order.amountPaid && <DefinitionItem label={t("payment.paid")}>{money(order.amountPaid)}</DefinitionItem>}
      </DefinitionList>
      {isRefundedByHand(detail) && <p className="tw:text-sm tw:text-ink-soft">{t("payment.refundedByHand")}</p>}
      {!order.amountPaid && <p className="tw:text-xs tw:text-ink-soft">{t("payment.withoutFees")}</p>}
    </PanelSection>
  );
}
