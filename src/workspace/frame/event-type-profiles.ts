import { EVERYDAY_SECTIONS, SECTION_GROUPS } from "../section-groups";
import type { SectionKey } from "../sections";

/** What a kind of event brings to its workspace. */
export interface EventTypeProfile {
  slug: string;
  /** Who appears there, as `eventOps:participants` names them. */
  primaryParticipant: string;
  /** What they do there, as the schedule's `programmingKinds` name it, and in what kind of place. */
  programmingEntity: string;
  venueEntity: string;
  /** The others can still be found and added. */
  tabsToShow: SectionKey[];
  /** Texts of `eventOps` in place of the sections' usual names. */
  tabLabels: Partial<Record<SectionKey, string>>;
  features: Record<string, boolean>;
}

const FOR_SOME: SectionKey[] = ["cfp", "exhibitors", "networking"];

const DEFAULT_PROFILE: EventTypeProfile = {
  slug: "business_general",
  primaryParticipant: "artist",
  programmingEntity: "stage_performance",
  venueEntity: "stage",
  tabsToShow: [...EVERYDAY_SECTIONS, ...Object.values(SECTION_GROUPS).flat()].filter((key) => !FOR_SOME.includes(key)),
  tabLabels: {},
  features: {},
};

const profile = (own: Partial<EventTypeProfile>, more: SectionKey[] = []): EventTypeProfile => ({
  ...DEFAULT_PROFILE,
  ...own,
  tabsToShow: [...DEFAULT_PROFILE.tabsToShow, ...more],
});

const PROFILES = [
  profile({ slug: "music" }),
  profile(
    {
      slug: "conference",
      primaryParticipant: "speaker",
      programmingEntity: "session",
      venueEntity: "room",
      tabLabels: { artists: "participants.speaker" },
      features: { sessions: true },
    },
    ["cfp", "exhibitors", "networking"],
  ),
  profile(
    {
      slug: "convention",
      primaryParticipant: "guest",
      programmingEntity: "panel",
      venueEntity: "room",
      tabLabels: { artists: "participants.guest" },
      features: { sessions: true },
    },
    ["exhibitors", "networking"],
  ),
  profile(
    {
      slug: "film_festival",
      primaryParticipant: "filmmaker",
      programmingEntity: "screening",
      venueEntity: "screen",
      tabLabels: { artists: "participants.filmmaker" },
    },
    ["cfp"],
  ),
  profile({ slug: "food_drink", programmingEntity: "tasting_flight" }, ["exhibitors"]),
  profile({
    slug: "sports",
    primaryParticipant: "athlete",
    programmingEntity: "tournament_match",
    tabLabels: { artists: "participants.athlete" },
  }),
];

/** One profile for an event of several kinds. The first names things; the others add their sections and features. */
export function mergeEventTypeProfiles(profiles: EventTypeProfile[]): EventTypeProfile {
  const [primary = DEFAULT_PROFILE, ...others] = profiles;
  const features = others.flatMap((other) => Object.entries(other.features).filter(([, isOn]) => isOn));
  return {
    ...primary,
    tabsToShow: [...new Set([primary, ...others].flatMap(({ tabsToShow }) => tabsToShow))],
    tabLabels: Object.assign({}, ...profiles.map(({ tabLabels }) => tabLabels).toReversed()),
    features: { ...primary.features, ...Object.fromEntries(features) },
  };
}

/** The profile of an event of these kinds, the main one first. */
export const profileOf = (verticals: string[]): EventTypeProfile =>
  mergeEventTypeProfiles(verticals.flatMap((slug) => PROFILES.find((known) => known.slug === slug) ?? []));
