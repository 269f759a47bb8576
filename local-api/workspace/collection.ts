import { isDeepStrictEqual } from "node:util";
import type { SectionKey } from "../../src/workspace/sections.ts";
import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { addResource, type Asked, type ResourcePlan } from "../resource.ts";
import type { RightOn } from "../rights.ts";
import { table, type Table } from "../table.ts";
import { toIso } from "../times.ts";
import type { UserRow, World } from "../world.ts";
import { assignments } from "./assignments.ts";
import { offerExport } from "./exports.ts";
import { announce, kindViews, showRecord, type KindView } from "./changes.ts";
import { addTile } from "./tiles.ts";

/** What every record of an event's workspace has, beside the fields of its kind. */
export interface WorkspaceRow {
  id: string;
  eventId: string;
  version: number;
  created_at: string;
  updated_at: string;
}

/** The rows that a world starts with. */
export type Seed<Fields> = (
  world: World,
) => (Pick<WorkspaceRow, "id" | "eventId"> & Partial<Omit<WorkspaceRow, "id" | "eventId"> & Fields>)[];

// The defaults of fields that may be empty.
export const noText = null as string | null;
export const noNumber = null as number | null;

const workspaceTables: Table<WorkspaceRow>[] = [];

/** A table of one kind of record in the workspaces of all events. What a row leaves out has its field's default. */
export function workspaceTable<Fields extends object>(
  fields: Fields,
  seed: Seed<NoInfer<Fields>>,
): Table<WorkspaceRow & Fields> {
  const rowsIn = table<WorkspaceRow & Fields>(
    (world) => {
      const at = toIso(world.startedAt);
      return seed(world).map((row) => ({
        version: 1,
        created_at: at,
        updated_at: at,
        ...structuredClone(fields),
        ...row,
      }));
    },
    fields as Partial<WorkspaceRow & Fields>,
  );
  workspaceTables.push(rowsIn as unknown as Table<WorkspaceRow>);
  return rowsIn;
}

/** What an event's workspace holds goes with the event. */
export function removeWorkspace(world: World, eventId: string): void {
  // Some are seeded from others, so that all must be there before the first is emptied.
  for (const rows of workspaceTables.map((rowsIn) => rowsIn(world)))
    for (const { id } of rows.all((row) => row.eventId === eventId)) rows.remove(id);
}

type CollectionPlan<Row extends WorkspaceRow> = Omit<ResourcePlan<Row>, "may" | "version" | "type" | "show"> & {
  /** Its word on the event's stream. */
  kind: string;
  /** The section that counts these records on its tile. */
  section?: SectionKey;
  /** The codes by which the pages know why a field was refused. */
  reasons?: Partial<Record<keyof Row, string>>;
  /** Who may write; those who run the event, unless given. */
  writers?: RightOn<"event">;
  /** By the kind of another record: the field that names one of the event's, and what means nothing without it. */
  refersTo?: References<Row>;
  /** What a record shows beside its fields, worked out from other tables. `amend` tells everybody when that changes. */
  also?: (world: World, row: Row, user: UserRow) => object;
  /** Where not everybody who may read the list may read each record. */
  mayRead?: (user: UserRow, row: Row) => boolean;
} & Pick<KindView, "readers">;

type References<Row> = Record<string, (keyof Row & string)[]>;
type AnyRow = WorkspaceRow & Record<string, unknown>;

/** By the kind of their records. */
const collections = new Map<string, { table: Table<AnyRow>; refersTo: References<AnyRow> }>();

/** Refuses a row that newly names a record which the event doesn't have. */
function checkReferences(world: World, refersTo: References<AnyRow>, row: AnyRow, before?: AnyRow): void {
  for (const [kind, [field = ""]] of Object.entries(refersTo)) {
    const id = row[field] as number | null;
    if (id && id !== before?.[field] && collections.get(kind)?.table(world).find(id)?.eventId !== row.eventId)
      throw new Refusal(422, "Validation failed", { code: kind, fields: { [field]: "Must be one of the event's" } });
  }
}

