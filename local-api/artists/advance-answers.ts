// What Orin finds for an act's advance in emails, files, riders and the act's last advance. The team decides on it.
import { ADVANCE_FIELDS } from "../../src/artists/advance-fields.ts";
import { SECOND } from "../clock.ts";
import { toApiTime } from "../times.ts";
import type { UserRow, World } from "../world.ts";
import {
  addPeople,
  change,
  needOpen,
  refusal,
  saveSection,
  statusAfter,
  withChanged,
  type Actor,
} from "./advance-writes.ts";
import { advances, nextId, performanceOf } from "./advances.ts";
import type { AdvanceRow, AdvanceSection, Answer, Person, Source } from "./advances.ts";
import { artists, isOneContact } from "./artists.ts";
import { keepFile, takeDocument } from "./document-files.ts";
import { factsIn } from "./paper-reader.ts";

/**
 * What a text yields before `propose` numbers it and ties it to a source, a status and the value
 * that it was weighed against.
 */
type Found = Pick<Answer, "section_key" | "field_key" | "value" | "people" | "quote">;

/**
 * A diet that equals one of these becomes a code in `peopleIn`. Each has at most one space, which
 * matters there: `replace` with a string turns just the first into "_".
 */
const NEEDS = ["vegetarian", "vegan", "gluten free", "dairy free", "nut allergy", "halal", "kosher"];
/**
 * Matches anywhere in a part and in any case, so "severe nut allergy" and "lactose-intolerant"
 * count as food too, though neither equals one of `NEEDS`.
 */
const FOOD = new RegExp(`${NEEDS.join("|")}|allerg|coeliac|celiac|intoleran|pescatarian|lactose|gluten`, "i");

/** The people in a pasted list: one a line, the name first. What else is said of them stands beside their role. */
export function peopleIn(text: string): Omit<Person, "id" | "version">[] {
  // A line gives one person or none. "1. Kim – drums, Gluten free, room 12" loses its number,
  // splits into four parts and gives the name "Kim", the role "drums", the diet "gluten_free" and
  // the room "12".
  return text.split("\n").flatMap((line) => {
    // A dash parts only with space on both sides, so a double name with a hyphen stays whole. An
    // email address is cut off at the spaces around it, even where no comma was typed.
    const parts = line
      .replace(/^\s*([-*•]|\d+[.)])\s*/, "")
      .split(/[,;|\t()<>]|\s[–-]\s|\s(?=\S+@)|(?<=@\S+)\s/)
      .map((part) => part.trim())
      .filter(Boolean);
    const [name = "", ...said] = parts;
    // One to five words that start with a letter pass as a name. Empty lines, headings that end in
    // a colon and lines that start with a figure give nobody.
    if (!/^\p{L}[\p{L}'’.-]*( \p{L}[\p{L}'’.-]*){0,4}$/u.test(name) || line.trim().endsWith(":")) return [];
    // Takes the part out of `said`, not just a copy of it. So email and room have to be taken
    // before the role is put together, or they would turn up in it.
    const take = (pattern: RegExp) => {
      const at = said.findIndex((part) => pattern.test(part));
      return at < 0 ? "" : said.splice(at, 1)[0]!;
    };
    const email = take(/^\S+@\S+\.\S+$/);
    const room = take(/^(room|rm)\b/i).replace(/^\S+\s*/, "");
    const food = said.filter((part) => FOOD.test(part)).join(", ");
    // "Vegan" alone becomes "vegan", but "vegan, nut allergy" is no single entry of `NEEDS` and
    // stays as the text that was written.
    const dietary = NEEDS.includes(food.toLowerCase()) ? food.toLowerCase().replace(" ", "_") : food;
    const role = said.filter((part) => !FOOD.test(part)).join(", ");
    return { name, role, email, dietary, room };
  });
}

/**
 * Where a requirement goes on the sheet, by the category that `factsIn` gives it. Requirements of
 * another category are passed over by `answersIn`.
 */
const RIDER_FIELDS: Record<string, [section: string, field: string]> = {
  technical: ["technical", "backline"],
  hospitality: ["hospitality", "rider"],
  catering: ["hospitality", "dietary"],
};
/**
 * Brings a label and a field key to one form: "Load-in" and "load_in" both become "load in".
 */
const plain = (name: string) =>
  name
    .toLowerCase()
    .replaceAll(/[^a-z]+/g, " ")
    .trim();

