/*
 * Keeps auctions and their bids, and lets an event's managers set them up, cancel bids and end the
 * auction. Bids are ranked by amount, and that order decides both what a new bid must beat and who
 * wins. Ending an auction turns the winning bids into orders, cancels the others and sets
 * `completedAt`, after which changes, cancellations and a second ending are refused. Each save
 * also renews `updatedAt`, by which a change based on an outdated copy is noticed.
 */
import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { DAY } from "../clock.ts";
import { clockAt } from "../events/event-rules.ts";
import { nameOf } from "../names.ts";
import { pageOf } from "../paging.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { addResource } from "../resource.ts";
import { eventFor } from "../rights.ts";
import { customers, personOf } from "../sales/customers.ts";
import { mainCurrencyOf, toMinor } from "../sales/figures.ts";
import { placeOrder } from "../sales/writes.ts";
import { table } from "../table.ts";
import { toApiTime } from "../times.ts";
import type { World } from "../world.ts";
import { isCancelled, ticketTypes } from "./inventory.ts";
import { firstSeats } from "./seating/seats.ts";

/** Amounts are in major units; the dates are what clocks show in the auction's zone. */
const FIELDS = {
  name: "",
  urlName: "",
  description: "",
  numItems: 1,
  minimumBid: 1,
  bidIncrement: 1,
  reserve: 0,
  startDate: "",
  endDate: "",
  timezone: "UTC",
  enabled: 1,
  hideOnEventPage: 0,
  ticketTypeIds: [] as number[],
};
/**
 * `completedAt` is set once the items have been given out, and not when the end date passes.
 */
type AuctionRow = typeof FIELDS & { id: string; eventId: string; updatedAt: string; completedAt?: string };

/**
 * A bid starts as placed. It is cancelled when its bidder raises it, a manager cancels it or it
 * doesn't win.
 */
interface BidRow {
  id: string;
  auctionId: string;
  customerId: string;
  company?: string;
  amount: number;
  status: "placed" | "winner" | "pending" | "cancelled";
}

/**
 * `ticketTypeIds` has one entry per item, so two items of the same type name it twice. The dates
 * are set around the world's start, which keeps this auction running whenever the world is made.
 */
export const auctions = table<AuctionRow>(({ startedAt }) => [
  {
    ...FIELDS,
    id: "1",
    eventId: "101",
    name: "Meet the band",
    urlName: "meet-the-band",
    description: "Two places at the soundcheck, with a drink backstage afterwards.",
    numItems: 2,
    minimumBid: 50,
    bidIncrement: 5,
    reserve: 60,
    startDate: `${toApiTime(+startedAt - 3 * DAY).slice(0, 10)}T10:00:00`,
    endDate: `${toApiTime(+startedAt + 4 * DAY).slice(0, 10)}T20:00:00`,
    timezone: "Europe/London",
    ticketTypeIds: [202, 202],
    updatedAt: startedAt.toISOString(),
  },
]);

/**
 * Gives bids of 50, 65, 80, 95 and 110. The lowest misses the reserve of 60, and the two items
 * would go to 110 and 95.
 */
export const bids = table<BidRow>((world) =>
  customers(world)
    .all()
    .slice(20, 25)
    .map(({ id: customerId }, at) => ({
      id: String(at + 1),
      auctionId: "1",
      customerId,
      amount: 50 + 15 * at,
      status: "placed",
    })),
);

/** The highest first; of equal ones, the earlier. */
const bidsOf = (world: World, { id }: AuctionRow) =>
  bids(world)
    .all(({ auctionId }) => auctionId === id)
    .toSorted((one, other) => other.amount - one.amount);

/**
 * Winners still count as standing after the auction has ended. Callers rely on the order, highest
 * first.
 */
export const standingBidsOf = (world: World, auction: AuctionRow): BidRow[] =>
  bidsOf(world, auction).filter(({ status }) => status !== "cancelled");

export function isRunning(world: World, auction: AuctionRow): boolean {
  const event = world.events.find(auction.eventId)!;
  // The dates carry no zone, so the present time is put into the auction's zone, not the event's,
  // and compared as text. That works because the largest unit comes first. The start is included,
  // the end isn't.
  const now = clockAt({ ...event, timezone: auction.timezone }, world.now()).replace(" ", "T");
  return !!auction.enabled && !auction.completedAt && auction.startDate <= now && now < auction.endDate;
}

export const auctionPathOf = ({ eventId, urlName }: AuctionRow) =>
  `/_outside/auctions/${eventId}/${encodeURIComponent(urlName)}`;

