import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Callout } from "@/kit/status/Callout";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { formatBankingMoney } from "../../money/amounts";
import type { PayoutItem } from "../payout-batch";
import { accountEnding, purposeLabel, recipientLabel } from "../payment-rules";
import { PayoutItemStatusBadge } from "../status-badges";

type Payment = Omit<PayoutItem, "status" | "transferId" | "failure"> & Partial<PayoutItem>;

export const converts = ({ payFromCurrency, money }: Payment): boolean =>
  !!payFromCurrency && payFromCurrency !== money?.currency;

interface NumberedRecipientProps extends Pick<Payment, "recipient"> {
  index: number;
  note?: string;
}

/** A refusal names a payment by its number. */
export function NumberedRecipient({ recipient: { name, bankHint }, index, note }: NumberedRecipientProps) {
  const { t } = useTranslation("vaultPayments", { keyPrefix: "builder" });
  return (
    <NotedCell notes={[t("rowHeading", { number: index + 1 }), accountEnding(bankHint), note]}>
      {recipientLabel(name)}
    </NotedCell>
  );
}

/** The numbers of those that say the same as one above, as where a spreadsheet has a row twice. */
const repeatedIn = (payments: readonly Payment[]): number[] =>
  payments.flatMap(({ beneficiaryId, reference, money }, place) => {
    const first = payments.findIndex(
      (each) =>
        each.beneficiaryId === beneficiaryId && each.reference === reference && each.money?.amount === money?.amount,
    );
    return beneficiaryId && first < place ? place + 1 : [];
  });

/** The payments of a batch, with their states once it is prepared. */
export function BatchPayments({ payments }: { payments: readonly Payment[] }) {
  const { t } = useTranslation("vaultPayments");
  const format = useFormat();
  const repeated = payments.some(({ status }) => status) ? [] : repeatedIn(payments);
  const columns: (DataTableColumn<Payment> | false)[] = [
    {
      key: "recipient",
      title: t("builder.field.recipient"),
      width: "minmax(160px, 2fr)",
      isMobileSummary: true,
      render: ({ recipient }, index) => <NumberedRecipient {...{ recipient, index }} />,
    },
    {
      key: "reference",
      title: t("builder.field.reference"),
      width: "minmax(140px, 2fr)",
      render: ({ reference, purpose, description }) => (
        <NotedCell notes={[purposeLabel(purpose), description]}>{reference || "—"}</NotedCell>
      ),
    },
    payments.some(({ status }) => status) && {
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
      {repeated.length > 0 && (
        <Callout iconName="warning">
          {t("review.repeated", {
            payments: format.and(repeated.map((number) => t("builder.rowHeading", { number }))),
          })}
        </Callout>
      )}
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
