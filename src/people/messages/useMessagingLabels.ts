/*
 * Adds the wordings for moments, channels and deliveries to the labels of the section.
 */
import { useSectionLabels } from "@/workspace/useSectionLabels";
import { useTeamWord } from "../useTeamWord";
import type { Delivery } from "./messages";

/** The texts of the messages to people at work. */
export function useMessagingLabels() {
  const labels = useSectionLabels("eventMessaging");
  const { t, format } = labels;
  return {
    ...labels,
    teamWord: useTeamWord(),
    // A missing or empty time zone falls back to UTC.
    when: (moment: string | null | undefined, timeZone?: string) =>
      format.moment(moment, { timeZone: timeZone || "UTC" }),
    channelLabel: (channel: string) => t(`channels.${channel}`),
    // i18next takes the first of these keys that has a text, so a status without one reads as
    // unknown.
    emailStatusLabel: (status: string) => t([`delivery.email.${status}`, "delivery.unknown"]),
    smsStatusLabel: (status: string) => t([`delivery.sms.${status}`, "delivery.unknown"]),
    // With 8 of 10 reached, none opened and 2 problems, just the reached and problems parts are
    // joined, as a zero gives false.
    deliveryLabel: (delivery: Delivery, total: number) =>
      [
        t("delivery.summary.reached", { count: delivery.reached, total }),
        ...(["opened", "problems", "waiting"] as const).map(
          (part) => delivery[part] > 0 && t(`delivery.summary.${part}`, { count: delivery[part] }),
        ),
      ]
        .filter(Boolean)
        .join(" · "),
  };
}
