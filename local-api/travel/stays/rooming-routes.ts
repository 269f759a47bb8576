/*
 * Serves the list of who sleeps at which hotel of an event, to signed-in staff and to a hotel that
 * holds a link. Every route gets its guests from `guestsAt`, which joins the acts and crew booked
 * into a place with the room details kept here. Those details live in a table of their own, so an
 * act or crew row isn't touched when a room is edited. An edit carries the version it was based
 * on, and `detailsOf` gives version 0 to a guest for whom nothing was saved yet.
 */
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { advances } from "../../artists/advances.ts";
import { artists, type ArtistRow } from "../../artists/artists.ts";
import { DAY } from "../../clock.ts";
import { crew } from "../../people/crew.ts";
import { headerOfLink, makeDemoLinks, openLink } from "../../portals/links.ts";
import { eventFor } from "../../rights.ts";
import { sum } from "../../rows.ts";
import { table } from "../../table.ts";
import { nightsBetween } from "../nights.ts";
import type { World } from "../../world.ts";
import { accommodations } from "../accommodations.ts";
import { shareLinkOf } from "../share-links.ts";

interface RoomDetails {
  room_type: string | null;
  rooms: number | null;
  hotel_notes: string | null;
}

/** By the guest's kind and id. */
const roomDetails = table<RoomDetails & { id: string; details_version: number }>();

/**
 * Version 0 lets a first save pass the version check without a stored row.
 */
const NO_DETAILS = { room_type: null, rooms: null, hotel_notes: null, details_version: 0 };

/** What is agreed about somebody's room. */
export const detailsOf = (world: World, kind: "performer" | "crew", id: string) =>
  roomDetails(world).find(`${kind}-${id}`) ?? { ...NO_DETAILS, id: `${kind}-${id}` };

/** How many of an act stay. They have the rooms that were entered, else those that its team shares out, else one for two. */
export function roomsOfAct(world: World, act: ArtistRow) {
  // The act's id is a string and the advance's reference a number, hence the conversion. An act
  // without an advance counts as one whose team shared nothing out.
  const [advance] = advances(world).all((each) => each.talent_booking_id === Number(act.id));
  // Party members without a room fall out here, so once anybody has one, `people` counts just
  // those who do.
  const shared = advance?.party.flatMap(({ room }) => room || []) ?? [];
  // Zero falls through as well: nobody with a room and no party size gives one person.
  const people = shared.length || act.travel_party_size || 1;
  const entered = detailsOf(world, "performer", act.id).rooms;
  // Rooms "7", "7" and "8" make three people in two rooms. With nothing shared out, a party of 8
  // gets 4 rooms and a party of 3 gets 2. An entered 0 stands, because `??` passes over null and
  // undefined alone.
  return { people, rooms: entered ?? (new Set(shared).size || Math.ceil(people / 2)) };
}

export function guestsAt(world: World, placeId: string) {
  // Somebody without a hotel becomes "null" here, which matches no numeric id.
  const staysHere = (person: { accommodation_id: number | null }) => String(person.accommodation_id) === placeId;
  const guestOf = (
    kind: "performer" | "crew",
    person: { id: string; check_in_date: string | null; check_out_date: string | null },
  ) => {
    // The stored id is a key such as "performer-3", so it is taken out before the details are
    // spread into the guest.
    const { id: _, ...details } = detailsOf(world, kind, person.id);
    return {
      guest_kind: kind,
      guest_id: Number(person.id),
      arrival_date: person.check_in_date,
      departure_date: person.check_out_date,
      nights: nightsBetween(person.check_in_date, person.check_out_date).length,
      ...details,
    };
  };
  // `roomsOfAct` is spread after `guestOf` and has to stay there: its number of rooms replaces the
  // stored one, which is null until somebody enters it.
  const acts = artists(world)
    .all(staysHere)
    .map((act) => ({
      ...guestOf("performer", act),
      name: act.display_name,
      ...roomsOfAct(world, act),
      phone: act.primary_contact_phone,
      email: act.primary_contact_email,
    }));
  const team = crew(world)
    .all(staysHere)
    .map((person) => {
      const guest = guestOf("crew", person);
      const { name, phone, email } = person;
      // A crew member is one person in one room unless another number was entered.
      return { ...guest, name, people: 1, rooms: guest.rooms ?? 1, phone, email };
    });
  return [...acts, ...team];
}

