/*
 * Keeps an event's press accreditations as a plain workspace collection; one object of default
 * values shapes both the table and the routes, so a field added there reaches both.
 */
import type { Api } from "../api.ts";
import { addCollection, noText, workspaceTable } from "../workspace/collection.ts";
import { seedPressAccreditations } from "./seed.ts";

export const pressAccreditationFields = {
  full_name: "",
  outlet_name: noText,
  tier: "general",
  status: "applied",
  email: noText,
  phone: noText,
  photo_permitted: false,
  video_permitted: false,
  interview_permitted: false,
  embargo_signed: false,
  badge_number: noText,
};

export const pressAccreditations = workspaceTable(pressAccreditationFields, seedPressAccreditations);

export const addPressRoutes = (api: Api) =>
  addCollection(api, {
    path: "press-accreditations",
    kind: "press_accreditation",
    section: "press",
    table: pressAccreditations,
    fields: pressAccreditationFields,
    // Spaces alone count as empty. A real name yields false, which means no complaint.
    check: ({ full_name }) => ({ full_name: !full_name.trim() && "Required" }),
  });
