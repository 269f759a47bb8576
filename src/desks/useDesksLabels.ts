import { useSectionLabels } from "@/workspace/useSectionLabels";

/** The texts of the desks, their links and the staff gates. */
export function useDesksLabels(timeZone?: string) {
  const labels = useSectionLabels("eventDesks");
  const { t, format } = labels;
  return {
    ...labels,
    kindLabel: (kind: string) => t(`kinds.${kind}`, { defaultValue: "" }),
    /** The site's entrance has no name of its own. */
    zoneLabel: (zone?: { name: string | null } | null) => zone?.name || t("zones.site"),
    dateTimeLabel: (moment: string | null) => format.moment(moment, { timeZone }),
    timeLabel: (moment: string | null) => format.momentClock(moment, { timeZone }),
    /** Why a gate stopped somebody; empty without a code. */
    refusalLabel: (code: string | null) => (code ? t([`refusals.${code}`, "refusals.other"]) : ""),
  };
}
