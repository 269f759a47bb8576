// The public line-up: a working copy that the team changes, and what it has published of it.
import { createHash } from "node:crypto";
import { DAY } from "../clock.ts";
import { clockAt, seededHour } from "../events/event-rules.ts";
import { fromApiTime, toApiTime } from "../times.ts";
import { noText, workspaceTable } from "../workspace/collection.ts";
import type { EventRow, World } from "../world.ts";
import { artists } from "./artists.ts";
import { isPerformed, movesWithEvent, programmingItems } from "./programme.ts";
import { ACTS, festivalPlaceOf, SEEDED_STAGES, setsOf } from "./seed-line-up.ts";
import { sessions } from "./sessions.ts";
import { stages } from "./stages.ts";

export const lineupEntryFields = {
  /** "talent_booking" or "session". */
  subject_kind: "talent_booking",
  subject_id: 0,
  is_public: false,
  is_headline: false,
  /** A moment, as the API writes it. */
  announce_at: noText,
  bio: noText,
  /** Addresses by their kind, such as "website" and "spotify". */
  links: {} as Record<string, string>,
  bio_draft: noText,
  /** "none", "queued" or "ready". */
  bio_draft_status: "none",
};

const tenOClock = (world: World, days: number) => toApiTime(seededHour(world, "101", 10, days));

/** What the team has decided about an act or a session; one without a row is hidden. */
export const lineupEntries = workspaceTable(lineupEntryFields, (world) =>
  ACTS.filter(({ id, eventId }) => eventId === "108" || (eventId === "101" && id !== "6")).map(({ id, eventId }) => ({
    id,
    eventId,
    subject_id: Number(id),
    is_public: id !== "5",
    is_headline: id === "1" || festivalPlaceOf(id) === 4,
    ...(id === "1" && {
      bio: "Heavy strings and quiet words from the harbour.",
      links: { website: "https://orchid-and-iron.example" },
    }),
    ...(id === "4" && { announce_at: tenOClock(world, -2) }),
    ...(id === "5" && {
      bio_draft: "Five friends, two fiddles and one very old accordion.",
      bio_draft_status: "ready",
    }),
  })),
);

interface LineupSet {
  id: string;
  /** By the clock on the wall there: "2027-06-12T21:30:00". */
  starts_at: string | null;
  ends_at: string | null;
  stage_name: string;
  /** A talk's own name. */
  talk?: string;
}

/** An entry as it is published. */
interface PublicEntry {
  key: string;
  name: string;
  bio: string | null;
  links: Record<string, string>;
  is_headline: boolean;
  announce_at: string | null;
  sets: LineupSet[];
}

export const lineupPublications = workspaceTable(
  {
    /** "published" or "withdrawn". */
    action: "published",
    published_at: "",
    published_by: noText,
    source: "team",
    performer_count: 0,
    set_count: 0,
    /** The changes, by their kind. */
    counts: {} as Record<string, number>,
    entries: [] as PublicEntry[],
  },
  (world) =>
    ["101", "108"].map((eventId) => {
      // Not from the tables, which may have been changed by the time that this is asked for.
      const setsFor = setsIn(setsOf(world), SEEDED_STAGES);
      const entries = lineupEntries(world)
        .all((row) => row.eventId === eventId && row.is_public)
        .map((row) => publish(row, ACTS.find(({ id }) => id === row.id)!.display_name, setsFor(row.subject_id)));
      return {
        id: eventId,
        eventId,
        published_at: toApiTime(+world.startedAt - 3 * DAY),
        published_by: "Mara Lindqvist",
        ...countsOf(entries),
        counts: { shown: entries.length },
        entries,
      };
    }),
);

type Decided = Omit<typeof lineupEntryFields, "subject_id"> & { subject_id: number };
type Played = Pick<ReturnType<typeof setsOf>[number], "id" | "start_at" | "participants"> & {
  end_at: string | null;
  venue_id: number | null;
  venue_label?: string | null;
  kind?: string;
  title?: string | null;
};

