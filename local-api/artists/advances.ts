// What is agreed with an act's team before the show.
import { ADVANCE_FIELDS } from "../../src/artists/advance-fields.ts";
import { DAY, MINUTE } from "../clock.ts";
import { asPlanned } from "../events/event-day.ts";
import { cues } from "../people/cues.ts";
import { seededDay } from "../seed.ts";
import { fromApiTime, toApiDay, toApiTime, whenAndWhere } from "../times.ts";
import { accommodations } from "../travel/accommodations.ts";
import { whenChanged } from "../workspace/changes.ts";
import { noText, workspaceTable, type WorkspaceRow } from "../workspace/collection.ts";
import type { UserRow, World } from "../world.ts";
import { artists, type ArtistRow } from "./artists.ts";
import { eventDayAt, eventDayOf, placeOf, programmingItems, type ProgrammingItemRow } from "./programme.ts";
import { dealsOf } from "./seed-deals.ts";

export interface AdvanceFile {
  id: number;
  name: string;
  url: string;
  /** With bank or payment details: for those who may see the event's finances. */
  sensitive: boolean;
  from_contact: boolean;
  created_at: string;
}

export interface AdvanceSection {
  id: number;
  section_key: string;
  /** The name of a section of the team's own. */
  label: string;
  /** "not_started", "requested", "received", "needs_changes" or "confirmed". */
  status: string;
  fields: Record<string, string>;
  /** Where Orin took the answers that nobody has accepted yet; "" for the event's own records. */
  orin_fields: Record<string, string>;
  notes: string | null;
  skipped: boolean;
  due_date: string | null;
  files: AdvanceFile[];
  contact_complete: boolean;
  version: number;
}

export interface Person {
  id: number;
  name: string;
  role: string;
  email: string;
  dietary: string;
  room: string;
  version: number;
}

export interface Allowance {
  /** "guests", "rooms", "nights", "meals" or "drinks". */
  kind: string;
  /** Null for no limit. */
  quantity: number | null;
  source: string;
  version: number;
}

export interface Ask {
  id: number;
  kind: string;
  quantity: number;
  reason: string;
  /** "pending", "approved", "declined" or "withdrawn". */
  status: string;
  decision_reason: string | null;
  requested_by_name: string | null;
  created_at: string;
  version: number;
}

export interface Collaborator {
  id: number;
  name: string;
  role: string;
  email: string;
  phone: string;
  company: string;
  notes: string;
  is_main: boolean;
  version: number;
}

/** Something that Orin reads for answers. */
export interface Source {
  id: number;
  kind: "email" | "file" | "last_time" | "rider";
  status: string;
  found_count: number;
  filename?: string;
  from_name?: string | null;
  from_email?: string;
  event_name?: string;
  /** When somebody of the act's team gave it to Orin. */
  given_at?: string;
  /** Null for what can't be read. */
  text: string | null;
}

export interface Answer {
  id: number;
  source_id: number;
  section_key: string;
  field_key: string;
  value: string;
  people: Omit<Person, "id" | "version">[] | null;
  quote: string;
  /** "pending", "accepted" or "rejected". */
  status: string;
  /** What the field said when the answer was found. */
  seen: string;
}

export interface HistoryEntry {
  id: number;
  created_at: string;
  /** "organiser", "collaborator", "orin" or "system". */
  actor_kind: string;
  kind: string;
  section_key: string | null;
  section_label: string | null;
  to_status: string | null;
}

const advanceFields = {
  talent_booking_id: 0,
  due_date: noText,
  /** When the team of the event signed it off. */
  signed_off_at: noText,
  sections: [] as AdvanceSection[],
  party: [] as Person[],
  allowances: [] as Allowance[],
  requests: [] as Ask[],
  collaborators: [] as Collaborator[],
  /** The highest numbers that were given to its people so far. */
  last_ids: { party: 0, collaborators: 0 },
  /** The addresses of those who were taken off the act's team. */
  former: [] as string[],
  sources: [] as Source[],
  answers: [] as Answer[],
  history: [] as HistoryEntry[],
};
export type AdvanceRow = WorkspaceRow & typeof advanceFields;

export const ADVANCE = "advance";

export const newSection = (id: number, values: Partial<AdvanceSection>): AdvanceSection => ({
  id,
  section_key: `custom_${id}`,
  label: "",
  status: "not_started",
  fields: {},
  orin_fields: {},
  notes: null,
  skipped: false,
  due_date: null,
  files: [],
  contact_complete: false,
  version: 1,
  ...values,
});

