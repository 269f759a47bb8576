/*
 * Checks number texts and percentages by exact characters, including the typographic minus and
 * no-break spaces, and the plain form used when a locale tag is malformed.
 */
import { expect, test } from "vitest";
import { formatCompactNumber, formatNumber, formatPercent, formatSignedCompactDelta, percentOf } from "./numbers";

// percentOf gives 25 for both 0.25 and 25, since it computes 100 * 1 / 4 and looks at the rate
// only for null. A whole of 0 gives null.
test.each([
  [formatCompactNumber(1234, "en-US"), "1.2K"],
  [formatCompactNumber(3_000_000, "en-US"), "3M"],
  [formatCompactNumber(0, "en-GB"), "0"],
  [formatCompactNumber(NaN, "en-GB"), "—"],
  [formatCompactNumber(1234, "not a locale"), "1234"],
  [formatPercent(12.345, "en-GB"), "12.3%"],
  [formatPercent(12.5, "de"), "12,5\u00a0%"],
  [formatPercent(12, "not a locale"), "12.0%"],
  [formatPercent(null, "en-GB"), "—"],
  [formatSignedCompactDelta(1500, "en-US"), "+1.5K"],
  [formatSignedCompactDelta(-1500, "en-US"), "\u22121.5K"],
  [formatSignedCompactDelta(0, "en-GB"), null],
  [percentOf(0.25, 1, 4), 25],
  [percentOf(25, 1, 4), 25],
  [percentOf(null, 1, 4), null],
  [percentOf(0, 0, 0), null],
  [formatNumber(1234567.8, "fr"), "1\u202f234\u202f567,8"],
])("%s", (written, expected) => expect(written).toBe(expected));
