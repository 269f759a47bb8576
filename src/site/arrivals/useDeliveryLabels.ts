import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useDeliveryTimeLabels } from "../delivery-times";
import type { DeliveryHistoryEntry } from "./deliveries";

const DAY = { weekday: "short", day: "numeric", month: "short" } as const;
const CLOCK = { hour: "2-digit", minute: "2-digit", fallback: "" } as const;

/** The texts of the arrivals; all times are those of the event's clocks. */
export function useDeliveryLabels() {
  const labels = useDeliveryTimeLabels();
  const { t, format } = labels;
  const timeZone = useOpenEvent().timezone || undefined;
  return {
    ...labels,
    timeLabel: (moment: string | null) => format.moment(moment, { ...CLOCK, timeZone }),
    dateTimeLabel: (moment: string | null) => format.moment(moment, { ...DAY, ...CLOCK, timeZone }),
    historyLabel: ({ kind }: DeliveryHistoryEntry) => t([`history.kinds.${kind}`, "history.kinds.other"]),
    actorLabel({ actorKind, actorName }: DeliveryHistoryEntry): string {
      if (actorKind === "orin") return t("history.byOrin");
      if (actorKind === "system") return t("history.bySystem");
      if (actorKind !== "contact") return actorName || t("history.byTeam");
      return actorName ? t("history.byContactNamed", { name: actorName }) : t("history.byContact");
    },
  };
}
