import type { Api } from "../api.ts";
import { SECOND } from "../clock.ts";
import { nameOf } from "../names.ts";
import { eventFor, may, userFor, type RightOn } from "../rights.ts";
import { table } from "../table.ts";
import { toIso } from "../times.ts";
import type { UserRow, World } from "../world.ts";
import type { WorkspaceRow } from "./collection.ts";
import { listenTo, tell } from "./push.ts";

type Operation = "create" | "update" | "delete";

interface ChangeRow {
  id: string;
  kind: string;
  operation: Operation;
  /** The record after the change, or as it was deleted. */
  record: WorkspaceRow;
  /** Null for what was there from the start, and for what the platform does itself. */
  userId: string | null;
  at: string;
}

const changes = table<ChangeRow>();

/** Prices are no secret. */
const IS_AMOUNT = /(?<!price)_cents$/;

/** How the records of a kind are shown, where that isn't all their fields to everybody. */
export interface KindView {
  /** What is worked out from other tables. */
  also?: (world: World, row: WorkspaceRow, user: UserRow) => object;
  /** Who may see them; everybody in the workspace, unless given. */
  readers?: RightOn<"event">;
  /** Where that differs from record to record. */
  mayRead?: (user: UserRow, row: WorkspaceRow) => boolean;
  find?: (world: World, id: string | number) => WorkspaceRow | undefined;
}

/** What people call a record, where it has a name. */
export function nameOfRecord(record: WorkspaceRow | undefined): string | null {
  const { title, display_name, name, performer_name, sponsor_name } = (record ?? {}) as Record<
    string,
    string | undefined
  >;
  return title || display_name || name || performer_name || sponsor_name || null;
}

export const kindViews = new Map<string, KindView>();

/** A record as this user may see it: the amounts are for those who may see the event's finances. */
export function showRecord(world: World, user: UserRow, record: WorkspaceRow, kind = "") {
  const { id, eventId, ...row } = record;
  const seesAmounts = may(world, user, "event.finances", eventId);
  const fields = Object.entries({ ...row, ...kindViews.get(kind)?.also?.(world, record, user) }).map(
    ([name, value]) => [name, IS_AMOUNT.test(name) && !seesAmounts ? null : value],
  );
  return { id: Number(id), event_id: Number(eventId), ...Object.fromEntries(fields) };
}

/** Tells everybody who has an event's workspace open what has happened, each as they may see it. */
export const tellWorkspace = (
  world: World,
  eventId: string,
  type: string,
  dataFor: (user: UserRow) => object,
  resourceId?: string,
): void =>
  tell(world, `event/${eventId}`, (user) => ({
    event_type: type,
    resource_id: resourceId && Number(resourceId),
    data: dataFor(user),
    ts: Math.floor(+world.now() / SECOND),
  }));

interface Written {
  before?: WorkspaceRow;
  after?: WorkspaceRow;
}
type Follower = (world: World, change: Written, user?: UserRow) => void;
const followers = new Map<string, Follower[]>();

/** For records that change along with those of another kind. */
export const whenChanged = <Row extends WorkspaceRow>(
  kind: string,
  follow: (world: World, change: { before?: Row; after?: Row }, user?: UserRow) => void,
) => followers.set(kind, [...(followers.get(kind) ?? []), follow as Follower]);

/**
 * Tells of a record that was created (no `before`), changed or deleted (no `after`), and keeps the version. Collections
 * do so themselves; a route of one's own that writes their rows calls this.
 */
export function announce(world: World, kind: string, { before, after }: Written, user?: UserRow): void {
  const row = after ?? before;
  if (!row) return;
  const operation: Operation = after && before ? "update" : after ? "create" : "delete";
  if (before && !versionsOf(world, kind, row).length)
    changes(world).create({ kind, operation: "create", record: before, userId: null, at: before.updated_at });
  const change = changes(world).create({
    kind,
    operation,
    record: { ...row },
    userId: user?.id ?? null,
    at: toIso(world.now()),
  });
  const { readers = "event.workspace", mayRead = () => true } = kindViews.get(kind) ?? {};
  const sees = (viewer: UserRow, record?: WorkspaceRow) =>
    !!record && may(world, viewer, readers, row.eventId) && mayRead(viewer, record);
  const dataFor = (viewer: UserRow) => ({
    change_id: Number(change.id),
    entity_kind: kind,
    // Whoever may no longer see a record loses it.
    operation: sees(viewer, before) && !sees(viewer, after) ? "delete" : operation,
    version: row.version,
    actor_customer_id: user ? Number(user.id) : null,
    payload: after && sees(viewer, after) ? showRecord(world, viewer, after, kind) : null,
  });
  // What follows may show in the record, such as that its link has stopped.
  for (const follow of followers.get(kind) ?? []) follow(world, { before, after }, user);
  tellWorkspace(world, row.eventId, `em_entity.${operation}d`, dataFor, row.id);
}

/** All that a record has been, the oldest first; nothing for one that has never been changed. */
export const versionsOf = (
  world: World,
  kind: string,
  { id, eventId }: Pick<WorkspaceRow, "id" | "eventId">,
): ChangeRow[] =>
  changes(world).all((change) => change.kind === kind && change.record.id === id && change.record.eventId === eventId);

/** The records of this kind that were deleted, as they were last. */
export const deletedFrom = <Row extends WorkspaceRow>(world: World, kind: string, eventId: string): Row[] =>
  changes(world)
    .all((change) => change.kind === kind && change.operation === "delete" && change.record.eventId === eventId)
    .map(({ record }) => record as Row);

/** Where somebody's details had to go, what their record has been goes too. */
export function forgetVersions(world: World, kind: string, record: Pick<WorkspaceRow, "id" | "eventId">): void {
  for (const { id } of versionsOf(world, kind, record)) changes(world).remove(id);
}

/** What has been changed in an event's workspace, as far as this user may see it. */
export const changesOf = (world: World, eventId: string, viewer: UserRow): ChangeRow[] =>
  changes(world).all(({ kind, record, at }) => {
    const { readers = "event.workspace", mayRead = () => true } = kindViews.get(kind) ?? {};
    return (
      record.eventId === eventId &&
      at > toIso(world.startedAt) &&
      may(world, viewer, readers, eventId) &&
      mayRead(viewer, record)
    );
  });

export function addChangeRoutes({ app, world }: Api): void {
  const base = "/api/event/:eventId/intelligence";

  app.get(`${base}/stream`, (c) => listenTo(c, `event/${eventFor(c, "event.workspace").id}`));

  // The versions of one record, the newest first.
  app.get(`${base}/versions/:kind/:id`, (c) => {
    const { kind, id } = c.req.param();
    const { id: eventId } = eventFor(c, kindViews.get(kind)?.readers ?? "event.workspace");
    const viewer = userFor(c, "signedIn");
    const { mayRead = () => true } = kindViews.get(kind) ?? {};
    const versions = versionsOf(world, kind, { id, eventId }).filter(({ record }) => mayRead(viewer, record));
    const data = versions.map(({ operation, record, userId, at }) => {
      const user = world.users.find(userId ?? "");
      return {
        version: record.version,
        operation,
        changed_at: at,
        changed_by_customer_id: user ? Number(user.id) : null,
        changed_by_name: user ? nameOf(user) : null,
        record: showRecord(world, viewer, record, kind),
      };
    });
    return c.json({ data: data.toReversed() });
  });
}
