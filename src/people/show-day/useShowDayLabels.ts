import { useMemo } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import type { NamedDepartment } from "../day-sheet";

/** The words of show days. Times are shown as the clocks at the event have them. */
export function useShowDayLabels() {
  const { t } = useTranslation("eventShowDay");
  const format = useFormat();
  return useMemo(() => {
    const clock = (time: string | null | undefined) => format.clock(time, { fallback: "" });
    return {
      t,
      clock,
      /** With its own day where that isn't the sheet's: what begins after midnight stands with its evening. */
      startOn: (day: string, time: string) =>
        time.startsWith(day) ? clock(time) : format.shortVenueTime(time, { fallback: "" }),
      /** The start alone, for what has no length. */
      clocks: ({ startsAt, endsAt }: { startsAt: string; endsAt: string }) =>
        startsAt === endsAt || !endsAt ? clock(startsAt) : `${clock(startsAt)} – ${clock(endsAt)}`,
      dayLabel: (day: string) => format.shortDay(day, { fallback: day }),
      kindLabel: (kind: string) => t(`kinds.${kind}`, kind.replaceAll("_", " ")),
      statusLabel: (status: string) => t(`statuses.${status}`),
      departmentName: ({ key, name, isDefaultName }: NamedDepartment) =>
        isDefaultName ? t(`departmentNames.${key}`, name) : name,
    };
  }, [t, format]);
}
