import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";

interface Timed {
  startsAt: string | null;
  endsAt: string | null;
}

interface Counted {
  status: string;
  capacity: number | null;
  pickedCount: number | null;
}

/** The words for sessions that ticket holders pick, with times by the clocks at the event. */
export function useSessionLabels(timezone: string | undefined) {
  const { t, i18n } = useTranslation("eventSessions");
  const format = useFormat();
  const timeZone = timezone || undefined;
  const timeLabel = (at: string | null) => format.momentClock(at, { timeZone, fallback: "" });
  const known = (group: string, value: string) =>
    t(`${group}.${i18n.exists(`eventSessions:${group}.${value}`) ? value : "other"}`);
  return {
    t,
    timeLabel,
    /** Only the start where there is no end; nothing without a start. */
    timeRangeLabel({ startsAt, endsAt }: Timed): string {
      const [from, to] = [timeLabel(startsAt), timeLabel(endsAt)];
      return from && to ? t("time.range", { from, to }) : from;
    },
    /** Of a day such as "2027-06-12". */
    dayLabel: (day: string): string =>
      format.venueDay(day, { weekday: "long", day: "numeric", month: "long", fallback: t("time.noTime") }),
    dateTimeLabel: (at: string | null): string => format.shortMoment(at, { timeZone, fallback: "" }),
    kindLabel: (kind: string): string => known("kinds", kind),
    pickLabel: (status: string): string => known("holders.pickStatus", status),
    /** Why a ticket isn't let in; nothing where it is. */
    refusalLabel: (code: string): string => (code ? known("door.refusals", code) : ""),
    /** An open session without a place left is full. */
    stateOf: ({ status, capacity, pickedCount }: Counted): string =>
      status === "open" && capacity !== null && pickedCount !== null && pickedCount >= capacity ? "full" : status,
  };
}
