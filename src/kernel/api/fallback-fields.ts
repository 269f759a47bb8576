// Fields of a record that fall back on something other than "", 0 or false, or that are stricter than `flag`.
import { readText, toNumberOr } from "./loose-values";
import { field } from "./record";

export const textOr = (fallback: string) => field((value) => readText(value) || fallback);
export const numberOr = (fallback: number) => field((value) => toNumberOr(value, fallback));
export const onlyTrue = field((value) => value === true);
export const trueUnlessDenied = field((value) => value !== false);