export const nextId = (rows: { id: number }[]): number => Math.max(0, ...rows.map(({ id }) => id)) + 1;

/** Whoever is new gets the next number, and never that of somebody who has left: their pass still names it. */
export const lastIdsOf = ({ party, collaborators, last_ids }: AdvanceRow) => ({
  party: Math.max(last_ids.party, nextId(party) - 1),
  collaborators: Math.max(last_ids.collaborators, nextId(collaborators) - 1),
});

/** The event's first day, as its own team plans it. */
export function showDayOf(world: World, eventId: string): string {
  const event = world.events.find(eventId);
  return (event && asPlanned(event).startDate?.slice(0, 10)) ?? "";
}

export type Act = Pick<AdvanceRow, "eventId" | "talent_booking_id">;

/** An act's sets among these, the first one first. */
export const setsOf = (world: World, { talent_booking_id }: Act, among = programmingItems(world).all()) =>
  among
    .filter(({ participants }) => participants.some((each) => each.talent_booking_id === talent_booking_id))
    .toSorted((one, other) => one.start_at.localeCompare(other.start_at));

/** When an act plays, on the event's clock: by its sets, else its booking, else on the event's day. */
export const performanceOf = (
  world: World,
  act: Act,
  [first] = setsOf(world, act),
  booking = artists(world).find(act.talent_booking_id),
): string => first?.start_at ?? booking?.performance_date ?? showDayOf(world, act.eventId);

/** The event's day on which an act plays: a set after midnight is part of the evening before. */
export const showDateOf = (world: World, act: Act, sets = setsOf(world, act), booking?: ArtistRow): string =>
  sets[0] ? eventDayOf(world, act.eventId, sets[0].start_at) : performanceOf(world, act, sets, booking).slice(0, 10);

type Follow = (world: World, act: Act, were: [ProgrammingItemRow[], ArtistRow?], user?: UserRow) => void;

/** For what was planned by when an act plays: told of its sets, and its booking, as they `were` before any changed. */
export function whenPlayingChanges(follow: Follow): void {
  whenChanged<ProgrammingItemRow>("programming_item", (world, { before, after }, user) => {
    const { id, eventId } = (after ?? before)!;
    const all = [...programmingItems(world).all((set) => set.id !== id), ...(before ? [before] : [])];
    const players = [before, after].flatMap((set) => set?.participants ?? []).map((each) => each.talent_booking_id);
    for (const talent_booking_id of new Set(players))
      if (artists(world).find(talent_booking_id))
        follow(world, { eventId, talent_booking_id }, [setsOf(world, { eventId, talent_booking_id }, all)], user);
  });
  whenChanged<ArtistRow>("talent_booking", (world, { before, after }, user) => {
    if (!after || !before || before.performance_date === after.performance_date) return;
    const act = { eventId: after.eventId, talent_booking_id: Number(after.id) };
    follow(world, act, [setsOf(world, act), before], user);
  });
}

export function daysToShow(world: World, row: AdvanceRow): number | null {
  const event = world.events.find(row.eventId);
  const show = showDateOf(world, row);
  return event && show ? Math.round((Date.parse(show) - Date.parse(eventDayAt(world, event))) / DAY) : null;
}

/** Without these a section isn't done. */
const NEEDED: Record<string, string[]> = {
  travel_party: ["party_size"],
  arrival_departure: ["arrival", "departure"],
  ground_transport: ["pickups"],
  accommodation: ["hotel", "check_in", "check_out"],
  schedule: ["load_in", "soundcheck", "set_time"],
  technical: ["backline", "input_list", "stage_plot"],
  hospitality: ["rider", "dietary"],
  guest_list: ["names"],
  parking: ["vehicles"],
  merch: ["sellers"],
  payment: ["payment_method"],
  contacts: ["day_of_show"],
  content_marketing: ["assets"],
};

/** A section of the team's own has a single answer. */
export const missingIn = (
  { section_key, label }: Pick<AdvanceSection, "section_key" | "label">,
  fields: Record<string, string>,
): string[] => (label ? ["details"] : (NEEDED[section_key] ?? [])).filter((name) => !fields[name]?.trim());

const listOf = (items: { quantity: number; item: string }[]) =>
  items.map(({ quantity, item }) => `${quantity} × ${item}`).join("\n");

