/*
 * Tests the two parts behind the passkey prompt that need no rendering: the stored snooze record
 * and the choice of a place on the screen.
 */
import { expect, test, vi } from "vitest";
import { readEnrollmentRecord, snoozeEnrollmentPrompt } from "./enrollment-state";
import { placeEnrollmentPrompt } from "./prompt-placement";

// One stored text does not parse; the other parses but holds a negative count and a word for a
// time.
test.each(["not JSON", '{"dismissals":-1,"snoozeUntil":"soon"}'])("snoozing counts from nothing over %s", (stored) => {
  vi.spyOn(Date, "now").mockReturnValue(1000);
  localStorage.setItem("passkey-enrollment:7", stored);
  snoozeEnrollmentPrompt("7");
  snoozeEnrollmentPrompt("7");
  expect(readEnrollmentRecord("7")).toEqual({ dismissals: 2, snoozeUntil: 1000 + 2_592_000_000 });
  expect(readEnrollmentRecord("8")).toEqual({ dismissals: 0, snoozeUntil: 0 });
});

// In a height of 800 the floor is 784 and the prompt's lowest top 584. Over a dialog from 600 to
// 700 it moves to 600 - 8 - 200 = 392. For one from 200 to 700 neither -8 above nor 708 below
// fits, and 184 free above beats 84 below, so it goes to 16.
test.each([
  ["stays in a narrow window", 900, { top: 600, bottom: 700 }, undefined],
  ["stays where the edges only touch", 1200, { top: 400, bottom: 584 }, undefined],
  ["stays beside the other", 1200, { top: 600, bottom: 700, right: 800 }, undefined],
  ["moves above the other", 1200, { top: 600, bottom: 700 }, 392],
  ["goes to the top where there is more room", 1200, { top: 200, bottom: 700 }, 16],
  ["stays low where there is more room", 1200, { top: 50, bottom: 600 }, 584],
])("the prompt %s", (_, innerWidth, other, top) => {
  const prompt = { left: 800, right: 1180, height: 200 };
  expect(placeEnrollmentPrompt(prompt, { left: 700, right: 1000, ...other }, { innerWidth, innerHeight: 800 })).toBe(
    top,
  );
});
