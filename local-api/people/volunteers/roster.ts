import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { may } from "../../rights.ts";
import { sum } from "../../rows.ts";
import { addCollection } from "../../workspace/collection.ts";
import type { World } from "../../world.ts";
import { recordFoodNeeds } from "../food-needs.ts";
import { hoursWorked, isHeld, placesOf } from "../shift-places.ts";
import { isCalledOff } from "../shifts.ts";
import { volunteerFields, volunteers } from "../volunteers.ts";
import { refOf } from "./programme.ts";
import { findApplication, note } from "./records.ts";

/** What somebody on the rota has worked; without a place there, what was written down counts. */
function shiftCounts(world: World, { id }: { id: string }) {
  const places = placesOf(world, refOf({ id })).filter((place) => isHeld(place) && !isCalledOff(world, place));
  if (!places.length) return {};
  const worked = places.filter(({ checked_out_at }) => checked_out_at);
  return {
    shifts_planned_count: places.length,
    shifts_completed_count: worked.length,
    hours_total: Math.round(sum(worked, (place) => hoursWorked(world, place)) * 10) / 10,
  };
}

/** What the list tells of somebody's application; the rest is for who opens it. */
function applicationSummary(world: World, { id }: { id: string }) {
  const {
    days = [],
    roles = [],
    reading = null,
    from_invite = false,
    redacted = false,
  } = findApplication(world, id) ?? {};
  return { days, wanted_roles: roles, reading, from_invite, redacted };
}

export function addVolunteerRoutes(api: Api): void {
  const { world } = api;
  addCollection(api, {
    path: "volunteers",
    kind: "volunteer",
    section: "volunteers",
    table: volunteers,
    fields: volunteerFields,
    also: (world, row) => ({ ...shiftCounts(world, row), ...applicationSummary(world, row) }),
    onWritten({ before, after }, { user }) {
      if (!after) return;
      if (after.status !== before?.status) note(world, after.id, after.status, user);
      const said = after.dietary_restrictions ?? "";
      if (said !== (before?.dietary_restrictions ?? ""))
        recordFoodNeeds(world, after.eventId, refOf(after), { note: said }, { user });
    },
    check: ({ full_name }) => ({ full_name: !full_name.trim() && "Required" }),
    onRemove({ eventId }, { user }) {
      if (!may(world, user, "event.manage", eventId)) throw new Refusal(403, "An owner or admin removes volunteers");
    },
  });
}
