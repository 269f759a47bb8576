/*
 * Draws the summary of an action as a labelled section: its kind as the heading, then a row for
 * each detail that is present, in a fixed order. It keeps no state and shows what it is given.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import type { ScaActionSummary } from "../sca-summary";

export function ScaActionSummaryPanel({ summary }: { summary: ScaActionSummary }) {
  const { t } = useTranslation("vaultSca");
  const format = useFormat();
  // These keys are also the last part of the labels' translation keys, so a new row needs a
  // `summary.` text of the same name. Missing values and an empty list of amounts drop out, while
  // a count of 0 stays.
  const rows = Object.entries({
    amount: !!summary.amounts?.length && format.moneyList(summary.amounts),
    toCurrency: summary.toCurrency,
    payee: summary.payeeName,
    card: summary.cardName,
    paymentCount: summary.paymentCount,
    cardCount: summary.cardCount,
  }).filter(([, value]) => value || value === 0);

  return (
    <section aria-label={t("summary.heading")} className="tw:rounded-control tw:bg-sunken tw:px-4 tw:py-3">
      <p className="tw:text-sm tw:text-ink-soft">{t("summary.heading")}</p>
      <h3 className="tw:text-base tw:font-semibold">{t(`kinds.${summary.kind}`)}</h3>
      {rows.length > 0 && (
        <DefinitionList layout="rows" className="tw:mt-1 tw:[&_dd]:font-semibold">
          {rows.map(([name, value]) => (
            <DefinitionItem key={name} label={t(`summary.${name}`)}>
              {value}
            </DefinitionItem>
          ))}
        </DefinitionList>
      )}
      <p className="tw:mt-1 tw:text-sm tw:text-ink-soft">{t("summary.check")}</p>
    </section>
  );
}
