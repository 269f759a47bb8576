import * as v from "valibot";
import { anyRecord, listOrNone, onlyTrue, textOr, trueUnlessDenied } from "@/kernel/api/fallback-fields";
import { isObject, readList } from "@/kernel/api/loose-values";
import {
  amount,
  field,
  flag,
  id,
  list,
  moment,
  number,
  oneOf,
  optional,
  parse,
  record,
  text,
} from "@/kernel/api/record";
import type { Infer } from "@/kernel/api/record";
import { normalizeThemeTokens } from "../page/theme-tokens";

export type { SiteThemeTokens } from "../page/theme-tokens";

/** What a write sends back as `expected_version`; null where the server gives none. */
const lockVersion = optional(number);

export const Site = record({
  id,
  name: text,
  status: textOr("draft"),
  homePageId: optional(id),
  primaryUrl: optional(text),
  settings: anyRecord,
  /** How Orin fills a new site, as the answer to its start says, until the settings say it themselves. */
  aiFill: optional(anyRecord),
  lockVersion,
  publishedSnapshotId: optional(id),
  /** Null where the server doesn't say: publishing then stays offered. */
  hasUnpublishedChanges: optional(flag),
  /** Set for an event's website. */
  eventId: optional(id),
  unpublishedReason: optional(text),
  platformName: optional(text),
});
export type Site = Infer<typeof Site>;

export const SitePage = record({
  id,
  title: text,
  navLabel: optional(text),
  slug: text,
  /** "home" marks a home page. */
  pageType: text,
  showInNav: trueUnlessDenied,
  status: textOr("published"),
  seo: anyRecord,
  lockVersion,
});
export type SitePage = Infer<typeof SitePage>;

/** A section of a page. */
export const SiteBlock = record({
  id,
  blockType: text,
  isEnabled: trueUnlessDenied,
  content: anyRecord,
  settings: anyRecord,
  collectionId: optional(id),
  lockVersion,
});
export type SiteBlock = Infer<typeof SiteBlock>;

export const SiteCollection = record({
  id,
  name: text,
  collectionType: textOr("custom"),
  slug: text,
  /** The start of its entries' addresses, such as "/artists". */
  routePrefix: text,
  hasDetailPages: flag,
});
export type SiteCollection = Infer<typeof SiteCollection>;

/** An entry of a collection. */
export const SiteCollectionItem = record({
  id,
  title: text,
  excerpt: text,
  slug: text,
  status: textOr("published"),
  publishAt: moment,
  fields: anyRecord,
  body: anyRecord,
  seo: anyRecord,
  lockVersion,
});
export type SiteCollectionItem = Infer<typeof SiteCollectionItem>;

export const SiteMedia = record({
  id,
  url: text,
  fileName: text,
  contentType: text,
  /** The description for screen readers. */
  altText: text,
  createdAt: moment,
});
export type SiteMedia = Infer<typeof SiteMedia>;

/** Where the server doesn't say what a file is, its name does. */
export const isPicture = ({ contentType, fileName }: SiteMedia): boolean =>
  contentType ? contentType.startsWith("image/") : !/\.(?!(avif|gif|jpe?g|png|svg|webp)$)[a-z\d]+$/i.test(fileName);

export const ThemeTokens = field(normalizeThemeTokens);

/** An idea of Orin's. */
export const SiteSuggestion = v.pipe(
  record({
    id,
    siteId: optional(id),
    kind: text,
    category: text,
    /** "high" marks an important one. */
    priority: textOr("medium"),
    params: anyRecord,
    target: record({
      pageId: optional(id),
      blockId: optional(id),
      collectionId: optional(id),
      itemId: optional(id),
      shopProductId: optional(id),
      mediaId: optional(id),
    }),
    proposal: record({
      operations: field(readList),
      preview: record({ before: anyRecord, after: anyRecord }),
      editable: field(readList),
    }),
    status: textOr("open"),
    /** "autopilot" for one that Orin applied by herself. */
    source: textOr("analyser"),
    createdAt: moment,
    decidedAt: moment,
    decidedBy: optional(record({ id: optional(id), name: text })),
    canUndo: onlyTrue,
  }),
  v.transform(({ proposal: { operations, preview, editable }, ...idea }) => ({
    ...idea,
    canApply: operations.length > 0,
    previewBefore: preview.before,
    previewAfter: preview.after,
    /** The keys of the preview that the user may rewrite. */
    editable: editable.filter((key) => typeof key === "string"),
  })),
);
export type SiteSuggestion = Infer<typeof SiteSuggestion>;

