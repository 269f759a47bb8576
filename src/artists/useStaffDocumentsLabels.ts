import { useSectionLabels } from "@/workspace/useSectionLabels";

/** The texts of the documents that people need for their shifts, also on the pages that they open by a link. */
export function useStaffDocumentsLabels() {
  const labels = useSectionLabels("eventStaffDocuments");
  const { t, format } = labels;
  return {
    ...labels,
    needLabel: (state: string) => t(`needs.${state}`),
    dateLabel: (day: string | null | undefined) => format.venueDay(day, { fallback: day ?? "" }),
  };
}
