/*
 * Lays out one statement: whose it is and where it stands, then its sums, then a timeline of the
 * payments made against it. Without an organiser it names the promoter and the approver; with one
 * it names the organiser, words the commission as the reader's own and leaves the approver out.
 * The sums all go through one formatter bound to the statement's currency. The status badge reads
 * the last payment, so it depends on their order.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Timeline, TimelineItem, type TimelineTone } from "@/kit/display/Timeline";
import { Part } from "@/kit/layout/Part";
import { NotedCell } from "@/kit/table/NotedCell";
import { formatCommissionMoney, formatCommissionPercent } from "../commission/describe-commission";
import { StatementStatusBadge, useActorName } from "./statement-blocks";
import type { CommissionStatement } from "./statement-records";

/**
 * A state found here gets a tone and a title of its own; any other gets no tone and the title
 * payment.other. A new entry therefore needs a payment text under the same key.
 */
const PAYMENT_TONES: Partial<Record<string, TimelineTone>> = { paid: "success", failed: "danger" };

export function StatementSummary({ statement, organiser }: { statement: CommissionStatement; organiser?: string }) {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "statements.summary" });
  const format = useFormat();
  const nameOf = useActorName();
  // CommissionStatement has sorted the payments by attempt, so payments.at(-1) is the latest, or
  // undefined while there is none. A totalMinor of null isn't zero: an open statement then says
  // that the total comes later, and one in another status leaves the row out, while a total of 0
  // is shown as a sum.
  const { status, person, period, invoice, payments, approvedAt, approvedBy, totalMinor } = statement;
  // Payments carry no currency of their own, so they use the statement's. One without an amount
  // falls back to the total, then to the commission: null with a total of 1200 and a commission of
  // 1000 shows 1200.
  const money = (minor: number) => formatCommissionMoney(minor, statement.currency, statement.exponent);
  // The final tax wins over the preview. The label below checks statement.tax again, to say which
  // of the two is shown.
  const tax = statement.tax ?? statement.taxPreview;
  const approver = !organiser && approvedBy && nameOf(approvedBy);

  return (
    <div data-walkthrough="commission-statement-summary" className="tw:flex tw:flex-col tw:gap-5">
      <DefinitionList>
        <DefinitionItem label={t(organiser ? "organiser" : "promoter")} className="tw:col-span-full">
          {organiser ?? (
            <NotedCell notes={person?.name && person.email}>{person?.name || person?.email || "—"}</NotedCell>
          )}
        </DefinitionItem>
        <DefinitionItem label={t("status")}>
          <StatementStatusBadge status={status} payoutState={payments.at(-1)?.state} />
        </DefinitionItem>
        <DefinitionItem label={t("period")}>{format.dayRange(period.from, period.to)}</DefinitionItem>
        {approvedAt && (
          <DefinitionItem label={t("approved")}>
            <NotedCell notes={approver}>{format.day(approvedAt)}</NotedCell>
          </DefinitionItem>
        )}
        {invoice && (
          <DefinitionItem label={t("invoice")}>
            <NotedCell notes={format.day(invoice.issuedOn, { fallback: "" })}>{invoice.number || "—"}</NotedCell>
          </DefinitionItem>
        )}
      </DefinitionList>
      <DefinitionList layout="rows" className="tw:rounded-card tw:bg-sunken tw:px-4 tw:py-2 tw:tabular-nums">
        <DefinitionItem label={t(organiser ? "myCommission" : "commission")}>
          {money(statement.commissionMinor)}
        </DefinitionItem>
        {tax && (
          <DefinitionItem label={t(statement.tax ? "tax" : "taxPreview", { rate: formatCommissionPercent(tax.rate) })}>
            {money(tax.amountMinor)}
          </DefinitionItem>
        )}
        {(totalMinor !== null || status === "open") && (
          <DefinitionItem label={t("total")}>
            {totalMinor === null ? t("totalLater") : <strong className="tw:font-semibold">{money(totalMinor)}</strong>}
          </DefinitionItem>
        )}
      </DefinitionList>
      {payments.length > 0 && (
        <Part title={t("payments")}>
          <Timeline>
            {payments.map(({ id, state, amountMinor, display, reference, paidOn, createdAt, failure }) => (
              <TimelineItem
                key={id}
                spacing="compact"
                tone={PAYMENT_TONES[state]}
                title={t(`payment.${PAYMENT_TONES[state] ? state : "other"}`, {
                  amount: money(amountMinor ?? totalMinor ?? statement.commissionMinor),
                })}
                timestamp={format.day(paidOn || createdAt, { fallback: "" })}
                meta={[display, reference].filter(Boolean).join(" · ")}
              >
                {failure?.text}
              </TimelineItem>
            ))}
          </Timeline>
        </Part>
      )}
    </div>
  );
}