const publish = (row: Decided, name: string, sets: LineupSet[]): PublicEntry => ({
  key: `${row.subject_kind}:${row.subject_id}`,
  name,
  bio: row.bio,
  links: row.links,
  is_headline: row.is_headline,
  announce_at: row.announce_at,
  sets,
});

const asWritten = (time: string | null) => time && time.replace(" ", "T");

const setsIn = (items: Played[], onStages: { id: string; name: string }[]) => (actId: number) =>
  items
    .filter(({ participants }) => participants.some(({ talent_booking_id: id }) => id === actId))
    .toSorted((one, other) => one.start_at.localeCompare(other.start_at))
    .map(({ id, start_at, end_at, venue_id, venue_label, kind, title }) => ({
      id,
      starts_at: asWritten(start_at),
      ends_at: asWritten(end_at),
      stage_name: onStages.find((stage) => stage.id === String(venue_id))?.name ?? venue_label ?? "",
      ...(kind !== "stage_performance" && title && { talk: title }),
    }));

// The public reads the event's new day at once, so it mustn't read the old one beside each set.
movesWithEvent("lineup_publication", lineupPublications, ({ entries }, moved) => {
  const written = (time: string | null) => time && asWritten(moved(time));
  const movedSet = (set: LineupSet) => ({
    ...set,
    starts_at: written(set.starts_at),
    ends_at: written(set.ends_at),
  });
  return { entries: entries.map((entry) => ({ ...entry, sets: entry.sets.map(movedSet) })) };
});

/** Every act and session that could be public, with what the team has decided about it. */
export function workingLineup(world: World, event: EventRow) {
  const isHere = ({ eventId }: { eventId: string }) => eventId === event.id;
  const decided = new Map(
    lineupEntries(world)
      .all(isHere)
      .map((row) => [`${row.subject_kind}:${row.subject_id}`, row]),
  );
  const setsFor = setsIn(
    programmingItems(world).all((item) => isHere(item) && isPerformed(item)),
    stages(world).all(isHere),
  );
  const atVenue = (moment: string | null) => moment && asWritten(clockAt(event, new Date(fromApiTime(moment))));
  const subjects = [
    ...artists(world)
      .all(isHere)
      .map(({ id, display_name: name }) => ({ kind: "talent_booking", id, name, sets: setsFor(Number(id)) })),
    ...sessions(world)
      .all((session) => isHere(session) && session.status !== "cancelled")
      .map(({ id, title: name, starts_at, ends_at, room, programming_item_id }) => ({
        kind: "session",
        id,
        name,
        sets: [
          {
            // A talk of the programme is the same one in its speaker's line.
            id: programming_item_id ? String(programming_item_id) : `session-${id}`,
            starts_at: atVenue(starts_at),
            ends_at: atVenue(ends_at),
            stage_name: room ?? "",
          },
        ],
      })),
  ];
  const last = publicationsOf(world, event.id).findLast(({ action }) => action === "published");
  const published = announcedBy(world.now(), last?.entries ?? []).flatMap((entry) => entry.sets);
  return subjects.map(({ kind: subject_kind, id, name, sets }) => {
    // A talk that is public stays so when somebody else gives it.
    const is_public = sets.some((set: LineupSet) => set.talk && published.some((one) => one.id === set.id));
    const fresh = { ...lineupEntryFields, subject_kind, subject_id: Number(id), is_public, version: 0 };
    const row = decided.get(`${subject_kind}:${id}`) ?? fresh;
    return { row, name, sets, entry: publish(row, name, sets) };
  });
}

/** What a publish would make public. */
export const draftOf = (world: World, event: EventRow): PublicEntry[] =>
  workingLineup(world, event).flatMap(({ row, entry }) => (row.is_public ? [entry] : []));

export const publicationsOf = (world: World, eventId: string) =>
  lineupPublications(world).all((row) => row.eventId === eventId);

/** The published copy; null while nothing is public. */
export function publishedEntries(world: World, eventId: string): PublicEntry[] | null {
  const last = publicationsOf(world, eventId).at(-1);
  return last?.action === "published" ? last.entries : null;
}

