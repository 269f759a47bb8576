/*
 * Keeps an event's incidents with a timeline for each, counts them for a tile and offers them over
 * the API. A write is looked at by check, and onWritten then adds an entry to the timeline and
 * writes to the managers if the incident has just become serious. Timeline entries live in a table
 * of their own, tied to a row by incidentId, and are joined to it when it is shown. Further
 * actions add a note, clear the personal details or ask for advice, which comes later by the
 * world's clock.
 */
import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { SECOND } from "../clock.ts";
import { clockAt } from "../events/event-rules.ts";
import { nameOf } from "../names.ts";
import { sendMessage } from "../outside/messages.ts";
import { may } from "../rights.ts";
import { table } from "../table.ts";
import { fromApiTime, toApiTime, whenAndWhere } from "../times.ts";
import { eventTeam } from "../workspace/assignments.ts";
import { forgetVersions, whenChanged } from "../workspace/changes.ts";
import { addCollection, amend, noText, workspaceTable, type WorkspaceRow } from "../workspace/collection.ts";
import { addTile } from "../workspace/tiles.ts";
import type { UserRow } from "../world.ts";
import { seedIncidents } from "./incident-seed.ts";

export const incidentFields = {
  summary: "",
  location: noText,
  category: noText,
  /** "low", "medium", "high" or "critical". */
  severity: "low",
  occurred_at: noText,
  assigned_to_name: noText,
  people_involved: noText,
  /** For the event's owners and admins alone. */
  sensitive: false,
  /** "reported", "responding", "resolved" or "closed". */
  status: "reported",
};

export const incidents = workspaceTable({ ...incidentFields, reported_at: noText }, seedIncidents);
type IncidentRow = WorkspaceRow & typeof incidentFields & { reported_at: string | null };

/** What was written about people is then nowhere any more. */
whenChanged<IncidentRow>("incident", (world, { before, after }) => {
  // Only the step from some text to none counts. Changing one text into another keeps the earlier
  // versions, and so does deleting the row, where there is no after.
  if (before?.people_involved && after && !after.people_involved) forgetVersions(world, "incident", after);
});

interface EntryRow {
  id: string;
  incidentId: string;
  kind: string;
  to_status?: string;
  changes?: object;
  note?: string;
  actor_kind: "user" | "orin" | "system";
  actor_name: string | null;
  created_at: string;
}
/** What was there from the start was reported, and has come to where it is. */
const entries = table<EntryRow>((world) =>
  seedIncidents(world).flatMap(({ id, status, reported_at, assigned_to_name: actor_name = null }) =>
    ["reported", "status_change"].map((kind) => ({
      id: `${id}-${kind}`,
      incidentId: id,
      kind,
      to_status: status,
      actor_kind: "user",
      actor_name,
      created_at: reported_at ?? "",
    })),
  ),
);

const isSerious = ({ severity }: Pick<IncidentRow, "severity">): boolean => /^(high|critical)$/.test(severity);
const isOpenIncident = ({ status }: { status: string }): boolean => !/^(resolved|closed)$/.test(status);

addTile("incidents", (world, eventId) => {
  const ofEvent = incidents(world).all((incident) => incident.eventId === eventId);
  const open = ofEvent.filter(isOpenIncident);
  // Serious incidents need attention only while they are open. The five seeded for event 108 are
  // closed, so they give a total of 5, 5 done and 0 that need attention, although two of them are
  // "high".
  return { total: ofEvent.length, done: ofEvent.length - open.length, needsAttention: open.filter(isSerious).length };
});

const ADVICE = "Name one person who decides, keep the place clear, and write down when each step was taken.";

