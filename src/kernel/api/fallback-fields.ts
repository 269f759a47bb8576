// Fields of a record that fall back on something other than "", 0 or false, or that are stricter than `flag`.
import {
  parseBinaryFlag,
  readList,
  readRecord,
  readText,
  toFiniteNumber,
  toNumberOr,
  toPositiveSafeInteger,
} from "./loose-values";
import { field, list, parse, UnreadableAnswer, type Schema } from "./record";

/** Fails where it isn't sent: a record without an id is known by such a field. */
export const required = <Value>(of: Schema<Value>) =>
  field((value) => {
    if (value === undefined) throw new UnreadableAnswer("The answer lacks a field.");
    return parse(of, value);
  });

export const textOr = (fallback: string) => field((value) => readText(value) || fallback);
export const numberOr = (fallback: number) => field((value) => toNumberOr(value, fallback));
export const onlyTrue = field((value) => value === true);
export const trueUnlessDenied = field((value) => value !== "false" && parseBinaryFlag(value) !== false);
export const listOrNone = <Row>(of: Schema<Row>) => field((value) => parse(list(of), readList(value)));

export const numberOrNull = field(toFiniteNumber);
export const textOrNull = field((value) => readText(value) || null);
export const idOrNull = field(toPositiveSafeInteger);
/** Whole numbers above 0; whatever else is among them is left out. */
export const ids = field((value) => readList(value).flatMap((each) => toPositiveSafeInteger(each) ?? []));
export const texts = field((value) => readList(value).filter((each) => typeof each === "string"));
/** Read where it is used. */
export const anything = field((value) => value);
export const anyRecord = field(readRecord);

/** What a text that the server names is filled with. As a text, its `count` would find no plural. */
export const textValues = field((value): Record<string, string | number> => {
  const { count, ...others } = readRecord(value);
  const shown = Object.entries({ ...others, count: toFiniteNumber(count) ?? count });
  return Object.fromEntries(
    shown.filter((each): each is [string, string | number] => ["string", "number"].includes(typeof each[1])),
  );
});
