import { useTranslation } from "react-i18next";
import { showToast } from "@/kit/popups/toast";
import { summarizeDeploymentResults, type AdDeploymentResult } from "./ads-records";

/** Tells how an action went, by two keys of the catalogue, and gives whether every network went along. */
export function useResultToast() {
  const { t } = useTranslation("ads");
  return (results: AdDeploymentResult[], partialKey: string, doneKey?: string): boolean => {
    const { total, failed } = summarizeDeploymentResults(results);
    if (failed) showToast(t(partialKey, { done: total - failed, total }), "error");
    else if (doneKey) showToast(t(doneKey));
    return !failed;
  };
}
