/*
 * Keeps accommodations in a seeded workspace table and offers them as a collection whose fields
 * and defaults come from one object. The check gives "Required" for a name that is empty or only
 * spaces.
 */
import type { Api } from "../api.ts";
import { addCollection, noText, workspaceTable } from "../workspace/collection.ts";
import { seedAccommodations } from "./seed.ts";

export const accommodationFields = { name: "", address: noText, type: "hotel", specification: noText };

export const accommodations = workspaceTable(accommodationFields, seedAccommodations);

export const addAccommodationRoutes = (api: Api) =>
  addCollection(api, {
    path: "accommodations",
    kind: "accommodation",
    section: "accommodation",
    table: accommodations,
    fields: accommodationFields,
    check: ({ name }) => ({ name: !name.trim() && "Required" }),
  });
