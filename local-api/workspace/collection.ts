import type { Api } from "../api.ts";
import { addResource, type ResourcePlan } from "../resource.ts";
import { table, type Table } from "../table.ts";
import { toIso } from "../times.ts";
import type { World } from "../world.ts";
import { assignments } from "./assignments.ts";
import { announce, showRecord } from "./changes.ts";

/** What every record of an event's workspace has, beside the fields of its kind. */
export interface WorkspaceRow {
  id: string;
  eventId: string;
  version: number;
  created_at: string;
  updated_at: string;
}

/** The rows that a world starts with. What a row leaves out has its field's default. */
export type Seed<Fields> = (
  world: World,
) => (Pick<WorkspaceRow, "id" | "eventId"> & Partial<Omit<WorkspaceRow, "id" | "eventId"> & Fields>)[];

// The defaults of fields that may be empty.
export const noText = null as string | null;
export const noNumber = null as number | null;

/** A table of one kind of record in the workspaces of all events. */
export const workspaceTable = <Fields extends object>(
  fields: Fields,
  seed: Seed<NoInfer<Fields>>,
): Table<WorkspaceRow & Fields> =>
  table((world) => {
    const at = toIso(world.startedAt);
    return seed(world).map((row) => ({
      version: 1,
      created_at: at,
      updated_at: at,
      ...structuredClone(fields),
      ...row,
    }));
  });

type CollectionPlan<Row extends WorkspaceRow> = Omit<ResourcePlan<Row>, "may" | "version" | "type" | "show"> & {
  /** Its word on the event's stream. */
  kind: string;
};

/** Serves a list of the workspace under "/api/event/:eventId/", and announces its changes. */
export const addCollection = <Row extends WorkspaceRow>(api: Api, { kind, ...plan }: CollectionPlan<Row>) =>
  addResource<Row>(api, {
    arrange: (rows) => rows,
    ...plan,
    path: `event/:eventId/${plan.path}`,
    may: { read: "event.workspace", write: "event.edit" },
    version: "version",
    show: showRecord,
    onWritten({ before, after }, asked) {
      const now = toIso(api.world.now());
      if (after) Object.assign(after, { updated_at: now }, !before && { created_at: now });
      else if (before) assignments(api.world).remove(`${before.eventId}/${kind}/${before.id}`);
      announce(api.world, kind, { before, after }, asked.user);
      plan.onWritten?.({ before, after }, asked);
    },
  });
