/*
 * Tests the auction rules on parsed data, then the whole screen against the local API. The screen
 * tests act as a user would, and use the `World` to prepare data, to play the colleague who
 * changes something meanwhile, and to check what was stored. Several pass their own `World`,
 * changed before the screen opens.
 */
import { screen, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { salesOf } from "../../../local-api/sales/ledger.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { auctions, bids } from "../../../local-api/tickets/auctions.ts";
import { ticketTypes } from "../../../local-api/tickets/inventory.ts";
import { World } from "../../../local-api/world.ts";
import { auctionProblems, auctionValuesOf, EventAuction, statusOf } from "./auction";

/**
 * Mixes the two kinds of time on purpose: the start has no offset and means 18:00 in Tokyo, which
 * is 09:00 UTC, while the end is absolute and means 20:00 there.
 */
const stored = {
  id: 1,
  url_name: "vip",
  minimum_bid: "1",
  enabled: 1,
  timezone: "Asia/Tokyo",
  start_date: "2027-05-01 18:00:00",
  end_date: "2027-05-01T11:00:00Z",
};
const auction = parse(EventAuction, stored);

// One minute before the start, then exactly at the start and at the end, to pin down which side
// each limit belongs to.
test.each([
  ["08:59", "scheduled"],
  ["09:00", "live"],
  ["11:00", "ended"],
])("at %s UTC an auction in Tokyo is %s", (time, status) => {
  expect(statusOf(auction, new Date(`2027-05-01T${time}:00Z`))).toBe(status);
});

// Each change is laid over values without problems, so the listed fields are due to it alone. The
// last row sets the end to the very start of the auction. The order of the names counts, as arrays
// are compared in order.
test.each([
  [{ urlName: "-a-" }, []],
  [{ urlName: "--", minimumBid: 50 }, ["urlName", "minimumBid"]],
  [{ endDate: "2027-05-01T18:00:00" }, ["endDate"]],
])("%o is wrong in %o", (change, fields) => {
  expect(Object.keys(auctionProblems({ ...auctionValuesOf(auction, "GBP", "UTC"), ...change }, "GBP"))).toEqual(fields);
});

/**
 * Opens the menu of the row that holds the given text and picks an entry. `inside` limits the
 * search for the row to a dialog, where the table behind it could hold the same text; the entry
 * itself is sought on the whole screen.
 */
async function fromRow(row: string, entry: string, inside = document.body) {
  await press(/actions/i, (await within(inside).findByText(row)).closest<HTMLElement>("[role=row], tr")!);
  (await screen.findByRole("menuitem", { name: entry })).click();
}

test("a new auction takes its address from its name, and is made once though the first answer is lost", async () => {
  const { world, failNext } = await openScreen("/event/101/auctions");
  await press("New auction");
  const dialog = await findDialog();
  await fill({ Name: "Front Row", "Minimum bid": "12.50", "Number of items": "2" }, dialog);
  await fill({ Starts: "2031-05-01 18:00", Ends: "2031-05-02 18:00" }, dialog);
  for (const item of [/item 1/, /item 2/]) await choose(item, ticketTypes(world).find("203")!.displayName);
  // The server creates the auction but the form sees a failure, so the second Save repeats a
  // request that has already worked.
  failNext("POST /api/events/101/auctions", { status: 0, isCarriedOut: true });
  await press("Save", dialog);
  await within(dialog).findByRole("alert");
  await press("Save", dialog);
  await screen.findByText("Auction created.");
  // Matching against an array also checks its length, so a second "Front Row" would fail here. The
  // address was never typed: it comes from the name.
  expect(auctions(world).all(({ name }) => name === "Front Row")).toMatchObject([
    {
      urlName: "front-row",
      minimumBid: 12.5,
      reserve: 0,
      ticketTypeIds: [203, 203],
      startDate: expect.stringMatching(/^2031-05-01.18:00/),
    },
  ]);
});

test("a taken address and a colleague's save both leave the form as it was typed", async () => {
  const world = new World();
  // A copy of auction 1 with its own address, which leaves "meet-the-band" taken when the form for
  // auction 2 asks for it.
  auctions(world).add({ ...auctions(world).find("1")!, id: "2", name: "Front row", urlName: "front-row" });
  await openScreen("/event/101/auctions", { world });
  await fromRow("Front row", "Edit");
  expect(screen.queryByText(/^Bidders aren't told/)).toBeNull();
  // Raising the items to 3 leaves the third without a ticket type, so the first Save stops at that
  // message; the taken address only comes up on the second.
  await fill({ "Address name": "meet-the-band", "Number of items": "3", "Reserve price": "" }, await findDialog());
  await press("Save");
  await screen.findByText("Choose a ticket type for this item.");
  await choose(/item 3/, ticketTypes(world).find("203")!.displayName);
  await press("Save");
  await screen.findByText(/already taken/);
  screen.getByText("Replace the old link wherever you have shared it.");

  await fill({ "Address name": "row-a" });
  // Saved behind the open form's back, with a new `updatedAt`, so the next Save meets a conflict
  // and asks what to keep.
  auctions(world).change("2", { description: "Row A", updatedAt: "later" });
  await press("Save");
  await press(/keep/i, await findDialog());
  await screen.findByText("Auction saved.");
  // Both changes survive: the colleague's description and the typed address. The emptied reserve
  // is stored as 0, and the third item joins the two copied ones.
  expect(auctions(world).find("2")).toMatchObject({
    urlName: "row-a",
    description: "Row A",
    reserve: 0,
    ticketTypeIds: [202, 202, 203],
  });
});

test("whoever changes an auction that has bids reads that nobody tells the bidders", async () => {
  await openScreen("/event/101/auctions");
  await fromRow("Meet the band", "Edit");
  await screen.findByText(/^Bidders aren't told of changes/);
});

test("the top bids that still stand win, one for each person, and become orders", async () => {
  const { app, world } = signIn();
  const bid = (amount: string) =>
    app.request("/_outside/auctions/101/meet-the-band", { method: "POST", body: `amount=${amount}&firstName=Wren` });
  // Sent one after another, as each bid is judged by those before it: 120 fails because 120.50
  // already stands.
  const answers = [await bid("99"), await bid("120.50"), await bid("120"), await bid("130.50")];
  expect(answers.map(({ status }) => status)).toEqual([422, 200, 422, 200]);
  const { user } = await openScreen("/event/101/auctions", { world });

  await fromRow("Meet the band", "See bids");
  // Takes out the bid of £110.00, so that it can't win the second item.
  await fromRow("£110.00", "Cancel bid", await findDialog());
  await press("Cancel bid");
  await screen.findByText("Bid cancelled.");
  await user.keyboard("{Escape}");
  await fromRow("Meet the band", "End auction");
  await screen.findByText(/still running/);
  screen.getByText("Meet the band · Items: 2 · Bids: 7 · Highest bid: £130.50");
  await press("End auction");
  await screen.findByText("Auction ended.");
  // Two items, two orders, in minor units. 130.50 wins the first; 120.50 is the same person's and
  // is passed over, 110 was cancelled, so 95 wins the second.
  expect(
    salesOf(world, "101")
      .orders.slice(-2)
      .map(({ tickets }) => tickets[0]?.price),
  ).toEqual([13_050, 9500]);
});

test("an item without a bid at the reserve stays unsold, and the organiser is told", async () => {
  const world = new World();
  // Of the bids that exist from the start, only the one of 110 reaches this reserve; a bid equal
  // to it wins.
  auctions(world).change("1", { reserve: 110 });
  await openScreen("/event/101/auctions", { world });
  await fromRow("Meet the band", "End auction");
  await screen.findByText(/^Only bids of £110\.00 or more win/);
  await press("End auction");
  await screen.findByText(/only 1 of its 2 items/);
  expect(screen.queryByText("Auction ended.")).toBeNull();
  expect(bids(world).all(({ status }) => status === "winner")).toMatchObject([{ amount: 110 }]);
});

test("whoever ends an auction whose reserve price a colleague has changed meanwhile reads the new one first", async () => {
  const { world } = await openScreen("/event/101/auctions");
  await fromRow("Meet the band", "End auction");
  await screen.findByText(/^Only bids of £60\.00 or more win/);
  // Changed after the dialog has shown £60.00, so the first press has to stop and show the new
  // terms.
  auctions(world).change("1", { reserve: 100 });
  await press("End auction");
  await screen.findByText(/^Only bids of £100\.00 or more win/);
  // Proves that the first press ended nothing; only the second, made with £100.00 on display,
  // does.
  expect(auctions(world).find("1")!.completedAt).toBeUndefined();
  await press("End auction");
  await screen.findByText(/only 1 of its 2 items/);
});

test("whoever ends a cancelled event's auction reads that nobody wins", async () => {
  const world = new World();
  // A cancelled event changes the outcome as well as the text: the auction ends without a winner.
  world.events.change("101", { flagCancelled: true });
  await openScreen("/event/101/auctions", { world });
  await fromRow("Meet the band", "End auction");
  await screen.findByText(/so no bid wins/);
  await press("End auction");
  await screen.findByText(/nobody has won/);
});

test("whoever ends an auction after its event reads that the winners would still pay, unless all bids are cancelled", async () => {
  const world = new World();
  world.events.change("101", { startDate: "2020-01-20 19:30:00", endDate: "2020-01-20 22:30:00" });
  await openScreen("/event/101/auctions", { world });
  await fromRow("Meet the band", "End auction");
  await screen.findByText(/^The event is over, and the winners would still be charged/);
  // With no bid left standing there is nobody to charge, so the reopened dialog drops the warning
  // although the event is still over.
  for (const { id } of bids(world).all()) bids(world).change(id, { status: "cancelled" });
  await openScreen("/event/101/auctions", { world });
  await fromRow("Meet the band", "End auction");
  await screen.findByText(/^Only bids of/);
  // Checked after the reserve text has appeared; before that, the warning would be absent simply
  // because the dialog wasn't there yet.
  expect(screen.queryByText(/The event is over/)).toBeNull();
});

// Switching auctions off for the event leads to the explanation instead of the list.
test("an event without auctions says whom to ask", async () => {
  const world = new World();
  world.events.change("101", { flagAuctionsEnabled: false });
  await openScreen("/event/101/auctions", { world });
  await screen.findByText("You can't use auctions for this event");
});
