import type { Api } from "../api.ts";
import { DAY } from "../clock.ts";
import { hasEnded } from "../events/event-day.ts";
import { searchIn } from "../paging.ts";
import { mainCurrencyOf, takingsOf, venueTimeOf } from "../sales/figures.ts";
import { salesOf } from "../sales/ledger.ts";
import { isCancelled, isDayUnknown, ticketTypes } from "../tickets/inventory.ts";
import { fromApiTime, toApiDay, toIso } from "../times.ts";
import type { EventRow, World } from "../world.ts";
import { BANK, bankingBrandFor } from "./account.ts";
import { methodOfEvent } from "./payment-methods/methods.ts";
import { bankPage, bankRefusal } from "./wire.ts";

/** An event's times are those of its venue's clocks; the bank's are moments. */
function momentOf(event: EventRow, name: "startDate" | "endDate" | "salesEndDate"): number | null {
  const shown = fromApiTime(event[name] ?? "");
  return shown ? shown - (fromApiTime(venueTimeOf(event, shown)) - shown) : null;
}

/** Ticket money is paid out some days after the event. */
export function payoutDueAt(event: EventRow): number | null {
  const end = momentOf(event, "endDate");
  return end && end + 5 * DAY;
}

/** The brand's event of that id; else the request is refused. */
export function bankEventOf(world: World, brandId: string, eventId: string | number | undefined): EventRow {
  const event = world.events.find(eventId);
  if (event?.ownerId !== brandId) throw bankRefusal(404, "EVENT_NOT_FOUND", "This brand has no such event");
  return event;
}

/** Free tickets bring no money, and what was taken at the door or by a company's transfer is the organiser's already. */
const hasTakings = (world: World, event: EventRow): boolean =>
  !!event.hasSales && salesOf(world, event.id).orders.some((order) => takingsOf([order], order.currency) > 0);

/** Before its first sale, an event that asks money for its tickets still awaits a payout. */
const maySell = (world: World, event: EventRow): boolean =>
  !hasEnded(world, event) &&
  ticketTypes(world)
    .all(({ eventId }) => eventId === event.id)
    .some(({ faceValue }) => faceValue > 0);

/** An account that the organiser runs at a provider gets the money as tickets sell, unless some were sold before it. */
function isPaidDirectly(world: World, event: EventRow): boolean {
  const method = methodOfEvent(world, event);
  if (!method || method.is_embedded || event.flagFundsRemitted) return false;
  const connectedAt = Date.parse(method.connected_at);
  return salesOf(world, event.id).orders.every(({ placedAt }) => placedAt >= connectedAt);
}

function collectionOf(world: World, event: EventRow) {
  if (isPaidDirectly(world, event)) return "provider";
  // An event may be paid out to a bank account of its own.
  return event.flagPaymentDetails ? "other" : "vault";
}

function payoutStateOf(world: World, event: EventRow) {
  if (event.flagFundsRemitted) return "paid";
  const isHeld = isCancelled(event) || isDayUnknown(event);
  const isSold = hasTakings(world, event);
  if (!isSold && (isHeld || !maySell(world, event))) return "not_applicable";
  if (isPaidDirectly(world, event)) return "direct";
  return isHeld ? "on_hold" : "expected";
}

function lifecycleOf(event: EventRow, now: number) {
  if (isCancelled(event)) return "cancelled";
  if ((momentOf(event, "endDate") ?? Infinity) < now && !isDayUnknown(event)) return "ended";
  const isSelling = event.status === "published" && now < (momentOf(event, "salesEndDate") ?? Infinity);
  return isSelling ? "on_sale" : "upcoming";
}

export function toBankEvent(world: World, event: EventRow) {
  const [start, end, due] = [momentOf(event, "startDate"), momentOf(event, "endDate"), payoutDueAt(event)];
  const state = payoutStateOf(world, event);
  return {
    event_id: event.id,
    name: event.displayName,
    currency: mainCurrencyOf(event),
    start_at: start && toIso(start),
    end_at: end && toIso(end),
    timezone: event.timezone,
    lifecycle: lifecycleOf(event, world.now().getTime()),
    collection: collectionOf(world, event),
    payout: {
      state,
      expected_from: due && toApiDay(due - 2 * DAY),
      expected_to: due && toApiDay(due),
      paid_at: state === "paid" && due ? toIso(due) : null,
      advance: null,
    },
  };
}

type BankEvent = ReturnType<typeof toBankEvent>;

const isOver = ({ lifecycle }: BankEvent) => lifecycle === "ended" || lifecycle === "cancelled";

const FILTERS = new Map<string | undefined, (event: BankEvent) => boolean>([
  ["upcoming", (event) => !isOver(event)],
  ["ended", isOver],
  ["payout_due", ({ payout }) => payout.state === "expected"],
  ["on_hold", ({ payout }) => payout.state === "on_hold"],
]);

export function addBankEventList({ app, world }: Api): void {
  app.get(`${BANK}/events`, (c) => {
    const brand = bankingBrandFor(c);
    const own = world.events.all(({ ownerId, flagDraft }) => ownerId === brand.id && !flagDraft);
    const found = searchIn(own, c.req.query(), ({ displayName }) => [displayName])
      .map((event) => toBankEvent(world, event))
      .filter(FILTERS.get(c.req.query("filter")) ?? (() => true))
      .toSorted((a, b) => String(a.end_at).localeCompare(String(b.end_at)));
    const nextFirst = [...found.filter((event) => !isOver(event)), ...found.filter(isOver).toReversed()];
    return c.json(bankPage(c, c.req.query("filter") === "payout_due" ? found : nextFirst, (event) => event));
  });
}
