/*
 * Tests the tour screens against a simulated server world, and the sales calculations and web
 * address check directly. The screen tests open an address as some user, act through labels and
 * roles as a person would, and then look at the screen, at the requests sent or at what the world
 * has stored. Most waiting is done by finding a text first, because a check for absence would also
 * pass on a page that has not loaded yet.
 */
import { fireEvent, screen, waitFor, within } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { appConfig } from "@/kernel/config";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";
import { World } from "../../../local-api/world.ts";
import { dailySalesQuery, daysByCurrency, pointsByDay, withRunningTotals } from "./tour-performance";
import { slugProblem } from "./tour-values";

test.each([
  ["two words", "slugInvalidChars"],
  ["Tour_2-b", undefined],
  ["own", undefined],
  ["other", "slugAlreadyTaken"],
  ["Other", undefined],
])("the web address %j: %s", (slug, problem) => {
  const tours = [
    { id: "1", slug: "own" },
    { id: "2", slug: "other" },
  ];
  // The tour being checked has id "1", so its own slug "own" is no clash, while "other" belongs to
  // id "2".
  expect(slugProblem(slug, tours, "1")).toBe(problem);
});

test("the chart's days have no gaps, and no sales make no chart", () => {
  const sold = (orderDate: string, count: number) => ({
    orderDate,
    group_num_sales: count,
    revenue: 0,
    grossRevenue: 0,
  });
  // The days are given newest first on purpose: the range comes from the smallest and largest
  // date, not from the order. From 27 February to 1 March is two days apart, plus one, so three
  // points across the end of the month.
  const points = pointsByDay([sold("2027-03-01", 2), sold("2027-02-27", 5)], "group_num_sales");
  expect(points.map(({ date, value }) => [date, value])).toEqual([
    ["2027-02-27", 5],
    ["2027-02-28", 0],
    ["2027-03-01", 2],
  ]);
  // Without days the smallest time is Infinity and the largest -Infinity, so the computed length
  // is -Infinity, which Array.from treats as 0.
  expect(pointsByDay([], "revenue")).toEqual([]);
});

test("running totals follow the order shown, within one currency", () => {
  const day = (orderDate: string, currency: string, revenue: number) => ({
    orderDate,
    currency,
    revenue,
    grossRevenue: null,
    group_num_sales: 1,
  });
  // The row without a currency joins the GBP rows. Amounts become minor units: 0.1 and 0.2 pounds
  // are 10 and 20, while 3500 yen stay 3500, as the yen has no smaller unit.
  const days = daysByCurrency(
    [day("2027-01-01", "", 0.1), day("2027-01-01", "JPY", 3500), day("2027-01-02", "GBP", 0.2)],
    "GBP",
  );
  const totalsIn = (code: string) =>
    withRunningTotals(days.get(code)!, { key: "orderDate", direction: "desc" }).map((row) => row.revenue_total);
  // Newest first, the pounds start with 20 from 2 January and reach 30 with the 10 from 1 January.
  // The yen never enter that sum.
  expect([totalsIn("GBP"), totalsIn("JPY")]).toEqual([[20, 30], [3500]]);
});

test("a tour is built from a long list of events, which grows as it is scrolled", async () => {
  const world = new World();
  // Copies of one event, with their own names and slugs, make the list longer than the 50 and 100
  // entries expected below.
  for (let night = 1; night <= 120; night++)
    world.events.create({ ...world.events.find("106")!, displayName: `Night ${night}`, slug: `night-${night}` });
  const { user } = await openScreen("/tours/new", { world });
  await fill({ "Tour Name": "Velvet Foxes" });
  const list = await screen.findByLabelText("Available Events", { selector: "ul" });
  await waitFor(() => expect(screen.queryByText(/Hold tight/)).toBeNull());
  // fireEvent returns true unless the event's default was prevented, so the expression goes on to
  // the number of entries after the scroll.
  const shownAt = (scrollTop: number) => fireEvent.scroll(list, { target: { scrollTop } }) && list.children.length;
  expect([list.children.length, shownAt(3000), shownAt(0)]).toEqual([50, 100, 50]);
  // It is over, so those to come stand before it.
  expect(within(list).queryByText("Harvest Supper")).toBeNull();

  await user.type(screen.getByPlaceholderText("Filter Events"), "NIGHT 117{Enter}");
  // Filtering has to leave a single button before the press, or it would not be clear which event
  // is added.
  await waitFor(() => expect(screen.getAllByText("Add to tour")).toHaveLength(1));
  await press("Add to tour");
  await press("Create Tour");
  // The first attempt is refused over the web address. The form keeps the name and the added
  // event, so only the address is filled in again.
  await screen.findByText(/Another tour is already using this web address/);
  await fill({ "Tour URL": "foxes-again" });
  await press("Create Tour");
  await screen.findByRole("link", { name: "Velvet Foxes" });
  const { slug, eventIds } = world.tours.all().at(-1)!;
  expect([slug, eventIds.map((id) => world.events.find(id)?.displayName)]).toEqual(["foxes-again", ["Night 117"]]);
});

test("an unverified user meets the identity check, and can't add events that they only promote", async () => {
  await openScreen("/tours/new", { as: USERS.promoter });
  await screen.findByText("Please verify your account to continue creating a Tour.");
  // A button counts as blocked by either the native attribute or the ARIA one, which leaves it
  // focusable.
  for (const button of await screen.findAllByRole("button", { name: "Add to tour" }))
    expect(button.matches(":disabled, [aria-disabled=true]")).toBe(true);
});

