/*
 * Drives the audience and traffic pages against a local API and checks what a user reads, which
 * requests went out and what is stored. `openScreen` opens a page and hands back the tools of that
 * run: the simulated world, the user, the sent requests and a way to make coming requests fail.
 * Many expected figures are worked out from that same world, so they follow its data. Two tests do
 * without a page: one asks a query directly, the other renders a single piece.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { closeToast, shownToasts } from "@/kit/popups/toast";
import { showPiece } from "@/test/piece";
import { choose, openScreen, press } from "@/test/screen";
import { MINUTE } from "../../../local-api/clock.ts";
import { ticketCountOf } from "../../../local-api/sales/figures.ts";
import { salesOf, visitsOf } from "../../../local-api/sales/ledger.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { genderQuery } from "./audience-service";
import { FunnelStageRow } from "./traffic/TrafficFunnelPanel";

/**
 * Gives the whole text of the box around the first element with this title, so that a value can be
 * checked together with its title.
 */
const tile = (title: string) => screen.getAllByText(title)[0]!.parentElement!.textContent;
/**
 * The value must stand right before the title, so 1234 is looked for as `1,234Total Visitors`.
 * Text passes through `toLocaleString` unchanged, which allows the check for a dash.
 */
const expectTile = (title: string, value: string | number) =>
  waitFor(() => expect(tile(title)).toContain(`${value.toLocaleString("en-GB")}${title}`));
/**
 * Keeps the order on screen, so the first entry is the table's top row.
 */
const rowsOf = async (name: string) =>
  [...(await screen.findByRole("table", { name })).querySelectorAll("tbody tr")].map((row) => row.textContent);

test("figures that aren't ready are told from those that failed, and only these are tried again", async () => {
  await openScreen("/event/106/demographics/likes");
  await screen.findByText("These figures aren't ready yet");
  expect(screen.queryByRole("button", { name: "Try again" })).toBeNull();

  // Only the gender section is made to fail: the ages must still appear beside its error, and
  // trying again must bring the missing figure.
  await openScreen("/event/101/demographics", { before: ({ failNext }) => failNext("audience/gender", { times: 2 }) });
  await screen.findByText("We couldn't load these figures");
  await screen.findByText("Buyers aged 21-25");
  await press("Try again");
  await screen.findByText("357");
});

test("a report that isn't ready says so once, however often it is asked for", async () => {
  // The toast depends on exactly this message. One that merely begins the same would still count
  // as not ready, but raise no toast.
  const errors = [{ status: 404, message: "This report is not available yet. Please try again in 24 hours" }];
  vi.stubGlobal("fetch", async () => Response.json({ errors }, { status: 404 }));
  // `fetchQuery` rejects when the read fails; the error is swallowed here so that the test can go
  // on to the toasts.
  const ask = () =>
    queryClient.fetchQuery({ ...genderQuery({ type: "event", id: "7" }), staleTime: 0 }).catch(() => {});
  await ask();
  expect(shownToasts()).toHaveLength(1);
  // Closed before asking again, so that an empty list afterwards proves the second failure raised
  // no toast of its own.
  closeToast(shownToasts()[0]!.id);
  await ask();
  expect(shownToasts()).toEqual([]);
});

test("a brand's music is the musical part of its likes, by category", async () => {
  const { sent, user } = await openScreen("/brand/11/demographics/music");
  await press(/^Musician \/ Band/);
  expect((await rowsOf("Musician/Band")).every((row) => row.includes("Musician/Band"))).toBe(true);
  await user.click(screen.getByRole("tab", { name: "Likes" }));
  await screen.findByRole("button", { name: /^Festival/ });
  expect(location.pathname).toBe("/brand/11/demographics/likes");
  // One request serves both tabs, because music and likes read the same section and differ only in
  // the part they show.
  expect(sent("GET /api/audience/11/?type=brand&section=likes")).toHaveLength(1);
});

test("devices count refunded orders only when asked to", async () => {
  const { user } = await openScreen("/event/108/demographics/devices");
  // Keeps the digits alone, since a thousands separator would make `Number` give NaN.
  const totalOf = async () => Number((await screen.findByText(/in total$/)).textContent.replaceAll(/\D/g, ""));
  const valid = await totalOf();
  await user.click(screen.getByLabelText(/^Include refunded/));
  expect(await totalOf()).toBeGreaterThan(valid);
});

test("an event's places follow the source and the switch, and so does the assistant's prompt", async () => {
  const { user, world } = await openScreen("/event/108/geographics");
  const { body } = await signIn(USERS.owner, world).get("events/108/relationships/order_locations");
  // Counts Bristol's entries across the given lists of the API's answer, written the way the
  // table's row should read.
  const inBristol = (...lists: string[]) =>
    `Bristol ${lists.flatMap((list) => body[list]).filter(({ city }) => city === "Bristol").length}`;
  // Refunded orders are included at first, so the valid and the non-valid list are both counted.
  // The click below takes them out.
  expect((await rowsOf("Top Cities"))[0]).toBe(inBristol("order_locations", "non_valid_order_locations"));

  await user.click(screen.getByLabelText(/^Include refunded/));
  await user.click(screen.getByText("Purchase location"));
  expect((await rowsOf("Top Cities"))[0]).toBe(inBristol("ip_order_locations"));
  await press("Ask Orin");
  // Waits for the dynamic imports still under way after the press, before the prompt is looked
  // for.
  await vi.dynamicImportSettled();
  await screen.findByText(/\(ID 108\).*Purchase location.*valid orders only/);
});

