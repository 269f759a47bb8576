// What the assistant would put on a register of risks, from the event's own facts.
import { DAY } from "../clock.ts";
import { groupBy } from "../rows.ts";
import { fromApiTime } from "../times.ts";
import { verticalsOf } from "../workspace/overview.ts";
import type { EventRow, World } from "../world.ts";
import { incidents } from "./incidents.ts";

/**
 * `applies` in `draftRisks` is a Record over this type, so a reason added here doesn't compile
 * until it has a condition there.
 */
type Reason =
  | "every_event"
  | "conference"
  | "large_crowd"
  | "late_finish"
  | "multi_day"
  | "music_or_festival"
  | "outdoor";

export interface DraftedRisk {
  title: string;
  category: string;
  likelihood: number;
  impact: number;
  mitigations: string[];
}

/**
 * Pairs rather than a lookup by reason, since one reason may bring several drafts, as
 * "every_event" does. A title also serves as identity: the draft route drops those already on the
 * event's register, so a reworded title is offered again beside the old one.
 */
const DRAFTS: [Reason, DraftedRisk][] = [
  [
    "every_event",
    {
      title: "Somebody needs urgent medical help",
      category: "medical",
      likelihood: 3,
      impact: 4,
      mitigations: ["Agree first aid cover with the provider", "Keep a route clear for ambulances"],
    },
  ],
  [
    "every_event",
    {
      title: "A fire breaks out on site",
      category: "fire",
      likelihood: 2,
      impact: 5,
      mitigations: ["Walk every fire exit before doors", "Brief stewards on the evacuation plan"],
    },
  ],
  [
    "large_crowd",
    {
      title: "Too many people press towards one entrance",
      category: "crowd",
      likelihood: 3,
      impact: 5,
      mitigations: ["Open a second entrance at the busiest time", "Count people in and out"],
    },
  ],
  [
    "late_finish",
    {
      title: "People can't get home after the last train",
      category: "welfare",
      likelihood: 3,
      impact: 3,
      mitigations: ["Publish the last trains and buses", "Book a taxi rank for the last hour"],
    },
  ],
  [
    "multi_day",
    {
      title: "Crew work too long without rest",
      category: "welfare",
      likelihood: 4,
      impact: 3,
      mitigations: ["Plan at least eleven hours between two shifts"],
    },
  ],
  [
    "music_or_festival",
    {
      title: "Sound levels harm people's hearing or bring complaints",
      category: "technical",
      likelihood: 3,
      impact: 2,
      mitigations: ["Measure at the desk and at the nearest home", "Offer free earplugs"],
    },
  ],
  [
    "outdoor",
    {
      title: "Strong wind makes structures unsafe",
      category: "weather",
      likelihood: 3,
      impact: 5,
      mitigations: ["Agree wind limits with the builders", "Name who decides to clear the stage"],
    },
  ],
  [
    "conference",
    {
      title: "A main speaker can't come",
      category: "other",
      likelihood: 2,
      impact: 3,
      mitigations: ["Ask one speaker to stand by with a talk"],
    },
  ],
];

/** How many incidents of each category the brand's earlier events had. */
function pastIncidents(world: World, { ownerId, startDate }: EventRow): Map<string | null, number> {
  // Dates compare as text, and a missing one sorts before the rest. If this event has no start
  // date, nothing counts as earlier. The event itself never does, as its date isn't below itself.
  const isEarlier = (id: string) => {
    const event = world.events.find(id);
    return event?.ownerId === ownerId && (event.startDate ?? "") < (startDate ?? "");
  };
  const found = groupBy(
    incidents(world).all(({ eventId }) => isEarlier(eventId)),
    ({ category }) => category,
  );
  // Incidents without a category are counted under null, which no draft carries, so they bring
  // nothing in.
  return new Map([...found].map(([category, { length }]) => [category, length]));
}

export function draftRisks(world: World, event: EventRow, setting: string, capacity: number | null) {
  const past = pastIncidents(world, event);
  const verticals = verticalsOf(event);
  const [start, end] = [event.startDate, event.endDate].map((time) => fromApiTime(time ?? ""));
  // The edges matter here. A finish at 23:00 or 06:59 is late, at 22:59 or 07:00 it isn't. Exactly
  // 24 hours isn't multi-day yet, and Friday 18:00 to Saturday 17:00 is only 23. An unknown
  // capacity counts as 0, so it never makes a large crowd.
  const applies: Record<Reason, boolean> = {
    every_event: true,
    conference: verticals.includes("conference"),
    large_crowd: (capacity ?? 0) >= 1000,
    late_finish: /^(23|0[0-6]):/.test(event.endDate?.slice(11) ?? ""),
    multi_day: end! - start! > DAY,
    music_or_festival: verticals.some((type) => /music|festival/.test(type)),
    outdoor: setting === "outdoor" || setting === "mixed",
  };
  // A draft gets in by its reason, by its category's past, or by both, so `reasons` is never
  // empty. An indoor event whose brand had two weather incidents earlier still gets the wind
  // draft, with only "past_incidents" and a count of 2. One past welfare incident brings both
  // welfare drafts.
  return DRAFTS.filter(([reason, { category }]) => applies[reason] || past.has(category)).map(([reason, risk]) => ({
    ...risk,
    reasons: [
      ...(applies[reason] ? [{ code: reason, count: null }] : []),
      ...(past.has(risk.category) ? [{ code: "past_incidents", count: past.get(risk.category) }] : []),
    ],
  }));
}
