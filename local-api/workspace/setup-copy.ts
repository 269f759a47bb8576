/*
 * Copies the setup of one event into another of the same owner, part by part, and shows beforehand
 * what that would do. The list of parts says how rows are named and what changes in a copy; partOf
 * turns this into functions that list and copy them. Preview and run split the earlier event's
 * rows by whether their name is here already, and call the same copy function, as a trial or for
 * real. A run is a stored row that timers fill in, so the page asks for it again until its status
 * changes. Parts keep a fixed order, because pass types look for zones copied before them.
 */
import { shiftClock } from "../../src/kernel/format/wall-clock.ts";
import { buildRecurrenceRule, parseRecurrenceRule } from "../../src/workspace/tasks/recurrence.ts";
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { stages } from "../artists/stages.ts";
import { DAY, SECOND } from "../clock.ts";
import { forms } from "../events/forms/records.ts";
import { passTypes, zones } from "../people/passes.ts";
import { searchIn } from "../paging.ts";
import { sameCredential } from "../people/passes/credentials.ts";
import { risks } from "../people/risks.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor, may, userFor } from "../rights.ts";
import { table, type Table } from "../table.ts";
import { ticketTypes } from "../tickets/inventory.ts";
import { fromApiTime, toApiDay } from "../times.ts";
import type { EventRow, UserRow, World } from "../world.ts";
import { bringSections, planItems } from "./budget.ts";
import { enter, type WorkspaceRow } from "./collection.ts";
import { isOnList, tasks } from "./tasks.ts";

/**
 * Made once for a preview or a run and handed to every part. The timers of a run use the same
 * object, so a date changed while it copies doesn't alter the shift halfway.
 */
interface Copying {
  world: World;
  user: UserRow;
  from: EventRow;
  to: EventRow;
  /** A day, or a time with its day, at the same distance from this event; null where either event has no date. */
  moved: (day: string | null) => string | null;
}

/**
 * One kind of record that can be copied. Places are positions in the list that names gives for the
 * earlier event, so names and copy must go through the same rows in the same order.
 */
interface Part {
  key: string;
  label: string;
  /** The part whose records these name. */
  needs?: string;
  /**
   * Gives false where the part may be copied. A preview shows the reason, while a run just drops
   * the part.
   */
  unavailable?: (copying: Copying) => string | false;
  names: (world: World, eventId: string) => string[];
  /** Copies what stands at this place among the names, or says why it can't. */
  copy: (copying: Copying, place: number, isTrial: boolean) => string | undefined;
}

/**
 * Builds names and copy on the same filtered rows, which keeps their places in step. A part that
 * gives no kind has its rows created directly; the others go through enter, along with the user
 * who copies.
 */
function partOf<Row extends { id: string; eventId: string }>(
  part: Pick<Part, "key" | "label" | "needs" | "unavailable">,
  rowsIn: Table<Row>,
  nameOf: (row: Row) => string,
  /** What differs in the copy, or the reason for leaving it out. */
  change: (row: Row, copying: Copying, isTrial: boolean) => Partial<Row> | string,
  kind?: string,
  isMeant: (row: Row, place: number, rows: Row[]) => boolean = () => true,
): Part {
  // The event's rows are picked out before isMeant sees them, so its place and its list concern
  // this event alone.
  const rowsOf = (world: World, eventId: string) =>
    rowsIn(world)
      .all((row) => row.eventId === eventId)
      .filter(isMeant);
  return {
    ...part,
    names: (world, eventId) => rowsOf(world, eventId).map(nameOf),
    copy(copying, place, isTrial) {
      const { world, from, to, user } = copying;
      // The row is looked up again by place. This holds because the copies go into another event
      // and so don't shift the rows of the earlier one.
      const row = rowsOf(world, from.id)[place]!;
      const changed = change(row, copying, isTrial);
      // A text is a reason to leave the row out, in a trial and for real. A trial ends here,
      // before anything is written.
      if (typeof changed === "string" || isTrial) return typeof changed === "string" ? changed : undefined;
      // The order matters: changes override the old values, and the new eventId overrides both.
      // The clone keeps the two rows from sharing nested objects, such as the access of a pass
      // type, and the old id is dropped.
      const { id: _, ...values } = { ...structuredClone(row), ...changed, eventId: to.id };
      if (kind) enter(world, kind, rowsIn as unknown as Table<WorkspaceRow>, values as unknown as WorkspaceRow, user);
      else rowsIn(world).create({ ...values, version: 1 } as unknown as Row);
      return undefined;
    },
  };
}

/**
 * The first task of a series has no template and stands for itself. Task 7 and a later one with
 * recurring_template_id 7 both give 7.
 */