/** "Load-in: 14:00" answers the field load_in; "4 × towels" belongs to a rider; people stand below "Travel party:". */
function answersIn(text: string): Found[] {
  // All requirements of a category become one answer, a line for each. A category without a
  // description gives no answer, so it can't suggest emptying a field.
  const needs = factsIn(text).filter(({ entity_type }) => entity_type === "requirement");
  const riders = Object.entries(RIDER_FIELDS).flatMap(([category, [section_key, field_key]]) => {
    const own = needs.filter(({ entity_value }) => entity_value.category === category);
    const value = own.map(({ entity_value }) => String(entity_value.description)).join("\n");
    return value ? { section_key, field_key, value, people: null, quote: "" } : [];
  });
  const fields = Object.entries(ADVANCE_FIELDS).flatMap(([section_key, names]) =>
    names.map((field_key) => ({ section_key, field_key })),
  );
  const lines = text.split("\n").flatMap((line) => {
    // Cuts at the first colon, so "Load-in: 14:00" keeps "14:00" whole. A label of under 3 or over
    // 30 characters, or one with nothing behind it, is no answer.
    const [, label = "", value = ""] = /^([^:]{3,30}):\s*(\S.*)$/.exec(line.trim()) ?? [];
    // The label names no section, so the first field in the order of `ADVANCE_FIELDS` that fits is
    // taken. The key "notes" is left out of the comparison.
    const field = fields.find(({ field_key }) => field_key !== "notes" && plain(field_key) === plain(label));
    return field ? { ...field, value, people: null, quote: line.trim() } : [];
  });
  // The list runs from below the heading to the next empty line; the colon may be missing.
  // `readLastTime` writes its text in this very form.
  const [, party = ""] = /^(?:travel|touring) party:?\s*\n((?:.+\n?)+)/im.exec(text) ?? [];
  const people = peopleIn(party);
  const ofParty = { section_key: "travel_party", field_key: "members", value: "", people, quote: "" };
  return [...riders, ...lines, ...(people.length ? [ofParty] : [])];
}

/**
 * A missing section and a missing field both read as "", so callers can compare without asking
 * first.
 */
const fieldOf = (row: AdvanceRow, { section_key, field_key }: Pick<Answer, "section_key" | "field_key">) =>
  row.sections.find((section) => section.section_key === section_key)?.fields[field_key] ?? "";

/** Lays what was found in a source before the team, in place of what still waits from it. */
function propose(world: World, row: AdvanceRow, source: Source, found: Found[]): Answer[] {
  // Numbers are given after the filter, so they run on without gaps from the next free one.
  const first = nextId(row.answers);
  // What the sheet says already needs no decision. People pass regardless, as their answer has no
  // single field to compare with.
  const answers = found
    .filter((each) => each.people || fieldOf(row, each) !== each.value)
    .map((each, place): Answer => {
      // `seen` holds what the field said at this moment. `answersOf` compares it with the field
      // later to tell whether somebody has changed it since.
      return { ...each, id: first + place, source_id: source.id, status: "pending", seen: fieldOf(row, each) };
    });
  // Reading a source twice would otherwise leave its waiting answers there double. Accepted and
  // rejected ones stay, as do those of other sources.
  const others = row.answers.filter(({ source_id, status }) => source_id !== source.id || status !== "pending");
  // Also "nothing_found" where the text did have answers but the sheet already says the same.
  const status = answers.length ? "read" : "nothing_found";
  const sources = row.sources.map((each) =>
    each.id === source.id ? { ...each, status, found_count: answers.length } : each,
  );
  const sections = row.sections.filter(({ section_key }) => answers.some((each) => each.section_key === section_key));
  const entries = sections.map((section) => ({ kind: "answers_proposed", section }));
  change(world, row, "orin", { sources, answers: [...others, ...answers] }, ...entries);
  return answers;
}

const withStatus = (row: AdvanceRow, id: number, status: string) =>
  row.sources.map((source) => (source.id === id ? { ...source, status } : source));

/** By the world's clock. */
function readLater(world: World, row: AdvanceRow, id: number): void {
  // The source is "reading" after one second and done after four. A text of null, from a file that
  // gave none, ends as "failed".
  world.clock.after(SECOND, () => change(world, row, "orin", { sources: withStatus(row, id, "reading") }));
  world.clock.after(4 * SECOND, () => {
    // Looked up when the time comes, since the sheet may have changed in between. Without the
    // source nothing more happens.
    const source = row.sources.find((each) => each.id === id);
    if (!source) return;
    if (source.text === null) change(world, row, "orin", { sources: withStatus(row, id, "failed") });
    else propose(world, row, source, answersIn(source.text));
  });
}