export function addIncidentRoutes(api: Api): void {
  const { world } = api;
  // A sensitive row asks for the stronger right. Both reading and the "updates" action go through
  // this, so the two can't drift apart.
  const mayOpen = (user: UserRow, row: IncidentRow) =>
    may(world, user, row.sensitive ? "event.manage" : "event.workspace", row.eventId);

  function note(row: IncidentRow, entry: Partial<EntryRow> & { kind: string }, user?: UserRow): void {
    const actor = user ? { actor_kind: "user" as const, actor_name: nameOf(user) } : { actor_name: null };
    const created_at = toApiTime(world.now());
    // The order of the spreads matters: "system" is the default, a user replaces it, and the entry
    // itself can replace both, as the advice does with "orin". The incident's id and the time come
    // last, so that no entry can set them.
    entries(world).create({ actor_kind: "system", ...actor, ...entry, incidentId: row.id, created_at });
  }

  function alertManagers(row: IncidentRow): void {
    const managers = eventTeam(world, row.eventId).filter((user) => may(world, user, "event.manage", row.eventId));
    const event = world.events.find(row.eventId)!;
    const subject = `Incident: ${row.summary} (${event.displayName})`;
    // Without an occurred_at this stays null, and filter(Boolean) below leaves its line out of the
    // text, as it does for a missing location.
    const when = row.occurred_at && whenAndWhere(clockAt(event, new Date(fromApiTime(row.occurred_at))));
    const text = [`How serious: ${row.severity}`, row.location, when].filter(Boolean).join("\n");
    const link = { label: "See the incident", path: `/event/${row.eventId}/management/incidents?incident=${row.id}` };
    for (const { email } of managers) sendMessage(world, { to: email, subject, text, link });
    // Written even when nobody was there to tell; the count is then 0.
    note(row, { kind: "alert", changes: { recipient_count: managers.length } });
  }

  const { addAction } = addCollection<IncidentRow>(api, {
    path: "incidents",
    kind: "incident",
    table: incidents,
    fields: incidentFields,
    perPage: 20,
    only: ["list", "create", "change"],
    mayRead: mayOpen,
    // Whoever can't manage the event gets people_involved as undefined, which JSON leaves out
    // altogether. Each entry loses its incidentId, as it is already listed under its incident.
    also: (_, row, user) => ({
      is_sensitive: row.sensitive,
      ...(!may(world, user, "event.manage", row.eventId) && { people_involved: undefined }),
      timeline: entries(world)
        .all(({ incidentId }) => incidentId === row.id)
        .map(({ incidentId: _id, ...entry }) => entry),
    }),
    check({ summary, people_involved, eventId }, { user, before, sent }) {
      // Sending the value that is already there is no change and passes. Without the right,
      // sending null where names are stored is refused, so nobody can wipe what they aren't shown.
      const touchesPeople = "people_involved" in sent && people_involved !== (before?.people_involved ?? null);
      if (touchesPeople && !may(world, user, "event.manage", eventId))
        throw new Refusal(403, "Only owners and admins see who was involved");
      return { summary: !summary.trim() && "Required" };
    },
    // The last row of the table comes first. toReversed makes a copy, so the array that was handed
    // in keeps its order.
    arrange: (rows, { query }) => (query.status === "active" ? rows.filter(isOpenIncident) : rows).toReversed(),
    onCreate: () => ({ reported_at: toApiTime(world.now()) }),
    onWritten({ before, after }, { user }) {
      if (!after) return;
      const names = Object.keys(incidentFields) as (keyof typeof incidentFields)[];
      // The first branch that fits writes the only entry: a new status together with a new summary
      // gives one "status_change". The redaction has to stand before the edit, because clearing
      // people_involved is also among the changed fields.
      const changed = names.filter((name) => before?.[name] !== after[name]);
      if (!before) note(after, { kind: "reported" }, user);
      else if (changed.includes("status")) note(after, { kind: "status_change", to_status: after.status }, user);
      else if (before.people_involved && !after.people_involved) note(after, { kind: "redaction" }, user);
      else if (changed.length) note(after, { kind: "edit" }, user);
      // Managers hear of it once, when it becomes serious: going from "low" to "high" alerts them,
      // going from "high" to "critical" doesn't. A resolved or closed incident alerts nobody,
      // whatever its severity.
      if (isSerious(after) && isOpenIncident(after) && !(before && isSerious(before))) alertManagers(after);
    },
  });

  addAction("updates", (row, { user, sent }) => {
    if (!mayOpen(user, row)) throw new Refusal(403, "Your role doesn't allow this");
    note(row, { kind: "note", note: String(sent.note) }, user);
  });
  addAction("remove-personal-details", () => ({ people_involved: null }), "event.manage");
  // The request itself changes nothing yet. Four seconds later by the world's clock the entry is
  // written, and the row is amended with no changes after that, since the entry lives in another
  // table.
  addAction("ask-orin", (row) => {
    world.clock.after(4 * SECOND, () => {
      note(row, { kind: "orin_suggestion", note: ADVICE, actor_kind: "orin" });
      amend<IncidentRow>(world, "incident", row, {});
    });
  });
}
