import { expect, test } from "vitest";
import { seriesFormValuesFromEvent, seriesNameFromEventName } from "./series-form";

test.each([
  ["Warehouse Sessions #12", "Warehouse Sessions"],
  ["Jazz Night – 15", "Jazz Night"],
  ["Summer Nights 2025 Vol. 2", "Summer Nights"],
  ["Part 3", ""],
  ["2024", ""],
])("%s is an edition of %s", (event, series) => {
  expect(seriesNameFromEventName(event)).toBe(series);
  expect(seriesFormValuesFromEvent(event).name).toBe(series || event);
});
