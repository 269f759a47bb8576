import { table } from "../table.ts";

/** Each scan of a pass at a staff gate. */
export const gateMovements = table<{
  id: string;
  passId: string;
  eventId: string;
  /** Null for the site's entrance. */
  zoneId: string | null;
  direction: "in" | "out";
  result: "allowed" | "refused" | "overridden";
  refusals: string[];
  at: string;
  /** Whoever scanned, or the name of their link. */
  by: string;
  overrideReason: string | null;
}>();
