import { useSectionLabels } from "@/workspace/useSectionLabels";
import { shiftTimes } from "../shift-times";

export const INCIDENT_CATEGORIES = [
  "medical",
  "welfare",
  "safeguarding",
  "crowd",
  "security",
  "fire",
  "weather",
  "technical",
  "accessibility",
  "lost_property",
  "other",
] as const;

/** What speaks against putting somebody on a shift. */
interface ShiftClash {
  kind: string;
  personName: string;
  hours: number;
  day: string;
}

/** The texts that shifts, incidents and risks share. */
export function useStaffingLabels() {
  const labels = useSectionLabels("eventStaffing");
  const { t, format } = labels;
  const times = shiftTimes(format);
  return {
    ...labels,
    ...times,
    clashText: ({ kind, personName, hours, day }: ShiftClash) =>
      t([`rota.clashes.${kind}`, "rota.clashes.other"], {
        name: personName,
        hours: format.number(hours),
        day: times.dayLabel(day),
      }),
    /** Why somebody is suggested for a shift; "" for a reason that this page doesn't know. */
    reasonLabel: (reason: string) => t(`fillReasons.${reason}`, ""),
    /** A category of the organiser's own is shown as it was written. */
    categoryLabel: (category: string | null) =>
      category ? t(`categories.${category}`, category) : t("incidents.noCategory"),
    categories: INCIDENT_CATEGORIES.map((value) => ({ value, label: t(`categories.${value}`) })),
  };
}
