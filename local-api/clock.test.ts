/*
 * Checks that jobs queued out of order run by due time, including one that another job queues.
 */
import { expect, test } from "vitest";
import { Clock, DAY, HOUR } from "./clock.ts";

test("jobs run once, in their order and at their own times, those that they set off too", () => {
  const clock = new Clock();
  const start = clock.now().getTime();
  const hours: number[] = [];
  const note = () => void hours.push(Math.round((clock.now().getTime() - start) / HOUR));
  clock.after(2 * DAY, note);
  clock.after(5 * HOUR, note);
  clock.after(HOUR, () => clock.after(HOUR, note));

  clock.advance(DAY);
  clock.advance(HOUR);
  note();
  // The nested job gives 2, the next 5, and the direct call 25; the job at 48 hours is still
  // waiting.
  expect(hours).toEqual([2, 5, 25]);
});
