import type { Api } from "../api.ts";
import { addCollection, noText, workspaceTable } from "../workspace/collection.ts";
import { namedIn } from "./pass-routes.ts";
import { passGroups } from "./passes.ts";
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

export const addOrganisationRoutes = (api: Api) =>
  addCollection(api, {
    path: "organisations",
    kind: "organisation",
    section: "organisations",
    table: organisations,
    fields: organisationFields,
    readers: "event.edit",
    also: (world, { id }) => ({
      allowances: passGroups(world)
        .all(({ organisation_id }) => organisation_id === Number(id))
        .map(({ id: groupId, name, credential_id, quota, cutoff_at, version }) => {
          const named = namedIn(world, groupId);
          const remaining = quota === null ? null : Math.max(0, quota - named);
          return { group_id: Number(groupId), name, credential_id, quota, cutoff_at, version, named, remaining };
        }),
    }),
    check: ({ name }) => ({ name: !name.trim() && "Required" }),
  });
