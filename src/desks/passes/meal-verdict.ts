import type { DeskPassCard } from "../transport/desk-transport";
import type { DeskVerdict } from "./verdict";

/** Whether somebody can eat now, and else whether the desk may give them a meal all the same. */
export function mealVerdict(
  { personName: name, status, mealsToday }: DeskPassCard,
  { canOverride }: { canOverride: boolean },
): DeskVerdict {
  const [key, tone]: [string, DeskVerdict["tone"]] =
    status !== "issued"
      ? ["notIssued", "error"]
      : mealsToday.left > 0
        ? ["hasMeals", "success"]
        : [mealsToday.entitled ? "noneLeft" : "noAllowance", "warning"];
  return {
    tone,
    titleKey: `meals.scan.${key}`,
    messageKey: tone === "warning" && !canOverride ? "errors.codes.override_not_allowed" : `meals.scan.${key}Body`,
    values: { name, ...mealsToday },
  };
}
