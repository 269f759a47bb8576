// Fields of a record that fall back on something other than "", 0 or false, or that are stricter than `flag`.
import { readList, readText, toNumberOr } from "./loose-values";
import { field, list, parse, type Schema } from "./record";

export const textOr = (fallback: string) => field((value) => readText(value) || fallback);
export const numberOr = (fallback: number) => field((value) => toNumberOr(value, fallback));
export const onlyTrue = field((value) => value === true);
export const trueUnlessDenied = field((value) => value !== false);
export const listOrNone = <Row>(of: Schema<Row>) => field((value) => parse(list(of), readList(value)));