/** One moment on the day of the show by its hour; any other, and of several each, also by its day and place. */
const timesOf = (moments: { starts_at: string; place?: string }[], showDay: string) =>
  moments
    .map(({ starts_at, place }) =>
      moments.length === 1 && starts_at.startsWith(showDay) ? starts_at.slice(11, 16) : whenAndWhere(starts_at, place),
    )
    .join("\n");

/** What the event's own records say, by section and field. */
export function knownAnswers(world: World, row: Act, act = artists(world).find(row.talent_booking_id)) {
  if (!act) return {};
  const sets = setsOf(world, row);
  const showDay = performanceOf(world, row, sets).slice(0, 10);
  const times = timesOf(
    sets.map((set) => ({ starts_at: set.start_at, place: placeOf(world, set) })),
    showDay,
  );
  const soundChecks = cues(world)
    .all(({ kind, talent_booking_id: id }) => kind === "sound_check" && id === row.talent_booking_id)
    .toSorted((one, other) => one.starts_at.localeCompare(other.starts_at));
  const lengths = sets.flatMap(({ start_at, end_at }) =>
    end_at ? (fromApiTime(end_at) - fromApiTime(start_at)) / MINUTE : [],
  );
  const minutes = [...new Set(lengths)].join(", ") || act.set_duration_minutes;
  const contact = [act.primary_contact_name, act.primary_contact_phone ?? act.primary_contact_email];
  const answers: Record<string, Record<string, string | number | null | undefined>> = {
    travel_party: { party_size: act.travel_party_size },
    accommodation: {
      hotel: accommodations(world).find(act.accommodation_id ?? "")?.name ?? act.custom_accommodation,
      check_in: act.check_in_date,
      check_out: act.check_out_date,
    },
    schedule: {
      soundcheck: timesOf(soundChecks, showDay),
      set_time: times || act.set_time,
      set_length: minutes && `${minutes} minutes`,
    },
    technical: { backline: listOf(act.technical_requirements) },
    hospitality: { rider: listOf(act.hospitality_rider), dietary: listOf(act.catering_requirements) },
    guest_list: { quota: act.guest_list_count },
    contacts: { day_of_show: contact.filter(Boolean).join(", ") },
  };
  return Object.fromEntries(
    Object.entries(answers).map(([section, fields]) => [
      section,
      Object.fromEntries(Object.entries(fields).flatMap(([name, value]) => (value ? [[name, String(value)]] : []))),
    ]),
  );
}

/**
 * A section's answers. What Orin took from the event's records follows them until somebody accepts or changes it, and
 * what the schedule says needs no answer. An advance that is signed off follows them too: its act goes by it.
 */
export function fieldsOf(world: World, row: AdvanceRow, { section_key, fields, orin_fields }: AdvanceSection) {
  const known = knownAnswers(world, row)[section_key] ?? {};
  const followed = Object.entries(known).filter(
    ([name]) => orin_fields[name] === "" || (section_key === "schedule" && !fields[name]),
  );
  return { ...fields, ...Object.fromEntries(followed) };
}

/** A sheet for an act, with what the event already knows. */
export function newAdvance(world: World, eventId: string, talent_booking_id: number) {
  const known = knownAnswers(world, { eventId, talent_booking_id });
  return {
    ...structuredClone(advanceFields),
    eventId,
    talent_booking_id,
    due_date: showDayOf(world, eventId) && toApiDay(Date.parse(showDayOf(world, eventId)) - 14 * DAY),
    sections: Object.keys(ADVANCE_FIELDS).map((section_key, at) => {
      const fields = known[section_key] ?? {};
      const orin_fields = Object.fromEntries(Object.keys(fields).map((field) => [field, ""]));
      // What the schedule says is read there.
      return newSection(at + 1, { section_key, fields: section_key === "schedule" ? {} : fields, orin_fields });
    }),
  };
}

/** The party, as the sheet writes it. */
export const partyFields = (party: Person[]): Record<string, string> => ({
  members: party.map(({ name, role }) => [name, role].filter(Boolean).join(", ")).join("\n"),
  party_size: String(party.length),
});

/** What was agreed with the act with which a pass's holder travels. */
export const advanceOfHolder = (world: World, { party_person }: { party_person: string | null }) =>
  advances(world).find(party_person?.split("/")[0] ?? "");

/** How many travel with an act, also where not all of them are named yet. */
export const partySizeOf = (world: World, { talent_booking_id, party }: AdvanceRow): number =>
  artists(world).find(talent_booking_id)?.travel_party_size ?? party.length;