type Arrival = Omit<Source, "id" | "status" | "found_count">;

const addTo = (world: World, row: AdvanceRow, arrival: Arrival, by: Actor): Source => {
  // The source comes back as it was added. Its later states are written to copies in
  // `row.sources`, so go by its id from here on.
  const source = { ...arrival, id: nextId(row.sources), status: "queued", found_count: 0 };
  change(world, row, by, { sources: [...row.sources, source] });
  return source;
};

export function addSource(world: World, row: AdvanceRow, arrival: Arrival, by: Actor): void {
  needOpen(row);
  readLater(world, row, addTo(world, row, arrival, by).id);
}

interface SectionFile {
  file: File;
  sensitive: boolean;
  /** As `readableText` gives it. */
  text: string | null;
}

/** What is sensitive stays out of the event's documents, which more people may read, and away from Orin. */
export function addSectionFile(
  world: World,
  row: AdvanceRow,
  section: AdvanceSection,
  { file, sensitive, text }: SectionFile,
  by: UserRow | "collaborator",
): void {
  // Asked before the file is put anywhere, so that a refusal here leaves no file behind.
  needOpen(row);
  const user = by === "collaborator" ? undefined : by;
  const url = sensitive
    ? keepFile(world, file)
    : takeDocument(
        world,
        { eventId: row.eventId, file, text: text ?? undefined, artistId: row.talent_booking_id },
        user,
      ).download_url!;
  const kept = { id: nextId(section.files), name: file.name, url, sensitive, from_contact: !user };
  const files = [...section.files, { ...kept, created_at: toApiTime(world.now()) }];
  // The fields are handed on as they are: a file may move the section's status without any answer
  // having changed.
  const status = statusAfter(section, section.fields, by);
  const sections = withChanged(row.sections, section.id, { files, status });
  change(world, row, by, { sections }, { kind: "file_added", section });
  if (!sensitive) addSource(world, row, { kind: "file", filename: file.name, text }, by);
}

export function readAgain(world: World, row: AdvanceRow, id: number): void {
  needOpen(row);
  const source = row.sources.find((each) => each.id === id);
  if (!source) throw refusal("source_not_found", 404);
  // The timers of a reading under way are not called off, so a second reading has to wait for the
  // first to end.
  if (/^(queued|reading)$/.test(source.status)) throw refusal("already_reading", 409);
  change(world, row, "orin", { sources: withStatus(row, id, "queued") });
  readLater(world, row, id);
}

export const advanceOf = (world: World, talentBookingId: number | null): AdvanceRow | undefined =>
  advances(world).all((row) => row.talent_booking_id === talentBookingId)[0];

/** What a rider asks for, which somebody has read already. */
export function proposeRider(world: World, row: AdvanceRow, filename: string, text: string): Answer[] {
  needOpen(row);
  // Skips the wait of `readLater`: the source is added and its answers are proposed in the same
  // call, which lets the caller have them at once.
  const source = addTo(world, row, { kind: "rider", filename, text }, "orin");
  return propose(world, row, source, answersIn(text));
}

/** The same act's advance at an earlier event of the brand. */
export function lastTimeOf(world: World, row: AdvanceRow): AdvanceRow | undefined {
  // Two bookings count as one act when both the shown name and the contact agree. The events must
  // differ but have the same owner, and the other performance must be the earlier one.
  const act = artists(world).find(row.talent_booking_id);
  const isTheirs = ({ talent_booking_id: id }: AdvanceRow) => {
    const other = artists(world).find(id);
    return (
      !!act &&
      other?.display_name === act.display_name &&
      isOneContact(other.primary_contact_email, act.primary_contact_email)
    );
  };
  const ownerOf = ({ eventId }: AdvanceRow) => world.events.find(eventId)?.ownerId;
  return advances(world)
    .all(
      (other) =>
        other.eventId !== row.eventId &&
        ownerOf(other) === ownerOf(row) &&
        isTheirs(other) &&
        performanceOf(world, other) < performanceOf(world, row),
    )
    .at(-1);
}

/** What was agreed for that one show, and is no answer for the next. */
const OF_ONE_SHOW = /^(schedule|arrival_departure|ground_transport|guest_list|payment|check_in|check_out)$/;

