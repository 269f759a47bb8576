/*
 * Adds to the shared delivery-time labels the texts for moments, shown in the event's time zone,
 * and for the entries of a delivery's history.
 */
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useDeliveryTimeLabels } from "../delivery-times";
import type { DeliveryHistoryEntry } from "./deliveries";

/** The texts of the arrivals; all times are those of the event's clocks. */
export function useDeliveryLabels() {
  const labels = useDeliveryTimeLabels();
  const { t, format } = labels;
  // An empty or missing time zone is passed on as undefined, not as a name to look up.
  const form = { timeZone: useOpenEvent().timezone || undefined, fallback: "" };
  return {
    ...labels,
    timeLabel: (moment: string | null) => format.momentClock(moment, form),
    dateTimeLabel: (moment: string | null) => format.shortMoment(moment, form),
    // `t` takes the first key that exists, so a kind without a text of its own reads as "other".
    historyLabel: ({ kind }: DeliveryHistoryEntry) => t([`history.kinds.${kind}`, "history.kinds.other"]),
    actorLabel({ actorKind, actorName }: DeliveryHistoryEntry): string {
      if (actorKind === "orin") return t("history.byOrin");
      if (actorKind === "system") return t("history.bySystem");
      if (actorKind !== "contact") return actorName || t("history.byTeam");
      return actorName ? t("history.byContactNamed", { name: actorName }) : t("history.byContact");
    },
  };
}
