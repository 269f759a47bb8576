import { artists } from "../artists/artists.ts";
import { documents } from "../artists/documents.ts";
import { HOUR } from "../clock.ts";
import { nameOf } from "../names.ts";
import { toIso } from "../times.ts";
import type { UserRow, World } from "../world.ts";
import { changesOf, nameOfRecord } from "./changes.ts";
import type { WorkspaceRow } from "./collection.ts";
import { isOnList, tasks, type taskFields } from "./tasks.ts";

interface Activity {
  id: string;
  /** Who did it: the assistant, for null. */
  userId: string | null;
  by: string;
  /** "added the stage “Main Hall”" */
  did: string;
  at: string;
}

const WORDS: Record<string, string | undefined> = {
  talent_booking: "artist",
  sales_vendor: "trader",
  programming_item: "set of",
  contract: "contract with",
  offer: "offer to",
  crew: "crew member",
  site_map_item: "place",
};
const VERBS = { create: "added", update: "changed", delete: "removed" };

/** Those outside the team, who enter and change their own records by their links. */
const BY_LINK: Record<string, string[] | undefined> = {
  sales_vendor: ["contact_name", "business_name"],
  volunteer: ["full_name"],
  organisation: ["contact_name", "name"],
};
/**
 * What Orin changes by herself. Whatever else changes without a user or a name is no news of the team's: it is what
 * ticket holders, desks, drivers and the people on a shift do.
 */
const BY_ORIN = ["task", "document", "hire_line"];

interface Told {
  counterparty_name?: string;
  participants?: { talent_booking_id: number }[];
  history?: { actor_name?: string | null }[];
}

/** A set without a title is called after those who play it, and a contract after the other side. */
function titleOf(world: World, kind: string, record: WorkspaceRow): string | null {
  const { counterparty_name, participants = [] } = record as WorkspaceRow & Told;
  if (kind === "contract" && counterparty_name) return counterparty_name;
  const players = participants.flatMap(({ talent_booking_id: id }) => artists(world).find(id)?.display_name ?? []);
  return nameOfRecord(record) || players.join(", ") || null;
}

/** Several changes of one record in a row count as one. */
function recentChanges(world: World, eventId: string, viewer: UserRow): Activity[] {
  const latest = new Map<string, Activity>();
  for (const { id, kind, operation, record, userId, at } of changesOf(world, eventId, viewer)) {
    const name = titleOf(world, kind, record);
    const { status = "" } = record as { status?: string };
    const isProposal = kind === "proposal";
    if (!name || (isProposal && !["approved", "rejected"].includes(status))) continue;
    // A task that is only suggested is on nobody's list.
    if (kind === "task" && !isOnList(record as WorkspaceRow & typeof taskFields)) continue;
    // That Orin has read a document is told once, below.
    if (kind === "document" && operation === "update" && !userId) continue;
    const user = world.users.find(userId ?? "");
    const what = `the ${WORDS[kind] ?? kind.replaceAll("_", " ")} “${name}”`;
    const did = isProposal ? `${status} Orin's suggestion “${name}”` : `${VERBS[operation]} ${what}`;
    const told: Record<string, unknown> = { ...record };
    const [self] = (BY_LINK[kind] ?? []).flatMap((field) => (told[field] as string | null) || []);
    const outsider = self ?? (record as WorkspaceRow & Told).history?.at(-1)?.actor_name;
    const by = user ? nameOf(user) : outsider || (BY_ORIN.includes(kind) && "Orin");
    if (by) latest.set(`${kind} ${record.id} ${userId}`, { id, userId, by, did, at });
  }
  return [...latest.values()];
}

/** What a team and the assistant have done for an event, the newest first. */
export function activityOf(world: World, eventId: string, viewer: UserRow): Activity[] {
  const started = world.startedAt.toISOString();
  const finished = tasks(world)
    .all((task) => task.eventId === eventId && !!task.completed_at && task.completed_at <= started)
    .map(({ id, title, assignees: [person], completed_at }) => ({
      id: `task-${id}`,
      userId: person ? String(person.customer_id) : null,
      by: person?.customer_name ?? "Orin",
      did: `finished the task “${title}”`,
      at: completed_at!,
    }));
  const underWay = tasks(world)
    .all((task) => task.eventId === eventId && ["in_progress", "blocked"].includes(task.status) && task.version === 1)
    .map(({ id, title, status, assignees: [person] }, place) => ({
      id: `started-${id}`,
      userId: person ? String(person.customer_id) : null,
      by: person?.customer_name ?? "Orin",
      did: status === "blocked" ? `marked the task “${title}” as blocked` : `started the task “${title}”`,
      at: toIso(+world.startedAt - (place * 13 + 15) * HOUR),
    }));
  const read = documents(world)
    .all((document) => document.eventId === eventId && !!document.ai_analyzed_at)
    .map(({ id, title, ai_analyzed_at }) => ({
      id: `document-${id}`,
      userId: null,
      by: "Orin",
      did: `read “${title}”`,
      at: ai_analyzed_at!,
    }));
  return [...recentChanges(world, eventId, viewer), ...finished, ...underWay, ...read].toSorted((one, other) =>
    other.at.localeCompare(one.at),
  );
}
