import { artists, restOf, type ArtistRow } from "../../artists/artists.ts";
import { costs } from "../../artists/deals.ts";
import { correctSupply, isPaid } from "../../artists/payables.ts";
import { oweOnlyDue } from "../../artists/payments-due.ts";
import { payees, payeeStatusOf } from "../../banking/home/payee-rows.ts";
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { addResource } from "../../resource.ts";
import { groupBy, sum } from "../../rows.ts";
import { table } from "../../table.ts";
import { hasEnded } from "../../events/event-day.ts";
import { startOf } from "../../events/event-rules.ts";
import { fromApiTime, toIso } from "../../times.ts";
import { amend } from "../../workspace/collection.ts";
import { isCancelled } from "../../tickets/inventory.ts";
import type { EventRow, World } from "../../world.ts";
import { venueHolds } from "../holds.ts";
import { dealSummary, depositOf, isAgreed, offersAt, venueOffers, type Extra, type OfferRow } from "../offers.ts";
import { workOut, type LineSketch } from "./work-out.ts";

interface SettlementLineRow extends LineSketch {
  id: number;
  created_at: string;
  /** The wrong line that this one takes off. */
  reverses_line_id?: number;
}

interface SettlementRow {
  id: string;
  brandId: string;
  event_id: number;
  offer_id: number | null;
  /** A show can be settled again, once its budget is complete. */
  version_no: number;
  lines: SettlementLineRow[];
  created_at: string;
  version: number;
}

const numbered = (lines: LineSketch[], at: string, after = 0): SettlementLineRow[] =>
  lines.map((line, place) => ({ ...line, id: after + place + 1, created_at: at }));

/** The lines that a correction takes off, unless that was reversed in turn. */
const reversedIn = (lines: SettlementLineRow[]) =>
  lines.reduceRight(
    (reversed, { id, reverses_line_id }) => (reversed.has(id) ? reversed : reversed.add(reverses_line_id)),
    new Set<number | undefined>(),
  );

/** The wrong line stays. One takes it off, and another can bring the right amount. */
function corrected(
  lines: SettlementLineRow[],
  { id, kind, label, currency, offer_id, extra, act_id, cost_id, payee_id, supply, amount_cents }: SettlementLineRow,
  { note, right }: { note?: string | null; right: number | null },
  at: string,
): SettlementLineRow[] {
  const line = { label, currency, offer_id, extra, act_id, cost_id, payee_id, supply, source: "manual" };
  const calculation = { code: "reversal", params: {} };
  const taken = { ...line, kind: "corrections", amount_cents: -amount_cents, note, calculation, reverses_line_id: id };
  const corrections: LineSketch[] = right === null ? [taken] : [taken, { ...line, kind, amount_cents: right }];
  return [...lines, ...numbered(corrections, at, lines.length)];
}

/** Of several lines that say the same, those that count. */
function countingLike(wrong: LineSketch, lines: SettlementLineRow[]): SettlementLineRow[] {
  const keyOf = ({ kind, label, currency, amount_cents }: LineSketch) =>
    [kind, label, currency, amount_cents].join("\n");
  const reversed = reversedIn(lines);
  return lines.filter((line) => !reversed.has(line.id) && keyOf(line) === keyOf(wrong));
}

/**
 * A show that is settled again keeps what people corrected, as far as more of the same lines come out again than counted
 * before: a cost that was entered twice may have been put right in the budget, too.
 */
function withCorrectionsOf(earlier: SettlementLineRow[], worked: SettlementLineRow[], at: string): SettlementLineRow[] {
  let lines = worked;
  for (const [place, { reverses_line_id, note }] of earlier.entries()) {
    const wrong = earlier.find(({ id }) => id === reverses_line_id);
    if (!wrong) continue;
    const same = countingLike(wrong, lines);
    const next = earlier[place + 1];
    const right = next?.source === "manual" && !next.reverses_line_id ? next.amount_cents : null;
    if (same.length > countingLike(wrong, earlier).length) lines = corrected(lines, same.at(-1)!, { note, right }, at);
  }
  return lines;
}

/** Each show with an agreed offer was settled two days after it, but for the latest. A festival's acts are settled together. */
export const venueSettlements = table<SettlementRow>((world) =>
  venueOffers(world)
    .all(isAgreed)
    .filter(
      (offer, place, all) =>
        !offer.talent_booking_id || all.findIndex(({ event_id }) => event_id === offer.event_id) === place,
    )
    .flatMap((offer) => {
      const event = world.events.find(offer.event_id ?? undefined);
      const settledAt = fromApiTime(event?.endDate) + 2 * DAY;
      if (!event || !(settledAt < +world.startedAt - 80 * DAY)) return [];
      const { id, brandId } = offer;
      const created_at = toIso(settledAt);
      const isFestival = !!offer.talent_booking_id;
      const lines = numbered(workOut(world, event.id, isFestival ? undefined : offer), created_at);
      const of = { event_id: Number(event.id), offer_id: isFestival ? null : Number(id) };
      return { id, brandId, ...of, version_no: 1, lines, created_at, version: 1 };
    }),
);