/** Sells the items to the top bids that reach the reserve, none for a cancelled event, and says what didn't go as planned. */
function complete(world: World, auction: AuctionRow): string | undefined {
  const event = world.events.find(auction.eventId)!;
  // Types that no longer exist drop out, which leaves fewer items to sell than `numItems` says.
  const items = auction.ticketTypeIds.map(String).filter((id) => ticketTypes(world).find(id));
  let sold = 0;
  for (const bid of standingBidsOf(world, auction)) {
    // `sold` is also the index of the next item, and past the last one there is no type, so the
    // remaining bids lose. A bid that falls short of the reserve uses up no item.
    const typeId = !isCancelled(event) && bid.amount >= auction.reserve && items[sold];
    if (typeId) {
      const price = toMinor(bid.amount, mainCurrencyOf(event));
      // Seats are chosen for one winner at a time, after the order of the one before has been
      // placed.
      const tickets = firstSeats(world, event, true)([{ typeId, quantity: 1, price }]);
      placeOrder(
        world,
        event,
        { buyer: personOf(customers(world).find(bid.customerId)!), tickets },
        { overridesStock: true },
      );
      sold += 1;
    }
    bid.status = typeId ? "winner" : "cancelled";
  }
  // From here on the auction no longer runs, and refuseIfEnded stops a second sale of the same
  // items.
  auction.completedAt = toApiTime(world.now());
  if (!sold) return "The auction has ended, and nobody has won";
  return sold < auction.numItems
    ? `The auction has ended, but only ${sold} of its ${auction.numItems} items found a winner`
    : undefined;
}

export function addAuctionRoutes(api: Api): void {
  const { app, world } = api;
  const path = "events/:eventId/auctions";
  const refuseIfEnded = (auction?: AuctionRow) => {
    if (auction?.completedAt) throw new Refusal(422, "This auction has ended");
  };
  // Always later than the stamp before, even for two saves within a millisecond: a second one at
  // .500 gets .501. Otherwise an outdated copy could carry the current stamp. A new row has no
  // readable date, and the 0 lets the present time win.
  const stamp = ({ updatedAt }: AuctionRow) => ({
    updatedAt: new Date(Math.max(+world.now(), Date.parse(updatedAt) + 1 || 0)).toISOString(),
  });

  // `bidCount` includes cancelled bids, while `highestBid` looks at standing ones and is null
  // without any.
  function show(auction: AuctionRow, origin: string) {
    const standing = standingBidsOf(world, auction);
    return {
      ...auction,
      ticketTypes: auction.ticketTypeIds.map((id) => ({ id, name: ticketTypes(world).find(id)?.displayName })),
      bidCount: bidsOf(world, auction).length,
      highestBid: standing[0]?.amount ?? null,
      publicUrl: origin + auctionPathOf(auction),
    };
  }

  const resource = addResource(api, {
    path,
    table: auctions,
    may: "event.manage",
    only: ["list", "create", "change"],
    fields: FIELDS,
    check(row, { before, others, sent, origin }) {
      refuseIfEnded(before);
      // A change has to send back the `updatedAt` that it was based on; without it, it is refused
      // too. The answer carries the current auction, so the client can show what changed.
      if (before && sent.updatedAt !== before.updatedAt)
        throw new Refusal(409, "Somebody else has changed this auction", { data: show(before, origin) });
      if (others.some(({ urlName }) => urlName.toLowerCase() === row.urlName.toLowerCase()))
        throw new Refusal(409, "This address name is already taken. Choose another.", { code: "slug_taken" });
      // Repeated ids count each time, so [202, 202] serves two items. A type of another event
      // isn't counted and makes the number fall short.
      const own = row.ticketTypeIds.filter((id) => ticketTypes(world).find(id)?.eventId === row.eventId);
      return {
        name: !row.name && "Required",
        urlName: !row.urlName && "Required",
        endDate: row.endDate <= row.startDate && "Must be after the start",
        numItems: own.length !== row.numItems && "Each item needs one of the event's ticket types",
      };
    },
    onCreate: stamp,
    onChange: stamp,
    show: (row, { origin }) => show(row, origin),
  });

  app.get(`/api/${path}/:id/bids`, async (c) => {
    const { rows, page, perPage, total } = pageOf(bidsOf(world, await resource.rowFor(c)), c.req.query(), 50);
    const data = rows.map(({ customerId, ...bid }) => {
      const customer = customers(world).find(customerId)!;
      return { ...bid, customer: { id: customer.id, name: nameOf(customer), email: customer.email } };
    });
    return c.json({ data, pagination: { page, per_page: perPage, total } });
  });

  app.post(`/api/${path}/:id/bids/:bidId/cancel`, (c) => {
    const event = eventFor(c, "event.manage");
    const auction = auctions(world).find(c.req.param("id"));
    // The bid is looked for within this event's auction only, so the right to manage one event
    // doesn't reach another's bids.
    const bid = auction?.eventId === event.id && bidsOf(world, auction).find(({ id }) => id === c.req.param("bidId"));
    if (!auction || !bid) throw new Refusal(404, "This bid doesn't exist");
    oncePerRequestKey(c, world, () => {
      refuseIfEnded(auction);
      bid.status = "cancelled";
    });
    return c.json({ data: { auction: show(auction, new URL(c.req.url).origin), bid } });
  });

  app.post(`/api/${path}/:id/complete`, async (c) => {
    const auction = await resource.rowFor(c);
    const outcome = oncePerRequestKey(c, world, () => {
      // Has to stay inside: a repeat of the request that ended the auction would be refused if
      // this were checked before the request key.
      refuseIfEnded(auction);
      // The ids are gathered before the auction is completed, because the losing bids no longer
      // stand afterwards.
      return { affectedBidIds: standingBidsOf(world, auction).map(({ id }) => id), message: complete(world, auction) };
    });
    return c.json({ data: { auction: show(auction, new URL(c.req.url).origin), ...outcome } });
  });
}
