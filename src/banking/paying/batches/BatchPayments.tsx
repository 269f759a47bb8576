/*
 * Lists the payments of a batch and warns of likely duplicates. `BatchPayments` decides from the
 * payments themselves what to show: while none has a `status` it puts the `PaidTwice` warnings
 * above the table, and once one has, it drops the warnings and adds a status column. A payment is
 * known on screen by its place in the list plus one, so the numbers in warnings, rows and refusals
 * agree only while the order of `payments` stays the same.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useFormat } from "@/kernel/format/useFormat";
import { Callout } from "@/kit/status/Callout";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { formatBankingMoney } from "../../money/amounts";
import { accountEnding, usePaidRecipient } from "../../recipients/beneficiary";
import type { PayoutItem } from "../payout-batch";
import { purposeLabel, recipientLabel } from "../payment-rules";
import { PayoutItemStatusBadge } from "../status-badges";
import { isAmong, paymentKey, settledTransfersQuery } from "../transfers/transfer-service";

/**
 * Keeps what `PayoutItem` requires except `status`, `transferId` and `failure`, which become
 * optional, so that payments without a state and those of a prepared batch fit the same
 * components.
 */
type Payment = Omit<PayoutItem, "status" | "transferId" | "failure"> & Partial<PayoutItem>;

/**
 * Without `payFromCurrency` the answer is false. With it set to EUR, a payment in USD gives true
 * and one in EUR gives false; missing `money` also gives true, as its currency is then undefined.
 */
export const converts = ({ payFromCurrency, money }: Payment): boolean =>
  !!payFromCurrency && payFromCurrency !== money?.currency;

interface NumberedRecipientProps {
  payment: Payment;
  index: number;
  note?: string;
}

/** A refusal names a payment by its number. */
export function NumberedRecipient({ payment, index, note }: NumberedRecipientProps) {
  const { t } = useTranslation("vaultPayments", { keyPrefix: "builder" });
  const { name, bankHint } = usePaidRecipient(useOpenBrand().id, payment);
  return (
    <NotedCell notes={[t("rowHeading", { number: index + 1 }), accountEnding(bankHint), note]}>
      {recipientLabel(name)}
    </NotedCell>
  );
}

interface Props {
  payments: readonly Payment[];
  eventId?: string | null;
}

/**
 * Warns of payments that say the same as another, as where a spreadsheet has a row twice or still has last week's. Two of
 * one batch may differ in their amounts, as where a row was read again with the right one.
 */
export function PaidTwice({ payments, eventId }: Props) {
  const { t } = useTranslation("vaultPayments");
  const format = useFormat();
  const sent = useQuery(settledTransfersQuery(useOpenBrand().id)).data;
  const keys = payments.map((payment) => paymentKey(payment));
  // The first of several equal keys is not marked, just the later ones: keys a, b, a give false,
  // false, true, so the warning names payment 3.
  const again = {
    repeated: keys.map((key, place) => keys.indexOf(key) < place),
    sentBefore: payments.map((payment) => isAmong(sent, { ...payment, eventId }, payment.money)),
  };
  // The names `repeated` and `sentBefore` are also the ends of translation keys, so renaming one
  // here loses its text.
  return Object.entries(again).map(([text, are]) => {
    // Payments without a `beneficiaryId` are left out, so rows with no recipient yet raise no
    // warning however alike they are.
    const numbers = payments.flatMap(({ beneficiaryId }, place) => (beneficiaryId && are[place] ? place + 1 : []));
    if (!numbers.length) return null;
    const named = format.and(numbers.map((number) => t("builder.rowHeading", { number })));
    return (
      <Callout key={text} iconName="warning">
        {t(`review.${text}`, { payments: named })}
      </Callout>
    );
  });
}

/** The payments of a batch, with their states once it is prepared. */
export function BatchPayments({ payments, eventId }: Props) {
  const { t } = useTranslation("vaultPayments");
  // One payment with a state is enough; the others then pass an empty status to their badge.
  const hasStates = payments.some(({ status }) => status);
  // `false` marks a column to leave out and is filtered away before the table gets the list.
  const columns: (DataTableColumn<Payment> | false)[] = [
    {
      key: "recipient",
      title: t("builder.field.recipient"),
      width: "minmax(160px, 2fr)",
      isMobileSummary: true,
      render: (payment, index) => <NumberedRecipient {...{ payment, index }} />,
    },
    {
      key: "reference",
      title: t("builder.field.reference"),
      width: "minmax(140px, 2fr)",
      render: ({ reference, purpose, description }) => (
        <NotedCell notes={[purposeLabel(purpose), description]}>{reference || "—"}</NotedCell>
      ),
    },
    hasStates && {
      key: "status",
      title: t("list.column.status"),
      width: "minmax(140px, 2fr)",
      isMobileSummary: true,
      render: ({ status = "", failure }) => (
        <NotedCell notes={[failure?.message]}>
          <PayoutItemStatusBadge status={status} />
        </NotedCell>
      ),
    },
    {
      key: "money",
      title: t("builder.field.amount"),
      width: "minmax(140px, 2fr)",
      align: "right",
      isMobileSummary: true,
      render: (payment) => (
        <NotedCell notes={[converts(payment) && t("review.payFrom", { currency: payment.payFromCurrency })]}>
          {formatBankingMoney(payment.money)}
        </NotedCell>
      ),
    },
  ];
  return (
    <>
      {!hasStates && <PaidTwice {...{ payments, eventId }} />}
      <DataTable
        aria-label={t("review.paymentsLabel")}
        variant="embedded"
        columns={columns.filter((column) => !!column)}
        data={payments}
        getRowId={(_, place) => place}
      />
    </>
  );
}
