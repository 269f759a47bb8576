/*
 * Turns loose data into the studio's state and combines two such states into one. Server answers
 * go through normaliseStudio, the assistant's run log through topicsFromRunLog, and both yield
 * topics of the same shape. mergeStudios then decides what survives when an answer meets what is
 * already held, with versions, artwork ids and the time of the last restart as its measures.
 * Everything here is pure: the inputs are left unchanged.
 */
import { readList, readRecord, unwrapData } from "@/kernel/api/loose-values";
import type { AgentLogEntry } from "../conversation/log-entry";
import { sanitiseArtworkElement, type ArtworkElement } from "./artwork";

/** Each topic, with the other words under which the assistant may remember it. */
const TOPIC_WORDS = {
  identity: ["about", "brand", "story", "mission"],
  audience: ["customers", "crowd", "community"],
  events: ["event", "programme", "venues"],
  voice: ["tone", "personality"],
  look: ["visual", "style", "colours", "colors"],
  goals: ["goal", "ambitions", "plans"],
};
export type TopicKey = keyof typeof TOPIC_WORDS;
/**
 * Object.keys is typed as string[], hence the cast.
 */
export const TOPIC_KEYS = Object.keys(TOPIC_WORDS) as TopicKey[];

const SUMMARY_LENGTH = 280;

export interface StudioTopic {
  key: TopicKey;
  /**
   * The remembered wording, trimmed and in lower case, which may differ from the key it was filed
   * under.
   */
  topic: string;
  summary: string;
  version: number;
}

export interface StudioArtwork {
  id: number;
  version: number;
  status: "composing" | "ready" | "failed";
  title: string;
  description: string;
  elements: ArtworkElement[];
  completedAt: string | null;
}

export interface OnboardingStudio {
  brandId: string;
  topics: StudioTopic[];
  canPaint: boolean;
  dailyLimitReached: boolean;
  /**
   * Compared as text when merging, so its format has to sort by time.
   */
  restartedAt: string | null;
  artwork: StudioArtwork | null;
}

const textOf = (value: unknown): string => (typeof value === "string" ? value : "");
/**
 * Number.isFinite doesn't convert, so the string "3" becomes 0, as do NaN and undefined.
 */
const numberOf = (value: unknown): number => (Number.isFinite(value) ? Number(value) : 0);

const topicOf = (key: TopicKey, topic: unknown, summary: string, version: unknown): StudioTopic => ({
  key,
  topic: textOf(topic).trim().toLowerCase(),
  summary: summary.trim().slice(0, SUMMARY_LENGTH),
  version: numberOf(version),
});

/** The last word decides: "brand voice" is about the voice. */
function topicKeyOf(topic: string): TopicKey | undefined {
  // "Brand voice" gives "brand" and "voice", which match identity and voice, and the last is
  // taken. Empty pieces from the split match nothing.
  const words = topic.toLowerCase().split(/[^a-z]+/);
  return words.flatMap((word) => TOPIC_KEYS.filter((key) => key === word || TOPIC_WORDS[key].includes(word))).at(-1);
}

/** One topic a key: that of the highest version, and of equals the last. */
export const newestTopics = (topics: StudioTopic[]): StudioTopic[] => [
  ...new Map(topics.toSorted((one, other) => one.version - other.version).map((each) => [each.key, each])).values(),
];

function artworkOf(given: unknown): StudioArtwork | null {
  const { id, version, status, title, description, elements, completed_at } = readRecord(given);
  // An unknown status counts as no artwork at all, so the rest of the code has three cases to
  // handle.
  if (status !== "composing" && status !== "ready" && status !== "failed") return null;
  return {
    id: numberOf(id),
    version: numberOf(version),
    status,
    title: textOf(title).slice(0, 80),
    description: textOf(description).slice(0, 400),
    elements: readList(elements).flatMap((element) => sanitiseArtworkElement(element) ?? []),
    completedAt: textOf(completed_at) || null,
  };
}

/** What is malformed is left out. */
export function normaliseStudio(answer: unknown, brandId: string): OnboardingStudio {
  const raw = readRecord(unwrapData(answer));
  const topics = readList(raw.topics).flatMap((given) => {
    const { key, topic, summary, version } = readRecord(given);
    // The server's key must match exactly; the other words for a topic count only in the run log.
    const known = TOPIC_KEYS.find((each) => each === key);
    return known && typeof summary === "string" ? topicOf(known, topic, summary, version) : [];
  });
  return {
    brandId,
    topics,
    canPaint: raw.can_paint === true,
    dailyLimitReached: raw.daily_limit_reached === true,
    restartedAt: textOf(raw.restarted_at) || null,
    artwork: artworkOf(raw.artwork),
  };
}

/**
 * The order of the checks matters: first a stale answer is turned away, then a finished or drawn
 * one is accepted, and what is left borrows the old picture.
 */
function mergeArtworks(under: StudioArtwork | null, over: StudioArtwork | null): StudioArtwork | null {
  if (!under || !over) return over ?? under;
  // With artwork 1 held at version 2, "composing" for artwork 1 at version 2 or lower is old news.
  // A higher version is a new painting and passes.
  if (over.status === "composing" && under.id === over.id && under.version >= over.version) return under;
  // A failed artwork without elements falls through, so the earlier picture stays under the status
  // "failed".
  if (over.status === "ready" || over.elements.length) return over;
  // The picture before stays up until the next one is there.
  return { ...under, id: over.id, version: over.version, status: over.status };
}

/** `over` wins, but nothing that is understood or painted goes missing, unless the onboarding was started again. */
export function mergeStudios(under: OnboardingStudio, over: OnboardingStudio): OnboardingStudio {
  // Different restart times mean different onboardings, so the later state is taken whole; merging
  // would bring back topics that were cleared. Null counts as "", so any restart beats none.
  if (under.restartedAt !== over.restartedAt)
    return (under.restartedAt ?? "") > (over.restartedAt ?? "") ? under : over;
  // `over` goes second because of equal versions the last is kept.
  const topics = newestTopics([...under.topics, ...over.topics]);
  return { ...over, topics, artwork: mergeArtworks(under.artwork, over.artwork) };
}

/** What the assistant has remembered of the brand in a conversation. */
export function topicsFromRunLog(log: AgentLogEntry[], brandId: string | null): StudioTopic[] {
  const topics = log.flatMap((entry) => {
    if (entry.kind !== "tool" || entry.toolName !== "remember_memory" || entry.status !== "ok") return [];
    const { brand_id, scope, topic, content, version } = entry.data ?? {};
    // A null brandId matches nothing, since String never returns null. A version is required here,
    // because it decides which memory of a topic is the newest.
    if (String(brand_id) !== brandId || scope !== "brand" || !Number.isFinite(version)) return [];
    const key = topicKeyOf(textOf(topic));
    return key && typeof content === "string" ? topicOf(key, topic, content, version) : [];
  });
  return newestTopics(topics);
}
