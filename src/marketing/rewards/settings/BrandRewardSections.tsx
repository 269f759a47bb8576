/*
 * Shows the reward settings of a brand once they are loaded: the monthly budget for share cards,
 * the look of reward emails and their voice. One query supplies all three, and each section then
 * keeps its own draft and saves alone. The budget section is left out when the brand's settings
 * hold no share cards.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { MoneyField } from "@/kernel/form/MoneyField";
import { useFormat } from "@/kernel/format/useFormat";
import { RadioField } from "@/kit/form/fields";
import { LoadState } from "@/kit/status/LoadState";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { brandRewardsWalkthrough } from "@/kit/walkthrough/definitions/marketing";
import type { PrizeScope } from "../prize-scope";
import { EmailLookSection, EmailVoiceSection } from "./EmailSections";
import { brandSettingsQuery, type BrandShareCardSettings } from "./reward-settings";
import { RewardsSection, RewardsSections } from "./RewardsSection";
import { styleOptions } from "./style-options";

const { anchors } = brandRewardsWalkthrough;
/**
 * In minor units, like the budgets it stands in for, and used when the settings name no default.
 */
const BUILT_IN_BUDGET = 5000;

export function BrandRewardSections({ scope, brandName }: { scope: PrizeScope; brandName: string }) {
  // A brand passes the same look as its own and as the one in force, so without a look of its own
  // the section falls back to the built-in one.
  return (
    <LoadState of={useQuery(brandSettingsQuery(scope))}>
      {({ shareCards, emailBranding, emailVoice }) => (
        <RewardsSections>
          {shareCards && <ShareCardBudgetSection scope={scope} settings={shareCards} />}
          <EmailLookSection
            scope={scope}
            anchor={anchors.emailLook}
            own={emailBranding}
            inForce={emailBranding}
            fallbackName={brandName}
          />
          <EmailVoiceSection scope={scope} anchor={anchors.emailVoice} voices={emailVoice} />
        </RewardsSections>
      )}
    </LoadState>
  );
}

function ShareCardBudgetSection({ scope, settings }: { scope: PrizeScope; settings: BrandShareCardSettings }) {
  const { t } = useTranslation("prizes", { keyPrefix: "rewardsPage.shareCards" });
  const { t: say } = useTranslation();
  const format = useFormat();
  const { currency, spentThisMonthMinor: spent } = settings;
  const standard = settings.defaultBudgetMinor ?? BUILT_IN_BUDGET;
  // Null keeps the field empty when the brand has set no budget, so the standard amount appears in
  // the hint and isn't mistaken for the brand's choice.
  const monthlyBudgetMinor = settings.monthlyBudgetSet ? settings.monthlyBudgetMinor : null;
  // `??` lets a budget of 0 stand as a real choice instead of turning it into the standard.
  const budget = monthlyBudgetMinor ?? standard;
  const spending = t("spent", { spent: format.money(spent, currency), budget: format.money(budget, currency) });
  // The bar shows 25 for 1250 spent of 5000; a budget of 0 shows as full, which avoids dividing by
  // zero. The style becomes "" just when `defaultStyleSet` is exactly false, so settings that lack
  // the flag still show their `defaultStyle`.
  return (
    <RewardsSection
      scope={scope}
      title={t("title")}
      hint={t("drawHint")}
      anchor={anchors.shareCards}
      saved={{ monthlyBudgetMinor, defaultStyle: settings.defaultStyleSet === false ? "" : settings.defaultStyle }}
      toAttributes={(draft) => ({
        shareCardsMonthlyBudgetMinor: draft.monthlyBudgetMinor,
        shareCardsDefaultStyle: draft.defaultStyle,
      })}
    >
      <div className="tw:flex tw:flex-col tw:gap-1.5">
        <p className="tw:text-sm">{spending}</p>
        <ProgressBar value={budget ? (100 * spent) / budget : 100} ariaLabel={spending} hasDotAtZero={false} />
      </div>
      <MoneyField
        name="monthlyBudgetMinor"
        className="tw:max-w-80"
        label={t("budgetLabel")}
        hint={t("budgetHint", { amount: format.money(standard, currency) })}
        currency={currency}
      />
      <RadioField
        name="defaultStyle"
        label={t("defaultLookLabel")}
        options={styleOptions(t("noDefaultLook"), settings.availableStyles, say)}
      />
    </RewardsSection>
  );
}
