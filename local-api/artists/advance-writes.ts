// Changes to an act's advance, by whichever side makes them.
import { Refusal } from "../answers.ts";
import { sum } from "../rows.ts";
import { toApiTime } from "../times.ts";
import { roomsOfAct } from "../travel/stays/rooming-routes.ts";
import { whenChanged } from "../workspace/changes.ts";
import { amend } from "../workspace/collection.ts";
import type { UserRow, World } from "../world.ts";
import {
  ADVANCE,
  advances,
  fieldsOf,
  knownAnswers,
  lastIdsOf,
  missingIn,
  nextId,
  partyFields,
  partySizeOf,
  type AdvanceRow,
  type AdvanceSection,
  type Allowance,
  type Ask,
  type HistoryEntry,
  type Person,
} from "./advances.ts";
import { artists, type ArtistRow } from "./artists.ts";
import { followRider } from "./hire/riders.ts";

/** Who changes something: a user of the event's team, or else somebody of the act's, Orin or the platform. */
export type Actor = UserRow | "collaborator" | "orin" | "system";

export const refusal = (code: string, status: 404 | 409 | 422 | 502 = 422, data?: unknown) =>
  new Refusal(status, "This can't be done", { code, data });

/**
 * The section is the one from before the change; its key and label are copied into the history, so
 * an entry still reads the same after the section is altered.
 */
type Entry = Pick<HistoryEntry, "kind"> & { section?: AdvanceSection; to?: string };

/** Changes an advance, and writes down who did what. */
export function change(world: World, row: AdvanceRow, by: Actor, values: Partial<AdvanceRow>, ...entries: Entry[]) {
  const written = entries.map(({ kind, section, to = null }, place) => ({
    id: nextId(row.history) + place,
    created_at: toApiTime(world.now()),
    actor_kind: typeof by === "string" ? by : "organiser",
    kind,
    section_key: section?.section_key ?? null,
    section_label: section?.label ?? null,
    to_status: to,
  }));
  const user = typeof by === "string" ? undefined : by;
  // The history and last_ids come after the values, so a caller can't replace them through values.
  // Both start from the row as it was before this change. With no entries the history keeps its
  // content, and the change is still saved.
  amend(world, ADVANCE, row, { ...values, last_ids: lastIdsOf(row), history: [...row.history, ...written] }, user);
}

export function needOpen({ signed_off_at }: AdvanceRow): void {
  if (signed_off_at) throw refusal("signed_off", 409);
}

/** The named one of a list, unless somebody has changed it since the sender read it. */
export function current<Row extends { version: number }>(
  row: Row | undefined,
  missing: string,
  expected: unknown,
): Row {
  // A missing row is a 404 under the caller's own code. Leaving out expected skips the version
  // check; otherwise it is compared as a number, so "3" matches version 3. The 409 carries the row
  // as it now is, for the sender to compare.
  if (!row) throw refusal(missing, 404);
  if (expected !== undefined && Number(expected) !== row.version)
    throw new Refusal(409, "Somebody else has changed this", { data: row, beside: { error: "version_conflict" } });
  return row;
}

export const sectionOf = (row: AdvanceRow, id: unknown, expected?: unknown): AdvanceSection =>
  current(
    row.sections.find((section) => section.id === Number(id)),
    "section_not_found",
    expected,
  );

/** The list with one of its rows changed, whose version rises. */
export const withChanged = <Row extends { id: number; version: number }>(
  rows: Row[],
  id: number,
  values: Partial<Row>,
) => rows.map((row) => (row.id === id ? { ...row, ...values, version: row.version + 1 } : row));

/**
 * Matches either two capitals, two digits and three to seven groups of four, or three pairs of
 * digits joined by hyphens with an eight-digit number later on the same line. It has no g flag,
 * which would make test() remember its position from one text to the next.
 */
