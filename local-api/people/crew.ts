/*
 * Defines the crew's fields with their starting values and hands them to both the table and its
 * routes, so a field added here reaches both.
 */
import type { Api } from "../api.ts";
import { addCollection, noNumber, noText, workspaceTable } from "../workspace/collection.ts";
import { seedCrew } from "./seed.ts";

export const crewFields = {
  name: "",
  role: "",
  email: noText,
  phone: noText,
  accommodation_id: noNumber,
  check_in_date: noText,
  check_out_date: noText,
  transport_notes: noText,
};

export const crew = workspaceTable(crewFields, seedCrew);

export const addCrewRoutes = (api: Api) =>
  addCollection(api, {
    path: "crew",
    kind: "crew",
    section: "crew",
    table: crew,
    fields: crewFields,
    refersTo: { accommodation: ["accommodation_id", "check_in_date", "check_out_date"] },
    // False stands for no error; a name of spaces only trims to nothing and gives "Required".
    check: ({ name }) => ({ name: !name.trim() && "Required" }),
  });
