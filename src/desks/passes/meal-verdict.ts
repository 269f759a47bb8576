import type { DeskPassCard } from "../transport/desk-transport";
import type { DeskVerdict } from "./verdict";

/** Whether somebody can eat now. */
export function mealVerdict({ personName: name, status, mealsToday }: DeskPassCard): DeskVerdict {
  const [key, tone]: [string, DeskVerdict["tone"]] =
    status !== "issued"
      ? ["notIssued", "error"]
      : mealsToday.left > 0
        ? ["hasMeals", "success"]
        : [mealsToday.entitled ? "noneLeft" : "noAllowance", "warning"];
  return {
    tone,
    titleKey: `meals.scan.${key}`,
    messageKey: `meals.scan.${key}Body`,
    values: { name, ...mealsToday },
  };
}
