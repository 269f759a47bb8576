import { slugOf } from "../names.ts";
import { seededDay } from "../seed.ts";
import { toApiDay } from "../times.ts";
import type { World } from "../world.ts";
import type { Seed } from "../workspace/collection.ts";
import type { crewFields } from "./crew.ts";
import type { volunteerFields } from "./volunteers.ts";

/** A year of nights in the brand's own rooms. */
export const HALL_NIGHTS = ["111", "112", "113", "114", "115", "116"];

/** The first eight work at the hall, and all of them at the festival. */
const CREW = {
  "Aidan Byrne": "Stage manager",
  "Rosa Lindgren": "Production manager",
  "Kit Adeyemi": "Sound engineer",
  "Paula Wren": "Monitor engineer",
  "Stefan Gruber": "Lighting designer",
  "Imogen Tate": "Artist liaison",
  "Yusuf Karim": "Stagehand",
  "Bea Holloway": "Stagehand",
  "Gareth Pugh-Lowe": "Site manager",
  "Chioma Eze": "Health and safety lead",
  "Lars Winther": "Power technician",
  "Donna Marsh": "Traffic and parking lead",
  "Tomasz Zielak": "Rigger",
  "Alice Fenn": "Camping manager",
};

/** Who comes from far stays over: the first four at the winter night's hotel, the festival's at its lodge. */
function stayOf(world: World, eventId: string, index: number) {
  if (index > 3 || HALL_NIGHTS.includes(eventId)) return {};
  const day = (days: number) => toApiDay(seededDay(world, eventId, days));
  return eventId === "101"
    ? { accommodation_id: 1, check_in_date: day(-2), check_out_date: day(1) }
    : { accommodation_id: 11, check_in_date: day(-1), check_out_date: day(3) };
}

export const seedCrew: Seed<typeof crewFields> = (world) =>
  ["101", "108", ...HALL_NIGHTS].flatMap((eventId) =>
    Object.entries(CREW)
      .slice(0, eventId === "108" ? undefined : 8)
      .map(([name, role], index) => ({
        id: `${{ 101: "", 108: "1" }[eventId] ?? `${eventId}0`}${index + 1}`,
        eventId,
        name,
        role,
        email: `${slugOf(name).split("-")[0]}@lanternhall.example`,
        phone: `+44 7700 900${110 + index}`,
        ...stayOf(world, eventId, index),
      })),
  );

/** Those of the winter night have just been accepted, or still wait. The festival's have worked. */
const VOLUNTEERS: [eventId: string, status: string, names: string][] = [
  ["101", "confirmed", "Ellie Marsden, Kwame Boateng, Sofia Reyes, Joel Hartnett, Nadia Rahimi"],
  ["101", "applied", "Oscar Lindqvist, Grace Okoro, Finn Delaney"],
  [
    "108",
    "completed",
    "Ellie Marsden, Kwame Boateng, Harriet Vane, Luis Ortega, Tess Ibbotson, Marek Nowak, Ruby Chandler, Ifan Pryce",
  ],
  ["108", "completed", "Saoirse Flynn, Ben Achebe, Carla Mendes, Dylan Hurst"],
  ["101", "applied", "Priti Rao, Tom Ashdown, Leonie Brandt, Cormac Reeve, Amina Doyle"],
];

export const seedVolunteers: Seed<typeof volunteerFields> = () => {
  const people = VOLUNTEERS.flatMap(([eventId, status, names]) =>
    names.split(", ").map((full_name) => ({ eventId, status, full_name })),
  );
  return people.map((person, index) => ({
    ...person,
    id: String(person.eventId === "101" ? index + 1 : index + 93),
    role: index % 2 ? "Steward" : "Ticket scanner",
    email: `${slugOf(person.full_name)}@volunteers.example`,
    // One has given none.
    phone: index === 3 ? null : `+44 7700 900${200 + index}`,
    tshirt_size: ["S", "M", "L"][index % 3],
    dietary_restrictions: index === 1 ? "Nut allergy, carries a pen" : null,
  }));
};
