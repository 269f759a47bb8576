import { dictionary, flag, id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery, pagedQuery, recordQuery } from "@/kernel/cache/queries";

export const KitchenSummary = record({
  days: list(
    record({
      day: text,
      expected: number,
      /** By the word for a food need: how many have it. */
      needs: dictionary(number),
      /** What those who count as "other" have written. */
      otherNeeds: list(text),
      /** Those who haven't said what they eat. */
      waiting: number,
      used: number,
      /** Meals beyond somebody's allowance. */
      overrides: number,
    }),
  ),
  /** The one that `groups` are about. */
  day: text,
  groups: list(record({ key: text, label: optional(text), entitled: number, used: number })),
  partyNotes: list(record({ performer: text, note: text, meals: number })),
  /** Whoever gave extra meals. */
  extraBy: list(record({ name: text, meals: number })),
});
export type KitchenSummary = Infer<typeof KitchenSummary>;

const MealRedemption = record({
  id,
  personName: text,
  groupName: optional(text),
  at: text,
  givenBy: optional(text),
  /** Beyond their allowance. */
  override: flag,
  reason: optional(text),
});
export type MealRedemption = Infer<typeof MealRedemption>;

export const kitchenSummaryQuery = (eventId: string, day: string | undefined) => ({
  ...recordQuery({ path: `event/${eventId}/meals/summary`, of: KitchenSummary, params: { day } }),
  meta: { follows: ["pass", "volunteer", "shift", "advance"] },
  staleTime: 0,
});

const mealsGiven = (eventId: string, day: string, group: string | undefined) => ({
  path: `event/${eventId}/meals/given`,
  of: MealRedemption,
  params: { day, group },
});
export const mealsGivenQuery = (...of: Parameters<typeof mealsGiven>) => pagedQuery(mealsGiven(...of));
export const allMealsGivenQuery = (...of: Parameters<typeof mealsGiven>) => listQuery(mealsGiven(...of));
