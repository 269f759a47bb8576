import type { TFunction } from "i18next";
import { useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { failureMessage, ShownFailure } from "@/kernel/api/failures";
import { queryClient } from "@/kernel/cache/query-client";
import { FormDialog } from "@/kernel/form/FormDialog";
import { MoneyField } from "@/kernel/form/MoneyField";
import { claimFailure } from "@/kernel/form/untold-failures";
import { useWrite } from "@/kernel/form/useWrite";
import { decimalToMinor, minorToDecimal } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
import { REFUNDS_URL, SUPPORT_EMAIL } from "@/kernel/support";
import { ConfirmModal } from "@/kit/dialogs/ConfirmModal";
import { CheckboxGroupField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { SafeHtml } from "@/kit/html/SafeHtml";
import { Callout } from "@/kit/status/Callout";
import { sentences } from "@/kit/values/sentences";
import {
  fullName,
  hasBookingFee,
  refundablesOf,
  refundableTotal,
  statusOf,
  withUnpaid,
  type OrderListItem,
} from "./order";
import { orderQuery, refundOrder, requestRefundAuthCode, touchedBy } from "../order-service";
import { useOrderNow } from "./useOrderNow";
import { useTicketNamer } from "./useTicketNamer";
import type { OrderDialogProps } from "./OrderDialogs";
import { statusLabelOf } from "./OrderStatusBadge";
import { PAID_BACK_BY_HAND } from "./payment-method";

/** A family may have tickets for several times or nights under one name, and only some of them may have come. */
const nameOf = (
  one: ReturnType<typeof refundablesOf>[number]["one"],
  nameTicket: ReturnType<typeof useTicketNamer>,
  t: TFunction,
) =>
  ("ticketType" in one
    ? [
        nameTicket(one),
        one.seatMapName,
        one.seatName,
        fullName(one.firstName, one.lastName),
        one.id,
        statusOf(one) === "checked in" && statusLabelOf(one.status, t),
      ]
    : ["groupName" in one && one.groupName, one.name]
  )
    .filter(Boolean)
    .join(" · ");

interface RefundOrderModalProps extends OrderDialogProps {
  item: OrderListItem;
  /** What is chosen at first; everything when left out. */
  ticketId?: string;
  /** The order just before it was cancelled, where that was since `item` was read. */
  before?: OrderListItem;
}

export function RefundOrderModal(props: RefundOrderModalProps) {
  const { order, ticketId, before, onClose } = props;
  const isCancelled = !!before || props.item.order.status === "Cancelled";
  const { t } = useTranslation("orders", { keyPrefix: "modal.refund" });
  const { t: orders } = useTranslation("orders");
  const format = useFormat();
  const nameTicket = useTicketNamer(order.eventId);
  const item = withUnpaid(useOrderNow(order, props.item), before);
  /** As the order's panel had it: who has read there of an earlier refund means a second one. */
  const [seen] = useState(props.item);
  const { currency, refundOrderHash, amountPaid, paymentMethodDisplayType } = item.order;
  /** Whoever opens this from a list that was read before the event ended has yet to ask for the code. */
  const [hasCode, setHasCode] = useState(!!props.item.order.refundOrderHash);
  const hasFee = hasBookingFee(item);
  const byHand = PAID_BACK_BY_HAND[paymentMethodDisplayType];
  const items = refundablesOf(item);
  const [initialValues] = useState({
    itemIds: ticketId ? [ticketId] : items.map(({ one }) => one.id),
    amount: null as number | null,
    reason: "",
    authCode: "",
  });
  type Values = typeof initialValues;
  const wholeOf = ({ itemIds }: Values) => refundableTotal(item, itemIds);
  const money = (amount: number) => format.money(amount, currency);
  const namesOf = (order: OrderListItem, ids: string[]) =>
    refundablesOf(order).flatMap(({ one }) => (ids.includes(one.id) ? nameOf(one, nameTicket, orders) : []));
  /** By the attempt: after a lost answer the money may be back already, and the order owes nothing any more. */
  const wholes = useRef(new Map<string, number>());
  /** What the user has seen of the order, or was told of since. */
  const known = useRef<OrderListItem>(props.item);
  const refund = useWrite({
    async write({ amount, authCode, ...values }: Values, attempt) {
      const read = await queryClient.fetchQuery({ ...orderQuery(order), staleTime: 0 }).catch((cause: unknown) => {
        // Offline, the try before stays in doubt.
        const words = wholes.current.has(attempt.key) ? t("unclear") : failureMessage(cause);
        throw new ShownFailure(words, { cause });
      });
      const now = withUnpaid(read, before);
      const left = refundableTotal(now, values.itemIds);
      const whole = left || (wholes.current.get(attempt.key) ?? left);
      // A colleague may have refunded the other ticket for the same guest who can't come.
      const stillThere = refundablesOf(now).map(({ one }) => one.id);
      const isOtherGone = left > 0 && refundablesOf(known.current).some(({ one }) => !stillThere.includes(one.id));
      known.current = now;
      // One of the tickets may be the buyer's sister's by now, or have let its holder in.
      const shown = namesOf(item, values.itemIds);
      const isOther = namesOf(now, values.itemIds).some((name) => !shown.includes(name));
      // Where the server doesn't say what has gone back of each ticket, what the order has earned tells it. A cancelled
      // one earns nothing.
      const isPaidBack = now.order.status !== "Cancelled" && now.order.totalCost !== item.order.totalCost;
      const isLess = left !== refundableTotal(item, values.itemIds) || isPaidBack;
      if (isOtherGone || isOther || (whole === left && isLess))
        throw new ShownFailure(t("changed", { amount: money(refundableTotal(now)) }));
      wholes.current.set(attempt.key, whole);
      // Those that a colleague has refunded since aren't shown any more, but still chosen.
      const itemIds = left ? values.itemIds.filter((id) => stillThere.includes(id)) : values.itemIds;
      const sent = {
        ...values,
        itemIds,
        amount: amount === null ? undefined : minorToDecimal(amount, currency),
        authCode: authCode.normalize("NFKC").trim() || undefined,
      };
      await refundOrder(order, sent, attempt);
      // Where nothing was left, the answer is that to another tab's try.
      return amount ?? (whole || refundableTotal(seen, values.itemIds));
    },
    once: (values) => [order, values, refundableTotal(seen, values.itemIds)],
    refreshes: touchedBy(order),
    success: (amount) => t("refunded", { amount: money(amount) }),
    unclear: t("unclear"),
  });

  return (
    <>
      <FormDialog
        title={t("orderTitle", { orderId: order.orderId })}
        tone="danger"
        submitLabel={(values) => t("confirm", { amount: money(values.amount ?? wholeOf(values)) })}
        initialValues={initialValues}
        draftName={false}
        validate={(values) => {
          if (values.amount === null) return {};
          const isOff = values.amount <= 0 || values.amount > wholeOf(values);
          if (isOff) return { amount: t("amountRange", { most: money(wholeOf(values)) }) };
          // The tickets would stay valid, and could go back later only with more money.
          const { isPartly, isWithCharge } = chosenOf(item, values.itemIds);
          return { amount: isPartly && isWithCharge ? t("chargeShare") : undefined };
        }}
        onSubmit={refund}
        onClose={onClose}
      >
        {refundOrderHash && hasCode && (
          <>
            <Callout iconName="tick-circle">{t("authCodeCreated")}</Callout>
            <TextField
              name="authCode"
              label={t("authCode")}
              hint={t("authCodeHint")}
              autoComplete="one-time-code"
              required
              isFirst
            />
          </>
        )}
        <ItemsField
          item={item}
          options={items.map(({ one, left }) => ({
            value: one.id,
            label: `${nameOf(one, nameTicket, orders)} · ${money(left)}`,
          }))}
        />
        <MoneyField
          name="amount"
          label={t("amount")}
          hint={!isCancelled && <AmountHint item={item} />}
          currency={currency}
        />
        <TextField name="reason" label={t("reason")} />
        {byHand && <Callout iconName="warning">{t(byHand)}</Callout>}
        <Callout>
          {amountPaid && hasFee && (
            <span>{t("paid", { amount: format.money(decimalToMinor(amountPaid, currency), currency) })}</span>
          )}
          <ChargesHint item={item} />
          <span>{sentences(hasFee && t("feeStays"), t("buyerTold"))}</span>
        </Callout>
      </FormDialog>
      {refundOrderHash && !hasCode && (
        <RefundAuthCodeModal
          {...{ order, onClose }}
          refundOrderHash={refundOrderHash}
          onCreated={() => setHasCode(true)}
        />
      )}
    </>
  );
}

/** A charge such as an invoice's VAT is one sum, of which whoever refunds only some tickets owes a share. */
function chosenOf(item: OrderListItem, itemIds: string[]) {
  const ids = refundablesOf(item).map(({ one }) => one.id);
  const charges = item.charges.flatMap(({ id }) => (ids.includes(id) ? id : []));
  const tickets = ids.filter((id) => !charges.includes(id));
  const isChosen = (id: string) => itemIds.includes(id);
  return {
    charges,
    isPartly: !tickets.every(isChosen),
    isWithCharge: tickets.some(isChosen) && charges.some(isChosen),
  };
}

/** Whoever keeps some tickets doesn't get back all of the VAT with the others, unless it is ticked again. */
function ItemsField({ item, options }: { item: OrderListItem; options: { value: string; label: string }[] }) {
  const { t } = useTranslation("orders", { keyPrefix: "modal.refund" });
  const { values, set } = useForm<{ itemIds: string[] }>();
  function follow(itemIds: string[]) {
    const { charges, isPartly } = chosenOf(item, itemIds);
    const ticketsIn = (ids: string[]) => ids.filter((id) => !charges.includes(id));
    const tickets = ticketsIn(itemIds);
    if (tickets.length !== ticketsIn(values.itemIds).length)
      set("itemIds", isPartly ? tickets : [...tickets, ...charges]);
  }
  return (
    <CheckboxGroupField
      name="itemIds"
      label={t("items")}
      required={t("itemsRequired")}
      options={options}
      onChange={follow}
    />
  );
}

function ChargesHint({ item }: { item: OrderListItem }) {
  const { t } = useTranslation("orders", { keyPrefix: "modal.refund" });
  const { charges, isPartly } = chosenOf(item, useForm<{ itemIds: string[] }>().values.itemIds);
  return charges.length > 0 && isPartly && <span>{t("chargeShare")}</span>;
}

/** Two of four friends can't come, and somebody types what two tickets cost while all four are chosen. */
function AmountHint({ item }: { item: OrderListItem }) {
  const { t } = useTranslation("orders", { keyPrefix: "modal.refund" });
  const { itemIds, amount } = useForm<{ itemIds: string[]; amount: number | null }>().values;
  const isPart = !!amount && amount < refundableTotal(item, itemIds);
  const hasTickets = item.tickets.some(({ id }) => itemIds.includes(id));
  return t(isPart && hasTickets ? "staysValid" : "amountHint");
}

interface RefundAuthCodeModalProps extends OrderDialogProps {
  refundOrderHash: string;
  onCreated: () => void;
}

export function RefundAuthCodeModal({ order, refundOrderHash, onCreated, onClose }: RefundAuthCodeModalProps) {
  const { t } = useTranslation("orders", { keyPrefix: "modal" });
  const [problem, setProblem] = useState("");
  const request = useWrite({ write: (hash: string, attempt) => requestRefundAuthCode(order.eventId, hash, attempt) });

  function ask() {
    setProblem("");
    request(refundOrderHash).then(onCreated, (failure: unknown) => {
      claimFailure(failure);
      setProblem(t("refund.errorRequesting", { message: failureMessage(failure, t("unknownError")) }));
    });
  }

  return (
    <ConfirmModal
      isOpen
      title={t("refund.title")}
      confirmLabel={t("refund.getAuthCode")}
      isLoading={request.isPending}
      onConfirm={ask}
      onClose={onClose}
    >
      {problem ? (
        <Callout role="alert" iconName="error-circle">
          {problem}
        </Callout>
      ) : (
        <p>{t("refund.codeMessage", { orderId: order.orderId })}</p>
      )}
      <SafeHtml
        className="tw:mt-3 tw:text-sm tw:whitespace-pre-line"
        html={t("refund.helperMessage", { url: REFUNDS_URL, email: SUPPORT_EMAIL })}
      />
    </ConfirmModal>
  );
}
