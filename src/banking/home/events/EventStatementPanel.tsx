/*
 * Sets out an event's sales, deductions, earnings and payments, with one block for each currency
 * in the statement. The figures are shown as they arrive: nothing is summed or converted here,
 * only the sign of deductions is turned. Where the money is collected decides the opening text and
 * the wording of one of the notes below.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { vaultEventMoneyWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { formatBankingMoney, type Money } from "../../money/amounts";
import type { EventStatement } from "./event-money";

const PROCESSING_FEES = "processing_fees_on_provider_statement";
/**
 * Works as both a filter and an order. A code in the statement that isn't listed here is not
 * shown, and the listed ones appear in this order whatever order they arrive in. A new code needs
 * an entry here as well as a translation.
 */
const NOTES = ["booking_fees_not_included", PROCESSING_FEES];

/**
 * Turns the sign for display, so a refund of 500 reads as -500. The copy leaves the statement's
 * own object untouched, and null goes on to the formatter as null.
 */
const deducted = (money: Money | null) => formatBankingMoney(money && { ...money, amount: -money.amount });

/**
 * The currency heading appears only when there are several blocks to tell apart, and the charges
 * line only when its amount is neither missing nor zero. Discounts and refunds keep their lines in
 * either case.
 */
export function EventStatementPanel({ statement: { event, currencies, notes, asOf } }: { statement: EventStatement }) {
  const { t } = useTranslation("vault");
  const format = useFormat();
  // Any collection value other than vault counts as collected elsewhere.
  const isInVault = event.collection === "vault";
  // The caller puts statement. in front of the result. Outside the vault, the processing fees code
  // leads to statement.notesOther.processing_fees_not_included; other codes keep statement.notes
  // plus the code.
  const noteKey = (code: string) =>
    code === PROCESSING_FEES && !isInVault ? "notesOther.processing_fees_not_included" : `notes.${code}`;
  return (
    <Card
      title={t("statement.title")}
      data-walkthrough={vaultEventMoneyWalkthrough.anchors.statement}
      contentClassName="tw:flex tw:flex-col tw:gap-4 tw:text-sm"
    >
      <div>
        <h3 className="tw:text-sm tw:font-semibold">{t("statement.whereMoneyGoes")}</h3>
        <p className="tw:text-ink-soft">{t(isInVault ? "collection.vault" : "collection.other")}</p>
      </div>
      {currencies.length === 0 && (
        <EmptyState iconName="tickets" title={t("statement.emptyTitle")} description={t("statement.emptyBody")} />
      )}
      {currencies.map((each) => (
        <div key={each.currency}>
          {currencies.length > 1 && <h3 className="tw:mb-1 tw:text-sm tw:font-semibold">{each.currency}</h3>}
          <DefinitionList layout="rows">
            <DefinitionItem label={t("statement.lines.tickets")}>{format.number(each.ticketsSold)}</DefinitionItem>
            <DefinitionItem label={t("statement.lines.sales")}>{formatBankingMoney(each.sales)}</DefinitionItem>
            {!!each.charges?.amount && (
              <DefinitionItem label={t("statement.lines.charges")}>{formatBankingMoney(each.charges)}</DefinitionItem>
            )}
            <DefinitionItem label={t("statement.lines.discounts")}>{deducted(each.discounts)}</DefinitionItem>
            <DefinitionItem label={t("statement.lines.refunds")}>{deducted(each.refunds)}</DefinitionItem>
            <DefinitionItem label={<strong className="tw:text-ink">{t("statement.lines.earned")}</strong>}>
              <strong>{formatBankingMoney(each.earned)}</strong>
            </DefinitionItem>
            <DefinitionItem label={t("statement.lines.paidOut")}>{formatBankingMoney(each.paidOut)}</DefinitionItem>
            <DefinitionItem label={t("statement.lines.spent")}>{formatBankingMoney(each.spent)}</DefinitionItem>
          </DefinitionList>
        </div>
      ))}
      <div className="tw:flex tw:flex-col tw:gap-1 tw:text-xs tw:text-ink-soft">
        {NOTES.filter((code) => notes.includes(code)).map((code) => (
          <span key={code} role="note">
            {t(`statement.${noteKey(code)}`)}
          </span>
        ))}
        {asOf && <span>{t("statement.asOf", { date: format.moment(asOf) })}</span>}
      </div>
    </Card>
  );
}
