/*
 * Turns the steps that a risk's state allows into menu entries. Each entry saves the new state and
 * then shows a toast that can undo it.
 */
import { showToast } from "@/kit/popups/toast";
import { useCollection } from "@/workspace/useCollection";
import { useStaffingLabels } from "../rota/useStaffingLabels";
import { RISK_STEPS, risks, type Risk, type RiskStatus } from "./risks";

/** What can be done about a risk, for its row's menu and its drawer. */
export function useRiskSteps() {
  const { t } = useStaffingLabels();
  const { change } = useCollection(risks);

  async function take(risk: Risk, status: RiskStatus): Promise<void> {
    // A failed save becomes undefined here, so no toast claims success.
    const saved = await change(risk, { status }).catch(() => undefined);
    if (!saved) return;
    // Undo changes the saved record, not the one clicked, back to the earlier state.
    const undo = { label: t("actions.undo"), onClick: () => void take(saved, risk.status) };
    showToast(t(`risks.toasts.status.${status}`), "success", { action: undo });
  }

  return (risk: Risk) =>
    RISK_STEPS[risk.status].map((status) => ({
      label: t(`risks.steps.${status}`),
      onClick: () => void take(risk, status),
    }));
}
