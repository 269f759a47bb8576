/*
 * Checks the wording of the hire lists against the real eventHireLists texts. Both hooks are
 * rendered once while the module loads, and the table calls their functions to get each written
 * text before the tests run; a test then only compares two strings.
 */
import { renderHook } from "@testing-library/react";
import { expect, test } from "vitest";
import { loadTexts, withTexts } from "@/test/texts";
import { useHireListsFormat } from "../useHireListsFormat";
import { useHireListsErrorText } from "./useHireListsErrorText";

/**
 * The texts must be loaded before the hooks render, since the table below needs finished wording.
 */
const wrapper = withTexts(await loadTexts(["eventHireLists"]));
const format = renderHook(useHireListsFormat, { wrapper }).result.current;
const errorText = renderHook(useHireListsErrorText, { wrapper }).result.current;

const refused = (status: number, data: object) => errorText({ response: { status, data } });
/**
 * Five names, so that the message has to count all 5 but give only the first three as examples.
 */
const unpriced = { code: "price_missing", lines: ["Amp", "Riser", "Wedge", "Mixer", "Gong"] };
const oneDay = { startsOn: "2026-06-14", endsOn: "2026-06-14", days: 1 };

// Amounts come in a currency's smallest unit: 1250 is £12.50, but 800 yen stays 800, as yen has no
// smaller part. Status 429 is tried with the price_missing data to show that the status goes
// before the code.
test.each([
  ["no days", format.period(null), "No days set"],
  ["one day", format.period(oneDay), "Sun 14 Jun"],
  ["two days", format.period({ ...oneDay, endsOn: "2026-06-15", days: 2 }), "Sun 14 Jun to Mon 15 Jun (2 days)"],
  ["a delivery by the event's clocks", format.eventTime("2026-06-14 07:00:00"), "Sun 14 Jun, 07:00"],
  ["what is no time", format.eventTime("Friday, early"), "Friday, early"],
  ["no amounts", format.moneyList([]), "—"],
  [
    "amounts in two currencies",
    format.moneyList([
      { cents: 1250, currency: "GBP" },
      { cents: 800, currency: "JPY" },
    ]),
    "£12.50 + JP¥800",
  ],
  ["what is bought", format.statusLabel("needed", "hospitality"), "To buy"],
  ["what a supplier brings for the shopping list", format.statusLabel("confirmed", "hospitality"), "Confirmed"],
  [
    "an entry of a new kind",
    format.historyLabel({ kind: "painted", actorKind: "user", actorName: "" }),
    "List changed",
  ],
  [
    "five items without a price",
    refused(422, unpriced),
    "5 items have no price, for example Amp, Riser, Wedge. Add their prices first.",
  ],
  [
    "prices missing, unnamed",
    refused(422, { code: "price_missing" }),
    "Some items have no price. Add their prices first.",
  ],
  [
    "too many changes, whatever the code",
    refused(429, unpriced),
    "That was too many changes at once. Wait a minute and try again.",
  ],
])("the hire lists write %s", (_, written, expected) => expect(written).toBe(expected));
