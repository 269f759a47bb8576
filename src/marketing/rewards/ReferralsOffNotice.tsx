/*
 * Warns that referrals are off when the open event's flag says so, and otherwise shows no notice.
 */
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { Callout } from "@/kit/status/Callout";

export function ReferralsOffNotice() {
  const { t } = useTranslation("prizes");
  return useOpenEvent().flagDisableReferral && <Callout iconName="warning">{t("panel.referralsOff")}</Callout>;
}
