// What the user has changed, and how that goes together with what somebody else has saved meanwhile.
import { isObject } from "@/kernel/api/loose-values";
import { mergeMoments } from "@/kernel/form/moment-values";
import { namedAsOne } from "@/kernel/form/one-choice";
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

/** Each language of these is a text of its own. */
const BY_LANGUAGE = ["descriptions", "imageURLs"];

/**
 * Lays the user's edits, from `base` to `mine`, over the newer `theirs`. Where both changed a value the user's
 * stands, and `overruled` holds what the field would be with the other's. The names of each list in `undivided` are one
 * choice, such as a bank account: where both changed any of them, they count as changed by both.
 */
export function mergeEdits<Values extends object>(
  base: Values,
  mine: Values,
  theirs: Values,
  undivided: (keyof Values & string)[][] = [],
) {
  const [own, others] = [changedNames(base, mine), changedNames(base, theirs)];
  const contested = namedAsOne(theirs, base, mine, undivided)
    .filter((names) => [own, others].every((changed) => names.some((name) => changed.includes(name))))
    .flat();
  const edited = [...new Set([...own, ...contested])];
  const values: Values = { ...theirs, ...pick(mine, edited) };
  const overruled: Partial<Values> = {};
  for (const name of edited) {
    const [was, typed, other] = [base[name], mine[name], theirs[name]];
    if (BY_LANGUAGE.includes(name) && isObject(was) && isObject(typed) && isObject(other)) {
      const merged = mergeEdits<Record<string, unknown>>(was, typed, other);
      Object.assign(values, { [name]: merged.values });
      if (Object.keys(merged.overruled).length)
        Object.assign(overruled, { [name]: { ...merged.values, ...merged.overruled } });
    } else if ((others.includes(name) || contested.includes(name)) && !isSameValue(typed, other)) {
      overruled[name] = other;
      if (!contested.includes(name)) Object.assign(values, { [name]: mergeMoments(other, was, typed) });
    }
  }
  return { values, overruled };
}
