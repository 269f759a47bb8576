/*
 * Runs three readers over edge input through one table: surrounding blanks don't matter, and
 * whatever doesn't qualify reads as null, never as 0 or NaN.
 */
import { expect, test } from "vitest";
import { parseBinaryFlag, toFiniteNumber, toPositiveSafeInteger } from "./loose-values";

test.each([
  [toFiniteNumber, " 12 ", 12],
  [toFiniteNumber, " ", null],
  [toFiniteNumber, "12px", null],
  [toFiniteNumber, Infinity, null],
  [toPositiveSafeInteger, "3", 3],
  [toPositiveSafeInteger, 0, null],
  [toPositiveSafeInteger, 2.5, null],
  [parseBinaryFlag, "0", false],
  [parseBinaryFlag, "true", null],
])("%o reads %j as %j", (read, value, result) => expect(read(value)).toBe(result));
