import { useTranslation } from "react-i18next";
import { useEvent } from "@/kernel/events/event-query";
import type { AutomationRecipe } from "../hub/messaging-records";
import { isMissed, type AutomationValues } from "./automation-rules";

/** Where a message goes out by itself, or that its moment at its one event has passed. */
export function AutomationReach({ recipe, values }: { recipe: AutomationRecipe; values: AutomationValues }) {
  const { t } = useTranslation("messaging", { keyPrefix: "automations" });
  const { scope, eventId, eventName, seriesName } = values;
  const event = useEvent(scope === "event" ? eventId : undefined);
  if (scope === "series") return t("confirmOnSeries", { series: seriesName });
  if (scope !== "event") return t("confirmOnAll");
  if (event.isPending) return null;
  return t(event.data && isMissed(recipe, values, event.data) ? "confirmMissed" : "confirmOnEvent", {
    event: eventName,
  });
}
