/*
 * Shows how a campaign's budget is shared among ad networks, warns about shares below a network's
 * floor, and lets the weights be edited. `computeBudgetSplit` gives the rows, from which both the
 * bar and the warnings are drawn, so the two agree. The fields write to the surrounding form, and
 * the view draws whatever `split` its parent passes. Two hooks turn a campaign's budget and end
 * into text.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { SplitBar } from "@/kit/charts/SplitBar";
import { NumberField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import { CollapsibleSection } from "@/kit/layout/CollapsibleSection";
import { Callout } from "@/kit/status/Callout";
import { labelled } from "@/kit/values/labelled";
import { sentences } from "@/kit/values/sentences";
import type { AdsCampaign } from "./ads-records";
import { computeBudgetSplit, type BudgetSplit } from "./budget";

/**
 * Gives a function and not a text, so one call of the hook can serve many amounts, as in the rows
 * of `BudgetSplitView`.
 */
export function useBudgetText() {
  const { t } = useTranslation("ads");
  const format = useFormat();
  return ({ budgetCents, budgetMode, currency }: Pick<AdsCampaign, "budgetCents" | "budgetMode" | "currency">) => {
    const amount = format.money(budgetCents, currency);
    // A daily budget is wrapped in the per-day text, while any other mode gives the bare amount. A
    // null budget is never called daily, as there is no amount to name.
    return budgetMode === "daily" && budgetCents !== null ? t("budget.perDay", { amount }) : amount;
  };
}

/** When a campaign stops spending by itself, for those that spend or soon will. */
export function useEndText() {
  const { t } = useTranslation("ads", { keyPrefix: "builder" });
  const format = useFormat();
  // Gives false, not a text, for a budget of null or zero and for any status but active or
  // scheduled. Without an end date it says that the end is open.
  return ({ status, budgetCents, endsAt }: AdsCampaign) =>
    !!budgetCents &&
    (status === "active" || status === "scheduled") &&
    labelled(t("endsAt"), endsAt ? format.day(endsAt) : t("endsOpen"));
}

interface Props {
  /**
   * Besides feeding the calculation, it supplies the currency and budget mode for the amounts.
   */
  split: BudgetSplit;
  getNetworkLabel: (network: string) => string;
}

export function BudgetSplitView({ split, getNetworkLabel }: Props) {
  const { t } = useTranslation("ads", { keyPrefix: "budget" });
  const format = useFormat();
  const budgetText = useBudgetText();
  const rows = computeBudgetSplit(split);
  // The share replaces the whole budget, but mode and currency stay those of the split, so each
  // share of a daily budget also reads as per day.
  const segments = rows.map(({ network, weight, amountCents, belowFloor }) => ({
    id: network,
    label: getNetworkLabel(network),
    amountLabel: budgetText({ ...split, budgetCents: amountCents }),
    weight,
    belowFloor,
  }));
  // `floorCents` is formatted in US dollars and `ownFloorCents` in the split's currency. The
  // second sentence is left out when that currency is USD, as it would repeat the first.
  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      <SplitBar ariaLabel={t("splitAria")} segments={segments} />
      {rows
        .filter(({ belowFloor }) => belowFloor)
        .map(({ network, floorCents, ownFloorCents }) => (
          <Callout key={network} role="alert" iconName="warning">
            <p>
              {sentences(
                t("belowFloor", { network: getNetworkLabel(network), floor: format.money(floorCents, "USD") }),
                split.currency !== "USD" &&
                  t("floorInCurrency", { floor: format.money(ownFloorCents, split.currency) }),
              )}
            </p>
          </Callout>
        ))}
    </div>
  );
}

/** The split with its fields, in a form that holds `weights`. */
export function BudgetSplitFields({ isOpenAtFirst = false, ...view }: Props & { isOpenAtFirst?: boolean }) {
  const { t } = useTranslation("ads", { keyPrefix: "budget" });
  const { values, set } = useForm<{ weights: Record<string, number | null> }>();
  // With a single network there is nothing to divide, so the weight fields appear only from two
  // networks on.
  return (
    <>
      <BudgetSplitView {...view} />
      {view.split.networks.length > 1 && (
        <CollapsibleSection title={t("advancedSplit")} defaultOpen={isOpenAtFirst}>
          <p className="tw:mb-3 tw:text-sm tw:text-ink-soft">{t("advancedHint")}</p>
          <div className="tw:grid tw:grid-cols-2 tw:gap-3 tw:sm:grid-cols-3">
            {view.split.networks.map((key) => {
              const network = view.getNetworkLabel(key);
              const label = t("weightAria", { network });
              // Whatever is below 1 counts as 1, so it needs no error, and becomes that.
              return (
                <NumberField
                  key={key}
                  name={`weights.${key}`}
                  label={network}
                  aria-label={label}
                  min={-Infinity}
                  max={1000}
                  placeholder="1"
                  onBlur={() => {
                    // An empty field counts as 0 and becomes 1, as do 0.5 and -3, while 1 and 250
                    // stay. The negated comparison also catches NaN, which `< 1` would let
                    // through. It waits for blur so that a half-typed number isn't replaced.
                    if (!((values.weights[key] ?? 0) >= 1)) set(`weights.${key}`, 1);
                  }}
                />
              );
            })}
          </div>
        </CollapsibleSection>
      )}
    </>
  );
}
