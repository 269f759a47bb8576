import { MINUTE } from "../clock.ts";
import { table } from "../table.ts";
import { toIso } from "../times.ts";
import type { World } from "../world.ts";

export interface GateMovement {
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
  /** They scanned through a link. */
  isByLink: boolean;
  overrideReason: string | null;
}

type Sketch = [pass: number, direction: "in" | "out", zone?: number, refusal?: string, reason?: string];

/** The crew and most stewards of the winter night are on site; one was refused backstage, and another let in. */
function seedMovements({ startedAt }: World): GateMovement[] {
  const scans: Sketch[] = [
    ...[1, 2, 3, 31, 32, 33, 34, 35, 36, 51].map((pass): Sketch => [pass, "in"]),
    [1, "in", 1011],
    [2, "in", 1011],
    [33, "in", 1011, "wrong_zone"],
    [34, "in", 1011, "wrong_zone", "Brings water to the stage"],
    [36, "out"],
  ];
  return scans.map(([pass, direction, zone, refusal, reason = null], index) => ({
    id: String(index + 1),
    passId: String(pass),
    eventId: "101",
    zoneId: zone ? String(zone) : null,
    direction,
    result: refusal ? (reason ? "overridden" : "refused") : "allowed",
    refusals: refusal ? [refusal] : [],
    at: toIso(startedAt.getTime() - (scans.length - index) * 4 * MINUTE),
    by: zone ? "Callum Reid" : "Main entrance",
    isByLink: !zone,
    overrideReason: reason,
  }));
}

/** Each scan of a pass at a staff gate. */
export const gateMovements = table<GateMovement>(seedMovements);
