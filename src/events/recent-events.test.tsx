/*
 * Runs a series of views against a list limited to three events, where each expectation builds on
 * what the earlier views left.
 */
import { expect, test } from "vitest";
import { testEvent } from "@/test/events";
import { rememberRecentEvent } from "./recent-events";

test("a view moves its event to the head, the oldest makes room, and users don't share theirs", () => {
  const view = (id: string, isKnown = true, userId = "1") =>
    rememberRecentEvent(id, isKnown ? testEvent(id) : null, { userId, limit: 3, lastSection: "tickets" })?.data.map(
      (event) => event.id,
    );
  // Leaves 3, 2, 1. Event 1 can then be viewed without a card, but 9 can't.
  for (const id of ["1", "2", "3"]) view(id);
  expect(view("1", false)).toEqual(["1", "3", "2"]);
  expect(view("9", false)).toBeUndefined();
  expect(view("4")).toEqual(["4", "1", "3"]);
  expect(view("5", true, "2")).toEqual(["5"]);
});
