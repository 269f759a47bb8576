import { sentences } from "@/kit/values/sentences";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useVolunteeringLabels } from "../useVolunteeringLabels";
import { maySetAnyStatus } from "./volunteer-steps";

/** What a file of volunteers may change, for each list that takes one. */
export function useVolunteerImport() {
  const { t } = useVolunteeringLabels();
  const importKeepsStatus = !maySetAnyStatus(useWorkspace());
  return {
    importKeepsStatus,
    importNote: sentences(importKeepsStatus && t("roster.importStatus"), t("roster.importHours")),
  };
}
