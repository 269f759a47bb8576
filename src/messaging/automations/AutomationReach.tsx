import { useTranslation } from "react-i18next";
import { useEvent } from "@/kernel/events/event-query";
import { outlastsFirstDay } from "@/kernel/events/event-time";
import { parseUtc } from "@/kit/values/parse-utc";
import { sentences } from "@/kit/values/sentences";
import type { AutomationRecipe, MessagingAutomation } from "../hub/messaging-records";
import { automationFormValues, isMissed, SELL_THROUGH, type AutomationValues } from "./automation-rules";

interface Props {
  recipe: AutomationRecipe;
  /** As it was saved. */
  automation?: MessagingAutomation;
  values: AutomationValues;
}

/** Where a message goes out by itself, or why it doesn't any more: it does so once for an event, at its moment. */
export function AutomationReach({ recipe, automation, values }: Props) {
  const { t } = useTranslation("messaging", { keyPrefix: "automations" });
  const { scope, eventId, eventName, seriesName } = values;
  const event = useEvent(scope === "event" ? eventId : undefined);
  if (scope === "series") return t("confirmOnSeries", { series: seriesName });
  if (scope !== "event") return t("confirmOnAll");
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
  return sentences(t("confirmOnEvent", { event: eventName }), goesOn && t("confirmLaterDays"));
}
