import { expect, it } from "vitest";
import { toCsvText } from "./csv";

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
  [[["1,5", "a;b"]], { columnDelimiter: ";", lineDelimiter: "\r\n" }, '1,5;"a;b"\r\n'],
])("writes %j so that it reads back the same", (rows, delimiters, text) => {
  expect(toCsvText(rows, delimiters)).toBe(text);
});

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
