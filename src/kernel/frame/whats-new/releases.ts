interface ReleaseTexts {
  title: string;
  summary: string;
  body?: string;
  link?: { label: string; url: string };
}

/** A release note, as a document of the `whats-new` folder holds it. */
export interface WhatsNewEntry extends ReleaseTexts {
  /** The day from which everyone has the change. */
  availableDate: string;
  category?: "feature" | "improvement" | "fix";
  icon?: string;
  poster?: string;
  /** Listed only for users of this audience. */
  audience?: string;
  /** Not listed on partners' domains. */
  kestruneOnly?: boolean;
  translations?: Record<string, Partial<Omit<ReleaseTexts, "link">> & { link?: { label?: string } }>;
}

export interface Release extends WhatsNewEntry {
  /** The document's name, which starts with a date. */
  id: string;
  upcoming: boolean;
}

export interface ReleaseOptions {
  includeUpcoming: boolean;
  audiences: string[];
  isPartnerDomain: boolean;
  /** "2026-03-01" */
  today: string;
}

export type ReleaseOutline = Pick<WhatsNewEntry, "availableDate" | "audience" | "kestruneOnly">;

export type ListedRelease = ReleaseOutline & Pick<Release, "id" | "upcoming">;

export const byName = <Note>(documents: Record<string, Note>) => Object.fromEntries(Object.entries(documents).map(([path, note]) => [path.replace(/^.*\/|\.json$/g, ""), note]));

/** The releases that a user may read, the newest first. */
export function listReleases<Note extends ReleaseOutline>(notes: Record<string, Note>, { includeUpcoming, audiences, isPartnerDomain, today }: ReleaseOptions): (Note & ListedRelease)[] {
  return Object.entries(notes)
    .map(([id, note]) => ({ ...note, id, upcoming: note.availableDate > today }))
    .filter(({ upcoming, audience, kestruneOnly }) => (includeUpcoming || !upcoming) && (!audience || audiences.includes(audience)) && !(kestruneOnly && isPartnerDomain))
    .toSorted((one, other) => other.availableDate.localeCompare(one.availableDate) || other.id.localeCompare(one.id));
}

/** The same, in the user's language. */
export const listWhatsNewReleases = (entries: Record<string, WhatsNewEntry>, language: string, options: ReleaseOptions): Release[] =>
  listReleases(entries, options).map((release) => {
    const texts = release.translations?.[language];
    return { ...release, ...texts, link: release.link && { ...release.link, ...texts?.link } };
  });

/** The released entries that are newer than the last one seen. */
export function releasesAfter(releases: ListedRelease[], lastSeenId: string): ListedRelease[] {
  const released = releases.filter((release) => !release.upcoming);
  const seenAt = released.findIndex(({ id }) => id === lastSeenId);
  // The mark may name a note that is gone, or one of another user's audience.
  return seenAt >= 0 ? released.slice(0, seenAt) : released.filter(({ availableDate }) => availableDate > lastSeenId.slice(0, 10));
}

/** Upcoming releases together, then each month's. */
export function groupReleases(releases: Release[]): { month: string | null; releases: Release[] }[] {
  const groups = new Map<string | null, Release[]>();
  for (const release of releases) {
    const month = release.upcoming ? null : release.availableDate.slice(0, 7);
    groups.set(month, [...(groups.get(month) ?? []), release]);
  }
  return Array.from(groups, ([month, each]) => ({ month, releases: each }));
}
