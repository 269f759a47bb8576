/*
 * Opens the hub pages of acts, stages and days against the local API and uses them as a person
 * would, by headings, buttons and links. Where a test needs certain data, it makes the `World`
 * first, adds to it or reads its seeded days, and then opens the page on that same world. Changes
 * by a colleague go through a second client, so the page has to notice them. The last test calls
 * `hotelCostSummary` itself, with the texts of the shared i18n instance.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { getI18n } from "react-i18next";
import { expect, test } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { refresh } from "@/kernel/cache/refresh";
import { getFormat } from "@/kernel/format/useFormat";
import { artistFields, artists } from "../../../local-api/artists/artists.ts";
import { programmingItemFields, programmingItems } from "../../../local-api/artists/programme.ts";
import { seededDay, USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { toApiDay } from "../../../local-api/times.ts";
import { enter } from "../../../local-api/workspace/collection.ts";
import { World } from "../../../local-api/world.ts";
import { hubFormatOf } from "./useHubFormat";
import { hotelCostSummary } from "./act-costs";

const EVENT = "/event/101/management";
/**
 * Waits for the heading and takes the `section` around it, so that a later `within` can't match
 * the same text in another card.
 */
const cardNamed = async (name: string) => (await screen.findByRole("heading", { name })).closest("section")!;

test("an act's page says what is missing, and takes the cost of a flight", async () => {
  const { world } = await openScreen(`${EVENT}/artists/4/hub`);
  const notStarted = "Advancing hasn't started for this performer.";
  await screen.findByText(`Still needed for Mira Solberg: a hotel. ${notStarted}`);
  // Saved by a separate client and not on the page, which has to catch up without a `refresh`
  // here.
  await signIn(USERS.producer, world).patch("event/101/talent-bookings/4", { accommodation_id: 1 });
  // A string matches only an element's whole text, so the longer line from before, which also
  // names the hotel, can't be one of the two.
  await waitFor(() => expect(screen.getAllByText(notStarted)).toHaveLength(2));
  expect(within(await cardNamed("Open tasks")).getByText("Ask Mira Solberg's manager for her rider")).toBeTruthy();
  const costs = await cardNamed("Costs");
  await press("Enter: NV418", costs);
  await fill({ Amount: "240.50" }, await findDialog());
  await press("Save", await findDialog());
  await within(costs).findByText("Inbound · £240.50");
  // £890.50 is the £240.50 just entered on top of £650.00, the amount that the crew must not see
  // in the next test.
  await within(costs).findByText("£890.50");

  await press("Change: NV418", costs);
  // The dialog stays open with 250 typed in it while the colleague saves another amount.
  await fill({ Amount: "250" }, await findDialog());
  const colleague = signIn(USERS.producer, world);
  // The first save left the cost at version 1, so this patch is accepted and the open dialog is
  // then one version behind.
  await colleague.patch("event/101/talent-bookings/4/costs/trips/1", {
    amount_cents: 30_000,
    currency: "GBP",
    expected_version: 1,
  });
  // Brings the £300.00 to the card before the dialog is saved. The save must be refused even so:
  // fresh data on the page may not lift the version that the dialog was opened with.
  await refresh({ path: "event/101/talent-bookings" });
  await within(costs).findByText("Inbound · £300.00");
  await press("Save", await findDialog());
  await screen.findByText("Someone else changed this first. The latest version is showing now.");
  // The refused £250 has not replaced the colleague's amount.
  await within(costs).findByText("Inbound · £300.00");
});

test("whoever may not read money is told whom to ask", async () => {
  const { sent } = await openScreen(`${EVENT}/artists/4/hub`, { as: USERS.crew });
  // Has to come before the checks for what is absent: it waits for the page, and on an empty page
  // those would pass without proving a thing.
  within(await cardNamed("Deal and payments")).getByText(/Ask an owner, admin or producer/);
  expect(screen.queryByRole("heading", { name: "Costs" })).toBeNull();
  expect(document.body.textContent).not.toContain("£650");
  // Not drawing the amounts isn't enough: the page may not even ask for them, or they would reach
  // the browser all the same.
  expect(sent(/costs|payments-due/)).toEqual([]);
});