/** The shows that were booked, have ended and wait for their settlement. */
export function unsettledShows(world: World, brandId: string, at: number): EventRow[] {
  const booked = new Set(
    [...venueOffers(world).all(isAgreed), ...venueHolds(world).all(({ status }) => status === "confirmed")].map(
      ({ event_id }) => event_id,
    ),
  );
  return world.events.all(
    (event) =>
      event.ownerId === brandId &&
      booked.has(Number(event.id)) &&
      !isSettled(world, Number(event.id)) &&
      !isCancelled(event) &&
      hasEnded(world, event, at),
  );
}

export const settlementsOf = (world: World, eventId: number | null): SettlementRow[] =>
  venueSettlements(world).all(({ event_id }) => event_id === eventId);

/** What was worked out before the show began is only a forecast. */
export function isSettled(world: World, eventId: number | null): boolean {
  const event = world.events.find(eventId ?? undefined);
  return settlementsOf(world, eventId).some(({ created_at }) => !event || Date.parse(created_at) >= startOf(event));
}

/** Whether its show was settled with it. It may have been linked to a show that was settled long before. */
export const isOfferSettled = (world: World, { id, event_id, talent_booking_id: act }: OfferRow): boolean =>
  isSettled(world, event_id) &&
  settlementsOf(world, event_id).some(({ lines }) =>
    lines.some((line) => String(line.offer_id) === id || (act !== null && line.act_id === act)),
  );

/** What an offer's performer got, with its corrections: the fee itself, or something beside it. */
export function settledFeeOf(world: World, { id, event_id }: OfferRow, extra?: Extra): number | undefined {
  const fees = settlementsOf(world, event_id)
    .map(({ lines }) => lines.filter((line) => String(line.offer_id) === id && line.extra === extra))
    .findLast((lines) => lines.length);
  return fees && -sum(fees, ({ amount_cents }) => amount_cents);
}

/** From now on the event owes the act this much. */
function owe(world: World, act: ArtistRow, fee_amount_cents: number, fee_currency: string, deposit: number): void {
  const deposit_amount_cents = Math.min(deposit, fee_amount_cents);
  const balance_amount_cents = restOf(fee_amount_cents, deposit_amount_cents);
  const fee = { fee_amount_cents, fee_currency, deposit_amount_cents, balance_amount_cents };
  amend(world, "talent_booking", act, fee);
}

/** The event owes the performer, and the agency, what the settlement says. */
function oweSettled(world: World, offer: OfferRow): void {
  const [buyout, agency_fee] = [settledFeeOf(world, offer, "buyout"), settledFeeOf(world, offer, "agency_fee")];
  offer.settled_extras = { buyout, agency_fee };
  const fee = settledFeeOf(world, offer);
  if (fee === undefined) return;
  offer.settled_cents = fee;
  const act = artists(world).find(offer.talent_booking_id ?? undefined);
  // The booking may have been in another currency than the offer.
  const isSameCurrency = act?.fee_currency === offer.currency;
  if (!act || (isSameCurrency && act.fee_amount_cents === fee)) return;
  owe(world, act, fee, offer.currency, isSameCurrency ? act.deposit_amount_cents : (depositOf(offer) ?? 0));
}

/** A settled show is settled again by its booking, so that says a flat fee which is agreed anew. */
export function oweAgreedAnew(world: World, before: OfferRow, after: OfferRow): void {
  const { guarantee_cents: fee, currency, deal_kind, talent_booking_id } = after;
  const act = artists(world).find(talent_booking_id ?? undefined);
  if (!act || fee === null || deal_kind !== "flat" || !isOfferSettled(world, after)) return;
  if (fee !== before.guarantee_cents || currency !== before.currency)
    owe(world, act, fee, currency, act.fee_currency === currency ? act.deposit_amount_cents : (depositOf(after) ?? 0));
}

/** A fee that came from the booking is corrected there too. */
function correctBooking(world: World, { act_id, currency, amount_cents }: SettlementLineRow, right: number): void {
  const act = artists(world).find(act_id);
  if (!act || (act.fee_currency ?? "GBP") !== currency) return;
  owe(world, act, Math.max(act.fee_amount_cents + amount_cents - right, 0), currency, act.deposit_amount_cents);
}

