import type { Api } from "../../api.ts";
import { addCollection } from "../../workspace/collection.ts";
import { organisationFields, organisations } from "../organisations.ts";
import { namedIn, passGroups } from "../passes.ts";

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
          const named = namedIn(world, groupId).length;
          const remaining = quota === null ? null : Math.max(0, quota - named);
          return { group_id: Number(groupId), name, credential_id, quota, cutoff_at, version, named, remaining };
        }),
    }),
    check: ({ name }) => ({ name: !name.trim() && "Required" }),
  });
