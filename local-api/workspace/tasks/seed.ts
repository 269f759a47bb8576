/*
 * Builds the tasks with which a new world starts: a long list for event 101, a short one for event
 * 108 and two suggestions by the assistant. The lists are compact tuples that `rowsOf` turns into
 * rows, working out ids, days and estimates from the place in the list and the days from the
 * event. Dates are counted from the event or from the start of the world, so the list stays
 * current whenever it is started. `seedTasks` then gives a few rows their special traits and joins
 * everything in one array.
 */
import { ACTS } from "../../artists/seed-line-up.ts";
import { DAY, HOUR, MINUTE } from "../../clock.ts";
import { seededDay, USERS } from "../../seed.ts";
import { toApiDay, toIso } from "../../times.ts";
import type { UserRow, World } from "../../world.ts";
import type { Seed, WorkspaceRow } from "../collection.ts";
import type { taskFields } from "../tasks.ts";

/**
 * Only the id and the event are required; a seeded row may leave out any other field.
 */
type Row = Pick<WorkspaceRow, "id" | "eventId"> & Partial<WorkspaceRow & typeof taskFields>;

/**
 * Users have their ids as text, while people on a task are kept with a number.
 */
const person = ({ id, firstName, lastName }: UserRow) => ({
  customer_id: Number(id),
  customer_name: `${firstName} ${lastName}`,
});
const { owner, producer, crew, finance, admin } = USERS;

/** Each with the days from the event on which it is due. */
type Line = [title: string, module: string, priority: string, status: string, days: number | null, who?: UserRow];

/**
 * The order matters: ids are counted from 11 by place, and `seedTasks` changes the first three by
 * position. These 18 lines take 11 to 28; the next list starts at 41, so more than 30 lines here
 * would give an id twice.
 */
const WINTER: Line[] = [
  ["Confirm the fire marshal for the opening night", "technical", "urgent", "todo", -10, producer],
  ["Send the load-in times to all bands", "technical", "high", "in_progress", -9, producer],
  ["Pay the second half of the venue's deposit", "finance", "urgent", "todo", -8, finance],
  ["Order heaters for the queue", "technical", "high", "todo", -7, crew],
  ["Agree the last times for deliveries with the harbour office", "technical", "medium", "blocked", -7, producer],
  ["Stock the dressing rooms", "hospitality", "medium", "todo", -1, crew],
  ["Ask Mira Solberg's manager for her rider", "hospitality", "high", "in_progress", -6, owner],
  ["Book two more rooms at the quay hotel", "travel_and_accommodation", "high", "todo", -6, producer],
  ["Check the late menu with the caterer", "catering", "medium", "todo", -4, owner],
  ["Count the radios and charge them", "technical", "low", "todo", -2, crew],
  ["Brief the stewards on the towpath", "other", "high", "todo", -1, producer],
  ["Walk the site with the fire service", "other", "urgent", "todo", 0, owner],
  ["Send the invoices to the sponsors", "finance", "medium", "todo", 5, finance],
  ["Thank the volunteers", "other", "low", "todo", 2, owner],
  ["Collect the lanterns from the workshop", "technical", "medium", "todo", null],
  ["Sign the contract with Orchid & Iron", "finance", "high", "done", -20, owner],
  ["Choose the stage colours", "other", "low", "done", -31, admin],
  ["Apply for the temporary event notice", "other", "urgent", "done", -45, producer],
];

/**
 * Days after the event are positive, so these are the jobs of clearing up. They take the ids 41 to
 * 43.
 */
const FESTIVAL: Line[] = [
  ["Return the hired fencing", "technical", "high", "done", 4, producer],
  ["Settle the traders' pitch fees", "finance", "medium", "done", 14, finance],
  ["Write down what to change next year", "other", "low", "todo", 30, owner],
];

/** The acts that a title names. */
const subjectOf = (title: string) => {
  // The name must stand in the title exactly as the act writes it, and the first such act counts.
  // Without one the result is undefined, which adds no fields when it is spread into a row.
  const act = ACTS.find(({ display_name }) => title.includes(display_name));
  return act && { subject_kind: "artist", subject_id: act.id };
};

/**
 * The fourth line of a list that starts at 11 has place 3: its id is 14, its estimate 300 minutes,
 * and it was made 47 days before the start. Later lines are thus newer. A finished task was
 * completed a day before it was due, so one due at -20 was done at -21.
 */
const rowsOf = (world: World, eventId: string, firstId: number, lines: Line[]): Row[] =>
  lines.map(([title, module, priority, status, days, who], place) => ({
    id: String(firstId + place),
    eventId,
    title,
    module,
    priority,
    status,
    due_date: days === null ? null : toApiDay(seededDay(world, eventId, days)),
    assignees: who ? [person(who)] : [],
    // Every fourth says nothing of the time that it needs.
    estimated_minutes: [null, 90, 180, 300][place % 4],
    ...subjectOf(title),
    completed_at: status === "done" ? toIso(seededDay(world, eventId, (days ?? 0) - 1)) : null,
    created_at: toIso(+world.startedAt - (50 - place) * 24 * HOUR),
  }));

/**
 * The source and child ids are what `suggestTasks` compares, so the same item of the same email or
 * meeting isn't suggested a second time. The due day of the second lies 70 hours after the start:
 * four days less 26 hours.
 */
const suggestedAt = ({ startedAt }: World): Row[] => [
  {
    id: "61",
    eventId: "101",
    title: "Send the caterer the final head count",
    description_md: "They need it five days before the event.",
    module: "catering",
    priority: "high",
    source_kind: "email",
    source_entity_kind: "email_thread",
    source_entity_id: "901",
    source_entity_child_id: "1",
    source_entity_label: "Late menu for the opening night",
  },
  {
    id: "62",
    eventId: "101",
    title: "Find a second sound engineer for the Boiler Room",
    description_md: "One engineer can't cover the late set and the changeover.",
    module: "technical",
    priority: "high",
    due_date: toApiDay(+startedAt - 26 * HOUR + 4 * DAY),
    source_kind: "meeting",
    source_entity_kind: "meeting",
    source_entity_id: "801",
    source_entity_child_id: "1",
    source_entity_label: "Production call",
    subject_kind: "stage",
    subject_id: "4",
  },
];

export const seedTasks: Seed<typeof taskFields> = (world) => {
  // The first three are taken out by position to be changed below; the others pass through as they
  // are.
  const [first, second, third, ...others] = rowsOf(world, "101", 11, WINTER);
  const suggested = suggestedAt(world).map((row, place) => ({
    ...row,
    suggestion_status: "suggested",
    created_by_kind: "orin",
    created_at: toIso(+world.startedAt - (place + 1) * 40 * MINUTE),
  }));
  // What follows a spread wins, so the first task gets 60 minutes in place of its missing
  // estimate. The third repeats with a count of 2: finishing it makes one more, whose count of 1
  // ends the series.
  return [
    { ...first!, watchers: [person(owner)], estimated_minutes: 60 },
    { ...second!, subject_kind: "production" },
    { ...third!, recurrence_rule: "FREQ=MONTHLY;COUNT=2" },
    ...others,
    ...rowsOf(world, "108", 41, FESTIVAL),
    ...suggested,
  ];
};