const seriesOf = ({ id, recurring_template_id }: { id: string; recurring_template_id: number | null }) =>
  recurring_template_id ?? Number(id);

/** What can be copied, in the order in which it must be. */
const PARTS: Part[] = [
  partOf(
    { key: "stages", label: "Stages" },
    stages,
    ({ name }) => name,
    ({ closed_days }, { moved }) => ({ closed_days: closed_days.flatMap((day) => moved(day) ?? []) }),
    "stage",
  ),
  partOf(
    { key: "zones", label: "Accreditation zones" },
    zones,
    ({ name }) => name,
    () => ({}),
    "zone",
  ),
  partOf(
    { key: "pass_types", label: "Pass types", needs: "zones" },
    passTypes,
    ({ name }) => name,
    ({ access, credential_id }, { world, to, moved }, isTrial) => {
      // Without its days, a type would open its zones on all of them.
      const validDates = access.valid_dates.flatMap((day) => moved(day) ?? []);
      // A shorter list means that a day couldn't be moved, which happens when one of the events
      // has no date.
      if (validDates.length < access.valid_dates.length) return "no_dates";
      const here = zones(world).all(({ eventId }) => eventId === to.id);
      // Zone ids belong to one event, so the zone of the same name is looked for here. One without
      // a match drops out and makes the list shorter.
      const zoneIds = access.zone_ids.flatMap((id) => {
        const same = here.find(({ name }) => name === zones(world).find(id)?.name);
        return same ? Number(same.id) : [];
      });
      // In a trial the zones may be missing just because they would be copied in the same run, so
      // this isn't held against the type. A preview can therefore count types that a run without
      // zones leaves out.
      if (zoneIds.length < access.zone_ids.length && !isTrial) return "zones_missing";
      // The ticket type is matched by its name too. Unlike a missing zone, a missing ticket type
      // doesn't stop the copy: the link becomes null.
      const ticket = ticketTypes(world).find(access.ticket_type_id ?? "");
      const sameTicket = ticketTypes(world).all(
        ({ eventId, displayName }) => eventId === to.id && displayName === ticket?.displayName,
      )[0];
      // A trial asks for no credential, since its result is merely tested for being a reason.
      return {
        credential_id: isTrial ? null : sameCredential(world, credential_id, to.id),
        access: {
          ...access,
          zone_ids: zoneIds,
          valid_dates: validDates,
          ticket_type_id: sameTicket ? Number(sameTicket.id) : null,
        },
      };
    },
    "pass_type",
  ),
  partOf(
    { key: "tasks", label: "Tasks" },
    tasks,
    ({ title }) => title,
    (task, { moved }) => {
      // Suggestions that nobody has accepted are left out here as well, under the same reason as
      // tasks whose subject isn't the event itself.
      if (!isOnList(task) || task.subject_kind !== "event") return "per_act";
      if (task.due_date && !moved(task.due_date)) return "no_dates";
      // Besides progress and people, the link to a parent goes, because its id names a task of the
      // earlier event.
      const afresh = { status: "todo", completed_at: null, assignees: [], watchers: [], parent_task_id: null };
      const recurrence = task.recurrence_rule && parseRecurrenceRule(task.recurrence_rule);
      // An end on a given day moves by as many days as the due date. Other kinds of end stay as
      // they are.
      if (recurrence && recurrence.end.kind === "until") recurrence.end.date = moved(recurrence.end.date)!;
      // Without a template id the copy is the first of a new series in this event, and later tasks
      // can refer to it.
      return {
        ...afresh,
        due_date: moved(task.due_date),
        recurrence_rule: recurrence ? buildRecurrenceRule(recurrence) : null,
        recurring_template_id: null,
      };
    },
    "task",
    // The first of a repeated one brings the others.
    (task, place, all) => all.findIndex((other) => seriesOf(other) === seriesOf(task)) === place,
  ),
  partOf(
    { key: "risks", label: "Risks" },
    risks,
    ({ title }) => title,
    ({ review_date }, { moved }) => ({ status: "open", owner_name: null, review_date: moved(review_date) }),
    "risk",
  ),
  partOf(
    { key: "budget", label: "Budget" },
    planItems,
    ({ label }) => label,
    (item, { world, from, to }, isTrial) => {
      // Only null counts as no amount; a line of zero is copied.
      if (item.amountCents === null) return "no_amount";
      // The section is asked for in a real copy alone. In a trial the spread of false adds no
      // field.
      return { done: false, ...(!isTrial && { sectionKey: bringSections(world, item, from.id, to.id) }) };
    },
    "budget_plan_item",
  ),
  partOf(
    {
      key: "forms",
      label: "Forms",
      // The right is needed in both events: lacking it in one is enough to get the reason instead
      // of false.
      unavailable: ({ world, user, from, to }) =>
        ![from, to].every(({ id }) => may(world, user, "event.manage", id)) && "needs_owner_or_admin",
    },
    forms,
    ({ title }) => title,
    ({ slug, startDate, endDate, routing }, { to, moved }) => {
      const [opens, closes] = [moved(startDate) ?? "", moved(endDate) ?? ""];
      // A form with no opening or closing time keeps it empty. It is refused only if it had one
      // that can't be moved.
      if ((startDate && !opens) || (endDate && !closes)) return "no_dates";
      // The event's id is added to the slug, so "helpers" becomes "helpers-105" and differs from
      // the form it was copied from.
      return {
        slug: `${slug}-${to.id}`,
        startDate: opens,
        endDate: closes,
        // The emails speak of the earlier event, and its acts aren't here.
        approvedEmailTemplateId: "",
        declinedEmailTemplateId: "",
        routing: routing?.destination === "collaborator" ? null : routing,
      };
    },
  ),
];

