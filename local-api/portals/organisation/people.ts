// Whom an organisation brings: its people are passes.
import type { Api } from "../../api.ts";
import { groupsOf } from "../../people/organisations/routes.ts";
import { namedIn } from "../../people/passes.ts";
import type { OrganisationSection } from "./opened.ts";

export const peopleSection: OrganisationSection = {
  key: "people",
  dataOf: (world, organisation) => ({
    groups: groupsOf(world, organisation).map(({ id, name, quota, cutoff_at }) => ({
      group_id: Number(id),
      name,
      quota,
      cutoff_at,
      people: namedIn(world, id).map(({ id: passId, person_name, email, role, vehicle_plate, photo_url }) => {
        return { id: Number(passId), person_name, email, role, vehicle_plate, has_photo: !!photo_url };
      }),
    })),
  }),
};

export function addPeopleRoutes(_: Api): void {}
