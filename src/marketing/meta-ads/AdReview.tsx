/*
 * Lists an ad's main values for a last look before publishing. It reads the attributes built for
 * the server and not the form's draft, so the user confirms the values that are sent.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { EventPageNotice } from "../ads/EventPageNotice";
import { OBJECTIVES, type AdAttributes } from "./meta-ad";

/** What is about to be published, and what it may cost. */
export function AdReview({ eventId, user, campaign, adSet, adCreative }: AdAttributes) {
  const { t } = useTranslation("marketing", { keyPrefix: "ads" });
  const format = useFormat();
  const { name: headline, message } = adCreative.object_story_spec.link_data;
  // Each key is also the translation key of its label, and the order here is the order on screen.
  // Without interests the audience shows a dash. Under automatic bidding bid_amount is null, so a
  // word takes its place.
  const rows = {
    account: user.accountName,
    page: user.pageName,
    headline,
    message,
    campaign: campaign.name,
    objective: t(OBJECTIVES[campaign.objective]!),
    audience: format.and(adSet.targeting.interests.map(({ name }) => name)) || "—",
    adSet: adSet.name,
    dailyBudget: format.money(adSet.daily_budget, user.currency),
    bidAmount: adSet.is_autobid ? t("automatic") : format.money(adSet.bid_amount, user.currency),
    billingEvent: t("impressions"),
    stopTime: format.moment(adSet.end_time),
  };
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <EventPageNotice eventId={eventId} />
      <DefinitionList layout="rows">
        {Object.entries(rows).map(([label, value]) => (
          <DefinitionItem key={label} label={t(label)}>
            {value}
          </DefinitionItem>
        ))}
      </DefinitionList>
    </div>
  );
}
