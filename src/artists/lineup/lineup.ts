import { apiClient } from "@/kernel/api/api-client";
import { dictionary, flag, id, list, moment, number, optional, readAnswer, record, text } from "@/kernel/api/record";
import type { Infer } from "@/kernel/api/record";
import { listQuery, recordQuery } from "@/kernel/cache/queries";
import { queryClient } from "@/kernel/cache/query-client";

export const lineupPath = (eventId: string) => `event/${eventId}/lineup`;

const LineupSet = record({
  /** On the event's own clock: "2027-06-12T21:30:00". */
  startsAt: moment,
  stageName: text,
  title: text,
});
export type LineupSet = Infer<typeof LineupSet>;

/** An act or a session, as the team has it for the public line-up. */
export const LineupEntry = record({
  /** Its kind and id, as "talent_booking:12". */
  key: id,
  /** "session", or else a performer. */
  subjectKind: text,
  subjectId: id,
  name: text,
  imageUrl: text,
  isPublic: flag,
  isHeadline: flag,
  sets: list(LineupSet),
  announceAt: optional(moment),
  bio: text,
  /** Addresses by the kind of page. */
  links: dictionary(text),
  bioDraft: text,
  /** "queued", "ready", or another word for none. */
  bioDraftStatus: text,
  /** 0 until something was decided about it. */
  version: number,
});
export type LineupEntry = Infer<typeof LineupEntry>;

export const LineupPublication = record({
  id,
  /** "withdrawn", or else a publication. */
  action: text,
  publishedAt: moment,
  publishedBy: text,
  /** "orin" when Orin did it. */
  source: text,
  performerCount: number,
  setCount: number,
  /** By the kind of change. */
  counts: dictionary(number),
});
export type LineupPublication = Infer<typeof LineupPublication>;

export const LineupOverview = record({ entries: list(LineupEntry), lastPublication: optional(LineupPublication) });
export type LineupOverview = Infer<typeof LineupOverview>;

const SetChanges = {
  setTimeChangeCount: number,
  setsMoved: list(record({ title: text, from: LineupSet, to: LineupSet })),
  setsAdded: list(LineupSet),
  setsRemoved: list(LineupSet),
};

/** What a publish has changed for those who knew the line-up before. */
export const PublishChanges = record({ isFirstPublish: flag, ...SetChanges });
export type PublishChanges = Infer<typeof PublishChanges>;

const EntryChange = record({
  key: id,
  name: text,
  /** "shown", "hidden" or "changed". */
  change: text,
  /** What is changed of it: "bio", "links", "sets" and so on. */
  parts: list(text),
  announceAt: optional(moment),
  /** What was published of that. */
  wasAnnouncedAt: optional(moment),
});
export type EntryChange = Infer<typeof EntryChange>;

/** What a publish would do now. */
export const LineupReview = record({
  latestSequence: number,
  fingerprint: text,
  isLive: flag,
  performerCount: number,
  setCount: number,
  changes: record({ hasChanges: flag, entries: list(EntryChange), ...SetChanges }),
});
export type LineupReview = Infer<typeof LineupReview>;

const follows = ["lineup_entry", "lineup_publication", "talent_booking", "programming_item", "session", "stage"];

export const lineupQuery = (eventId: string) => ({
  ...recordQuery({ path: lineupPath(eventId), of: LineupOverview }),
  meta: { follows },
});

export const prefetchLineup = (eventId: string) => queryClient.prefetchQuery(lineupQuery(eventId));

const reviewPath = (eventId: string) => `${lineupPath(eventId)}/review`;

/** What waits to be published, as it changes. */
export const pendingQuery = (eventId: string) => ({
  ...recordQuery({ path: reviewPath(eventId), of: LineupReview }),
  meta: { follows },
});

export const readReview = async (eventId: string) => readAnswer(LineupReview, await apiClient.get(reviewPath(eventId)));

/**
 * What somebody is about to publish. It stands still while they read it: what colleagues change meanwhile is found by the
 * publish itself, which is then refused. Its key is one that no refresh finds.
 */
export const reviewQuery = (eventId: string) => ({
  queryKey: [`reviewed-lineup-${eventId}`],
  queryFn: () => readReview(eventId),
  gcTime: 0,
  staleTime: Infinity,
  refetchOnWindowFocus: false,
  refetchOnReconnect: false,
});

export const publicationsQuery = (eventId: string) =>
  listQuery({ path: `${lineupPath(eventId)}/publications`, of: LineupPublication });

export const isLive = ({ lastPublication }: LineupOverview): boolean =>
  !!lastPublication && lastPublication.action !== "withdrawn";

/** What a publish would take along beside this entry. */
export const otherChanges = ({ changes }: LineupReview, key: string): EntryChange[] =>
  changes.entries.filter((change) => change.key !== key);

export const LINK_KINDS = [
  "website",
  "spotify",
  "instagram",
  "soundcloud",
  "apple_music",
  "bandcamp",
  "youtube",
  "tiktok",
  "facebook",
  "x",
] as const;
