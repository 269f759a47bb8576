import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { cn } from "@/kit/cn";
import type { DataTableColumn } from "@/kit/table/column";
import { NotedCell } from "@/kit/table/NotedCell";
import { formatCommissionMoney } from "../describe-commission";
import type { PromoterPayee } from "./payees";

const BANK_STATES = ["none", "waiting", "approved", "rejected", "not_needed"];

const moneyOf = ({ currency, exponent }: PromoterPayee, minor: number) =>
  formatCommissionMoney(minor, currency, exponent);

/** The sums stand in the order in which money passes through them. */
export function usePayeeColumns(onOpenStatement: (statementId: string) => void): DataTableColumn<PromoterPayee>[] {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "payouts.people" });
  const format = useFormat();

  const sum = (
    key: "waiting" | "ready" | "open" | "payable" | "paid",
    below?: (payee: PromoterPayee) => string | false | null,
  ): DataTableColumn<PromoterPayee> => ({
    key,
    title: t(key),
    align: "right",
    sortable: true,
    isMobileSummary: key === "ready",
    render(payee) {
      const minor = payee[`${key}Minor`];
      const amount = moneyOf(payee, minor);
      const statement = key === "open" && payee.openStatement;
      return (
        <NotedCell notes={below?.(payee)}>
          {statement ? (
            <button
              type="button"
              className="tw:link tw:touch-area tw:tabular-nums"
              aria-label={t("openStatement", { name: payee.name || payee.email, amount })}
              onClick={() => onOpenStatement(statement.id)}
            >
              {amount}
            </button>
          ) : (
            <span className={cn("tw:tabular-nums", !minor && "tw:text-ink-faint", minor < 0 && "tw:text-danger")}>
              {amount}
            </span>
          )}
        </NotedCell>
      );
    },
  });
  const aside = (key: "inPayment" | "writtenOff", payee: PromoterPayee) =>
    payee[`${key}Minor`] !== 0 && t(key, { amount: moneyOf(payee, payee[`${key}Minor`]) });

  return [
    {
      key: "name",
      title: t("promoter"),
      width: "minmax(180px, 2.2fr)",
      sortable: true,
      render: ({ name, email, fromMergedAccount }) => (
        <NotedCell notes={[name && email, fromMergedAccount && t("merged")]}>{name || email || "—"}</NotedCell>
      ),
    },
    sum("waiting"),
    { ...sum("ready"), renderMobile: (payee) => t("readyAmount", { amount: moneyOf(payee, payee.readyMinor) }) },
    sum("open"),
    sum("payable", (payee) => aside("inPayment", payee)),
    sum("paid", (payee) => aside("writtenOff", payee) || format.day(payee.lastPaidAt, { fallback: "" })),
    {
      key: "details",
      title: t("details"),
      width: "minmax(190px, 1.7fr)",
      className: "tw:sm:pl-6",
      headerClassName: "tw:sm:pl-6",
      render: ({ billingDetails, bankDetails: { status, display } }) => (
        <NotedCell notes={billingDetails === "missing" ? t("billingMissing") : display}>
          {t(`bank.${BANK_STATES.includes(status) ? status : "other"}`)}
        </NotedCell>
      ),
    },
  ];
}