/**
 * Progress of one part, stored inside the run and changed in place by copyPart.
 */
interface RunPart {
  key: string;
  label: string;
  /** "waiting", "copying", "done", "failed" or "skipped". */
  status: string;
  copied: number;
  kept: number;
  error_code: string | null;
}
interface RunRow {
  id: string;
  eventId: string;
  /** "copying", "done", "partly_done" or "failed". */
  status: string;
  error_code: string | null;
  parts: RunPart[];
}
const runs = table<RunRow>();

const startOf = ({ startDate }: EventRow) => (startDate ? toApiDay(fromApiTime(startDate)) : null);
/** What the editions of one event have in common. */
export const editionOf = ({ displayName }: EventRow) => displayName.replaceAll(/\d+/g, "").trim();

/**
 * Both days are read as midnight UTC, so the result is a whole number: from 1 June to 11 June it
 * is 10. It is negative if the receiving event comes first, and null if either has no start.
 */
function daysBetween(from: EventRow, to: EventRow): number | null {
  const [then, now] = [startOf(from), startOf(to)];
  return then && now ? (Date.parse(now) - Date.parse(then)) / DAY : null;
}

function copyingOf(world: World, user: UserRow, from: EventRow, to: EventRow): Copying {
  const days = daysBetween(from, to);
  // Compares with null because a shift of 0 is valid: two events on one day keep their days
  // unchanged.
  const moved = (day: string | null) => (day && days !== null ? shiftClock(day, { days }) : null);
  return { world, user, from, to, moved };
}

/** What a part holds, by whether this event has its name already. Two of them may share one. */
function namesIn({ names }: Part, { world, from, to }: Copying) {
  const here = new Set(names(world, to.id));
  // Places are noted before the list is split. With names A, B and C, of which B is here already,
  // the fresh ones keep places 0 and 2.
  const all = names(world, from.id).map((name, place) => ({ name, place }));
  return { kept: all.filter(({ name }) => here.has(name)), fresh: all.filter(({ name }) => !here.has(name)) };
}

/**
 * Tries each fresh row without writing. If three are fresh and two lack dates, copy is 1 and
 * left_out is { no_dates: 2 }.
 */
function preview(part: Part, copying: Copying) {
  const { kept, fresh } = namesIn(part, copying);
  // Has one entry for each fresh row, undefined where it can be copied. The next step relies on
  // these matching positions.
  const refusals = fresh.map(({ place }) => part.copy(copying, place, true));
  const copied = fresh.filter((_, at) => !refusals[at]);
  const reasons = [...new Set(refusals.flatMap((reason) => reason ?? []))];
  return {
    key: part.key,
    label: part.label,
    copy: copied.length,
    kept: kept.length,
    mode: "alongside",
    examples: copied.slice(0, 3).map(({ name }) => name),
    unavailable: part.unavailable?.(copying) || null,
    left_out: Object.fromEntries(reasons.map((reason) => [reason, refusals.filter((each) => each === reason).length])),
  };
}

/**
 * Splits the names before the first copy, so two rows with one name both arrive. Running it again
 * later finds them as kept.
 */
function copyPart(part: Part, copying: Copying, shown: RunPart): void {
  const { kept, fresh } = namesIn(part, copying);
  const refusals = fresh.flatMap(({ place }) => part.copy(copying, place, false) ?? []);
  const copied = fresh.length - refusals.length;
  // The part counts as skipped only if nothing was copied and zones were a reason. With three
  // fresh types of which one was copied, it is "done" with copied 1.
  const lacks = !copied && refusals.includes("zones_missing");
  Object.assign(shown, {
    status: lacks ? "skipped" : "done",
    copied,
    kept: kept.length,
    error_code: lacks ? `needs_${part.needs}` : null,
  });
}

