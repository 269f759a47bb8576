/*
 * Sums up an applied template beside the questions: a line for each row, the number of tickets and
 * the expected takings. Prices and quantities arrive as text, where blank and "NaN" both mean that
 * there is no usable figure. The totals count such figures as 0, while the list shows what a row
 * still lacks.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import type { AppliedRow, AppliedTemplate } from "../templates/apply-template";
import { ROW_KINDS, type EventTemplate } from "../templates/template";
import { templateTitle } from "../templates/template-texts";
import { TemplateIcon } from "./TemplateCard";

interface Props {
  template: EventTemplate;
  applied: AppliedTemplate;
  /**
   * Takes both types because a row's price is text and the takings are a number.
   */
  formatPrice: (amount: string | number) => string;
}

/**
 * NaN has to become 0 before Math.max, which would pass it on and spoil the whole total. Negative
 * figures count as 0 too, so quantities of "100", "NaN" and "-5" add up to 100.
 */
const sum = (rows: AppliedRow[], figure: (row: AppliedRow) => number) =>
  rows.reduce((total, row) => total + Math.max(0, figure(row) || 0), 0);

const isFigure = (text: string) => text !== "" && text !== "NaN";

/**
 * Gives the last part of a translation key for the reason. The quantity comes first, so a table
 * that lacks both figures reports only that. Add-ons may leave the quantity blank; they then add
 * nothing to the takings.
 */
function lackOf({ kind, quantity, maxGuests }: AppliedRow) {
  if (kind !== "addons" && !isFigure(quantity)) return "quantity";
  return kind === "tables" && !maxGuests ? "guests" : undefined;
}

/** What the answers come to, as buyers will see it, and what a full house brings in. */
export function TemplateSummary({ template, applied, formatPrice }: Props) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const rows = ROW_KINDS.flatMap((kind) => applied[kind]);
  // Counts the ticket rows alone; seats at tables are not in it, though tables do count towards
  // the takings.
  const tickets = sum(applied.tickets, (row) => Number(row.quantity));
  // A deposit goes back to its buyer.
  const takings = sum(rows, (row) => (row.refundedUponCheckIn ? 0 : Number(row.price) * Number(row.quantity)));
  // Number("") is 0 as well, so a blank price would read as free. The list therefore checks for a
  // blank first and shows a dash.
  const priceOf = ({ price }: AppliedRow) => (Number(price) === 0 ? t("wizard.rows.free") : formatPrice(price));

  return (
    <SurfaceCard
      as="aside"
      aria-label={t("wizard.templateGallery.summary.title")}
      data-walkthrough="wizard-template-summary"
      className="tw:flex tw:flex-col tw:gap-4 tw:shadow-raised"
    >
      <div className="tw:flex tw:items-center tw:gap-3">
        <TemplateIcon template={template} />
        <div className="tw:min-w-0">
          <h2 className="tw:text-lg tw:font-semibold">{t("wizard.templateGallery.summary.title")}</h2>
          <p className="tw:truncate tw:text-sm tw:text-ink-soft">{templateTitle(template, t)}</p>
        </div>
      </div>
      <ul className="tw:flex tw:flex-col tw:gap-2">
        {rows.map((row) => {
          const lack = lackOf(row);
          return (
            <li key={row.key} className="tw:flex tw:items-baseline tw:gap-2 tw:tabular-nums">
              <span className="tw:truncate">{row.name || "…"}</span>
              <span className="tw:grow tw:text-sm tw:whitespace-nowrap tw:text-ink-faint">
                {lack ? (
                  <span className="tw:whitespace-normal tw:text-caution">{t(`wizard.tickets.reasons.${lack}`)}</span>
                ) : (
                  isFigure(row.quantity) && `× ${format.number(Number(row.quantity))}`
                )}
              </span>
              <span className="tw:font-medium">{row.price === "" ? "–" : priceOf(row)}</span>
            </li>
          );
        })}
      </ul>
      <dl className="tw:flex tw:justify-between tw:gap-3 tw:border-t tw:border-dashed tw:border-line-strong tw:pt-4">
        <Figure label={t("wizard.templateGallery.summary.tickets")} value={format.number(tickets)} />
        <Figure label={t("wizard.templateGallery.summary.takings")} value={formatPrice(takings)} />
      </dl>
    </SurfaceCard>
  );
}

const Figure = ({ label, value }: { label: string; value: string }) => (
  <div className="tw:min-w-0 tw:last:text-right">
    <dt className="tw:text-sm tw:font-normal tw:text-ink-soft">{label}</dt>
    <dd className="tw:text-xl tw:font-semibold tw:wrap-anywhere tw:tabular-nums">{value}</dd>
  </div>
);
