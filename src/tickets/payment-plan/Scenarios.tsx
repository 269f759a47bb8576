/*
 * Shows a finished preview: the order total, the table deposit if there is one, and a card for
 * each plan. Plans whose time has passed are left out at first and counted in a line with a button
 * that adds them. Amounts arrive in major units and pass through one helper that converts them for
 * the formatter.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { cn } from "@/kit/cn";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import type { Preview } from "./payment-plan-service";

interface Props {
  preview: Preview;
  currency: string;
  /**
   * Affects only the deposit's label, which names the percentage if there is one; the amount
   * itself comes from the preview.
   */
  depositPercent?: number | null;
}

/** The plans of those who buy sooner and later, the longest first. */
export function Scenarios({ preview, currency, depositPercent }: Props) {
  const { t } = useTranslation("events", { keyPrefix: "paymentPlanPreview" });
  const format = useFormat();
  // Only ever switched on, so past plans stay visible until the component is mounted anew.
  const [showsPast, setShowsPast] = useState(false);
  // With two decimals in the currency, 12.5 is handed to the formatter as 1250.
  const money = (amount: number) => format.money(decimalToMinor(amount, currency), currency);
  // A deposit of 0 still gets its row, since it is compared with null, whereas 0 due at check-in
  // adds no rows.
  const { orderTotal, tableDeposit, dueAtCheckIn, scenarios } = preview;
  const shown = scenarios.filter(({ isPast }) => showsPast || !isPast);
  // Of 5 plans with 2 past, 3 are shown and 2 hidden; after the click this is 0 and the line with
  // the button goes away. If all are past, that line appears together with the text for no plans.
  const hidden = scenarios.length - shown.length;

  // Cards are keyed by `instalmentCount`, so the plans of one preview must differ in it. The
  // actual total is added up in major units before it is converted: a plan total of 100 with 300
  // due at check-in shows 400.
  return (
    <>
      <DefinitionList layout="rows">
        <DefinitionItem label={t("orderTotal")}>{money(orderTotal)}</DefinitionItem>
        {tableDeposit !== null && (
          <DefinitionItem
            label={t(depositPercent ? "tableDepositWithPercent" : "tableDepositLabel", { percent: depositPercent })}
          >
            {money(tableDeposit)}
          </DefinitionItem>
        )}
      </DefinitionList>
      {hidden > 0 && (
        <p className="tw:flex tw:items-center tw:justify-between tw:gap-2 tw:text-sm tw:text-ink-soft">
          {t("hiddenScenarios", { count: hidden })}
          <Button variant="tertiary" size="xs" onClick={() => setShowsPast(true)}>
            {t("show")}
          </Button>
        </p>
      )}
      {shown.length === 0 && <p className="tw:text-sm tw:text-ink-soft">{t("noScenarios")}</p>}
      <ul className="tw:grid tw:gap-3 tw:empty:hidden tw:sm:grid-cols-2">
        {shown.map((plan) => (
          <li
            key={plan.instalmentCount}
            className={cn(
              "tw:flex tw:flex-col tw:gap-2 tw:rounded-control tw:border tw:p-3",
              plan.isToday ? "tw:border-accent" : "tw:border-line",
            )}
          >
            <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
              <h3 className="tw:font-semibold">{t("installments", { count: plan.instalmentCount })}</h3>
              {plan.isToday && <Badge variant="orin" text={t("today")} />}
              {plan.isBelowMinimum && <Badge variant="pending" text={t("belowStripeMinimum")} />}
              <span className="tw:ml-auto tw:text-sm tw:text-ink-soft">
                {plan.isUnreachable ? t("notReachable") : t("until", { date: format.day(plan.until) })}
              </span>
            </div>
            <DefinitionList layout="rows">
              <DefinitionItem label={t("downPayment")}>{money(plan.downPayment)}</DefinitionItem>
              {plan.instalments.map(({ count, amount }) => (
                <DefinitionItem key={amount} label={t("xInstallment", { count })}>
                  {money(amount)}
                </DefinitionItem>
              ))}
              <DefinitionItem label={t(tableDeposit === null ? "total" : "depositTotal")}>
                <strong>{money(plan.total)}</strong>
              </DefinitionItem>
              {!!dueAtCheckIn && (
                <>
                  <DefinitionItem label={t("dueAtCheckIn")}>{money(dueAtCheckIn)}</DefinitionItem>
                  <DefinitionItem label={t("actualTotal")}>{money(plan.total + dueAtCheckIn)}</DefinitionItem>
                </>
              )}
            </DefinitionList>
          </li>
        ))}
      </ul>
    </>
  );
}
