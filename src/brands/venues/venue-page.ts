/*
 * Describes a venue's page and its sections, reads and writes them over the API, and has pure
 * helpers to sort, merge and reorder them. Writes to an existing section send the version they are
 * based on, and the sections that come back replace their older copies by id through
 * `withSections`. The order on the page comes from `sortOrder` and not from the place in the list,
 * so a list is put through `sectionsOfKind` to get it in order.
 */
import { apiClient, type ClientOptions } from "@/kernel/api/api-client";
import {
  flag,
  id,
  list,
  moment,
  number,
  oneOf,
  readAnswer,
  record,
  text,
  version,
  type Infer,
} from "@/kernel/api/record";
import { listQuery, pagedQuery, recordQuery } from "@/kernel/cache/queries";

/**
 * Milliseconds, so an answer counts as fresh for half a minute.
 */
export const VENUE_STALE_TIME = 30_000;

export const VenuePageSection = record({
  id,
  kind: oneOf("text", "question"),
  heading: text,
  body: text,
  isPublished: flag,
  sourceLanguage: text,
  version,
  sortOrder: number,
});
export type VenuePageSection = Infer<typeof VenuePageSection>;
export type SectionKind = VenuePageSection["kind"];
export type VenueSectionInput = Pick<VenuePageSection, "heading" | "body" | "isPublished"> & {
  sourceLanguage?: string;
};
/**
 * What a write to an existing section needs: which one it is, and the version that the caller last
 * saw.
 */
type Versioned = Pick<VenuePageSection, "id" | "version">;

const VenuePage = record({ name: text, sections: list(VenuePageSection), languages: list(text) });
export type VenuePage = Infer<typeof VenuePage>;

const VenuePageHistoryEntry = record({ id, action: text, heading: text, actorCustomerId: text, createdAt: moment });

/** The two kinds have the same texts, each in its own part of the catalogue. */
export const TEXTS_OF = { text: "sections", question: "questions" } as const;

/** The page's history and what was taken off it lie below this path, and are read again with it. */
export const venuePagePath = (venueId: string) => `venues/${venueId}/page`;

/**
 * `staleTime` comes after the spread, so it wins over one that `recordQuery` may set.
 */
export const venuePageQuery = (venueId: string) => ({
  ...recordQuery({ path: venuePagePath(venueId), of: VenuePage }),
  staleTime: VENUE_STALE_TIME,
});

export const removedSectionsQuery = (venueId: string) =>
  listQuery({ path: `${venuePagePath(venueId)}/removed`, of: VenuePageSection, at: "sections" });

export const historyQuery = (venueId: string) =>
  pagedQuery({ path: `${venuePagePath(venueId)}/history`, of: VenuePageHistoryEntry, at: "history", paging: "offset" });

const entryPath = (section: Versioned) => `venue-page-sections/${section.id}`;
const toDocument = (attributes: object) => ({ data: { attributes } });
/**
 * The answer holds its section under a `section` key, which is taken off here for the calls that
 * answer with a single one.
 */
const readSection = (answer: { data: unknown }) => readAnswer(record({ section: VenuePageSection }), answer).section;

export const VenuePageApi = {
  addSection: (venueId: string, input: VenueSectionInput & { kind: SectionKind }, options?: ClientOptions) =>
    apiClient.post(venuePagePath(venueId), toDocument(input), options).then(readSection),

  // Only the fields given are sent, and `version` comes last so that it is the section's own. A
  // publish, for example, sends `isPublished` and `version`.
  saveSection: (section: Versioned, input: Partial<VenueSectionInput>) =>
    apiClient.put(entryPath(section), toDocument({ ...input, version: section.version })).then(readSection),

  // A delete has no body argument, so the version travels in the `data` option.
  removeSection: (section: Versioned) =>
    apiClient.delete(entryPath(section), { data: toDocument({ version: section.version }) }).then(readSection),

  restoreSection: (section: Versioned) =>
    apiClient.post(`${entryPath(section)}/restore`, toDocument({ version: section.version })).then(readSection),

  // The place in the list is what tells the new order; `sortOrder` isn't sent. Each section goes
  // with its own version, and of the page that comes back only the sections are kept.
  async reorderSections(venueId: string, sections: Versioned[], kind: SectionKind) {
    const order = sections.map((section) => ({ id: section.id, version: section.version }));
    const answer = await apiClient.put(`${venuePagePath(venueId)}/order`, toDocument({ kind, order }));
    return readAnswer(VenuePage, answer).sections;
  },
};

/**
 * `filter` makes a new list, so the sort leaves the caller's own, which may be the cached one, as
 * it was.
 */
export const sectionsOfKind = (sections: VenuePageSection[], kind: SectionKind) =>
  sections.filter((section) => section.kind === kind).sort((a, b) => a.sortOrder - b.sortOrder);

/** The sections with these in place of their earlier copies. */
export const withSections = (sections: VenuePageSection[], changed: VenuePageSection[]) => [
  ...new Map([...sections, ...changed].map((section) => [section.id, section])).values(),
];

/** The new order after one section has moved a place. */
export function moved(sections: VenuePageSection[], section: VenuePageSection, step: -1 | 1): VenuePageSection[] {
  // Found by id, so an older copy of the section will do, but it must be in the list: an index of
  // -1 would take out the last section instead.
  const from = sections.findIndex((each) => each.id === section.id);
  // Taken out first, then put in a place further on: moving A down in [A, B, C] leaves [B, C] and
  // puts A at index 1, which gives [B, A, C]. The last section moved down stays last. The first
  // must not be moved up, as index -1 counts from the end.
  const order = sections.toSpliced(from, 1).toSpliced(from + step, 0, section);
  // Numbered anew from 0, because `sectionsOfKind` sorts by `sortOrder` and would otherwise show
  // the old order.
  return order.map((each, sortOrder) => ({ ...each, sortOrder }));
}