test("a day leads to its stages and acts, to the other days, and by name to anything", async () => {
  const world = new World();
  // The days are counted from the event's seeded day, nine days before it and the day itself, so
  // the test holds on whatever date it runs.
  const [rehearsal = "", show = ""] = [-9, 0].map((days) => toApiDay(seededDay(world, "101", days)));
  // The page's own formatter writes the names of the buttons and headings, as the seeded days have
  // no fixed text to look for.
  const { day, longDay } = hubFormatOf(getFormat("en-GB"));
  const { user } = await openScreen(`${EVENT}/schedule/${show}`, { world });
  await press("Open Quay Room");
  await screen.findByRole("heading", { name: "Quay Room", level: 1 });
  await press(`Open ${longDay(show)}`);
  await press(day(rehearsal));
  await screen.findByRole("heading", { name: longDay(rehearsal), level: 1 });
  await user.type(screen.getByRole("combobox", { name: "Find an act, stage or day" }), "orch");
  await user.click(await screen.findByRole("option", { name: /Orchid & Iron/ }));
  await screen.findByRole("heading", { name: "Orchid & Iron", level: 1 });
});

test("a set after midnight leads to the evening that it belongs to", async () => {
  const world = new World();
  const friday = toApiDay(seededDay(world, "108"));
  await openScreen("/event/108/management/artists/150/hub", { world });
  const sets = await cardNamed("Set times");
  within(sets).getByText(/^00:30/);
  // The set starts at 00:30, which the calendar puts on the next day, yet its first link must end
  // with the day on which the evening began.
  expect(within(sets).getAllByRole("link")[0]!.getAttribute("href")).toMatch(new RegExp(`/schedule/${friday}$`));
});

test("a talk is on its speaker's page, and on its room's", async () => {
  const world = new World();
  // The id comes from the new booking and ties the two together: the session names it as a number
  // among its participants, and the address of the page uses it as it is.
  const { id } = enter(world, "talent_booking", artists, { ...artistFields, eventId: "101", display_name: "Ada King" });
  enter(world, "programming_item", programmingItems, {
    ...programmingItemFields,
    eventId: "101",
    kind: "session",
    title: "Measuring quiet",
    venue_id: 2,
    start_at: `${toApiDay(seededDay(world, "101"))} 17:00:00`,
    participants: [{ talent_booking_id: Number(id) }],
  });
  await openScreen(`${EVENT}/artists/${id}/hub`, { world });
  within(await cardNamed("Set times")).getByText("Measuring quiet", { exact: false });
  // The session counts as a set with a stage, so neither may be listed as missing. The line itself
  // remains, because other things still are.
  expect((await screen.findByText(/^Still needed for Ada King/)).textContent).not.toMatch(/set time|stage/);
  // Opened on the same world, so that the session entered above is on the stage's page too.
  const { user } = await openScreen(`${EVENT}/stages/2`, { world });
  await user.click(await screen.findByRole("link", { name: "Measuring quiet" }));
  await screen.findByRole("heading", { name: "Ada King", level: 1 });
});

test("a stage that is gone is asked for once, and what fails in passing twice", async () => {
  const { sent } = await openScreen(`${EVENT}/stages/77`);
  await screen.findByText("It may have been removed, or the link is out of date.");
  // Asking again can't bring back a stage that is gone, so one request is all there may be.
  expect(sent("GET /api/event/101/hubs/stage/77")).toHaveLength(1);
  const path = "GET /api/event/101/hubs/performer/4";
  // Both the request and its one retry have to fail: with a single failure the retry would
  // succeed, and the button would not appear.
  const failing = await openScreen(`${EVENT}/artists/4/hub`, {
    before: ({ failNext }) => failNext(path, { times: 2 }),
  });
  await screen.findByRole("button", { name: /try again/i });
  await waitFor(() => expect(failing.sent(path)).toHaveLength(2));
});

test("a stay says its nights, rooms and rate", async () => {
  await openScreen(`${EVENT}/stages/1`);
  const t = getI18n().getFixedT("en-GB", "eventCosts");
  const stay = { nights: 1, rooms: 2, priceSource: "own", rateCents: 9000, rateCurrency: "GBP", blockRate: null };
  // A `block` stay takes its rate from `blockRate` alone. This one still carries its own 9000, yet
  // says that it has no rate until the block has one; then 8000 reads as £80.00.
  const block = { ...stay, priceSource: "block" };
  expect(hotelCostSummary(stay, t, "en-GB")).toBe("1 night, 2 rooms · £90.00 a night");
  expect(hotelCostSummary({ ...stay, rateCents: null }, t, "en-GB")).toContain("no rate yet");
  expect(hotelCostSummary(block, t, "en-GB")).toContain("no rate yet");
  expect(hotelCostSummary({ ...block, blockRate: { rateCents: 8000, currency: "GBP" } }, t, "en-GB")).toContain(
    "£80.00 a night from the hotel block",
  );
});
