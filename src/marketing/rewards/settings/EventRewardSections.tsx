/*
 * Lays out the reward settings of one event, from the referral link and cash back to sharing and
 * emails. Values come from two sources: the event record gives the referral flag, the cash back
 * and the email look, while the reward settings give the rest. Sections marked `isOfEvent` are
 * saved through the event, and the two email sections through the rewards settings path. Each one
 * saves by itself, so a failure in one leaves the drafts of the others alone.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import type { Event } from "@/kernel/events/event";
import { ToggleField } from "@/kit/form/fields";
import { eventRewardsWalkthrough } from "@/kit/walkthrough/definitions/marketing";
import { useCashBackText } from "../../CashBackNotice";
import type { PrizeScope } from "../prize-scope";
import { CashBackSection } from "./CashBackSection";
import { EmailLookSection, EmailVoiceSection } from "./EmailSections";
import { readEmailLook, type RewardShareSettings } from "./reward-settings";
import { RewardsSection, RewardsSections } from "./RewardsSection";
import { SharingSection } from "./SharingSection";

const { anchors } = eventRewardsWalkthrough;

interface Props {
  event: Event;
  scope: PrizeScope;
  settings: RewardShareSettings;
}

export function EventRewardSections({ event, scope, settings }: Props) {
  const { t } = useTranslation("prizes", { keyPrefix: "rewardsPage" });
  // Asked when the referral link is turned off for an event that already has sales.
  const turningOff = {
    title: t("referralLink.confirmOffTitle"),
    message: t("referralLink.confirmOffBody"),
    confirmLabel: t("referralLink.confirmOffConfirm"),
    tone: "danger",
  } as const;
  // `useCashBackText` is a hook, so it has to run on every render here and can't move into the
  // `confirm` callback, which runs on saving.
  const turningOn = {
    title: t("referralLink.confirmOnTitle"),
    message: useCashBackText(event),
    confirmLabel: t("referralLink.confirmOnConfirm"),
  };

  // The stored flag is the opposite of the switch: `isOn` true is saved as `flagDisableReferral`
  // false, and both `saved` and `toAttributes` must keep that negation. Turning the link on asks
  // for confirmation every time; turning it off asks just when the event has sales, and otherwise
  // `confirm` returns undefined. For the email look, the event's own branding and its resolved
  // branding are read separately, so that an inherited look isn't taken for the event's own.
  return (
    <RewardsSections>
      <RewardsSection
        isOfEvent
        scope={scope}
        title={t("referralLink.title")}
        anchor={anchors.referralLink}
        saved={{ isOn: !event.flagDisableReferral }}
        toAttributes={({ isOn }) => ({ flagDisableReferral: !isOn })}
        confirm={({ isOn }) => (isOn ? turningOn : event.hasSales ? turningOff : undefined)}
      >
        <ToggleField name="isOn" label={t("referralLink.label")} hint={t("referralLink.hint")} />
      </RewardsSection>
      <CashBackSection event={event} scope={scope} anchor={anchors.cashBack} />
      <RewardsSection
        isOfEvent
        scope={scope}
        title={t("prizes.title")}
        anchor={anchors.prizes}
        saved={{ countIndirectForPrizes: settings.countIndirectForPrizes }}
        toAttributes={(draft) => draft}
      >
        <ToggleField name="countIndirectForPrizes" label={t("prizes.label")} hint={t("prizes.hint")} />
        <Link replace to={`/event/${event.id}/rewards?tab=prizes`} className="tw:link tw:self-start">
          {t("prizes.managePrizes")}
        </Link>
      </RewardsSection>
      <RewardsSection
        isOfEvent
        scope={scope}
        title={t("packs.title")}
        anchor={anchors.packs}
        saved={{ packsEnabled: settings.packsEnabled }}
        toAttributes={(draft) => draft}
      >
        <ToggleField name="packsEnabled" label={t("packs.label")} hint={t("packs.hint")} />
      </RewardsSection>
      <SharingSection scope={scope} settings={settings} anchor={anchors.sharing} />
      <EmailLookSection
        scope={scope}
        anchor={anchors.emailLook}
        own={readEmailLook(event.rewardsEmailBranding)}
        inForce={readEmailLook(event.rewardsEmailBrandingResolved)}
        fallbackName={event.owner?.displayName ?? ""}
      />
      <EmailVoiceSection scope={scope} anchor={anchors.emailVoice} voices={settings.emailVoice} />
    </RewardsSections>
  );
}
