// What is on the programme beside the sets on the stages, by the kind of event.
import { compareNames } from "@/kit/values/compare-names";
import { groupBy } from "@/kit/values/group-by";
import type { ProgrammingItemRecord } from "../programming-items";

/** They belong to any kind of event. */
const CEREMONIES = ["reception", "press_briefing", "awards_ceremony", "opening_ceremony", "closing_ceremony", "other"];

/** What each kind of event lists, as `schedule.programmingKinds` names it; the most usual first. */
const KINDS: Record<string, string[]> = {
  conference: ["session", "workshop", "lightning_talk", "panel", "demo", "masterclass"],
  convention: ["panel", "photo_op", "autograph_session", "meet_and_greet", "workshop", "demo", "session"],
  film_festival: ["screening", "masterclass", "panel", "judging_round", "meet_and_greet"],
  food_drink: ["tasting_flight", "paired_dinner", "demo", "masterclass", "judging_round"],
  sports: ["tournament_match", "judging_round", "meet_and_greet"],
};

export const kindsOf = (vertical: string): string[] => [
  ...(KINDS[vertical] ?? new Set(Object.values(KINDS).flat())),
  ...CEREMONIES,
];

/** The kinds of event that have a list of their own, and whether the sets on stages come before them. */
export function scheduleSections(verticals: readonly string[]) {
  const lists = verticals.filter((slug) => slug !== "music" && slug !== "business_general");
  return { lists, hasPerformances: verticals.includes("music") || !lists.length };
}

/** The list of what fits none of the event's kinds, such as a talk at a concert. */
export const OTHER = "other";

/** Each list's items. What fits several stands in the one that it was added to, else in the first. */
export function itemsByVertical(items: readonly ProgrammingItemRecord[], lists: readonly string[]) {
  const verticalOf = ({ vertical, kind }: ProgrammingItemRecord) =>
    lists.includes(vertical) ? vertical : lists.find((slug) => kindsOf(slug).includes(kind));
  return new Map(groupBy(items, (item) => verticalOf(item) ?? OTHER));
}

interface VenueGroup {
  venueLabel: string;
  items: ProgrammingItemRecord[];
}

const byStart = (one: ProgrammingItemRecord, other: ProgrammingItemRecord) => one.startAt.localeCompare(other.startAt);

/** By the venue's name; last what has none. */
export function groupItemsByVenue(items: readonly ProgrammingItemRecord[], fallbackLabel: string): VenueGroup[] {
  const named = groupBy(
    items.filter(({ venueLabel }) => venueLabel),
    ({ venueLabel }) => venueLabel,
  ).toSorted(([one], [other]) => compareNames(one, other));
  const others = items.filter(({ venueLabel }) => !venueLabel);
  return [...named, ...(others.length ? [[fallbackLabel, others] as const] : [])].map(([venueLabel, group]) => ({
    venueLabel,
    items: group.toSorted(byStart),
  }));
}