const DnsRecord = record(
  {
    type: text,
    name: text,
    value: text,
    purpose: oneOf("routing", "certificate", "certificateAuthority"),
  },
  { otherNames: { name: "host" } },
);

export const SiteDomain = v.pipe(
  record(
    {
      id,
      hostname: text,
      /** Null where the server doesn't say: the website names its primary address. */
      isPrimary: optional(flag),
      isCustom: optional(flag),
      isVerified: optional(flag),
      verified: optional(flag),
      records: listOrNone(DnsRecord),
      https: optional(
        record({
          secure: flag,
          routingPending: flag,
          state: optional(text),
          recordsReady: flag,
        }),
      ),
    },
    { otherNames: { isVerified: "ownershipVerified", records: "dnsRecords" } },
  ),
  v.transform(({ verified, ...domain }) => {
    /** Owned by the brand, in place of a generated address below the platform's site domain. */
    const isCustom = domain.isCustom ?? (!!domain.https || domain.records.length > 0);
    // Only an address that opens becomes the primary one.
    const isVerified = domain.isVerified ?? (!isCustom || (verified ?? !!domain.isPrimary));
    return { ...domain, isCustom, isVerified };
  }),
);
export type SiteDomain = Infer<typeof SiteDomain>;

/** One or several words or figures. */
const answer = field((sent) =>
  [sent]
    .flat()
    .filter((part) => !isObject(part))
    .join(", "),
);
/** Without a label it goes by the name of its field, such as "message" or "event_type". */
const SubmittedAnswer = record({ label: text, name: text, value: answer });
type SubmittedAnswer = Infer<typeof SubmittedAnswer>;

/** Null where they can't be read. */
function readAnswers(sent: unknown): SubmittedAnswer[] | null {
  if (!isObject(sent)) return sent ? null : [];
  if (Array.isArray(sent)) return parse(list(SubmittedAnswer), sent);
  const byName = Object.entries(sent).map(([name, value]) => parse(SubmittedAnswer, { name, value }));
  return byName.filter(({ value }) => value);
}

/** A reply that a form of the site has received. */
export const SiteSubmission = record({
  id,
  status: oneOf("new", "read", "archived", "spam"),
  formType: text,
  email: text,
  fields: field(readAnswers),
  createdAt: moment,
});
export type SiteSubmission = Infer<typeof SiteSubmission>;

/** A version as it was published. */
export const SiteVersion = record({
  id,
  versionNumber: number,
  publishedAt: moment,
  createdAt: moment,
  publishedByName: optional(text),
});
export type SiteVersion = Infer<typeof SiteVersion>;

/** An event that a site lists. The fields before `event` are the site's own and go before the event's. */
export const SiteEvent = record({
  /** The event's id, once in a list. */
  shopProductId: id,
  source: textOr("selected"),
  /** From 0. */
  sortOrder: number,
  isFeatured: flag,
  title: text,
  subtitle: text,
  date: text,
  imageUrl: text,
  slug: text,
  event: record({
    name: text,
    slug: text,
    venueName: text,
    city: text,
    startsAt: moment,
    timezone: text,
    category: text,
    priceFrom: optional(amount),
    currency: text,
    availability: oneOf("on_sale", "sold_out", "past", "not_on_sale"),
    imageUrl: text,
  }),
});
export type SiteEvent = Infer<typeof SiteEvent>;
