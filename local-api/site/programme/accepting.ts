// What an accepted application becomes at the event.
import { isDeepStrictEqual } from "node:util";
import { Refusal, refuseFields } from "../../answers.ts";
import { advanceOf } from "../../artists/advance-answers.ts";
import { ADVANCE, advances, newAdvance } from "../../artists/advances.ts";
import { artistFields, artists } from "../../artists/artists.ts";
import { eventDayOf, programmingItemFields, programmingItems } from "../../artists/programme.ts";
import { MINUTE } from "../../clock.ts";
import { nameOf } from "../../names.ts";
import { mainCurrencyOf } from "../../sales/figures.ts";
import { fromApiTime, toApiTime } from "../../times.ts";
import { whenChanged } from "../../workspace/changes.ts";
import { amend, correctionsOf, enter, type WorkspaceRow } from "../../workspace/collection.ts";
import { makeOffer, venueOffers } from "../../venue-operations/offers.ts";
import type { UserRow, World } from "../../world.ts";
import { APPLICATION, withEntry, type ApplicationRow } from "../applications.ts";

/** Without a fee there is no offer, and without a start no place on the programme: both can follow. */
export interface AcceptValues {
  /**
   * In cents. For an act, 0 is a fee as well and leads to an offer; null or absent makes none.
   */
  fee_cents?: number | null;
  /** By the event's clocks: "2027-06-12 21:30". */
  starts_at?: string | null;
  /**
   * Used only when a new place on the programme is made; an existing one keeps its venue.
   */
  venue_id?: number | null;
}

/** Its records that are still there. */
export const madeOf = (world: World, row: ApplicationRow) => ({
  talent_booking_id: artists(world).find(row.talent_booking_id ?? "") ? row.talent_booking_id : null,
  offer_id: venueOffers(world).find(row.offer_id ?? "") ? row.offer_id : null,
  programming_item_id: programmingItems(world).find(row.programming_item_id ?? "") ? row.programming_item_id : null,
  advance_id: advances(world).find(row.advance_id ?? "") ? row.advance_id : null,
});

/**
 * Each test gives false for a record that is there, and the filter drops it. An accepted talk with
 * a booking and an advance but no start yet gives ["session"]; an act is asked for an offer
 * instead.
 */
export function missingOf(world: World, row: ApplicationRow): string[] {
  if (row.status !== "accepted") return [];
  const made = madeOf(world, row);
  const own = row.kind === "act" ? !made.offer_id && "offer" : !made.programming_item_id && "session";
  return [!made.talent_booking_id && "booking", own, !made.advance_id && "advance"].filter((each) => each !== false);
}

/** Whoever gives several talks is one speaker. */
function knownSpeaker(world: World, { eventId, kind, speaker_name, speaker_email }: ApplicationRow) {
  // Names must match exactly, addresses regardless of case. An address missing on either side
  // doesn't prevent a match, so two people of one name are told apart only when both have given
  // one.
  const known = artists(world).all(
    ({ eventId: at, display_name, primary_contact_email: email }) =>
      at === eventId &&
      display_name === speaker_name &&
      (!email || !speaker_email || email.toLowerCase() === speaker_email.toLowerCase()),
  )[0];
  // An act gets null even when a name matches, so each act has a booking of its own.
  return kind !== "act" && known ? Number(known.id) : null;
}

/** What its booking has from the application. */
const bookingOf = ({ kind, title, speaker_name, speaker_email, speaker_phone }: ApplicationRow) => ({
  display_name: (kind === "act" && title) || speaker_name,
  // Speakers speak for themselves.
  primary_contact_name: kind === "act" ? speaker_name : null,
  primary_contact_email: speaker_email,
  primary_contact_phone: speaker_phone,
});

/** What its place on the programme has from it. */
const sessionOf = ({ title, abstract }: ApplicationRow) => ({ title, description: abstract });

/** Whoever corrects their application is announced, and reached, as they say now. */
whenChanged<ApplicationRow>(APPLICATION, (world, { before, after }, user) => {
  // Only a correction has both sides; an application that is new or removed has nothing to carry
  // over.
  if (!before || !after) return;
  const correct = <Row extends WorkspaceRow>(
    kind: string,
    row: Row | undefined,
    was: Partial<Row>,
    is: Partial<Row>,
  ) => {
    // A linked record that has been removed gives no row here and is passed over. Without any
    // corrections nothing is amended, so no needless change is recorded.
    const news = row && correctionsOf<Row>(row, was, is);
    if (news && Object.keys(news).length) amend<Row>(world, kind, row, news, user);
  };
  const booking = artists(world).find(after.talent_booking_id ?? "");
  correct("talent_booking", booking, bookingOf(before), bookingOf(after));
  const session = programmingItems(world).find(after.programming_item_id ?? "");
  correct("programming_item", session, sessionOf(before), sessionOf(after));
});

/**
 * Kinds of application on the left, kinds of programme item on the right. One that isn't listed
 * becomes a "session".
 */
