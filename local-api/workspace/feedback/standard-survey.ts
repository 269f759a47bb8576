import texts from "../../../locales/en-GB/eventFeedback.json";
import { artists } from "../../artists/artists.ts";
import { stages } from "../../artists/stages.ts";
import { DAY, HOUR } from "../../clock.ts";
import { isLive, namesOn, venueTimeOf } from "../../sales/figures.ts";
import { salesOf } from "../../sales/ledger.ts";
import type { Person } from "../../sales/records.ts";
import { isTrading, traders } from "../../site/traders.ts";
import { endOf } from "../../events/event-rules.ts";
import type { EventRow, World } from "../../world.ts";
import type { WorkspaceRow } from "../collection.ts";

interface Choice {
  key: string;
  /** Null for a standard option, which has its wording from the catalogue. */
  label: string | null;
}

export interface Question {
  key: string;
  /** Null for one that the organiser wrote. */
  standard: string | null;
  type: string;
  label: string | null;
  /** The choices of a "choice". */
  options: Choice[];
  /** What a "rating_each" rates one by one. */
  items: { key: string; label: string }[];
}

export type Audience = "attended" | "missed";

/** What guests can rate, by kind. */
export function rateableOf(world: World, eventId: string): Record<string, { key: string; label: string }[]> {
  const named = (kind: string, rows: WorkspaceRow[], nameOf: (row: never) => string) =>
    rows
      .filter((row) => row.eventId === eventId)
      .map((row) => ({ key: `${kind}_${row.id}`, label: nameOf(row as never) }));
  return {
    stages: named("stage", stages(world).all(), ({ name }: { name: string }) => name),
    artists: named("artist", artists(world).all(), (act: { display_name: string }) => act.display_name),
    stands: named("stand", traders(world).all(isTrading), (trader: { business_name: string }) => trader.business_name),
  };
}

export function standardQuestions(world: World, eventId: string, audience: Audience): Question[] {
  const ask = (standard: string, type: string, more: Partial<Question> = {}): Question => ({
    key: standard,
    standard,
    type,
    label: null,
    options: [],
    items: [],
    ...more,
  });
  if (audience === "missed") {
    const options = Object.keys(texts.standardOptions.why_missed).map((key) => ({ key, label: null }));
    return [ask("why_missed", "choice", { options }), ask("improve", "text")];
  }
  const rated = Object.entries(rateableOf(world, eventId)).filter(
    ([kind, items]) => items.length > Number(kind === "stages"),
  );
  return [
    ask("overall", "rating"),
    ask("recommend", "nps"),
    ...rated.map(([kind, items]) => ask(kind, "rating_each", { items })),
    ask("keep", "text"),
    ask("improve", "text"),
  ];
}

type Wordings = Partial<Record<string, string>>;

export const wordingOf = ({ displayName }: EventRow, { label, standard }: Question): string =>
  label ||
  ((texts.standardQuestions as Wordings)[standard ?? "custom"] ?? "").replace(
    "{{event}}",
    displayName || texts.thisEvent,
  );

export const optionWordingOf = ({ standard }: Question, { key, label }: Choice): string =>
  label || ((texts.standardOptions as Partial<Record<string, Wordings>>)[standard ?? "custom"]?.[key] ?? key);

/**
 * Each person once: those who were checked in at the door, or who have a ticket and weren't. Where nobody was, it isn't
 * known who came.
 */
export function recipientsOf(world: World, eventId: string, audience: Audience): Person[] {
  const holders = new Map<string, Person>();
  const came = new Set<string>();
  for (const { tickets } of salesOf(world, eventId).orders)
    for (const ticket of tickets.filter(isLive))
      for (const person of namesOn(ticket)) {
        holders.set(person.email, person);
        if (ticket.checkIn) came.add(person.email);
      }
  if (!came.size) return [];
  return [...holders.values()].filter(({ email }) => came.has(email) === (audience === "attended"));
}

/** The morning after the event ends; tomorrow's where that has passed. */
export function usualSendTime(event: EventRow, now = 0): string {
  // Whoever dances until six gets it that same morning.
  const lastNight = Math.max(endOf(event) - 6 * HOUR - 1, now);
  return `${venueTimeOf(event, lastNight + DAY).slice(0, 10)} 10:00`;
}