/** Nobody outside the team hears of an act before its announcement. */
export const announcedBy = (now: Date, entries: PublicEntry[]): PublicEntry[] =>
  entries.filter(({ announce_at: at }) => !at || fromApiTime(at) <= +now);

export const isPerformer = ({ key }: PublicEntry): boolean => !key.startsWith("session:");

/** The sets of these entries in their order, each named after its talk and those of them who are on, or its session. */
export function setsWithNames(entries: PublicEntry[]) {
  const sets = new Map<string, LineupSet & { title: string }>();
  // The sessions come last.
  for (const entry of entries)
    for (const set of entry.sets) {
      const known = sets.get(set.id);
      if (known?.talk && !isPerformer(entry)) continue;
      const ownTitle = set.talk ? `${set.talk} · ${entry.name}` : entry.name;
      const title = known && isPerformer(entry) ? `${known.title} & ${entry.name}` : ownTitle;
      sets.set(set.id, { ...(known ?? set), title });
    }
  return [...sets.values()].toSorted((one, other) => (one.starts_at ?? "").localeCompare(other.starts_at ?? ""));
}

export const countsOf = (entries: PublicEntry[]) => ({
  performer_count: entries.filter(isPerformer).length,
  set_count: setsWithNames(entries).length,
});

/** What people who knew the sets of `before` should hear. A set that others play now is another one. */
export function setChanges(before: PublicEntry[], after: PublicEntry[]) {
  const playersOf = (entries: PublicEntry[], { id }: LineupSet) =>
    entries.filter(({ sets }) => sets.some((set) => set.id === id)).map(({ key }) => key);
  const isKept = (set: LineupSet) => playersOf(before, set).some((key) => playersOf(after, set).includes(key));
  const [old, now] = [setsWithNames(before), setsWithNames(after)];
  const pairs = now.flatMap((to) =>
    old.filter(({ id }) => id === to.id).map((from) => ({ title: to.title, from, to })),
  );
  const isRetimed = ({ from, to }: (typeof pairs)[number]) => from.starts_at !== to.starts_at;
  const withoutSet = before.filter(({ key, sets }) => !sets.length && !after.some((entry) => entry.key === key));
  return {
    set_time_change_count: pairs.filter(isRetimed).length,
    sets_moved: pairs.filter(
      (pair) => isKept(pair.to) && (isRetimed(pair) || pair.from.stage_name !== pair.to.stage_name),
    ),
    sets_added: now.filter((set) => !isKept(set)),
    sets_removed: [
      ...old.filter((set) => !isKept(set)),
      ...withoutSet.map(({ key: id, name: title }) => ({ id, title, starts_at: null, ends_at: null, stage_name: "" })),
    ],
  };
}

const PARTS = ["name", "bio", "links", "is_headline", "announce_at", "sets"] as const;

/** Each act and session that a publish would show, hide or change. */
export function entryChanges(before: PublicEntry[], after: PublicEntry[]) {
  const find = (entries: PublicEntry[], key: string) => entries.find((entry) => entry.key === key);
  const changed = after.flatMap((entry) => {
    const old = find(before, entry.key);
    const parts = old ? PARTS.filter((part) => JSON.stringify(old[part]) !== JSON.stringify(entry[part])) : [];
    if (old && !parts.length) return [];
    const { key, name, announce_at } = entry;
    return [{ key, name, change: old ? "changed" : "shown", parts, announce_at, was_announced_at: old?.announce_at }];
  });
  const hidden = before
    .filter(({ key }) => !find(after, key))
    .map(({ key, name, announce_at }) => ({
      key,
      name,
      change: "hidden",
      parts: [],
      announce_at: null,
      was_announced_at: announce_at,
    }));
  return [...changed, ...hidden];
}

export const fingerprintOf = (entries: PublicEntry[]): string =>
  createHash("sha256").update(JSON.stringify(entries)).digest("hex").slice(0, 32);
