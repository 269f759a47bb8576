/*
 * Describes a crew pass type's access settings as a record, reads them from unchecked data and
 * toggles entries of its lists.
 */
import { flag, list, number, optional, parse, record, text, type Infer } from "@/kernel/api/record";

/** What the holders of a crew pass type may do. */
export const PassTypeAccess = record({
  ticket_type_id: optional(number),
  zone_ids: list(number),
  valid_dates: list(text),
  valid_from_time: optional(text),
  valid_until_time: optional(text),
  includes_parking: flag,
  meals_per_day: number,
  prints_photo: flag,
});
export type PassTypeAccess = Infer<typeof PassTypeAccess>;

export const passWeekdays = [0, 1, 2, 3, 4, 5, 6] as const;

export const toPassTypeAccess = ({ access }: { access?: unknown }): PassTypeAccess => parse(PassTypeAccess, access);

/**
 * Builds a new array either way; removal drops every equal entry, so toggling 3 in [3, 5, 3] gives
 * [5].
 */
export const toggleListValue = <Value>(values: readonly Value[], value: Value): Value[] =>
  values.includes(value) ? values.filter((each) => each !== value) : [...values, value];
