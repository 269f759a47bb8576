import { useTranslation } from "react-i18next";
import { useEvent } from "@/kernel/events/event-query";
import type { AutomationRecipe, MessagingAutomation } from "../hub/messaging-records";
import { isMissed, type AutomationValues } from "./automation-rules";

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
  if (automation?.eventId === eventId && automation.runsCount) return t("confirmSent", { event: eventName });
  if (event.isPending) return null;
  return t(event.data && isMissed(recipe, values, event.data) ? "confirmMissed" : "confirmOnEvent", {
    event: eventName,
  });
}
