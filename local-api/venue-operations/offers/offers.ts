/*
 * Takes an offer to a performer from draft to its answer and keeps the event's booking in step
 * with it. The actions named in STEPS check the offer's state, do their side work (a message to
 * the agent, a booking filled or emptied) and return the fields to write. Edits go through check
 * first and onWritten afterwards, which carries a new event, deposit, run of days or closing day
 * further. The link between the two is talent_booking_id: actFor looks for the booking,
 * bookPerformer fills it, takeBack and leaveEvent undo that. Changes to a booking's contact come
 * back to offers that aren't agreed yet.
 */
import { isDeepStrictEqual } from "node:util";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { showDateOf } from "../../artists/advances.ts";
import { artistFields, artists, isOneContact, restOf, type ArtistRow } from "../../artists/artists.ts";
import { followDays, followShare, stopSigning } from "../../artists/contracts.ts";
import { payablesAt } from "../../artists/payables.ts";
import { isDayOf } from "../../events/event-rules.ts";
import { sendMessage } from "../../outside/messages.ts";
import { addResource } from "../../resource.ts";
import { brandFor, userFor } from "../../rights.ts";
import { toIso } from "../../times.ts";
import { whenChanged } from "../../workspace/changes.ts";
import { amend, announceWrite, correctionsOf, enter } from "../../workspace/collection.ts";
import type { UserRow, World } from "../../world.ts";
import { endOfDayAt } from "../hold-queue.ts";
import {
  announceOffer,
  changeOffer,
  dealFields,
  dealSummary,
  depositOf,
  isAgreed,
  offerFields,
  offersAt,
  venueOffers,
  withEntry,
  type OfferRow,
  type OfferStatus,
} from "../offers.ts";
import { isOfferSettled, oweAgreedAnew } from "../settlements/settlements.ts";
import { venueSpaces } from "../spaces.ts";
import { addFeeRoute } from "./fees.ts";
import { checkDeal } from "./templates.ts";

/** Each step with the states that it leads from, and the one that it leads to. */
const STEPS: Record<string, { from: OfferStatus[]; to: OfferStatus }> = {
  send: { from: ["draft", "sent", "countered"], to: "sent" },
  accept: { from: ["sent", "countered", "expired"], to: "accepted" },
  decline: { from: ["sent", "countered"], to: "declined" },
  contract: { from: ["accepted"], to: "contracted" },
  withdraw: { from: ["draft", "sent", "countered", "accepted", "contracted"], to: "withdrawn" },
};

/**
 * Gives the fields that sending adds, for the action to merge with the new status. The refusals
 * come first, so an offer that can't be sent arms no timer and sends no message. Without an
 * agent's email the offer still counts as sent.
 */
function send(world: World, offer: OfferRow): Partial<OfferRow> {
  const isShare = offer.deal_kind === "percentage";
  const isInWords = offer.deal_kind === "other" && !!offer.deal_type;
  // A percentage deal needs a percentage other than 0, since there is nothing else in it. Other
  // kinds need a guarantee, where 0 is fine and only null is refused. A deal of kind "other" that
  // is described in deal_type may do without one.
  if (isShare ? !offer.backend_percent : offer.guarantee_cents === null && !isInWords)
    throw new Refusal(422, `Enter the ${isShare ? "percentage" : "guarantee"} before you send the offer.`);
  if (!offer.show_date) throw new Refusal(422, "Enter the show date before you send the offer.");
  // The limit is the end of the closing day, so an offer that closes today can still be sent
  // today.
  if (offer.expires_on && closingOf(world, offer) <= +world.now())
    throw new Refusal(422, "The day on which the offer closes has passed. Change it before you send the offer.");
  // The offer isn't "sent" yet at this point. That does no harm, as the timer looks at the status
  // only when it fires.
  if (offer.expires_on) lapse(world, offer);
  const act = actFor(world, offer);
  const talent_booking_id = act ? Number(act.id) : null;
  // The Set drops a repeated date: a show on 2026-11-17 without an end gives that one date, a run
  // to 2026-11-18 gives both with a dash between.
  const days = [...new Set([offer.show_date, offer.show_end_date ?? offer.show_date])].join(" – ");
  // A company may play twice on one day.
  const show = [offer.performer_name, world.events.find(offer.event_id ?? undefined)?.displayName, days];
  const until = offer.expires_on && `Please answer by ${offer.expires_on}.`;
  const terms = `${show.filter(Boolean).join(", ")}: ${dealSummary(offer)}.`;
  if (offer.agent_email)
    sendMessage(world, {
      to: offer.agent_email,
      subject: `An offer for ${offer.performer_name}`,
      text: [terms, offer.clauses_text, until].filter(Boolean).join("\n\n"),
      act: act && { eventId: act.eventId, talentBookingId: Number(act.id) },
    });
  return { sent_at: toIso(world.now()), talent_booking_id };
}