const BANK_DETAILS = /\b[A-Z]{2}\d{2}(?: ?[A-Z\d]{4}){3,7}|\b\d\d-\d\d-\d\d\b.*\b\d{8}\b/;

/**
 * The length is measured before trimming, so surrounding blanks count towards the 5000.
 */
function checkText(text: string): string {
  if (text.length > 5000) throw refusal("text_too_long");
  if (BANK_DETAILS.test(text)) throw refusal("bank_details");
  return text.trim();
}

export interface SectionPatch {
  fields?: Record<string, string>;
  /**
   * True accepts everything Orin filled in, a list just the names in it. Accepting takes the names
   * out of orin_fields and leaves the values in fields alone.
   */
  accept_orin_fields?: boolean | string[];
  status?: string;
  /**
   * Null is saved as the new value, while leaving notes out keeps the old ones.
   */
  notes?: string | null;
  contact_complete?: boolean;
}

/**
 * What the act's team has just filled in needn't be asked for again, once nothing is missing. What was confirmed is
 * looked at again.
 */
export function statusAfter({ status, ...section }: AdvanceSection, fields: AdvanceSection["fields"], by: Actor) {
  // Only the act's side moves a status here; for any other actor it comes back as it was. If the
  // act's team fills the last gap of a "requested" section it becomes "received", but with a gap
  // left it stays "requested". A "confirmed" one goes back to "received" even if something is
  // missing.
  const isIn = /^(not_started|requested)$/.test(status) && !missingIn(section, fields).length;
  return by === "collaborator" && (isIn || status === "confirmed") ? "received" : status;
}

export function saveSection(
  world: World,
  row: AdvanceRow,
  section: AdvanceSection,
  patch: SectionPatch,
  by: Actor,
): void {
  // Everything that can be refused in this function is tested before change() is called, so a
  // refused text or guest list leaves the section untouched. The booking's party size and the
  // rider follow after the section is written.
  needOpen(row);
  const written = Object.fromEntries(Object.entries(patch.fields ?? {}).map(([name, text]) => [name, checkText(text)]));
  const { accept_orin_fields: accepted } = patch;
  // A name stays in orin_fields until somebody writes that field or accepts it.
  const isLeft = (name: string) =>
    !(name in written) && accepted !== true && !(Array.isArray(accepted) && accepted.includes(name));
  const fields = { ...fieldsOf(world, row, section), ...written };
  if (by === "collaborator" && section.section_key === "guest_list")
    refuseMore(row, "guests", guestsIn(section.fields.names), guestsIn(fields.names));
  // What the schedule says was agreed to as such, and goes on following it.
  const scheduled = (section.section_key === "schedule" && knownAnswers(world, row).schedule) || {};
  // Drops the answers equal to the schedule's, so they aren't stored as the section's own. If the
  // schedule says 18:00, a field with 18:00 is left out and one with 18:30 is kept. For other
  // sections scheduled is empty, and every text stays.
  const own = Object.fromEntries(Object.entries(fields).filter(([name, text]) => scheduled[name] !== text));
  // The status sent is put in first and then judged, so "confirmed" sent by the act's team ends as
  // "received", while the organiser's stands.
  const status = statusAfter({ ...section, status: patch.status ?? section.status }, fields, by);
  const values: Partial<AdvanceSection> = {
    fields: own,
    orin_fields: Object.fromEntries(Object.entries(section.orin_fields).filter(([name]) => isLeft(name))),
    status,
    ...(patch.notes !== undefined && { notes: patch.notes }),
    ...(patch.contact_complete !== undefined && { contact_complete: patch.contact_complete }),
  };
  const entries: Entry[] = [];
  if (Object.keys(written).length) entries.push({ kind: "fields_updated", section });
  if (status !== section.status) entries.push({ kind: "status_changed", section, to: status });
  change(world, row, by, { sections: withChanged(row.sections, section.id, values) }, ...entries);
  // Only a bare whole number reaches the booking: "12" does, "12 or 13" stays as text in the
  // section.
  if (section.section_key === "travel_party" && /^\s*\d+\s*$/.test(written.party_size ?? ""))
    keepPartySize(world, row, Number(written.party_size));
  followRider(world, row);
}

