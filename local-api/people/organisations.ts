import { noText, workspaceTable, type WorkspaceRow } from "../workspace/collection.ts";
import { seedOrganisations } from "./seed-passes.ts";

/** Press, contractors, suppliers and partners, whose people are passes. */
export const organisationFields = {
  name: "",
  /** "press", "contractor", "supplier", "partner" or a word of the organiser's own. */
  kind: "other",
  contact_name: noText,
  contact_email: noText,
  contact_phone: noText,
  archived: false,
};

export const organisations = workspaceTable(organisationFields, seedOrganisations);
export type OrganisationRow = WorkspaceRow & typeof organisationFields;
