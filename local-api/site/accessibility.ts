/*
 * Keeps accessibility provisions in a seeded workspace table and serves them through the shared
 * collection routes. The same field object shapes the table and the routes, so a field added there
 * reaches both.
 */
import type { Api } from "../api.ts";
import { addCollection, noNumber, noText, workspaceTable } from "../workspace/collection.ts";
import { seedAccessibilityProvisions } from "./seed.ts";

export const accessibilityProvisionFields = {
  kind: "",
  /** What it is for: the whole event, or the record of `entity_id`. */
  entity_kind: "event",
  entity_id: noNumber,
  status: "planned",
  provider_name: noText,
  provider_contact_email: noText,
  cost_cents: noNumber,
  cost_currency: noText,
  attendee_request_count: noNumber,
  booked_at: noText,
  notes: noText,
};

export const accessibilityProvisions = workspaceTable(accessibilityProvisionFields, seedAccessibilityProvisions);

export const addAccessibilityRoutes = (api: Api) =>
  addCollection(api, {
    path: "accessibility-provisions",
    kind: "accessibility_provision",
    section: "accessibility",
    table: accessibilityProvisions,
    fields: accessibilityProvisionFields,
    // `kind` starts blank, so a provision that names none is answered with "Required".
    check: ({ kind }) => ({ kind: !kind && "Required" }),
  });