test("a save keeps the events that were not removed, after saying who can open a removed one", async () => {
  const { world } = await openScreen("/tour/21/details");
  // The search for the button is limited to the list item of this event, since other events have
  // the same button.
  await press("Remove from tour", (await screen.findByRole("link", { name: "Harvest Supper" })).closest("li")!);
  await screen.findByText(/^People who are only on this tour’s team/);
  await press(/Save changes/i);
  await screen.findByText("Saved");
  expect(world.tours.find("21")?.eventIds).toEqual(["110", "101", "103", "104", "109"]);
});

test("an event that somebody opened only through the tour isn't offered to them once they have removed it", async () => {
  const world = new World();
  await openScreen("/tour/20/details", { world, as: world.users.find("61") });
  await press("Remove from tour");
  // Once removed, the event is offered for adding again, until the save takes effect.
  await screen.findByText("Add to tour");
  await press(/Save changes/i);
  await screen.findByText("No events to add.");
});

test("a picture in the text that is still on its way isn't lost by leaving or saving", async () => {
  const { world, user, hold } = await openScreen("/tour/21/details");
  // Holds back the answer to the upload until the returned function is called, so the steps
  // between run with the file still on its way.
  const arrive = hold("POST /api/uploads");
  await screen.findByRole("textbox", { name: /^Intro Text/ });
  fireEvent.change(document.querySelector("input[type=file]")!, {
    target: { files: [new File(["1"], "stage.png", { type: "image/png" })] },
  });
  await user.click(screen.getByRole("link", { name: "Home" }));
  // Leaving through the link raises a dialog; staying keeps the page and its upload.
  await press("Stay", await findDialog());
  await fill({ "Tour Name": "Autumn rooms" });
  await press(/Save changes/i);
  await screen.findByText("Wait until the file is uploaded.");
  arrive();
  await waitFor(() => expect(screen.queryByText("Wait until the file is uploaded.")).toBeNull());
  await press(/Save changes/i);
  await screen.findByText("Saved");
  expect(world.tours.find("21")?.description).toContain("<img");
});

test("performance is totalled per currency, in the chosen time zone, and without revenue for limited stats", async () => {
  const { sent } = await openScreen("/tour/21/performance");
  await press("JPY");
  await choose("Time zone", "Asia/Tokyo");
  const days = await screen.findByRole("table", { name: "Total Daily Sales" });
  // The choice of zone must lead to exactly one request for the daily sales.
  await waitFor(() => expect(sent(/daily_sales.*Tokyo/)).toHaveLength(1));
  // The last row holds the totals. Its text runs the cells together, so \D+ stands for the
  // characters between the figures.
  expect(within(days).getAllByRole("row").at(-1)?.textContent).toMatch(/^Total181\D+605,150\D+[\d,]+$/);
  screen.getByText("60.57 %");

  await openScreen("/tour/21/performance", { as: USERS.limitedStats });
  await screen.findByRole("table", { name: "Total Daily Sales" });
  // Means something only after the table has been found above.
  expect(screen.queryByText(/Revenue/)).toBeNull();
});

test("whoever sees none of a tour's sales finds it listed, but no page that says there are none", async () => {
  await openScreen("/tours", { as: USERS.promoter });
  await screen.findByText("A Season of Lights");
  expect(screen.queryByRole("link", { name: "A Season of Lights" })).toBeNull();
  await openScreen("/tour/21/performance", { as: USERS.promoter });
  await screen.findByText("Permission Denied");
});

test("the daily totals hold every day, also from a server that gives a few at once", async () => {
  const days = ["01", "02", "03", "04", "05"].map((day) => ({ orderDate: `2026-12-${day}`, group_num_sales: 1 }));
  const serve = async (address: string) => {
    const { searchParams } = new URL(address, location.href);
    // However many rows are asked for, at most two are given. The first request brings two, and
    // the next pages bring two and one, which reaches the total of five and ends the loop.
    const size = Math.min(Number(searchParams.get("limit")), 2);
    const from = (Number(searchParams.get("page")) - 1) * size;
    return Response.json({ data: days.slice(from, from + size), meta: { total: days.length } });
  };
  vi.stubGlobal("fetch", serve);
  // Compares just the fields set above, so the rows may carry others.
  expect(await queryClient.fetchQuery(dailySalesQuery("20", undefined))).toMatchObject(days);
});

test("a tour's page opens also where the ticket site speaks no https", async () => {
  const { API_CONSUMER } = appConfig;
  appConfig.API_CONSUMER = "http://tickets.example";
  const open = vi.spyOn(window, "open").mockReturnValue(null);
  // The configuration is shared by the module, so it is put back even when an expectation fails.
  onTestFinished(() => {
    appConfig.API_CONSUMER = API_CONSUMER;
    open.mockRestore();
  });
  await openScreen("/tour/21/details");
  await press("Preview");
  // The text is used as a pattern: the address must begin this way but may go on after the slug.
  expect(open.mock.calls.map(([address]) => address)).toEqual([
    expect.stringMatching("^http://tickets.example/tour/season-of-lights"),
  ]);
});
