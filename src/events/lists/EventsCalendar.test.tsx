/*
 * Checks that the calendar puts an event's state in front of its name. Each case changes one event
 * in a world of its own, then opens the events page and switches to the calendar.
 */
import { screen } from "@testing-library/react";
import { test } from "vitest";
import { openScreen, press } from "@/test/screen";
import { World } from "../../../local-api/world.ts";

test.each([
  ["Cancelled", { flagCancelled: true }],
  ["Postponed", { flagPostponed: true }],
])("an event that doesn't take place then says so in the calendar: %s", async (state, change) => {
  const world = new World();
  // Done before the screen opens, so the first load already has the change.
  world.events.change("101", change);
  await openScreen("/events", { world });
  await press("Calendar View");
  await screen.findAllByText(new RegExp(`${state}: Winter Lights`));
});