/**
 * Dates are compared as text, which works for year-month-day with leading zeros. Both ends of the
 * run count, a missing end means a single day, and an offer without a show date is on no day.
 */
const isOnDay = ({ show_date, show_end_date }: OfferRow, day: string): boolean =>
  !!show_date && show_date <= day && day <= (show_end_date ?? show_date);

/** Where only one of the days is the event's, it moves, and the deal with it. */
function areTwoShows(world: World, one: OfferRow, other: OfferRow): boolean {
  // Both first days must belong to the event, and neither may fall within the other's run. At an
  // event on 4 and 5 March, offers for the 4th and for the 5th are two shows; a run from the 4th
  // to the 5th and an offer for the 5th are one.
  const event = world.events.find(one.event_id ?? undefined);
  const [day, otherDay] = [one.show_date ?? "", other.show_date ?? ""];
  return !!event && isDayOf(event, day) && isDayOf(event, otherDay) && !isOnDay(one, otherDay) && !isOnDay(other, day);
}

/** The performer, where they are among the event's acts already. Whoever plays two shows there is booked for each. */
function actFor(world: World, offer: OfferRow): ArtistRow | undefined {
  const eventId = String(offer.event_id);
  const isTheirs = (name: string) => name.trim().toLowerCase() === offer.performer_name.trim().toLowerCase();
  // The offer itself is left out by id, because it may be agreed already when this is asked.
  const agreed = offersAt(world, eventId).filter((other) => other.id !== offer.id && isAgreed(other));
  const free = artists(world).all((act) => {
    // A booking is taken only if agreed offers point to it and all of them are for another show.
    // One deal for the same show is enough to keep it available, so that a second offer for that
    // show doesn't book the performer twice.
    const deals = agreed.filter(({ talent_booking_id }) => talent_booking_id === Number(act.id));
    return act.eventId === eventId && (!deals.length || deals.some((deal) => !areTwoShows(world, offer, deal)));
  });
  const named = free.filter(({ display_name }) => isTheirs(display_name));
  // The agent's address decides between bookings of the same name, but where it matches none the
  // name alone will do.
  const ofAgent = named.filter((act) => isOneContact(act.primary_contact_email, offer.agent_email));
  const acts = ofAgent.length ? ofAgent : named;
  // The booking that the offer is linked to wins, even if its name has been changed since. Then
  // comes one on a day of the offer, and then the first of that name.
  return (
    free.find(({ id }) => id === String(offer.talent_booking_id)) ??
    acts.find(({ id }) => isOnDay(offer, showDateOf(world, { eventId, talent_booking_id: Number(id) }))) ??
    acts[0]
  );
}

/** What an agreed offer has a booking say about money. */
function feeOf(offer: OfferRow) {
  // Missing amounts become 0, so a deal without a guarantee gives a booking with a fee of 0, which
  // bookPerformer and takeBack treat as nothing said yet.
  const { guarantee_cents, currency, deposit_due_on, balance_due_on } = offer;
  const fee_amount_cents = guarantee_cents ?? 0;
  const deposit_amount_cents = depositOf(offer) ?? 0;
  return {
    fee_amount_cents,
    fee_currency: currency,
    deposit_amount_cents,
    deposit_due_date: deposit_due_on,
    balance_amount_cents: restOf(fee_amount_cents, deposit_amount_cents),
    balance_due_date: balance_due_on,
  };
}

/**
 * Deposits, balances and fees are payable under the booking's id, and kinds with "offer" in their
 * name under the offer's own id. The two kinds of id may coincide, so the kind has to be looked at
 * first. Payments that were reversed don't count.
 */
const isPartlyPaid = (world: World, { id, event_id, talent_booking_id }: OfferRow): boolean =>
  event_id !== null &&
  payablesAt(world, String(event_id)).some(
    ({ payable_kind, payable_id, payments }) =>
      (/^(deposit|balance|fee)$/.test(payable_kind)
        ? payable_id === talent_booking_id
        : /offer/.test(payable_kind) && payable_id === Number(id)) &&
      payments.some(({ reversed_reason }) => !reversed_reason),
  );

