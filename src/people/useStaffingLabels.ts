import { useSectionLabels } from "@/workspace/useSectionLabels";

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

/** The texts that shifts, incidents and risks share. */
export function useStaffingLabels() {
  const labels = useSectionLabels("eventStaffing");
  const { t } = labels;
  return {
    ...labels,
    /** A category of the organiser's own is shown as it was written. */
    categoryLabel: (category: string | null) =>
      category ? t(`categories.${category}`, category) : t("incidents.noCategory"),
    categories: INCIDENT_CATEGORIES.map((value) => ({ value, label: t(`categories.${value}`) })),
  };
}