export function addRoomingRoutes({ app, world }: Api): void {
  const base = "/api/event/:eventId/rooming-lists";
  makeDemoLinks(world, {
    kind: "rooming-list",
    eventId: "101",
    subjectId: "1",
    person: "Hotel",
    endsAt: new Date(+world.startedAt + 30 * DAY),
  });
  // One check covers a hotel that is gone and one that belongs to another event, so an id from
  // elsewhere can't be read through this event's path.
  const placeOf = (eventId: string, id = "") => {
    const place = accommodations(world).find(id);
    if (place?.eventId !== eventId) throw new Refusal(404, "This hotel doesn't exist any more");
    return place;
  };

  app.get(base, (c) => {
    const { id: eventId } = eventFor(c, "event.workspace");
    const places = accommodations(world).all((place) => place.eventId === eventId);
    // Counts people, not rooms: an act of three in two rooms adds 3.
    const data = places.map(({ id, name }) => ({
      id: Number(id),
      name,
      guests: sum(guestsAt(world, id), ({ people }) => people),
    }));
    return c.json({ data });
  });

  app.get(`${base}/:place`, (c) => {
    const { id: eventId } = eventFor(c, "event.workspace");
    const guests = guestsAt(world, placeOf(eventId, c.req.param("place")).id);
    // Phone numbers and email addresses are dropped from this answer.
    return c.json({ data: guests.map(({ phone: _phone, email: _email, ...guest }) => guest) });
  });

  app.patch(`${base}/:place/guests/:kind/:guest`, async (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const { place, kind, guest: guestId } = c.req.param();
    const sent = await readAttributes<RoomDetails & { expected_version?: number }>(c);
    // Looked up afresh at each call, so the answer at the end shows the number of rooms as worked
    // out after the save.
    const find = () =>
      guestsAt(world, placeOf(eventId, place).id).find(
        (guest) => guest.guest_kind === kind && String(guest.guest_id) === guestId,
      );
    const guest = find();
    if (!guest) throw new Refusal(404, "This person no longer stays here");
    // A missing version counts as 0, which fits a guest without saved details. After a conflict
    // the current guest goes back with the refusal, so the caller can start again from it.
    if ((sent.expected_version ?? 0) !== guest.details_version)
      throw new Refusal(409, "Somebody else has changed this", { data: guest });
    const { room_type, rooms, hotel_notes } = sent;
    // A number equal to the one shown isn't taken as an entry. If an act shows 4 rooms worked out
    // from its party and the form sends 4 back with a new note, the stored value stays null and
    // the number keeps following the party. Sending null clears an entered number.
    const said = rooms === guest.rooms ? detailsOf(world, guest.guest_kind, guestId).rooms : rooms;
    const details = { room_type, rooms: said, hotel_notes, details_version: guest.details_version + 1 };
    roomDetails(world).add({ id: `${kind}-${guestId}`, ...details });
    return c.json({ data: find() });
  });

  app.get("/api/links/rooming-list/:token", (c) => {
    const link = openLink(c, "rooming-list");
    // Contacts are shown unless the share link's own row turns them off; a link without such a row
    // shows them.
    const showsContacts = shareLinkOf(world, link)?.include_contacts ?? true;
    const guests = guestsAt(world, link.subjectId).map(({ phone, email, ...guest }) => ({
      ...guest,
      ...(showsContacts && { phone, email }),
    }));
    const { organiser, event } = headerOfLink(world, link);
    const hotel = accommodations(world).find(link.subjectId)?.name;
    return c.json({ data: { hotel, brand: organiser, event, guests } });
  });
}
