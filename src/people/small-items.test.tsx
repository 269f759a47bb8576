/*
 * Checks that the small items' labels show times as written, and give nothing for null or text
 * that isn't a time.
 */
import { renderHook } from "@testing-library/react";
import { expect, test } from "vitest";
import { loadTexts } from "@/test/texts";
import { useSmallItemsLabels } from "./useSmallItemsLabels";

// The real texts must be there before the hook renders.
await loadTexts(["eventSmallItems"]);

test.each([
  ["2027-07-04", "Sun 4 Jul", "00:00"],
  ["2027-07-04 23:30:00", "Sun 4 Jul", "23:30"],
  [null, "", ""],
  ["soon", "", ""],
])("%j is shown as it is written, wherever the viewer is", (time, day, clock) => {
  const { dayLabel, clockLabel, dayTimeLabel } = renderHook(() => useSmallItemsLabels()).result.current;
  expect(dayLabel(time)).toBe(day);
  expect(clockLabel(time)).toBe(clock);
  // Without a day the joined label is empty too, with no stray comma.
  expect(dayTimeLabel(time)).toBe(day && `${day}, ${clock}`);
});