test("a brand's geographics wait for the scope's pick, and never show another scope's figures", async () => {
  const { world, failNext } = await openScreen("/brand/10/geographics");
  await screen.findByRole("table", { name: "Top Cities" });
  await choose("Show buyers for", "Events in a city");
  await screen.findByText("Choose a city to see where the buyers of your events there are.");
  expect(screen.queryByText("Top Buyer Locations")).toBeNull();

  // Has to be set before Kyoto is picked, as it works on requests still to come, here those whose
  // address holds this text.
  failNext("event_city=Kyoto", { times: 2 });
  await choose("Events in a city", "Kyoto");
  await screen.findByRole("button", { name: "Try again" });
  // The dash shows that the figures of the scope before are gone, not left standing beside the
  // error.
  await expectTile("Orders", "—");
  await press("Try again");
  // The filter drops orders whose ticket count is 0, so the tile must leave them out too.
  await expectTile("Orders", salesOf(world, "110").orders.filter(ticketCountOf).length);
});

test("visits are counted in the chosen period and bucket", async () => {
  const { world, user, sent } = await openScreen("/event/101/traffic");
  await expectTile("Total Visitors", visitsOf(world, "101").length);
  await user.click(screen.getByText("Hourly"));
  await screen.findByText("View Hour");
  // Changing to hours must send exactly one request that asks for hours and unique visits; the
  // names of the parameters are left open.
  expect(sent(/traffic.*=hour&.*=unique/)).toHaveLength(1);

  await openScreen("/event/101/traffic?period=2001-01-01..2001-01-31", { world });
  await screen.findByText("No visits in this period yet");
});

test("dates are saved, chosen again and removed; what isn't a period in the storage is passed over", async () => {
  const { world, user } = await openScreen("/event/101/traffic?period=2001-01-01..2001-01-31", {
    // This is valid JSON, but neither entry is a period. The first save must therefore leave a
    // list with the new period alone, not one added to these two.
    before: () => localStorage.setItem("traffic-periods:101", '["nonsense", 7]'),
  });
  await press("Save these dates");
  expect(localStorage.getItem("traffic-periods:101")).toBe('["2001-01-01..2001-01-31"]');
  // Leaves the saved period first, so that choosing it from the menu has a visible effect.
  await choose("Period", "All time");
  await expectTile("Total Visitors", visitsOf(world, "101").length);
  await press("Saved dates");
  await user.click(await screen.findByRole("menuitem", { name: /2001/ }));
  await screen.findByText("No visits in this period yet");
  await press("Remove from saved dates");
  // With its last entry removed, the menu's button must go as well.
  expect(screen.queryByRole("button", { name: "Saved dates" })).toBeNull();
});

test("limited stats get campaigns without money, on the page and in the answer", async () => {
  const { user, world } = await openScreen("/event/101/traffic/campaigns", { as: USERS.limitedStats });
  await screen.findByText("Your role does not show money");
  await user.click(screen.getByText("Campaign"));
  await user.click(await within(await screen.findByRole("table")).findByText("on-sale"));
  await screen.findByText("Orders by traffic source");
  expect(screen.getByRole("main").textContent).not.toContain("£");
  // Asks the API as the same user, because a page without money doesn't show whether the answer
  // held any.
  const answer = await signIn(USERS.limitedStats, world).get(
    "events/101/relationships/traffic-campaigns?group_by=source",
  );
  expect(JSON.stringify(answer.body)).not.toContain("revenue");
});

test("the funnel comes after 'preparing'; a rate limit can be tried again, a refusal can't", async () => {
  const { world, failNext } = await openScreen("/event/101/traffic/funnel");
  await screen.findByText(/prepar/i);
  // Moves the simulated clock on, so the test needn't wait in real time for the report to be
  // prepared.
  world.clock.advance(MINUTE);
  await choose("Period", "Last 90 days");
  await screen.findByRole("heading", { name: "Bought tickets" });

  failNext("traffic-funnel", { status: 429, times: 3 });
  await choose("Period", "Last 7 days");
  await screen.findByText(/Wait a minute, then try again/);
  // Set before the press, so that the retry meets a refusal instead of the rate limit. The refusal
  // must then take the button away.
  failNext("traffic-funnel", { status: 403 });
  await press("Try again");
  await screen.findByText(/Your role does not include this report/);
  expect(screen.queryByRole("button", { name: "Try again" })).toBeNull();
});

test("a funnel stage that wasn't counted offers the days since it is", async () => {
  const onShowFrom = vi.fn();
  // The nulls stand for a stage that wasn't counted, as opposed to one with 0 sessions.
  // `dataSince` carries a time, but the callback must get the date alone.
  const stage = {
    key: "cart",
    sessions: null,
    orders: null,
    rateFromPrevious: null,
    comparedWith: "",
    dataSince: "2026-11-05 09:00:00",
  };
  await showPiece(<FunnelStageRow stage={stage} largest={10} onShowFrom={onShowFrom} />, {
    catalogues: ["trafficCampaigns"],
  });
  await press("Show figures from 5 Nov 2026");
  expect(onShowFrom).toHaveBeenCalledWith("2026-11-05");
});