export type PersonValues = Partial<Omit<Person, "id" | "version">>;

/**
 * Returns neither id nor version, so changePerson can pass a whole merged person and withChanged
 * still keeps the id and raises the version itself. An empty email is allowed; one that is given
 * needs an @ and a dot after it.
 */
function readPerson({ name = "", role = "", email = "", dietary = "", room = "" }: PersonValues) {
  if (!name.trim()) throw refusal("name_required");
  if (email && !/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email.trim())) throw refusal("invalid_email");
  return { name: name.trim(), role: role.trim(), email: email.trim(), dietary, room: room.trim() };
}

/**
 * A booking without a size counts as 0, so writing 0 over nothing is no change. Skipping equal
 * sizes also spares the booking a needless amendment.
 */
function keepPartySize(world: World, { talent_booking_id }: AdvanceRow, size: number): void {
  const act = artists(world).find(talent_booking_id);
  if (act && size !== (act.travel_party_size ?? 0)) amend(world, "talent_booking", act, { travel_party_size: size });
}

/** The party also tells the booking how many travel. */
function keepParty(world: World, row: AdvanceRow, party: Person[], by: Actor): void {
  // Rooms are compared between the old list and the new, so this has to run before the party is
  // saved.
  if (by === "collaborator") refuseMore(row, "rooms", roomsOf(row.party), roomsOf(party));
  const said = partySizeOf(world, row);
  // A list that is only begun says nothing yet of how many they are.
  const size = row.party.length >= said ? party.length : Math.max(party.length, said);
  // The old list's figures are needed too: a field that still equals them was filled from the list
  // and may follow it, and one that differs was written by somebody.
  const [before, after] = [partyFields(row.party), partyFields(party)];
  const entries: Entry[] = [{ kind: "party_changed" }];
  const sections = row.sections.map((section) => {
    if (section.section_key !== "travel_party") return section;
    // What somebody has written otherwise stays.
    const isOurs = (name: string) => !section.fields[name] || section.fields[name] === before[name];
    const ours = Object.fromEntries(Object.entries(after).filter(([name]) => isOurs(name)));
    const fields = { ...section.fields, ...ours };
    const status = statusAfter(section, fields, by);
    if (status !== section.status) entries.push({ kind: "status_changed", section, to: status });
    return { ...section, fields, status, version: section.version + 1 };
  });
  change(world, row, by, { party, sections }, ...entries);
  keepPartySize(world, row, size);
}

/**
 * Null stands for no advance, no such allowance, or an allowance without a number. Callers treat
 * all three alike.
 */
const allowed = (row: AdvanceRow | undefined, kind: string) =>
  row?.allowances.find((item) => item.kind === kind)?.quantity ?? null;

/** The act's team asks for more than it is allowed, and doesn't take it. */
function refuseMore(row: AdvanceRow, kind: string, used: number, next: number): void {
  const allowance = allowed(row, kind);
  // Somebody already over may still come down: with 4 allowed and 6 used, 5 passes and 7 is
  // refused. Reaching the allowance exactly is fine, and null sets no limit.
  if (allowance !== null && next > allowance && next > used)
    throw refusal("allowance_full", 422, { kind, allowance, used });
}

/** A line or a comma parts the names, and "Tom Reed +1" is two people. */
const guestsIn = (names = ""): number =>
  sum(
    names.split(/[\n,]/).filter((name) => name.trim()),
    (name) => 1 + Number(/\+\s*(\d+)/.exec(name)?.[1] ?? 0),
  );

