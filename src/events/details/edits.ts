// What the user has changed, and how that goes together with what somebody else has saved meanwhile.
import { isObject } from "@/kernel/api/loose-values";
import { withEdits, withoutContested } from "@/kernel/form/form-values";
import "@/kernel/form/list-values";
import { followersOf, type DateValues } from "../form/field-rules";

/** For plain data. An empty entry of a record counts as none. */
function isSameValue(one: unknown, other: unknown): boolean {
  if (Array.isArray(one) && Array.isArray(other))
    return one.length === other.length && one.every((item, index) => isSameValue(item, other[index]));
  if (!isObject(one) || !isObject(other)) return (one ?? "") === (other ?? "");
  return Object.keys({ ...one, ...other }).every((key) => isSameValue(one[key], other[key]));
}

const namesOf = <Values extends object>(values: Values) => Object.keys(values) as (keyof Values & string)[];

export const changedNames = <Values extends object>(before: Values, after: Values) =>
  namesOf({ ...before, ...after }).filter((name) => !isSameValue(before[name], after[name]));

export function pick<Values extends object>(values: Values, names: readonly (keyof Values)[]): Partial<Values> {
  const picked: Partial<Values> = {};
  for (const name of names) picked[name] = values[name];
  return picked;
}

/** Times that the user has just filled in for the event's old dates go along to those that somebody else has chosen. */
export function followMove<Values extends DateValues>(base: Values, mine: Values, theirs: Values): Values {
  if (changedNames(base, mine).some((name) => name === "startDate" || name === "endDate")) return mine;
  const followed = followersOf(mine, theirs);
  const filledIn = (Object.keys(followed) as (keyof DateValues)[]).filter((name) => !base[name]);
  return { ...mine, ...pick<Partial<DateValues>>(followed, filledIn) };
}

/** Holds what either of the two has added, without what either has removed, so that there is nothing to choose. */
const isListOfTexts = (value: unknown) => Array.isArray(value) && value.every((each) => typeof each === "string");

/**
 * Lays the user's edits, from `base` to `mine`, over the newer `theirs`. `overruled` holds what the fields that both
 * changed would be with the other's. The names of each list in `undivided` are one choice, such as a bank account.
 */
export function mergeEdits<Values extends object>(
  base: Values,
  mine: Values,
  theirs: Values,
  undivided: (keyof Values & string)[][] = [],
) {
  const values = withEdits(theirs, base, mine, undivided);
  const yielding = withEdits(theirs, base, withoutContested(theirs, base, mine, undivided), undivided);
  const contested = changedNames(values, yielding).filter(
    (name) => !isListOfTexts(values[name]) || !isListOfTexts(yielding[name]),
  );
  return { values, overruled: pick(yielding, contested) };
}
