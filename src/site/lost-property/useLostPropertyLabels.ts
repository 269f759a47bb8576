import { useSectionLabels } from "@/workspace/useSectionLabels";

/** The texts of kit, radios and lost property. */
export function useLostPropertyLabels() {
  const labels = useSectionLabels("eventKit");
  const { t, format } = labels;
  return {
    ...labels,
    dateTimeLabel: (moment: string | null | undefined) => format.shortMoment(moment, { fallback: "" }),
    conditionLabel: (condition: string) => t(`conditions.${condition}`),
    movementLabel: (movement: string) => t(`movements.${movement}`, movement),
    foundStatusLabel: (status: string) => t(`lostProperty.foundStatus.${status}`),
    lostStatusLabel: (status: string) => t(`lostProperty.lostStatus.${status}`),
    /** One of the known kinds of thing, or the words of whoever logged it. */
    categoryLabel: (category: string) => t(`lostProperty.categories.${category}`, category),
  };
}
