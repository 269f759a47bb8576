import { screen } from "@testing-library/react";
import { test } from "vitest";
import { openScreen, press } from "@/test/screen";
import { World } from "../../../local-api/world.ts";

test("a cancelled event says so in the calendar", async () => {
  const world = new World();
  world.events.change("101", { flagCancelled: true });
  await openScreen("/events", { world });
  await press("Calendar View");
  await screen.findAllByText(/Cancelled: Winter Lights/);
});