const showRun = ({ eventId: _, ...run }: RunRow) => ({
  ...run,
  allowed_actions: { copy_again: ["failed", "partly_done"].includes(run.status) },
});

export function addSetupCopyRoutes({ app, world }: Api): void {
  const base = "/api/event/:eventId/workspace/setup-copy";

  // An unknown event, another owner's, the event itself and one without the right to edit get the
  // same answer, which doesn't tell them apart.
  function sourceFor(user: UserRow, to: EventRow, id: unknown): EventRow {
    const from = world.events.find(String(id));
    if (!from || from.ownerId !== to.ownerId || from.id === to.id || !may(world, user, "event.edit", from.id))
      throw new Refusal(404, "This event can't be copied from");
    return from;
  }

  app.get(`${base}/sources`, (c) => {
    const to = eventFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const sources = world.events
      .all(({ id, ownerId }) => id !== to.id && ownerId === to.ownerId && may(world, user, "event.edit", id))
      .toSorted((a, b) => fromApiTime(b.startDate) - fromApiTime(a.startDate));
    // The sources run from the latest start to the earliest, so the first match is the nearest
    // earlier edition. "Fair 2031" and "Fair 2030" are editions of one event, as digits don't
    // count.
    const last = sources.find(
      (each) => editionOf(each) === editionOf(to) && fromApiTime(each.startDate) < fromApiTime(to.startDate),
    );
    // The search comes after the suggestion is chosen, so searching can hide the last edition but
    // not make another one suggested.
    const shown = searchIn(sources, c.req.query(), ({ displayName }) => [displayName]).map((event) => ({
      event_id: Number(event.id),
      name: event.displayName,
      starts_on: startOf(event),
      venue_name: event.venue?.displayName ?? null,
      suggested: event === last,
    }));
    // Sorting keeps equal entries in place, so the suggested event moves to the top and the rest
    // stay latest first.
    return c.json({ data: shown.toSorted((a, b) => Number(b.suggested) - Number(a.suggested)) });
  });

  app.get(`${base}/preview`, (c) => {
    const to = eventFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const from = sourceFor(user, to, c.req.query("from_event_id"));
    const copying = copyingOf(world, user, from, to);
    const parts = PARTS.map((part) => preview(part, copying));
    return c.json({ data: { name: from.displayName, shift_days: daysBetween(from, to), parts } });
  });

  // It takes a moment for each part. While one copies, another start follows it.
  app.post(`${base}/runs`, async (c) => {
    const to = eventFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const sent = await readAttributes<{ from_event_id: number; parts: string[] }>(c);
    const from = sourceFor(user, to, sent.from_event_id);
    const copying = copyingOf(world, user, from, to);
    // Goes through the known parts and not through what was sent, which gives the fixed order and
    // ignores unknown or repeated keys.
    const wanted = PARTS.filter((part) => sent.parts.includes(part.key) && !part.unavailable?.(copying));
    if (!wanted.length) throw new Refusal(422, "Choose what to copy");

    function start(): RunRow {
      const parts = wanted.map(({ key, label }) => ({
        key,
        label,
        status: "waiting",
        copied: 0,
        kept: 0,
        error_code: null,
      }));
      const run = runs(world).create({ eventId: to.id, status: "copying", error_code: null, parts });
      // The first part is copied after 2 seconds, the second after 4, the third after 6. This
      // spacing is what puts zones in place before the pass types.
      for (const [place, part] of wanted.entries())
        world.clock.after((place + 1) * 2 * SECOND, () => {
          copyPart(part, copying, run.parts[place]!);
          // The run stays "copying" until its last part has been written, as that status keeps a
          // second run from starting.
          if (place === wanted.length - 1)
            run.status = run.parts.every(({ status }) => status === "done") ? "done" : "partly_done";
        });
      return run;
    }
    const underWay = () => runs(world).all(({ eventId, status }) => eventId === to.id && status === "copying")[0];
    // A run under way is handed back whatever parts or source this request names; the parts it
    // asks for aren't added to it.
    const run = oncePerRequestKey(c, world, () => underWay() ?? start(), sent);
    return c.json({ data: showRun(run) }, 201);
  });

  app.get(`${base}/runs/:id`, (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const run = runs(world).find(c.req.param("id"));
    // Covers a run that doesn't exist and one that belongs to another event.
    if (run?.eventId !== eventId) throw new Refusal(404, "This copy is gone");
    return c.json({ data: showRun(run) });
  });
}
