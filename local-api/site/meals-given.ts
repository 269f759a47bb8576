import type { HandOverRow } from "../desks/hand-overs.ts";
import { table } from "../table.ts";

/** Each meal that a desk has given to the holder of a pass. */
export const mealsGiven = table<
  Omit<HandOverRow, "collectedBy"> & {
    /** "YYYY-MM-DD", at the venue. */
    day: string;
  }
>();
