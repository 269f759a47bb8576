/*
 * Pins down the exact text that rows become as CSV: columns, quoting, guarded formulas, and the
 * figures of a reader's language. The first two tests call toCsvText directly, the last goes
 * through downloadCsv with the saving replaced.
 */
import type { i18n } from "i18next";
import { setI18n } from "react-i18next";
import { expect, it, onTestFinished, vi } from "vitest";
import { downloadCsv, toCsvText } from "./csv";
import * as files from "./save-file";

// The first record alone sets the columns: a and b here, so the second row's c is dropped and its
// missing a leaves an empty cell. In the last case "1,5" is quoted although semicolons part the
// cells.
it.each([
  [[], undefined, null],
  [
    [
      { a: 0, b: null },
      { b: 2, c: 3 },
    ],
    undefined,
    "0,\n,2\n",
  ],
  [[["Doyle, Ada", 'the "Foxes"', "two\nlines"]], undefined, '"Doyle, Ada","the ""Foxes""","two\nlines"\n'],
  [[["1,5", "a;b"]], { columnDelimiter: ";", lineDelimiter: "\r\n" }, '"1,5";"a;b"\r\n'],
])("writes %j so that it reads back the same", (rows, delimiters, text) => {
  expect(toCsvText(rows, delimiters)).toBe(text);
});

// An apostrophe goes before a formula's sign, also after a semicolon or a line break inside the
// cell. A negative figure, a dash in a list and an @ before a plain name stay as they are.
it.each([
  ["=1+1", "'=1+1"],
  ["Ann;=HYPERLINK(A1);x", "Ann;'=HYPERLINK(A1);x"],
  ["Ann\n \t@SUM(A1)", '"Ann\n \t\'@SUM(A1)"'],
  ["-1,250.50", '"-1,250.50"'],
  ["a well-known name; +44 20 7946; @ann", "a well-known name; +44 20 7946; @ann"],
  ["Bring:\n- ID", '"Bring:\n- ID"'],
])("writes %j as what no spreadsheet would run", (cell, text) => {
  expect(toCsvText([[cell]])).toBe(`${text}\n`);
});

it.each([
  ["en-GB", 'Ada,-728.7,"Light, sound"\n'],
  ["de", 'Ada;"-728,7";"Light, sound"\n'],
])("saves figures that a spreadsheet in %s adds up, where that is asked for", (language, text) => {
  setI18n({ language } as i18n);
  // The i18n instance is global to the module, so it must not outlast this test.
  onTestFinished(() => setI18n(undefined!));
  const save = vi.spyOn(files, "saveCsvFile").mockImplementation(() => {});
  const rows = [["Ada", -728.7, "Light, sound"]];
  downloadCsv(rows, "budget.csv", { isLocalised: true });
  expect(save).toHaveBeenLastCalledWith(text, "budget.csv");
  // Without the option the same rows keep their decimal point and commas, in German too.
  downloadCsv(rows, "orders.csv");
  expect(save).toHaveBeenLastCalledWith('Ada,-728.7,"Light, sound"\n', "orders.csv");
});