/** An act has one number of guests, wherever it is set. */
whenChanged<AdvanceRow>(ADVANCE, (world, { before, after }, user) => {
  const guests = allowed(after, "guests");
  const act = artists(world).find(after?.talent_booking_id);
  // This and the next listener write to each other's table, and the comparisons end the circle: an
  // allowance set to 8 puts 8 on the booking, and the listener there finds 8 already on the
  // advance. Comparing with before also keeps a new advance without a guest allowance from
  // clearing the booking's number.
  if (act && guests !== allowed(before, "guests") && guests !== act.guest_list_count)
    amend(world, "talent_booking", act, { guest_list_count: guests }, user);
});
whenChanged<ArtistRow>("talent_booking", (world, { before, after }, user) => {
  const guests = after?.guest_list_count ?? null;
  if (!before || !after || guests === before.guest_list_count) return;
  const [advance] = advances(world).all(({ talent_booking_id }) => talent_booking_id === Number(after.id));
  // After sign-off the advance keeps its allowance, whatever the booking says.
  if (advance && !advance.signed_off_at && guests !== allowed(advance, "guests"))
    change(world, advance, user ?? "system", { allowances: withAllowance(advance, "guests", guests, "organiser") });
});

/**
 * Where an act's sheet says what its booking said, such as the hotel, it goes on doing so. What somebody has written
 * otherwise stays, and the times are the schedule's.
 */
export function followBooking(
  world: World,
  { before, after }: { before?: ArtistRow; after?: ArtistRow },
  user?: UserRow,
): void {
  const [advance] = advances(world).all(({ talent_booking_id }) => talent_booking_id === Number(after?.id));
  if (!before || !after || !advance) return;
  // The same advance is read against the booking before and after, so a difference between the two
  // comes from the booking.
  const [was, is] = [knownAnswers(world, advance, before), knownAnswers(world, advance, after)];
  const sections = advance.sections.map((section) => {
    const { section_key, fields, orin_fields } = section;
    // The schedule section gets two empty sets of answers, hence no news, and is returned as it
    // is.
    const [old = {}, now = {}] = section_key === "schedule" ? [] : [was[section_key], is[section_key]];
    // A field follows if its answer changed and it still holds the old one. When the booking goes
    // from "Hotel A" to "Hotel B", a field with "Hotel A" follows and one with "Hotel C" stays.
    // Blank and absent count as the same.
    const news = Object.keys({ ...old, ...now }).filter(
      (name) => old[name] !== now[name] && (fields[name] ?? "") === (old[name] ?? ""),
    );
    // Returning the same object matters: the test at the end compares by identity to see whether
    // anything needs saving.
    if (!news.length) return section;
    const pick = (names: string[], valueOf: (name: string) => string) =>
      Object.fromEntries(names.map((name) => [name, valueOf(name)]));
    // Fields that were blank get their names put in orin_fields, so applyTemplate doesn't take the
    // booking's answers for the act's own. Fields that already had a value get no new mark.
    const blanks = news.filter((name) => !fields[name]);
    return {
      ...section,
      fields: { ...fields, ...pick(news, (name) => now[name] ?? "") },
      orin_fields: { ...orin_fields, ...pick(blanks, () => "") },
      version: section.version + 1,
    };
  });
  if (sections.some((section, place) => section !== advance.sections[place]))
    change(world, advance, user ?? "system", { sections });
}
whenChanged<ArtistRow>("talent_booking", followBooking);

/**
 * People without a room are left out, and those who share one count once: rooms "12", "12" and ""
 * make 1.
 */
const roomsOf = (party: Person[]) => new Set(party.map(({ room }) => room).filter(Boolean)).size;

export function addPeople(world: World, row: AdvanceRow, people: PersonValues[] = [], by: Actor): void {
  needOpen(row);
  if (!people.length) throw refusal("people_required");
  // The whole batch is refused if it doesn't fit: with 198 listed, two more pass and three don't.
  // One unreadable person stops the batch as well, since all are read before keepParty saves.
  if (row.party.length + people.length > 200) throw refusal("party_full");
  // Numbering goes on from the last id noted, not from the length of the list, which shrinks when
  // people are removed.
  const first = lastIdsOf(row).party + 1;
  const added = people.map((person, place) => ({ id: first + place, ...readPerson(person), version: 1 }));
  keepParty(world, row, [...row.party, ...added], by);
}