/**
 * Writes the earlier sheet out as text and sends it the way of any other source, so that its
 * answers too wait for the team instead of filling the sheet.
 */
export function readLastTime(world: World, row: AdvanceRow, by: Actor): void {
  const earlier = lastTimeOf(world, row);
  if (!earlier) throw refusal("no_last_time", 404);
  // Sections and single fields of that one show are both left out. Line breaks within a value
  // become commas, because `answersIn` reads line by line and would lose what follows the first.
  const lines = earlier.sections
    .filter(({ section_key }) => !OF_ONE_SHOW.test(section_key))
    .flatMap(({ fields }) => Object.entries(fields).filter(([name]) => !OF_ONE_SHOW.test(name)))
    .map(([name, value]) => `${name}: ${value.replaceAll("\n", ", ")}`);
  const party = earlier.party.map(({ name, role }) => [name, role].filter(Boolean).join(", "));
  // The empty line and the heading are what `answersIn` finds the party by. A person brings along
  // just name and role.
  const text = [...lines, "", "Travel party:", ...party].join("\n");
  const event_name = world.events.find(earlier.eventId)?.displayName;
  addSource(world, row, { kind: "last_time", event_name, text }, by);
}

/** The answers that wait, as they stand to what the sheet says now. */
export function answersOf(row: AdvanceRow) {
  return row.answers
    .filter(({ status }) => status === "pending")
    .map(({ seen, status: _, source_id, ...answer }) => {
      const section = row.sections.find(({ section_key }) => section_key === answer.section_key);
      const current_value = answer.people ? "" : fieldOf(row, answer);
      // Asks for the key and not its value, since prefilling marks Orin's fields with an empty
      // string.
      const current_is_orin = answer.field_key in (section?.orin_fields ?? {});
      // Say an answer was proposed while the field was empty, and the team has since typed
      // "15:00": both flags are true. Had Orin filled in "13:00" before the proposal, and nobody
      // touched it, both are false and the answer needs no special consent.
      return {
        ...answer,
        source_id,
        section_label: section?.label ?? "",
        current_value,
        current_is_orin,
        changed_since: !answer.people && current_value !== seen,
        replaces_your_answer: !!current_value && !current_is_orin,
      };
    });
}

const settle = (row: AdvanceRow, ids: number[], status: string) =>
  row.answers.map((answer) => (ids.includes(answer.id) ? { ...answer, status } : answer));

/** Takes answers over; one that would replace the team's own only where that was said. */
export function acceptAnswers(world: World, row: AdvanceRow, ids: number[], replaceIds: number[], by: Actor): void {
  needOpen(row);
  const waiting = answersOf(row).filter(({ id }) => ids.includes(id));
  // Those held back stay pending, and the others go through. Just when nothing at all can be taken
  // is the whole request refused.
  const taken = waiting.filter(
    (answer) => replaceIds.includes(answer.id) || !(answer.changed_since || answer.replaces_your_answer),
  );
  if (!taken.length) throw refusal("version_conflict", 409);
  for (const { section_key, field_key, value, people } of taken) {
    // Looked up anew for each answer, so that a second one for the same section builds on what the
    // first has saved.
    const section = row.sections.find((each) => each.section_key === section_key);
    if (people) {
      // People are known by their exact name. Whoever is in the party already is neither added
      // again nor changed.
      const known = new Set(row.party.map(({ name }) => name));
      const fresh = people.filter(({ name }) => !known.has(name));
      if (fresh.length) addPeople(world, row, fresh, by);
    } else if (section) saveSection(world, row, section, { fields: { [field_key]: value } }, by);
  }
  const taken_ids = taken.map(({ id }) => id);
  // Comes after the writes: if one of them is refused, the answers still wait.
  change(world, row, by, { answers: settle(row, taken_ids, "accepted") });
}

export function rejectAnswers(world: World, row: AdvanceRow, ids: number[], by: Actor): void {
  // A set, so that several rejected answers of one section make one entry in the history.
  const keys = new Set(row.answers.filter(({ id }) => ids.includes(id)).map(({ section_key }) => section_key));
  const entries = row.sections
    .filter(({ section_key }) => keys.has(section_key))
    .map((section) => ({ kind: "answers_rejected", section }));
  change(world, row, by, { answers: settle(row, ids, "rejected") }, ...entries);
}
