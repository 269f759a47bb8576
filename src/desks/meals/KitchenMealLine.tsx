/*
 * Draws one meal of a kitchen's count as a row: its name, the number of people in bold, and notes
 * on the time, the needs and whoever hasn't answered.
 */
import type { ReactNode } from "react";
import { RecordRow } from "@/kit/display/RecordList";
import type { KitchenCount } from "../crew-meals";
import { useCrewMealsLabels } from "../useCrewMealsLabels";

interface KitchenMealLineProps {
  meal: KitchenCount["meals"][number];
  children?: ReactNode;
}

/** A meal with how many come to it and what they can't eat, for a list of them. */
export function KitchenMealLine({ meal, children }: KitchenMealLineProps) {
  const { t, countLabel, needsLine, timeRange } = useCrewMealsLabels();
  const { name, startsTime, endsTime, people, needs, otherNeeds, waiting } = meal;
  // The entry for people who haven't said is false when `waiting` is 0, and `filter(Boolean)`
  // drops it, so no separator dangles after the needs.
  const notes = [needsLine(needs), waiting > 0 && t("list.notSaid", { count: waiting })].filter(Boolean);
  return (
    <RecordRow title={name} isStacked notes={[timeRange(startsTime, endsTime), notes.join(" · "), ...otherNeeds]}>
      <b className="tw:text-base tw:font-semibold tw:text-ink tw:tabular-nums">
        {t("kitchen.people", { count: people, formatted: countLabel(people) })}
      </b>
      {children}
    </RecordRow>
  );
}