/** A cost that is still to be paid is corrected too. */
function correctCost(world: World, line: SettlementLineRow, right: number): void {
  const { cost_id, payee_id, supply, amount_cents } = line;
  const correctedFrom = (amount: number) => Math.max(amount + amount_cents - right, 0);
  if (supply) correctSupply(world, supply, correctedFrom);
  const cost = costs(world).find(cost_id);
  if (cost && !isPaid(world, { eventId: cost.eventId, payable_kind: "cost", payable_id: Number(cost.id) }))
    amend(world, "booking_cost", cost, { amount_cents: correctedFrom(cost.amount_cents) });
  const payee = payees(world).find(payee_id);
  if (!payee || /^(paid|in_payment)/.test(payeeStatusOf(world, payee))) return;
  const amount = correctedFrom(payee.amount);
  Object.assign(payee, { amount, status: amount ? "open" : "removed", version: payee.version + 1 });
}

function show(row: SettlementRow, world: World) {
  const event = world.events.find(row.event_id);
  const offer = venueOffers(world).find(row.offer_id ?? undefined);
  const totals = [...groupBy(row.lines, ({ currency }) => currency)].map(([currency, lines]) => [
    currency,
    { result_cents: sum(lines, ({ amount_cents }) => amount_cents) },
  ]);
  return {
    ...row,
    event_name: event?.displayName ?? "",
    event_date: event?.startDate?.slice(0, 10),
    event_starts_at: event?.startDate && toIso(startOf(event)),
    performer_name: offer?.performer_name ?? "",
    offer: offer && { deal_summary: dealSummary(offer) },
    totals: Object.fromEntries(totals),
  };
}

export function addSettlementRoutes(api: Api): void {
  const { world } = api;
  const { addAction } = addResource(api, {
    path: "brand/:brandId/venue-ops/settlements",
    table: venueSettlements,
    may: "brand.manage",
    only: ["list", "read", "create"],
    version: "version",
    fields: { event_id: 0, offer_id: null },
    filters: ["event_id"],
    search(row) {
      const { event_name, performer_name } = show(row, world);
      return [event_name, performer_name];
    },
    arrange: (rows) => rows.toSorted((one, other) => other.created_at.localeCompare(one.created_at)),
    perPage: 20,
    show: (row) => show(row, world),
    check({ brandId, event_id, offer_id }) {
      const event = world.events.find(event_id);
      if (event?.ownerId !== brandId) throw new Refusal(422, "Choose one of your own events to settle.");
      const offer = venueOffers(world).find(offer_id ?? undefined);
      if (offer_id !== null && (!offer || offer.event_id !== event_id || !isAgreed(offer)))
        throw new Refusal(422, `That offer isn't agreed for ${event.displayName} any more. Choose another.`);
      return {};
    },
    onWritten({ after }) {
      if (!after) return;
      const eventId = String(after.event_id);
      // A forecast makes nothing due.
      if (isSettled(world, after.event_id)) for (const offer of offersAt(world, eventId)) oweSettled(world, offer);
      oweOnlyDue(world, eventId);
    },
    onCreate({ id, event_id, offer_id }) {
      const earlier = settlementsOf(world, event_id).filter((row) => row.id !== id);
      const created_at = toIso(world.now());
      const worked = workOut(world, String(event_id), venueOffers(world).find(offer_id ?? undefined));
      const lines = withCorrectionsOf(earlier.at(-1)?.lines ?? [], numbered(worked, created_at), created_at);
      return { version_no: earlier.length + 1, lines, created_at };
    },
  });

  addAction("reverse", ({ lines, event_id, version_no }, { sent }) => {
    if (settlementsOf(world, event_id).some((row) => row.version_no > version_no))
      throw new Refusal(409, "This show was settled again since", { code: "version_conflict" });
    const wrong = lines.find(({ id }) => id === Number(sent.line_id));
    if (!wrong) throw new Refusal(404, "This line doesn't exist any more.");
    if (reversedIn(lines).has(wrong.id)) throw new Refusal(422, "This line was already reversed.");
    const note = String(sent.note ?? "").trim() || null;
    const right = sent.amount_cents ?? null;
    if (right !== null && !Number.isSafeInteger(right)) throw new Refusal(422, "Enter the right amount.");
    correctBooking(world, wrong, Number(right));
    correctCost(world, wrong, Number(right));
    return {
      lines: corrected(lines, wrong, { note, right: right === null ? null : Number(right) }, toIso(world.now())),
    };
  });
}
