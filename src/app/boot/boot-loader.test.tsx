/*
 * Checks the loader's language, its changing tips, its holds and the reloads of a page that
 * doesn't start. Fake timers drive all the waiting, and each test begins with a new loader element
 * in the body.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import {
  dismissBootLoader,
  holdBootLoader,
  isBootLoaderPresent,
  releaseBootLoader,
  startAgainSoon,
} from "@/kernel/boot-loader";
import { findBootLocale, startBootLoader } from "./boot-loader";
import { bootTips } from "./tips";

beforeEach(() => {
  vi.useFakeTimers();
  document.body.innerHTML = '<div id="ks-boot-loader"><p id="ks-boot-loader-msg"></p></div>';
});
afterEach(() => void vi.clearAllTimers());

// `EN-US` isn't a key of the tips as written, so it goes through the mapping to `en-US`. In the
// last case no candidate is spoken, which leaves the default.
test.each([
  [["fr", "de"], "fr"],
  [["xx", "pt-BR", "sv"], "sv-SE"],
  [[null, "EN-US"], "en-US"],
  [["pt-BR"], "en-GB"],
])("the languages %j boot in %s", (candidates, locale) => expect(findBootLocale(candidates, bootTips)).toBe(locale));

test("each tip gives way to another, until the loader goes, even in the middle of a fade", () => {
  startBootLoader({ "en-GB": { a: "A", b: "B" } });
  const first = document.body.textContent;
  // The change begins at 7000 ms and the new text is in place 400 ms later.
  vi.advanceTimersByTime(7400);
  expect(document.body.textContent).toBe(first === "A" ? "B" : "A");
  // This reaches 14100 ms, 100 ms into the second fade. The fade's end at 14400 then finds no
  // element, and the tick at 21000 clears the interval.
  vi.advanceTimersByTime(6700);
  document.body.replaceChildren();
  vi.advanceTimersByTime(7000);
  expect(vi.getTimerCount()).toBe(0);
});

// Holds are counted: one release after two holds must not let the loader go.
test("the loader stays until its last hold is released", () => {
  holdBootLoader();
  holdBootLoader();
  releaseBootLoader();
  vi.runAllTimers();
  expect(isBootLoaderPresent()).toBe(true);
  releaseBootLoader();
  vi.runAllTimers();
  expect(isBootLoaderPresent()).toBe(false);
});

test("a page that never starts asks again less and less often, and at once again after a good start", () => {
  const reload = vi.fn();
  vi.stubGlobal("location", { reload });
  const startsWithin = (ms: number) => {
    reload.mockClear();
    startAgainSoon();
    vi.advanceTimersByTime(ms);
    return reload.mock.calls.length;
  };
  expect([startsWithin(3000), startsWithin(5900)]).toEqual([1, 0]);
  // Lets the second, longer wait run out, so that its reload isn't counted in the next
  // measurement.
  vi.runAllTimers();
  dismissBootLoader();
  document.body.innerHTML = '<div id="ks-boot-loader"></div>';
  expect(startsWithin(3000)).toBe(1);
  dismissBootLoader();
  vi.unstubAllGlobals();
});
