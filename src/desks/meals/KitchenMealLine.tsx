import type { ReactNode } from "react";
import type { KitchenCount } from "../crew-meals";
import { useCrewMealsLabels } from "../useCrewMealsLabels";

interface KitchenMealLineProps {
  meal: Omit<KitchenCount["meals"][number], "id">;
  children?: ReactNode;
}

/** A meal with how many come to it and what they can't eat, for a list of them. */
export function KitchenMealLine({ meal, children }: KitchenMealLineProps) {
  const { t, countLabel, needsLine, timeRange } = useCrewMealsLabels();
  const { name, startsTime, endsTime, people, needs, waiting } = meal;
  const notes = [needsLine(needs), waiting > 0 && t("list.notSaid", { count: waiting })].filter(Boolean);
  return (
    <li className="tw:flex tw:items-start tw:gap-4 tw:py-3">
      <div className="tw:min-w-0 tw:grow">
        <p className="tw:font-medium tw:wrap-anywhere">{name}</p>
        <p className="tw:text-sm tw:text-ink-soft">{timeRange(startsTime, endsTime)}</p>
        {notes.length > 0 && <p className="tw:mt-1 tw:text-sm tw:text-ink-soft">{notes.join(" · ")}</p>}
      </div>
      <p className="tw:shrink-0 tw:font-semibold tw:tabular-nums">
        {t("kitchen.people", { count: people, formatted: countLabel(people) })}
      </p>
      {children}
    </li>
  );
}
