import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useSectionLabels } from "@/workspace/useSectionLabels";
import type { DeliveryHistoryEntry, DeliveryWindow } from "./deliveries";

const DAY = { weekday: "short", day: "numeric", month: "short" } as const;
const CLOCK = { hour: "2-digit", minute: "2-digit", fallback: "" } as const;

/** The texts of the arrivals; all times are those of the event's clocks. */
export function useDeliveryLabels() {
  const labels = useSectionLabels("eventDeliveries");
  const { t, format } = labels;
  const timeZone = useOpenEvent().timezone || undefined;
  const dayLabel = (day: string) => format.venueDay(day, { ...DAY, fallback: day });
  return {
    ...labels,
    dayLabel,
    windowLabel: ({ label, day, startTime, endTime }: Omit<DeliveryWindow, "id" | "version">): string =>
      [label, `${dayLabel(day)}, ${startTime}–${endTime}`].filter(Boolean).join(" · "),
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
