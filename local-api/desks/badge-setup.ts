import { customFields } from "../events/settings/custom-fields.ts";
import { table } from "../table.ts";
import type { EventRow, World } from "../world.ts";

/** How the registration desk works at an event. */
export const usualSetup = {
  /** "a6" or "cr80". */
  badge_size: "a6",
  /** The checkout question whose answer stands on the badge. */
  question_id: null as number | null,
  print_on_check_in: true,
  /** At a kiosk. */
  email_lookup: true,
  version: 1,
};
/** By event. */
export const setups = table<typeof usualSetup & { id: string }>();

export const setupOf = (world: World, { id }: EventRow) => setups(world).find(id) ?? { ...usualSetup, id };

export const questionsOf = (world: World, { id }: EventRow) =>
  customFields(world)
    .all(({ eventId, enabled }) => eventId === id && enabled)
    .map((field) => ({ id: Number(field.id), label: field.label }));

export const questionOnBadge = (world: World, event: EventRow) =>
  questionsOf(world, event).find(({ id }) => id === setupOf(world, event).question_id)?.label;