function emptyReferencesTo(world: World, removedKind: string, { id, eventId }: WorkspaceRow, user: UserRow): void {
  for (const [kind, { table: rowsIn, refersTo }] of collections) {
    const fields = refersTo[removedKind] ?? [];
    const emptied = Object.fromEntries(fields.map((field) => [field, null]));
    for (const row of rowsIn(world).all((each) => each.eventId === eventId && each[fields[0] ?? ""] === Number(id)))
      amend(world, kind, row, emptied, user);
  }
}

/** For a record that comes without a request for it alone; everybody is told of it. */
export function enter<Row extends WorkspaceRow>(
  world: World,
  kind: string,
  table: Table<Row>,
  values: NoInfer<Omit<Row, Exclude<keyof WorkspaceRow, "eventId">>>,
  user?: UserRow,
): Row {
  const at = toIso(world.now());
  const row = table(world).create({ ...values, version: 1, created_at: at, updated_at: at } as unknown as Row);
  announce(world, kind, { after: row }, user);
  return row;
}

/** For what changes in a record without a request for it: the next version, which everybody is told of. */
export function amend<Row extends WorkspaceRow>(
  world: World,
  kind: string,
  row: Row,
  values: NoInfer<Partial<Row>>,
  user?: UserRow,
): void {
  const before = { ...row };
  Object.assign(row, values, { version: row.version + 1, updated_at: toIso(world.now()) });
  announce(world, kind, { before, after: row }, user);
}

/** What a record takes over when it is corrected elsewhere. What it says otherwise by now stays. */
export const correctionsOf = <Row extends object>(row: Row, was: NoInfer<Partial<Row>>, is: NoInfer<Partial<Row>>) => {
  const names = (Object.keys(is) as (keyof Row)[]).filter(
    (name) => !isDeepStrictEqual(is[name], was[name]) && isDeepStrictEqual(row[name], was[name]),
  );
  return Object.fromEntries(names.map((name) => [name, is[name]])) as Partial<Row>;
};

/** For the `onWritten` of a resource of one's own over the same records. */
export function announceWrite(
  kind: string,
  { before, after }: { before?: WorkspaceRow; after?: WorkspaceRow },
  { world, user }: Pick<Asked, "world" | "user">,
): void {
  const now = toIso(world.now());
  if (after) Object.assign(after, { updated_at: now }, !before && { created_at: now });
  else if (before) assignments(world).remove(`${before.eventId}/${kind}/${before.id}`);
  announce(world, kind, { before, after }, user);
}

/** Serves a list of the workspace under "/api/event/:eventId/", and announces its changes. */
export function addCollection<Row extends WorkspaceRow>(
  api: Api,
  {
    kind,
    section,
    reasons = {},
    writers = "event.edit",
    readers,
    also,
    mayRead,
    refersTo = {},
    ...plan
  }: CollectionPlan<Row>,
) {
  const references = refersTo as References<AnyRow>;
  collections.set(kind, { table: plan.table as unknown as Table<AnyRow>, refersTo: references });
  kindViews.set(kind, { also, mayRead, readers, find: (world, id) => plan.table(world).find(id) } as KindView);
  if (section)
    addTile(section, (world, id) => ({ count: plan.table(world).all(({ eventId }) => eventId === id).length }));

  offerExport(plan.path, plan.table, also);

  return addResource<Row>(api, {
    ...plan,
    arrange(rows, asked) {
      const readable = mayRead ? rows.filter((row) => mayRead(asked.user, row)) : rows;
      return plan.arrange?.(readable, asked) ?? readable;
    },
    path: `event/:eventId/${plan.path}`,
    may: { read: readers ?? "event.workspace", write: writers },
    version: "version",
    show: (row, { user }) => showRecord(api.world, user, row, kind),
    check(row, asked) {
      if (asked.before && mayRead && !mayRead(asked.user, asked.before))
        throw new Refusal(403, "Your role doesn't allow this");
      const problems = plan.check?.(row, asked) ?? {};
      for (const [field, code] of Object.entries(reasons))
        if (problems[field])
          throw new Refusal(422, "Validation failed", { code, fields: { [field]: problems[field] } });
      checkReferences(api.world, references, row as unknown as AnyRow, asked.before as AnyRow | undefined);
      return problems;
    },
    onWritten(rows, asked) {
      plan.onWritten?.(rows, asked);
      announceWrite(kind, rows, asked);
      if (!rows.after && rows.before) emptyReferencesTo(api.world, kind, rows.before, asked.user);
    },
  });
}
