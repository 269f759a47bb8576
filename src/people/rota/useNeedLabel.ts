import { useStaffDocumentsLabels } from "@/artists/useStaffDocumentsLabels";

/** A document that somebody needs, with its state: "First-aid certificate (Missing)". */
export function useNeedLabel() {
  const { t, needLabel } = useStaffDocumentsLabels();
  return ({ title, state }: { title: string; state: string }) => t("people.need", { title, state: needLabel(state) });
}