const ITEM_KINDS: Record<string, string> = { talk: "session", workshop: "workshop", panel: "panel" };

/** Makes what isn't there yet. Accepting an accepted application finishes what the first time has left out. */
export function accept(
  world: World,
  row: ApplicationRow,
  { fee_cents, starts_at, venue_id = null }: AcceptValues,
  user: UserRow,
): Partial<ApplicationRow> {
  const { eventId, kind, speaker_name, speaker_email, requested_duration_minutes: minutes } = row;
  // Both refusals come before the first write, so a declined application or a negative fee leaves
  // no records behind.
  if (row.status === "rejected")
    throw new Refusal(409, "This application was declined. Move it back first", { code: "declined" });
  refuseFields({ fee_cents: (fee_cents ?? 0) < 0 && "Enter 0 or more" });
  const event = world.events.find(eventId)!;
  const isAct = kind === "act";
  const currency = mainCurrencyOf(event);
  // An id whose record has since been removed is null here, so the steps below make that record
  // again and leave the others as they are.
  const made = madeOf(world, row);

  // The right side of ??= runs only on null: first the application's own booking counts, then that
  // of a known speaker, and only then is a new one entered.
  made.talent_booking_id ??= knownSpeaker(world, row);
  made.talent_booking_id ??= Number(
    enter(
      world,
      "talent_booking",
      artists,
      {
        ...structuredClone(artistFields),
        ...bookingOf(row),
        eventId,
        participant_kind: isAct ? "artist" : "speaker",
        performance_date: (starts_at ? eventDayOf(world, eventId, starts_at) : event.startDate?.slice(0, 10)) ?? null,
        set_duration_minutes: minutes,
        fee_amount_cents: fee_cents ?? 0,
        fee_currency: currency,
      },
      user,
    ).id,
  );
  const { talent_booking_id } = made;
  // Testing the type lets a fee of 0 through. Once there is an offer, a fee sent later changes
  // neither it nor the booking.
  if (isAct && typeof fee_cents === "number" && !made.offer_id) {
    const booking = artists(world).find(talent_booking_id)!;
    // A booking made without a fee stands at 0. If 50000 follows, the booking is amended first, so
    // that it and the offer name the same amount. One made just above has the fee already.
    if (booking.fee_amount_cents !== fee_cents)
      amend<typeof booking>(world, "talent_booking", booking, { fee_amount_cents: fee_cents }, user);
    made.offer_id = Number(
      makeOffer(
        world,
        {
          brandId: event.ownerId!,
          event_id: Number(eventId),
          performer_name: bookingOf(row).display_name,
          show_date: booking.performance_date,
          talent_booking_id,
          currency,
          guarantee_cents: fee_cents,
          set_length_minutes: minutes,
          agent_name: speaker_name,
          agent_email: speaker_email,
        },
        user,
      ).id,
    );
  }
  const planned = programmingItems(world).find(made.programming_item_id ?? "");
  // The item may be older than the booking, when the booking was removed and has been made again
  // above. The new one then joins the participants. An item made further down starts with its
  // booking.
  if (planned && !planned.participants.some(({ talent_booking_id: id }) => id === talent_booking_id)) {
    const participants = [...planned.participants, { talent_booking_id }];
    amend<typeof planned>(world, "programming_item", planned, { participants }, user);
  }
  if (!isAct && starts_at) {
    // Takes both "2027-06-12T21:30" and the form with a space: 16 characters reach to the minutes,
    // giving "2027-06-12 21:30:00". Without a requested duration the item lasts 30 minutes, until
    // 22:00.
    const start_at = `${starts_at.replace("T", " ").slice(0, 16)}:00`;
    made.programming_item_id ??= Number(
      enter(
        world,
        "programming_item",
        programmingItems,
        {
          ...structuredClone(programmingItemFields),
          ...sessionOf(row),
          eventId,
          kind: ITEM_KINDS[kind] ?? "session",
          vertical: "conference",
          venue_id,
          start_at,
          end_at: toApiTime(fromApiTime(start_at) + (minutes ?? 30) * MINUTE),
          participants: [{ talent_booking_id }],
        },
        user,
      ).id,
    );
  }
  // A speaker's second talk shares the first one's booking, so the advance that booking already
  // has is taken over, not doubled. This needs the booking's id and so comes after it.
  made.advance_id ??= Number(
    (
      advanceOf(world, talent_booking_id) ??
      enter(world, ADVANCE, advances, newAdvance(world, eventId, talent_booking_id), user)
    ).id,
  );

  const isFirst = row.status !== "accepted";
  const by = { actor_kind: "user", actor_name: nameOf(user) };
  // The row still has its old ids here, so equal means that this call has added none. The empty
  // answer then keeps a repeated accept from adding another entry to the history.
  if (!isFirst && isDeepStrictEqual(made, madeOf(world, row))) return {};
  const entry = isFirst ? { kind: "status_changed", to: "accepted", ...by } : { kind: "finished", ...by };
  return { ...made, status: "accepted", ...withEntry(world, row, entry) };
}
