import { notifySuccess } from "@/kernel/store/notices";
import { showToast } from "@/kit/popups/toast";
import { waitsForApproval, type PassRecord } from "../passes";
import { usePassesLabels } from "../usePassesLabels";

/**
 * Says that passes were saved, or that some of those which were issued wait for approval by that: also where others of
 * them were refused.
 */
export function useTellSaved() {
  const { t } = usePassesLabels();
  return (before: PassRecord[], saving: Promise<PassRecord>[], news: string): Promise<unknown> => {
    void Promise.allSettled(saving).then((outcomes) => {
      const saved = outcomes.map((each) => (each.status === "fulfilled" ? each.value : undefined));
      const wasIssued = (_: unknown, at: number) => before[at]?.status === "issued";
      const count = saved
        .filter(wasIssued)
        .filter((pass) => pass && pass.status !== "issued" && waitsForApproval(pass)).length;
      if (count) showToast(t("needApprovalAgain", { count }), "warning", { autoClose: false });
      else if (saved.every((pass) => pass)) notifySuccess(news);
    });
    return Promise.all(saving);
  };
}
