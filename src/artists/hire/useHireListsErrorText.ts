/*
 * Picks the text for a failed write, from the most specific case to the general one.
 */
import { failureCode, failureDetails, failureStatus } from "@/kernel/api/failures";
import { comma } from "@/kit/values/sentences";
import { useSectionLabels } from "@/workspace/useSectionLabels";

/** Says why a change of the hire lists failed. */
export function useHireListsErrorText(): (failure: unknown) => string {
  const { t, errorMessage } = useSectionLabels("eventHireLists");
  return (failure) => {
    // Decided by the status alone, before the code or details are looked at.
    if (failureStatus(failure) === 429) return t("errors.rate_limited");
    const { lines } = failureDetails(failure);
    // The details are of unknown shape, so anything but texts is dropped. With five names the
    // message lists the first three and gives 5 as the count; with none it falls back to the
    // general text.
    const names = Array.isArray(lines) ? lines.filter((name) => typeof name === "string") : [];
    return failureCode(failure) === "price_missing" && names.length
      ? t("errors.price_missing_named", { names: names.slice(0, 3).join(comma()), count: names.length })
      : errorMessage(failure);
  };
}
