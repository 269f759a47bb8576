/*
 * Checks the columns made by `columnsOf` through what a table does with them: showing, copying and
 * sorting. Two rows serve all tests, one filled and one with gaps and a currency of its own.
 */
import type { i18n } from "i18next";
import { setI18n } from "react-i18next";
import { expect, onTestFinished, test, vi } from "vitest";
import { dataTableText } from "@/kit/table/copied-text";
import { sortRows } from "@/kit/table/rows";
import { getFormat } from "../format/useFormat";
import { columnsOf } from "./columns";

interface Stage {
  name: string;
  seats: number | null;
  /**
   * In minor units: 2450 is £24.50, but 1200 yen stay 1,200, as the yen has no smaller unit.
   */
  fee: number;
  currency?: string;
  doors: string;
}

const column = columnsOf<Stage>(getFormat("en-GB"), "GBP");
/**
 * "share" is no field of the row, so it needs `value`: 1200 seats give 120, and `null` seats stay
 * `null` and show a dash.
 */
const columns = [
  column.count("seats", "Seats", { isMobileSummary: true }),
  column.money("fee", "Fee"),
  column.percent("share", "Share", { value: ({ seats }) => seats && seats / 10 }),
  column.venueDay("doors", "Day"),
  column.venueTime("doors", "Doors"),
];
const garden: Stage = { name: "Garden", seats: 1200, fee: 2450, doors: "2025-03-01T19:30:00" };
const cellar: Stage = { name: "Cellar", seats: null, fee: 1200, currency: "JPY", doors: "" };
const shown = (row: Stage) => columns.map(({ render }) => render?.(row, 0));

test("each kind is written for people and copied for spreadsheets", () => {
  expect(shown(garden)).toEqual(["1,200", "£24.50", "120%", "1 Mar 2025", "1 Mar 2025, 19:30"]);
  expect(shown(cellar)).toEqual(["—", "JP¥1,200", "—", "—", "—"]);
  expect(dataTableText(columns, [garden, cellar]).split("\n")).toEqual([
    "Seats\tFee\tShare\tDay\tDoors",
    "1200\t24.50\t120\t2025-03-01\t2025-03-01 19:30",
    "\t1200\t\t\t",
    "",
  ]);
  expect(columns[0]?.renderMobile?.(garden, 0)).toBe("Seats: 1,200");
});

test("copied figures have the decimal mark of their reader's spreadsheet", () => {
  setI18n({ language: "de" } as i18n);
  // The i18n instance is global, so it is cleared for the tests that follow.
  onTestFinished(() => setI18n(undefined!));
  const share = { key: "share", title: "Share", value: () => 12.5 };
  const columns = [column.money("fee", "Fee"), share];
  expect(dataTableText(columns, [garden, cellar])).toBe("Fee\tShare\n24,50\t12,5\n1200\t12,5\n");
  // The texts' language is still "de", yet the browser's languages now bring the decimal point.
  vi.stubGlobal("navigator", { languages: ["en-US", "de-CH"] });
  onTestFinished(() => void vi.unstubAllGlobals());
  expect(dataTableText(columns, [garden])).toBe("Fee\tShare\n24.50\t12.5\n");
});

test("a column sorts by its value, and rows without one stay at the end", () => {
  // The row without a share goes in first, so leaving the order alone would fail, as would
  // reversing it with the direction.
  for (const direction of ["asc", "desc"] as const)
    expect(sortRows([cellar, garden], columns, { key: "share", direction })).toEqual([garden, cellar]);
});
