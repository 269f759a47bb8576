import type { Format } from "@/kernel/format/useFormat";
import { parseUtc } from "@/kit/values/parse-utc";

const DAY_MS = 86_400_000;

/** A time of the last day in words, else as a date. */
export const recentTime = (text: string, format: Format): string =>
  Date.now() - parseUtc(text).getTime() < DAY_MS ? format.relative(text) : format.moment(text);