/** What the party eats: what its team has written for all of it, then person by person. */
export function partyFoodOf(world: World, row: AdvanceRow): string {
  const hospitality = row.sections.find(({ section_key }) => section_key === "hospitality");
  const forAll = (hospitality && fieldsOf(world, row, hospitality).dietary) ?? "";
  const each = row.party.flatMap(({ name, dietary }) => (dietary ? `${name}: ${dietary.replaceAll("_", " ")}` : []));
  return [...forAll.split("\n").filter(Boolean), ...each].join("; ");
}

const FIRST_NAMES = "Ada Ben Carys Dario Elsa Finn Gia Hugo Isla Jonah Kemi Lorcan Maeve".split(" ");
const LAST_NAMES =
  "Lind Okoro Moon Pereira Brandt Hale Moretti Vance Sorley Quill Adair Lark Rusk Penrose Nairn Wye Crane".split(" ");

/** Nobody travels with two acts of an event. */
function memberOf(actId: number, at: number, party: number) {
  const place = actId * 15 + at;
  return {
    name: `${FIRST_NAMES[place % FIRST_NAMES.length]} ${LAST_NAMES[place % LAST_NAMES.length]}`,
    role: at === party - 1 ? "Sound engineer" : at ? "Musician" : "Tour manager",
  };
}

/** What a team has answered by the time everything is agreed. */
const AGREED: Record<string, Record<string, string>> = {
  accommodation: { hotel: "Harbour House", check_in: "The day before the show", check_out: "The day after the show" },
  schedule: { load_in: "15:00", soundcheck: "17:30" },
  technical: {
    input_list: "24 channels",
    stage_plot: "Drums at the back, two guitars in front",
    monitors_foh: "Own engineer",
  },
  hospitality: { dietary: "One vegetarian" },
  guest_list: { names: "Ann Lee\nTom Reed +1" },
};

/** Those who have signed have been asked, and have begun to answer. */
export const advances = workspaceTable(advanceFields, (world) =>
  dealsOf(world)
    .filter(({ has }) => has("signed"))
    .map(({ actId, eventId, party, agent: name, agentEmail: email, has }) => {
      const agent = { name, role: "agent", email, phone: "", company: "Northlight Agency", notes: "" };
      const fresh = newAdvance(world, eventId, Number(actId));
      const people = Array.from({ length: party }, (_, at) => ({
        id: at + 1,
        ...memberOf(Number(actId), at, party),
        email: "",
        dietary: at % 4 === 1 ? "vegetarian" : "",
        room: String(Math.floor(at / 2) + 1),
        version: 1,
      }));
      const asked = ["travel_party", "accommodation", "schedule", "technical", "hospitality", "guest_list"];
      return {
        ...fresh,
        id: actId,
        signed_off_at: has("paid") && eventId === "108" ? toApiTime(seededDay(world, eventId) - 2 * DAY) : null,
        sections: fresh.sections.map((section) => {
          const place = asked.indexOf(section.section_key);
          const status = has("paid") ? "confirmed" : place < 1 ? "received" : "requested";
          if (place < 0) return { ...section, skipped: true };
          if (place === 0) return { ...section, status, fields: partyFields(people), orin_fields: {} };
          if (!has("paid")) return { ...section, status };
          const follows = (name: string) => section.section_key === "schedule" && name in section.orin_fields;
          const agreed = Object.entries({ ...AGREED[section.section_key], ...section.fields });
          const fields = Object.fromEntries(agreed.filter(([name]) => !follows(name)));
          return { ...section, status, fields, orin_fields: {} };
        }),
        party: people,
        collaborators: [{ ...agent, id: 1, is_main: true, version: 1 }],
        allowances: [
          { kind: "guests", quantity: 4, source: "offer", version: 1 },
          { kind: "rooms", quantity: Math.ceil(party / 2), source: "offer", version: 1 },
          { kind: "meals", quantity: 2, source: "orin", version: 1 },
        ],
        requests:
          actId === "2"
            ? [
                {
                  id: 1,
                  kind: "guests",
                  quantity: 2,
                  reason: "The label is coming.",
                  status: "pending",
                  decision_reason: null,
                  requested_by_name: null,
                  created_at: toApiTime(world.startedAt.getTime() - DAY),
                  version: 1,
                },
              ]
            : [],
      };
    }),
);
