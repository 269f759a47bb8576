// What the forms and the writes share. The sign-in loads only those, and the home only these.
import { isObject } from "../api/loose-values";

export const isSame = (one: unknown, other: unknown): boolean => JSON.stringify(one) === JSON.stringify(other);

export const isGroup = (value: unknown): value is object =>
  isObject(value) && Object.getPrototypeOf(value) === Object.prototype;

const withoutOuterSpaces = (value: unknown) =>
  JSON.stringify(value, (_, each: unknown) => (typeof each === "string" ? each.trim() : each));

/** The same but for the spaces around texts, which a server takes off as it saves them. */
export const isSameOnceSaved = (one: unknown, other: unknown): boolean =>
  withoutOuterSpaces(one) === withoutOuterSpaces(other);

type MergeRows = (newer: object, before: object, after: object) => object;

/** list-values.ts knows better. It comes with the writes, as the sign-in has no lists and is to load fast. */
export const lists = {
  merge: (_newer: unknown, _before: unknown, after: unknown, _mergeRows: MergeRows): unknown => after,
};
