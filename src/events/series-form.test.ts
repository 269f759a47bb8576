/*
 * Checks how an event's name is cut down to a series name, and how the form's values become the
 * input for a save. These are plain function calls, with no screen and no server.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { EventSeries } from "./event-series-service";
import { seriesFormValues, seriesFormValuesFromEvent, seriesNameFromEventName, toSeriesInput } from "./series-form";

test.each([
  ["Warehouse Sessions #12", "Warehouse Sessions"],
  ["Jazz Night – 15", "Jazz Night"],
  ["Summer Nights 2025 Vol. 2", "Summer Nights"],
  ["Part 3", ""],
  ["2024", ""],
])("%s is an edition of %s", (event, series) => {
  // A name of which nothing is left, such as "2024", gives "", and the form then starts with the
  // event's full name.
  expect(seriesNameFromEventName(event)).toBe(series);
  expect(seriesFormValuesFromEvent(event).name).toBe(series || event);
});

test("a new name leaves the rule alone, which may have terms that only the server knows", () => {
  const series = parse(EventSeries, { id: 2, name: "Late", match_rule: { name_contains: "late", tag_ids: [7] } });
  const values = seriesFormValues(series);
  expect(toSeriesInput({ ...values, name: "Later" }, series)).not.toHaveProperty("matchRule");
  expect(toSeriesInput({ ...values, nameContains: "later" }, series).matchRule?.nameContains).toBe("later");
});
