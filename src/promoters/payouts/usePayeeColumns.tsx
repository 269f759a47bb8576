/*
 * Builds the column definitions for a table of payees, one row per payee. Five money columns come
 * from one shared builder, `sum`, while the name and details columns are written out by hand. Each
 * amount is read from the row's field named after the column key and formatted in that payee's own
 * currency and exponent. Only an open sum that isn't zero turns into a control: it either hands a
 * statement id to the caller or links to a filtered list of statements.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useFormat } from "@/kernel/format/useFormat";
import { cn } from "@/kit/cn";
import type { DataTableColumn } from "@/kit/table/column";
import { NotedCell } from "@/kit/table/NotedCell";
import { labelled } from "@/kit/values/labelled";
import { commissionAddress } from "../commission-paths";
import { formatCommissionMoney } from "../commission/describe-commission";
import { useTeamTenant } from "../commission/useTeamTenant";
import type { PromoterPayee } from "./payees";

/** In the order in which money passes through them. */
const SUMS = ["waiting", "ready", "open", "payable", "paid"] as const;
/**
 * The bank states that have a text of their own. A status outside this list is shown with the text
 * for "other", so that no translation key is built from an unknown word.
 */
const BANK_STATES = ["none", "waiting", "approved", "rejected", "not_needed"];

const moneyOf = ({ currency, exponent }: PromoterPayee, minor: number) =>
  formatCommissionMoney(minor, currency, exponent);

export function usePayeeColumns(onOpenStatement: (statementId: string) => void): DataTableColumn<PromoterPayee>[] {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "payouts.people" });
  const format = useFormat();
  const brand = useTeamTenant();
  const addressOf = (view: string) => commissionAddress(brand, "payouts", view);

  function openSumOf(payee: PromoterPayee, amount: string) {
    const { openStatement: statement, openMinor } = payee;
    const name = payee.name || payee.email;
    // When the open sum equals the statement's total or its commission, that one statement
    // accounts for it and is opened directly. With 5000 open and a statement of 5950 in total and
    // 5000 in commission, this branch is taken; with 8000 open, the link to the list is.
    if (statement && [statement.totalMinor, statement.commissionMinor].includes(openMinor))
      return (
        <button
          type="button"
          className="tw:link tw:touch-area tw:tabular-nums"
          aria-label={t("openStatement", { name, amount })}
          onClick={() => onOpenStatement(statement.id)}
        >
          {amount}
        </button>
      );
    // The name stands in for a missing email. URLSearchParams encodes both, so a plus sign in an
    // address reaches the list intact.
    const search = new URLSearchParams({ status: "open", search: payee.email || name });
    return (
      <Link
        to={`${addressOf("statements")}?${search}`}
        className="tw:link tw:touch-area tw:tabular-nums"
        aria-label={t("openStatements", { name, amount })}
      >
        {amount}
      </Link>
    );
  }

  const sum = (
    key: (typeof SUMS)[number],
    below?: (payee: PromoterPayee) => string | false | null,
  ): DataTableColumn<PromoterPayee> => ({
    key,
    title: t(key),
    align: "right",
    sortable: true,
    render(payee) {
      const minor = payee[`${key}Minor`];
      const amount = moneyOf(payee, minor);
      return (
        <NotedCell notes={below?.(payee)}>
          {key === "open" && minor ? (
            openSumOf(payee, amount)
          ) : (
            <span className={cn("tw:tabular-nums", !minor && "tw:text-ink-faint", minor < 0 && "tw:text-danger")}>
              {amount}
            </span>
          )}
        </NotedCell>
      );
    },
  });
  // Gives false for a zero amount, which lets the paid column fall through to the day of the last
  // payment.
  const aside = (key: "inPayment" | "writtenOff", payee: PromoterPayee) =>
    payee[`${key}Minor`] !== 0 && t(key, { amount: moneyOf(payee, payee[`${key}Minor`]) });

  return [
    {
      key: "name",
      title: t("promoter"),
      width: "minmax(180px, 2.2fr)",
      sortable: true,
      // The email is a note only beside a name; without a name it is already the cell's main text.
      render: ({ name, email, fromMergedAccount }) => (
        <NotedCell notes={[name && email, fromMergedAccount && t("merged")]}>{name || email || "—"}</NotedCell>
      ),
    },
    sum("waiting"),
    {
      ...sum("ready"),
      isMobileSummary: true,
      // Sums of zero are left out. With 1200 ready, 500 paid and the rest zero, two parts are
      // joined; with all at zero, the ready sum alone is shown, so the summary is never blank.
      renderMobile(payee) {
        const owed = SUMS.filter((key) => payee[`${key}Minor`]);
        const shown = owed.length ? owed : (["ready"] as const);
        return shown.map((key) => labelled(t(key), moneyOf(payee, payee[`${key}Minor`]))).join(" · ");
      },
    },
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
          {status === "waiting" ? (
            <Link to={addressOf("bank-details")} className="tw:link">
              {t("bank.waiting")}
            </Link>
          ) : (
            t(`bank.${BANK_STATES.includes(status) ? status : "other"}`)
          )}
        </NotedCell>
      ),
    },
  ];
}
