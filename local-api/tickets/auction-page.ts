/*
 * Shows buyers a running auction with a form, and takes their bids at the same address. The
 * checkout links to the event's running auctions unless they are hidden there. A posted bid is
 * tried first and the page built afterwards, so the least bid it names already counts the new one.
 * Bids are kept in major units but compared in minor ones.
 */
import { html } from "hono/html";
import type { Api } from "../api.ts";
import { joinCheckout } from "../outside/checkout.ts";
import { outsidePage, readForm } from "../outside/frame.ts";
import { customerFor } from "../sales/customers.ts";
import { mainCurrencyOf, toDecimal, toMinor, toMoneyText } from "../sales/figures.ts";
import { auctionPathOf, auctions, bids, isRunning, standingBidsOf } from "./auctions.ts";

/** Where buyers bid. */
export function addAuctionPage({ app, world }: Api): void {
  joinCheckout(world, {
    show: ({ event }) =>
      auctions(world)
        .all((auction) => auction.eventId === event.id && !auction.hideOnEventPage && isRunning(world, auction))
        .map((auction) => html`<p>Auction: <a href="${auctionPathOf(auction)}">${auction.name}</a></p>`),
  });

  app.on(["GET", "POST"], "/_outside/auctions/:eventId/:urlName", async (c) => {
    const { eventId, urlName } = c.req.param();
    const [auction] = auctions(world).all((each) => each.eventId === eventId && each.urlName === urlName);
    // This also stops bids that are posted before the start or after the end.
    if (!auction || !isRunning(world, auction))
      return c.html(outsidePage("Auction", html`<p class="card">This auction isn't running.</p>`), 404);
    const currency = mainCurrencyOf(world.events.find(eventId)!);
    const minor = (amount: number) => toMinor(amount, currency);
    /** Once every item has a bid, a new one must beat the lowest of those that would win. */
    function leastBid(): number {
      // The standing bids come highest first, so with 2 items and bids of 110, 95 and 80 the one
      // to beat is 95. An increment of 5 then asks for 100. Even an increment of 0 asks for one
      // minor unit more.
      const toBeat = standingBidsOf(world, auction!)[auction!.numItems - 1];
      return toBeat ? minor(toBeat.amount) + Math.max(1, minor(auction!.bidIncrement)) : minor(auction!.minimumBid);
    }

    const {
      firstName = "Robin",
      lastName = "Ashby",
      email = "robin@post.example",
      company,
      amount,
    } = await readForm(c);
    /** Whoever bids again raises their bid, and doesn't bid for a second item. */
    function placeBid(): boolean {
      // A missing amount becomes NaN, which would pass the comparison with the least bid, hence
      // the check for a finite number.
      const offer = Number(amount);
      if (!Number.isFinite(offer) || minor(offer) < leastBid()) return false;
      const customerId = customerFor(world, { firstName, lastName, email }).id;
      const own = standingBidsOf(world, auction!).filter((bid) => bid.customerId === customerId);
      // Comes before the cancelling, so that a refused offer leaves the earlier bid standing:
      // whoever has bid 110 and now offers 100 keeps the 110.
      if (own.some((bid) => bid.amount >= offer)) return false;
      // Leaves each customer one standing bid per auction. `own` was gathered before the new bid
      // exists, so that one isn't cancelled with them.
      for (const bid of own) bid.status = "cancelled";
      bids(world).create({ auctionId: auction!.id, customerId, company, amount: offer, status: "placed" });
      return true;
    }
    const isBidding = c.req.method === "POST";
    const isPlaced = isBidding && placeBid();
    const outcome = isPlaced
      ? html`<p class="card good">Your bid is placed.</p>`
      : html`<p role="alert" class="card bad">Your bid is too low.</p>`;
    const body = html`<p>${auction.description}</p>
      ${isBidding && outcome}
      <form method="post">
        <label
          >Your bid, at least ${toMoneyText(leastBid(), currency)}
          <input name="amount" required value="${toDecimal(leastBid(), currency)}"
        /></label>
        <div class="row">
          <label>First name <input name="firstName" required value="${firstName}" /></label>
          <label>Last name <input name="lastName" required value="${lastName}" /></label>
        </div>
        <label>Email <input name="email" type="email" required value="${email}" /></label>
        <label>Company <input name="company" value="${company}" /></label>
        <button>Place bid</button>
      </form>`;
    return c.html(outsidePage(auction.name, body), isBidding && !isPlaced ? 422 : 200);
  });
}
