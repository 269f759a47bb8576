/*
 * Offers the rooming list of an event, with acts and crew in one table. An act becomes either one
 * row for each member of its party who has a room, or a single row with its number of rooms, while
 * each crew member is one row. The rows are built for all events and narrowed to the one asked for
 * afterwards.
 */
import { advances } from "../artists/advances.ts";
import { artists } from "../artists/artists.ts";
import { crew } from "../people/crew.ts";
import { offerRegularly } from "../workspace/regular-lists.ts";
import type { World } from "../world.ts";
import { accommodations } from "./accommodations.ts";
import { detailsOf, roomsOfAct } from "./stays/rooming-routes.ts";

/** An act as its travel party, where that is known and nobody has entered another number of rooms. */
const guestsOf = (world: World) =>
  artists(world)
    .all()
    .flatMap((act) => {
      const [advance] = advances(world).all((each) => each.talent_booking_id === Number(act.id));
      const staying = advance?.party.filter(({ room }) => room) ?? [];
      const details = detailsOf(world, "performer", act.id);
      // Later spreads win, so the stay's details replace fields of the same name on the act.
      const own = {
        ...act,
        ...details,
        group: act.display_name,
        name: act.display_name,
        phone: act.primary_contact_phone,
      };
      // Takes both a hotel and a number of rooms. Without them, a party of four with three rooms
      // named gives three rows of one person each, with the room count left empty.
      const isEntered = act.accommodation_id && details.rooms;
      return staying.length && !isEntered
        ? staying.map(({ name, room }) => ({ ...own, name, room, people: 1, rooms: null as number | null }))
        : { ...own, room: details.room_type ?? "", ...roomsOfAct(world, act) };
    });

offerRegularly("rooming_list", {
  name: "Rooming list",
  slug: "accommodation",
  hasPeoplesNames: true,
  // Somebody with neither a hotel nor a room is left out.
  rowsOf: (world, eventId, withContacts) =>
    [
      ...guestsOf(world),
      ...crew(world)
        .all()
        .map((person) => {
          const details = detailsOf(world, "crew", person.id);
          return {
            ...person,
            ...details,
            group: undefined,
            room: details.room_type ?? "",
            people: 1,
            rooms: details.rooms ?? 1,
          };
        }),
    ]
      .filter((person) => person.eventId === eventId && (person.accommodation_id || person.room))
      // Who has no hotel yet comes last.
      .toSorted((a, b) => Number(!a.accommodation_id) - Number(!b.accommodation_id))
      .map((person) => ({
        Hotel: accommodations(world).find(person.accommodation_id ?? "")?.name,
        Group: person.group,
        Room: person.room,
        Name: person.name,
        Arrives: person.check_in_date,
        Leaves: person.check_out_date,
        People: person.people,
        Rooms: person.rooms,
        Notes: person.hotel_notes,
        ...(withContacts && { Phone: person.phone }),
      })),
});
