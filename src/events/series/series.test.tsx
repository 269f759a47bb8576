/*
 * Runs the series screens against a local API and checks both what the user reads and what the API
 * holds or was sent. Tests that need particular events or rules build a World first and hand it to
 * openScreen, then read the same World afterwards. The others look at the recorded requests
 * instead. Steps wait for their message before the data is checked, because the writes are
 * asynchronous.
 */
import { screen, waitFor } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { createEvent } from "../../../local-api/events/events.ts";
import { eventSeries, eventsOfSeries, seriesOfEvent } from "../../../local-api/events/series.ts";
import { USERS } from "../../../local-api/seed.ts";
import { World } from "../../../local-api/world.ts";
import { EventSeriesService } from "../event-series-service";

/**
 * Creates a draft for brand 10, the brand whose page the first test opens.
 */
const addEvent = (world: World, displayName: string) =>
  createEvent(world, USERS.owner, { owner: "10", flagDraft: true, displayName });

test("a suggested series takes in later events, but none that was removed by hand", async () => {
  const world = new World();
  const first = addEvent(world, "Warehouse Sessions #1");
  // Two events of the same name apart from their number make up the suggestion, whose chip names
  // the count.
  addEvent(world, "Warehouse Sessions #2");
  const { user } = await openScreen("/brand/10/event-series", { world });
  await press("Warehouse Sessions (2 events)");
  await screen.findByText("Warehouse Sessions is now a series");
  const { id } = seriesOfEvent(world, first)!;
  // Created after the series, so it can only get in through the series' rule.
  addEvent(world, "Warehouse Sessions #3");

  await user.click(screen.getByText("Warehouse Sessions"));
  await press("Remove Warehouse Sessions #1");
  await screen.findByText("Event removed from the series");
  // The last two characters tell the events apart. "#1" still fits the rule by its name, yet must
  // stay out because it was removed by hand.
  expect(eventsOfSeries(world, id).map(({ displayName }) => displayName.slice(-2))).toEqual(["#2", "#3"]);
});

test("whoever renames a published event out of its series can add it again, also before anything is sold", async () => {
  const world = new World();
  // The rule looks at the start of the name, so "NEW DATE: The Velvet Foxes" falls out of it
  // although it still contains "The Velvet".
  eventSeries(world).change("2", { match_rule: { name_starts_with: "The Velvet" }, event_ids: [] });
  // Without sales, to show that the offer doesn't depend on them.
  world.events.change("102", { hasSales: false });
  await openScreen("/event/102/details", { world });
  await fill({ "Event Name": "NEW DATE: The Velvet Foxes", "Short Event Name": "Foxes" });
  await press("Save Event");
  await screen.findByText(/^Under its new name, this event isn't in the series “Lantern Hall nights”/);
  // The rename alone adds nothing; the event comes in only after the button in the message is
  // pressed.
  expect(eventsOfSeries(world, "2")).toEqual([]);
  await press("Add to the series");
  await screen.findByText("Event added to the series");
  expect(eventsOfSeries(world, "2")).toMatchObject([{ id: "102" }]);
});

test("an edit carries its version; deleting asks again about automatic messages", async () => {
  const { user, sent, failNext } = await openScreen("/brand/10/event-series");
  // Opens the row's menu anew for each choice. The pattern matches one button because the list
  // holds one series.
  async function choose(name: string) {
    await press(/^More actions/);
    await user.click(await screen.findByRole("menuitem", { name }));
  }
  await choose("Edit");
  await fill({ Name: " Late nights ", "Event name contains": "late" }, await findDialog());
  await press("Save");
  await screen.findByText("Series saved");
  // The spaces typed around the name are gone, the empty description is sent as null, and
  // lock_version names the version that was edited.
  expect(sent("PATCH /api/brand/10/event-series/2")).toMatchObject([
    { name: "Late nights", description: null, match_rule: { name_contains: "late" }, lock_version: 1 },
  ]);

  await choose("Edit");
  await fill({ "Event name contains": "later" }, await findDialog());
  // Changing the rule of an existing series warns before saving. This edit is then dropped, and
  // "Leave" confirms that unsaved changes may go.
  await screen.findByText(/^Events whose names no longer match leave the series/);
  await press("Cancel");
  await press("Leave");

  await choose("Delete");
  // Only the next DELETE fails. The failure has no message count, so the dialog shows the server's
  // own text.
  failNext("DELETE", { status: 422, code: "in_use", message: "Messages are sent for this series" });
  await press("Delete series");
  await screen.findByText("Messages are sent for this series");
  await press("Pause messages and delete");
  await screen.findByText("No series yet");
  // Just one request may carry the pausing flag: the second, after the user has agreed to it.
  await waitFor(() => expect(sent("event-series/2?pause_automatic_messages=1")).toHaveLength(1));
});

test("the picker keeps its paging within bounds and names the chosen series", async () => {
  const { sent } = await openScreen("/brand/10/event-series");
  // Page 0 is raised to 1, 500 per page is cut to 50 and the search text is trimmed. The chosen
  // series still comes back by its id, although the search finds nothing.
  const { options, selected } = await EventSeriesService.pickerOptions("10", " nothing ", "2", 0, 500);
  expect([options, selected]).toEqual([[], { id: "2", name: "Lantern Hall nights" }]);
  expect(sent("picker-options?q=nothing&page=1&per_page=50&selected_id=2")).toHaveLength(1);
});
