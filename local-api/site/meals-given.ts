import { HOUR, MINUTE } from "../clock.ts";
import type { HandOverRow } from "../desks/hand-overs.ts";
import { venueTimeOf } from "../sales/figures.ts";
import { table } from "../table.ts";
import { toIso } from "../times.ts";
import type { World } from "../world.ts";

export type MealGiven = Omit<HandOverRow, "collectedBy"> & {
  /** "YYYY-MM-DD", at the venue. */
  day: string;
  /** The charge to their team that counts it. */
  chargeId?: string;
};

/** Some have eaten by now, and one of them more than their pass allows. */
function seedMeals(world: World): MealGiven[] {
  const event = world.events.find("101")!;
  const [hours = 0, minutes = 0] = venueTimeOf(event, +world.startedAt).slice(11, 16).split(":").map(Number);
  // Just after midnight too, it is today that they have eaten.
  const at = +world.startedAt - Math.min(HOUR, hours * HOUR + minutes * MINUTE);
  return ["1", "2", "35", "36", "37", "37"].map((passId, index, all) => ({
    id: String(index + 1),
    passId,
    day: venueTimeOf(event, at).slice(0, 10),
    at: toIso(at),
    by: "Quay Room kitchen",
    overrideReason: all.indexOf(passId) < index ? "Works a double shift" : null,
  }));
}

/** Each meal that a desk has given to the holder of a pass. */
export const mealsGiven = table<MealGiven>(seedMeals);
