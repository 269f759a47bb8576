import { useTranslation } from "react-i18next";
import { useEvent } from "@/kernel/events/event-query";
import { outlastsFirstDay } from "@/kernel/events/event-time";
import { useFormat } from "@/kernel/format/useFormat";
import { parseUtc } from "@/kit/values/parse-utc";
import { sentences } from "@/kit/values/sentences";
import type { AutomationRecipe, MessagingAutomation } from "../hub/messaging-records";
import { automationFormValues, isMissed, runsAt, SELL_THROUGH, type AutomationValues } from "./automation-rules";
import { TextPrice } from "./TextPrice";

interface Props {
  brandId: string;
  recipe: AutomationRecipe;
  /** As it was saved. */
  automation?: MessagingAutomation;
  values: AutomationValues;
}

/**
 * Where and when a message goes out by itself and what that costs, or why it doesn't any more: it does so once for an
 * event, at its moment.
 */
export function AutomationReach({ brandId, recipe, automation, values }: Props) {
  const { t } = useTranslation("messaging", { keyPrefix: "automations" });
  const format = useFormat();
  const { scope, channel, eventId, eventName, seriesName } = values;
  const event = useEvent(scope === "event" ? eventId : undefined);
  // Marketing texts wait until quiet hours are over.
  const mayWait = channel === "sms" && recipe.purpose === "marketing";
  const wakesPeople = channel === "sms" && !mayWait && t("notHeldBack");
  const told = (...texts: (string | false)[]) => (
    <>
      {sentences(...texts)}
      <TextPrice brandId={brandId} purpose={recipe.purpose} message={values} />
    </>
  );
  if (scope === "series") return told(t("confirmOnSeries", { series: seriesName }), wakesPeople);
  if (scope !== "event") return told(t("confirmOnAll"), wakesPeople);
  if (event.isPending) return null;
  const hasPassed = (timing: AutomationValues, now?: number) =>
    !!event.data && isMissed(recipe, timing, event.data, now);
  // For an event that has moved since, it goes out again.
  const isSent =
    automation?.eventId === eventId &&
    !!automation.runsCount &&
    (recipe.anchor === SELL_THROUGH ||
      hasPassed(automationFormValues(recipe, automation, null), parseUtc(automation.lastRunAt).getTime() || undefined));
  if (isSent || hasPassed(values)) return t(isSent ? "confirmSent" : "confirmMissed", { event: eventName });
  const goesOn = recipe.anchor === "start" && !!event.data && outlastsFirstDay(event.data);
  const moment = !mayWait && event.data && runsAt(recipe, values, event.data);
  const time = moment && format.moment(moment, { timeZone: event.data?.timezone || "UTC", fallback: "" });
  return told(
    t("confirmOnEvent", { event: eventName }),
    time ? t("confirmTime", { time }) : wakesPeople,
    goesOn && t("confirmLaterDays"),
  );
}