/** The booking loses a deposit that is agreed no more: no difference between the two would show it. */
function takeBackDeposit(world: World, before: OfferRow, after: OfferRow, user: UserRow): void {
  // This acts only where the offer had a deposit, has none now, and the booking still shows
  // exactly the old one. An amount that somebody has entered there since is left alone.
  const act = artists(world).find(after.talent_booking_id ?? undefined);
  const deposit = depositOf(before);
  if (!act || !deposit || depositOf(after) || act.deposit_amount_cents !== deposit) return;
  // What was to be paid ahead goes back into the balance: a fee of 45,000 with a deposit of 10,000
  // leaves a balance of 45,000.
  const none = { deposit_amount_cents: 0, deposit_due_date: null, balance_amount_cents: act.fee_amount_cents };
  amend(world, "talent_booking", act, none, user);
}

/** Nobody signs for an offer that fell through, and its booking loses the fee, so that the next one can say it. */
function takeBack(world: World, offer: OfferRow, user: UserRow): void {
  const act = artists(world).find(offer.talent_booking_id ?? undefined);
  // On withdrawal the offer's status is still an agreed one here, so it must be left out by hand.
  // Rows are compared as objects: a copy of a row that is still among the event's offers would
  // count as another one and keep the booking as it is.
  const stands = offersAt(world, String(offer.event_id)).some(
    (other) => other !== offer && other.talent_booking_id === offer.talent_booking_id && isAgreed(other),
  );
  if (!act || stands) return;
  // Signing stops even where the fee stays, as the check of the fee comes after it.
  stopSigning(world, act.eventId, act.id);
  const fee = feeOf(offer);
  // A fee or currency other than the offer's was entered separately, and isn't the offer's to take
  // back.
  if (act.fee_amount_cents !== fee.fee_amount_cents || act.fee_currency !== fee.fee_currency) return;
  const names = Object.keys(fee) as (keyof typeof fee)[];
  // The money fields return to the defaults of a new booking. With the fee empty, bookPerformer
  // fills them again for the next offer that is accepted.
  amend(world, "talent_booking", act, Object.fromEntries(names.map((name) => [name, artistFields[name]])), user);
}

/**
 * Puts a booking's contact under the names that an offer uses, so that the two can be compared
 * field by field.
 */
const addressed = ({ display_name, primary_contact_name, primary_contact_email }: ArtistRow) => ({
  performer_name: display_name,
  agent_name: primary_contact_name,
  agent_email: primary_contact_email,
});

/** Until it is agreed, an offer goes to whom its act's booking names by now. */
whenChanged<ArtistRow>("talent_booking", (world, { before, after }, user) => {
  // Only changes matter here. A booking that was just made or removed comes with one side missing.
  if (!before || !after) return;
  for (const offer of venueOffers(world).all((each) => each.talent_booking_id === Number(after.id))) {
    const news = correctionsOf(offer, addressed(before), addressed(after));
    if (!isAgreed(offer) && Object.keys(news).length) changeOffer(world, offer, news, user);
  }
});

/** What an agreed offer has a booking say. */
const bookingOf = (offer: OfferRow) => ({
  ...feeOf(offer),
  performance_date: offer.show_date,
  set_duration_minutes: offer.set_length_minutes,
  primary_contact_name: offer.agent_name,
  primary_contact_email: offer.agent_email,
});

/** An agreed offer that goes to another event takes its act along, unless the booking has more to say than the offer. */
function leaveEvent(world: World, offer: OfferRow, user: UserRow): void {
  // The test is whether a booking made from the offer alone would look the same: defaults, then
  // the agreed values, then the name, laid over the booking. If anything differs, somebody has
  // added to the booking, and it stays with only its fee taken back.
  const act = artists(world).find(offer.talent_booking_id ?? undefined);
  const booked = { ...artistFields, ...bookingOf(offer), display_name: offer.performer_name };
  if (!act || !isDeepStrictEqual({ ...act, ...booked }, act)) return takeBack(world, offer, user);
  stopSigning(world, act.eventId, act.id);
  // The row is removed directly from the table, so the write has to be announced separately. It
  // goes out with no "after", which the listener above passes over.
  artists(world).remove(act.id);
  announceWrite("talent_booking", { before: act }, { world, user });
}

