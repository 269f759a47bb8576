import { notifySuccess } from "@/kernel/store/notices";
import { showToast } from "@/kit/popups/toast";
import { waitsForApproval, type PassRecord } from "../passes";
import { usePassesLabels } from "../usePassesLabels";

/** Says that passes were saved, or that some of those which were issued wait for approval by that. */
export function useTellSaved() {
  const { t } = usePassesLabels();
  return (before: PassRecord[], saved: PassRecord[], done: string): void => {
    const wasIssued = (_: PassRecord, at: number) => before[at]?.status === "issued";
    const count = saved.filter(wasIssued).filter((pass) => pass.status !== "issued" && waitsForApproval(pass)).length;
    if (count) showToast(t("needApprovalAgain", { count }), "warning", { autoClose: false });
    else notifySuccess(done);
  };
}
