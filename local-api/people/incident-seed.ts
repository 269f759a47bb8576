/*
 * Builds the incidents that a world starts with: five closed ones for event 108, spread over its
 * days, and one for event 101 that is still being responded to. The five come from short tuples
 * whose day and hour become times through seededDay, while the sixth is set an hour before the
 * world's start. Ids are fixed texts, so a sixth tuple would get the id "6", which is already
 * taken.
 */
import { HOUR } from "../clock.ts";
import { seededDay } from "../seed.ts";
import { toApiTime } from "../times.ts";
import type { Seed } from "../workspace/collection.ts";
import type { incidentFields } from "./incidents.ts";

type Sketch = [days: number, hour: number, summary: string, location: string, category: string, severity: string];

const FESTIVAL: Sketch[] = [
  [0, 14, "Guest fainted in the heat", "Lakeside, front left", "medical", "medium"],
  [0, 19, "Tent pegs loose along the main path", "Campsite B", "weather", "low"],
  [1, 16, "Two children looked for their parents", "Information point", "safeguarding", "high"],
  [1, 22, "Too many people at the barn's doors", "Hay Barn", "crowd", "high"],
  [2, 18, "Phone and purse stolen from a tent", "Campsite A", "security", "medium"],
];

/**
 * Matched to FESTIVAL by position, so both lists need the same length and order.
 */
const HANDLERS = ["Chioma Eze", "Alice Fenn", "Imogen Tate", "Gareth Pugh-Lowe", "Chioma Eze"];

/** Today's rehearsal has one that is still open. */
export const seedIncidents: Seed<typeof incidentFields & { reported_at: string | null }> = (world) => {
  // The hour may be a fraction: an incident at 14 is reported at 14.2, which is 12 minutes later.
  const at = (eventId: string, days: number, hour: number) => toApiTime(seededDay(world, eventId, days) + hour * HOUR);
  return [
    ...FESTIVAL.map(([days, hour, summary, location, category, severity], index) => ({
      id: String(index + 1),
      eventId: "108",
      summary,
      location,
      category,
      severity,
      status: "closed",
      assigned_to_name: HANDLERS[index],
      occurred_at: at("108", days, hour),
      reported_at: at("108", days, hour + 0.2),
      sensitive: category === "safeguarding",
    })),
    {
      id: "6",
      eventId: "101",
      summary: "A lighting bar has a loose clamp",
      location: "Main Hall",
      category: "technical",
      severity: "medium",
      status: "responding",
      assigned_to_name: "Stefan Gruber",
      occurred_at: toApiTime(world.startedAt.getTime() - HOUR),
      reported_at: toApiTime(world.startedAt.getTime() - HOUR),
    },
  ];
};