/** Whoever accepts an offer for an event is one of its acts, with what was agreed where the booking doesn't say it yet. */
export function bookPerformer(world: World, offer: OfferRow, user?: UserRow): number | null {
  // An offer may be accepted before it has an event. It gets its booking in onWritten, once an
  // event is chosen.
  if (offer.event_id === null) return null;
  const eventId = String(offer.event_id);
  const agreed = bookingOf(offer);
  const act = actFor(world, offer);
  if (!act) {
    // The defaults are cloned so that bookings don't share nested values with them or with each
    // other.
    const values = { ...structuredClone(artistFields), ...agreed, eventId, display_name: offer.performer_name };
    return Number(enter(world, "talent_booking", artists, values, user).id);
  }
  // A booking with a fee is left wholly as it is, its date and contact included. One without gets
  // only its empty fields filled, but the currency is set in any case: it has a value already, and
  // the new amount would otherwise stand in the wrong one.
  if (!act.fee_amount_cents) {
    const unsaid = Object.entries(agreed).filter(([name]) => !act[name as keyof typeof agreed]);
    amend(world, "talent_booking", act, { ...Object.fromEntries(unsaid), fee_currency: offer.currency }, user);
  }
  return Number(act.id);
}

/** The end of the day that an offer names, at its space. */
const closingOf = (world: World, { space_id, expires_on }: OfferRow): number =>
  endOfDayAt(world, space_id ?? 0, expires_on!);

/** An offer without an answer closes by itself. */
function lapse(world: World, closing: OfferRow): void {
  // Only the id and the date are kept for later, and the offer is looked up again when the time
  // comes, since it may have changed or gone by then.
  const { id, expires_on } = closing;
  world.clock.at(new Date(closingOf(world, closing)), () => {
    const offer = venueOffers(world).find(id);
    // Timers are never cancelled, so an outdated one must do nothing. If the closing day moves
    // from 10 to 12 March, the timer of the 10th finds another date and stops, and the one that
    // onWritten has set closes the offer. An offer with a suggested reply stays open for somebody
    // to decide.
    if (offer?.status !== "sent" || offer.expires_on !== expires_on || offer.reply_suggestion) return;
    changeOffer(world, offer, { status: "expired" });
  });
}

