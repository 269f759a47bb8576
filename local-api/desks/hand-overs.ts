import { table } from "../table.ts";

export interface HandOverRow {
  id: string;
  passId: string;
  at: string;
  by: string;
  /** Null when the holder came themselves. */
  collectedBy: string | null;
  /** Why it was done although something spoke against it. */
  overrideReason: string | null;
  undone?: { at: string; by: string; reason: string | null };
}

/** Each time that a pass was handed over. The pass itself says since when it is out. */
export const handOvers = table<HandOverRow>();
