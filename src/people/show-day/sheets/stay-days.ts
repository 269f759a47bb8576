import type { StayItem } from "../../day-sheet";

/** The items in their order, in runs of the same day: `[day, items]`, with "" for those without a date. */
export function itemsByDay(items: StayItem[]): [day: string, items: StayItem[]][] {
  const runs: [string, StayItem[]][] = [];
  for (const item of items) {
    const day = item.startsAt?.slice(0, 10) ?? "";
    if (runs.at(-1)?.[0] === day) runs.at(-1)![1].push(item);
    else runs.push([day, [item]]);
  }
  return runs;
}