export function changePerson(world: World, row: AdvanceRow, person: Person, values: PersonValues, by: Actor): void {
  needOpen(row);
  // The values are laid over the person before reading, so a change to one field keeps the others,
  // and the result is checked as a whole.
  keepParty(world, row, withChanged(row.party, person.id, readPerson({ ...person, ...values })), by);
}

export function removePerson(world: World, row: AdvanceRow, { id }: Person, by: Actor): void {
  needOpen(row);
  const party = row.party.filter((person) => person.id !== id);
  // Fewer people can't take more rooms, so the room allowance doesn't stand in the way of a
  // removal.
  keepParty(world, row, party, by);
}

/** An act's guests at its hotel, as the hotel reads them; without one, as its team has shared out the rooms. */
function stayOf(world: World, { talent_booking_id: id, party }: AdvanceRow) {
  const act = artists(world).find(id);
  if (!act?.accommodation_id) return { staying: party.filter(({ room }) => room).length, rooms: roomsOf(party) };
  const { people: staying, rooms } = roomsOfAct(world, act);
  return { staying, rooms };
}

/** How many of each allowance are used, where somebody counts them. */
export function allowancesOf(world: World, row: AdvanceRow) {
  const stay = stayOf(world, row);
  const used: Record<string, number> = {
    guests: guestsIn(row.sections.find(({ section_key }) => section_key === "guest_list")?.fields.names),
    rooms: stay.rooms,
  };
  return {
    items: row.allowances.map((item) => {
      // Null means that nobody counts this kind, and remaining is then the full quantity. With 4
      // allowed and 6 used, remaining stops at 0 and over is true. Without a quantity, remaining
      // is 0 but over is false.
      const count = used[item.kind] ?? null;
      return {
        ...item,
        per_person_per_day: /^(meals|drinks)$/.test(item.kind),
        used: count,
        remaining: Math.max(0, (item.quantity ?? 0) - (count ?? 0)),
        over: item.quantity !== null && (count ?? 0) > item.quantity,
      };
    }),
    requests: row.requests.map((ask) => ({ ...ask, approval: null })).toReversed(),
    party: { people: partySizeOf(world, row), ...stay },
  };
}

/** The list with this allowance set. */
export function withAllowance(row: AdvanceRow, kind: string, quantity: number | null, source: string): Allowance[] {
  // A known allowance is replaced whole, in its old place and with its version raised by one; a
  // new one goes to the end with version 1. The row itself isn't altered, so the caller has to
  // save the list.
  const known = row.allowances.find((item) => item.kind === kind);
  const item = { kind, quantity, source, version: (known?.version ?? 0) + 1 };
  return known ? row.allowances.map((each) => (each === known ? item : each)) : [...row.allowances, item];
}

export function askForMore(
  world: World,
  row: AdvanceRow,
  wish: Pick<Ask, "kind" | "quantity" | "reason">,
  name: string,
) {
  needOpen(row);
  if (!Number.isInteger(wish.quantity) || wish.quantity < 1) throw refusal("invalid_request_quantity");
  // There must be a number to ask on top of. An allowance of 0 will do, one of null won't.
  if ((row.allowances.find(({ kind }) => kind === wish.kind)?.quantity ?? null) === null) throw refusal("no_allowance");
  const ask: Ask = {
    id: nextId(row.requests),
    ...wish,
    status: "pending",
    decision_reason: null,
    requested_by_name: name || null,
    created_at: toApiTime(world.now()),
    version: 1,
  };
  // Saves the request as pending and leaves the allowance itself as it was.
  change(world, row, "collaborator", { requests: [...row.requests, ask] });
}
