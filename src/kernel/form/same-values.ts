// What the forms and the writes share. The sign-in loads only those, and the home only these.
import { isObject } from "../api/loose-values";

export const isSame = (one: unknown, other: unknown): boolean => JSON.stringify(one) === JSON.stringify(other);

export const isGroup = (value: unknown): value is { id?: unknown } =>
  isObject(value) && Object.getPrototypeOf(value) === Object.prototype;

type Three<Copy> = [Copy, Copy, Copy];

/** Among texts by language, "id" is Indonesian. */
const isByLanguage = (group: object) => Object.keys(group).every((name) => name.length === 2);
const kindOf = (group: object) =>
  ["id", "kind", "mode", "type"].map((name) =>
    isByLanguage(group) ? undefined : (group as Record<string, unknown>)[name],
  );

/** Three copies of one group of fields; nothing where they are of different records or kinds, and each is one choice. */
export const groupsOf = <Copy>(...copies: Three<Copy>): Three<Copy & { id?: unknown }> | undefined =>
  copies.every((copy) => isGroup(copy) && isSame(kindOf(copy), kindOf(copies[0] as object)))
    ? (copies as Three<Copy & object>)
    : undefined;

const WITH_SECONDS = /^(\d{4}-\d\d-\d\d)[ T](\d\d:\d\d):00$/;
const asSaved = (value: unknown) =>
  JSON.stringify(value, (_, each: unknown) =>
    typeof each === "string" ? each.trim().replace(WITH_SECONDS, "$1T$2") : each,
  );

/**
 * The same but for the spaces around texts, which a server takes off as it saves them, and the seconds that a date field
 * adds.
 */
export const isSameOnceSaved = (one: unknown, other: unknown): boolean => asSaved(one) === asSaved(other);

type MergeRows = (newer: object, before: object, after: object) => object;

/** list-values.ts knows better. It comes with the writes, as two people share no sign-in, and that is to load fast. */
export const lists = {
  namedAsOne: (_newer: object, _before: object, _after: object, undivided: PropertyKey[][]) => undivided,
  movedPeriods: (_newer: object, _before: object, _after: object): object => ({}),
  merge: (_newer: unknown, _before: unknown, after: unknown, _mergeRows: MergeRows): unknown => after,
};