export function addOfferRoutes(api: Api): void {
  const { world } = api;
  addFeeRoute(api);
  // Timers exist only while the program runs, so offers that are already sent when the routes are
  // added get theirs here.
  for (const offer of venueOffers(world).all(({ status, expires_on }) => status === "sent" && !!expires_on))
    lapse(world, offer);

  const { addAction } = addResource(api, {
    path: "brand/:brandId/venue-ops/offers",
    table: venueOffers,
    may: "brand.manage",
    only: ["list", "read", "create", "change"],
    version: "version",
    fields: offerFields,
    filters: ["status", "event_id", "space_id"],
    search: ({ performer_name, agent_name, deal_type }) => [performer_name, agent_name, deal_type],
    // The latest show comes first. The "z" sorts after any digit, which puts offers without a date
    // at the top.
    arrange: (rows) => rows.toSorted((one, other) => (other.show_date ?? "z").localeCompare(one.show_date ?? "z")),
    show: (offer) => ({
      ...offer,
      event_name: world.events.find(offer.event_id ?? undefined)?.displayName ?? null,
      space_name: venueSpaces(world).find(offer.space_id ?? undefined)?.name ?? null,
    }),
    // Gives for each field a message or a value that counts as no fault. There is no "before" when
    // an offer is made.
    check(offer, { before }) {
      // Agreed offers can still be edited, with the effects that onWritten sees to. An expired one
      // can't, though the accept action still takes it.
      if (before && !isAgreed(before) && !/^(draft|sent|countered)$/.test(before.status))
        throw new Refusal(422, "This offer is closed. Make a new one.");
      const { brandId, event_id, space_id, show_date, show_end_date } = offer;
      // Once money has gone out or the show is settled, the booking and the payments belong to
      // this event, and moving the offer would part them from it.
      const mustStay = before && isAgreed(before) && (isOfferSettled(world, before) || isPartlyPaid(world, before));
      return {
        ...checkDeal(offer),
        performer_name: !offer.performer_name.trim() && "Enter who the offer is for.",
        event_id:
          (event_id !== null &&
            event_id !== before?.event_id &&
            world.events.find(event_id)?.ownerId !== brandId &&
            "Choose one of your events.") ||
          (mustStay &&
            event_id !== before.event_id &&
            "This show is settled or partly paid, so the offer stays with it."),
        space_id:
          space_id !== null && venueSpaces(world).find(space_id)?.brandId !== brandId && "Choose one of your spaces.",
        show_end_date:
          !!show_date &&
          !!show_end_date &&
          show_end_date < show_date &&
          "The last show date must be on or after the first show date.",
      };
    },
    onCreate: (offer, { user }) => {
      // The history starts empty whatever was handed in, and its first entry is "created".
      const made = { ...offer, history: [] };
      const fresh = { status: "draft" as const, talent_booking_id: null, reply_suggestion: null, sent_at: null };
      return { ...fresh, history: withEntry(world, made, "created", user) };
    },
    // The order matters: first the move between events, which settles the booking's id, then the
    // announcement, then the work that relies on that id.
    onWritten({ before, after }, { user }) {
      if (before && after && before.event_id !== after.event_id) {
        // The old event is cleared with "before", which still has the old event and booking. The
        // link is emptied next, and only then is a booking sought or made at the new event.
        if (isAgreed(before)) leaveEvent(world, before, user);
        after.talent_booking_id = null;
        // Number(undefined) is NaN, which turns into null here. A draft stays without a link until
        // it is sent.
        if (isAgreed(after)) after.talent_booking_id = bookPerformer(world, after, user);
        else if (after.status !== "draft") after.talent_booking_id = Number(actFor(world, after)?.id) || null;
      }
      if (after) announceOffer(world, after, user);
      if (!before || !after) return;
      followShare(world, before, after, user);
      oweAgreedAnew(world, before, after);
      if (isAgreed(after)) takeBackDeposit(world, before, after, user);
      const act = artists(world).find(after.talent_booking_id ?? undefined);
      if (act && before.show_end_date !== after.show_end_date)
        followDays(world, { eventId: act.eventId, talent_booking_id: Number(act.id) }, undefined, user);
      // Only a new closing day needs a new timer. The old one stops by itself when it finds
      // another date.
      if (after.status === "sent" && after.expires_on !== before.expires_on && after.expires_on) lapse(world, after);
      const isTerm = (name: string) => name in dealFields || name === "show_date";
      // The fields are compared as one text, so a value that merely changes its place in the row
      // would count as a change too.
      const termsOf = (offer: OfferRow) => JSON.stringify(Object.entries(offer).filter(([name]) => isTerm(name)));
      // The agent's answer was to the terms before.
      if (before.status !== "draft" && termsOf(before) !== termsOf(after))
        Object.assign(after, { reply_suggestion: null, history: withEntry(world, after, "terms", user) });
    },
  });

  for (const [name, { from, to }] of Object.entries(STEPS))
    addAction(name, (offer, { user }) => {
      if (!from.includes(offer.status)) throw new Refusal(422, "This offer has moved on. Look at it again.");
      // This runs before the new status is written, while the offer still counts as agreed and has
      // its booking's id.
      if (name === "withdraw" && isAgreed(offer)) {
        if (isOfferSettled(world, offer)) throw new Refusal(422, "This show is settled, so the offer stands.");
        takeBack(world, offer, user);
      }
      const sent = name === "send" ? send(world, offer) : {};
      // An accepted offer without an event gets null here, and no booking.
      const booked = name === "accept" ? { talent_booking_id: bookPerformer(world, offer, user) } : {};
      return { ...sent, ...booked, status: to, reply_suggestion: null, history: withEntry(world, offer, to, user) };
    });

  /** What Orin found in an agent's email is recorded by the event's team. */
  api.app.post("/api/brand/:brandId/venue-ops/offers/:offerId/answer", async (c) => {
    const cant = (status: 400 | 404 | 409, code: string) => new Refusal(status, "This can't be done", { code });
    const offer = venueOffers(world).find(c.req.param("offerId"));
    // An unknown offer, one without an event and one of another brand all give the same answer.
    // The right to the event can be asked for only afterwards, as the event is known from the
    // offer.
    if (!offer?.event_id || offer.brandId !== brandFor(c, "brand.view").id) throw cant(404, "not_found");
    const user = userFor(c, "event.edit", String(offer.event_id));
    const { answer } = await readAttributes<{ answer?: string }>(c);
    if (answer !== "accepted" && answer !== "countered" && answer !== "declined") throw cant(400, "invalid");
    // Stricter than the accept action, which also takes an expired offer.
    if (offer.status !== "sent" && offer.status !== "countered") throw cant(409, "version_conflict");
    const booked = answer === "accepted" ? { talent_booking_id: bookPerformer(world, offer, user) } : {};
    changeOffer(world, offer, { ...booked, status: answer, reply_suggestion: null }, user);
    return c.json({ data: { id: Number(offer.id), status: offer.status } });
  });
}
