/*
 * Keeps field definitions, the conflicts between documents over one field, and the facts read from
 * documents, and serves them over the API. Definitions are created through the collection but
 * listed by a route of their own, since a brand's fields reach beyond one event. Conflicts can be
 * listed and settled but not created by a client; extracted facts can only be listed. What a
 * client may send is held apart from what the platform fills in, and the two sets meet again in
 * the tables.
 */
import type { Api } from "../api.ts";
import { eventFor, may, userFor } from "../rights.ts";
import { toIso } from "../times.ts";
import type { UserRow } from "../world.ts";
import { seedExtractedData, seedFieldConflicts } from "../artists/seed-papers.ts";
import { showRecord } from "./changes.ts";
import { addCollection, noNumber, noText, workspaceTable, type WorkspaceRow } from "./collection.ts";

const definitionFields = {
  key: "",
  entity_kind: "booking",
  label: "",
  type: "string",
  section: "other",
  is_pii: false,
  /** "event", or "brand" for a field of all the brand's events. */
  scope: "event",
};
/**
 * Stored with each definition but left out of the fields that the route takes; onCreate fills them
 * in.
 */
const setByPlatform = { created_by_customer_id: noNumber, brand_id: noNumber };
const fieldDefinitions = workspaceTable({ ...definitionFields, ...setByPlatform }, () => []);

interface Reading {
  value: unknown;
  source_document_id?: number;
  source_document_name?: string;
  confidence?: number;
  extracted_at: string;
}
const choice = { candidate_index: noNumber };
export const fieldConflictFields = {
  ...choice,
  field_definition_id: "",
  field: { key: "", label: "", data_type: "string" },
  entity_kind: "booking",
  entity_id: 0,
  candidates: [] as Reading[],
  detected_at: "",
  detected_during_import_id: noNumber,
  resolved_value_id: noNumber,
  resolved_at: noText,
  resolved_by_customer_id: noNumber,
};
export type FieldConflict = WorkspaceRow & typeof fieldConflictFields;
/** Documents that say different things about one field. Whoever reads documents enters them. */
export const fieldConflicts = workspaceTable(fieldConflictFields, seedFieldConflicts);

export const extractedDataFields = {
  document_id: 0,
  entity_type: "",
  entity_key: noText,
  entity_label: "",
  entity_value: {} as Record<string, unknown>,
  confidence: noNumber,
  extracted_at: "",
};
/** The facts that Orin has read in documents. */
export const extractedData = workspaceTable(extractedDataFields, seedExtractedData);

export function addFieldRoutes(api: Api): void {
  const { app, world } = api;
  // A brand's fields are on the lists of all its events, also once the event where they were added is gone.
  app.get("/api/event/:eventId/field-definitions", (c) => {
    const event = eventFor(c, "event.workspace");
    const user = userFor(c, "signedIn");
    const rows = fieldDefinitions(world).all(
      ({ eventId, scope, brand_id }) =>
        eventId === event.id || (scope === "brand" && brand_id === Number(event.ownerId)),
    );
    return c.json({ data: rows.map((row) => showRecord(world, user, row, "field_definition")) });
  });
  // A brand's field belongs to no single event, so its event_id is null; one of scope "event" at
  // 101 gets 101.
  const placeOf = ({ eventId, scope }: { eventId: string; scope: string }) => ({
    event_id: scope === "event" ? Number(eventId) : null,
    display_order: 9000,
    origin: "brand",
    is_promoted: true,
  });
  addCollection(api, {
    path: "field-definitions",
    kind: "field_definition",
    table: fieldDefinitions,
    fields: definitionFields,
    only: ["create"],
    also: (_, row) => placeOf(row),
    check: ({ label, key }) => ({ label: !label.trim() && "Required", key: !key && "Required" }),
    onCreate: ({ eventId }, { user }) => ({
      created_by_customer_id: Number(user.id),
      brand_id: Number(world.events.find(eventId)!.ownerId),
    }),
    // Writing a key again replaces the older definition instead of adding a second.
    onWritten({ after }) {
      const isSame = (row: typeof after) =>
        !!row &&
        !!after &&
        (["eventId", "entity_kind", "key", "scope"] as const).every((name) => row[name] === after[name]);
      // The new row is in the table by now, so it has to be left out or it would remove itself.
      for (const { id, version } of fieldDefinitions(world).all((row) => row !== after && isSame(row))) {
        // The version carries on from the row that goes: 1 and 1 make 2.
        after!.version += version;
        fieldDefinitions(world).remove(id);
      }
    },
  });

  // The pages read both lists for everybody in the workspace, so whoever may see none of it gets empty ones.
  const mayRead = (user: UserRow, { eventId }: WorkspaceRow) => may(world, user, "event.extractedData", eventId);
  addCollection(api, {
    path: "field-conflicts",
    kind: "field_conflict",
    table: fieldConflicts,
    fields: choice,
    only: ["list", "change"],
    mayRead,
    // Without an index, -1 stands in and finds no reading, so null is refused like an index past
    // the end.
    check: ({ candidate_index, candidates }) => ({
      candidate_index: !candidates[candidate_index ?? -1] && "Must be one of the readings",
    }),
    // Settling conflict 3 gives a resolved_value_id of 9003. Choosing another reading later keeps
    // that id and renews the time and the person.
    onChange({ id }, { user }) {
      const now = toIso(world.now());
      return { resolved_value_id: Number(id) + 9000, resolved_at: now, resolved_by_customer_id: Number(user.id) };
    },
  });

  addCollection(api, {
    path: "extracted-data",
    kind: "extracted_data_point",
    table: extractedData,
    fields: {},
    only: ["list"],
    mayRead,
  });
}
