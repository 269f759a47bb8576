/*
 * Declares, for each kind of content a website can list, which fields its entries have, and reads
 * the extra ones that users name themselves. `field` builds the definitions, a few of which are
 * shared between types, and `COLLECTION_TYPES` groups them by type name. Callers turn a stored
 * type name into its definition with `collectionTypeOf`, then pass that to `hasField` or
 * `readDetails`. Values themselves are read through `readBlockField`, so aliases and blank values
 * are treated as in other blocks.
 */
import { readBlockField, type BlockContent, type BlockFieldDef } from "./block-fields";

interface CollectionTypeDef {
  /** What an entry has beside its title, excerpt, text and address. */
  fields: BlockFieldDef[];
  /** Its entries have a list of pictures, the first of which is the cover. */
  hasPhotos?: boolean;
  /** Its entries have details with names of the user's own. */
  hasDetails?: boolean;
}

/**
 * The label key is the key in camel case: "starts_at" gives "startsAt", and "city" stays as it is.
 * `more` is spread last, so it can replace the derived label key as well as add aliases, options
 * or `factual`.
 */
const field = (key: string, type: BlockFieldDef["type"] = "text", more?: Partial<BlockFieldDef>): BlockFieldDef => ({
  key,
  type,
  labelKey: key.replaceAll(/_(\w)/g, (_, letter: string) => letter.toUpperCase()),
  ...more,
});

export const BILLINGS = ["headliner", "featured", "support"] as const;

/**
 * The same object stands in the lists of several types, so a change to it here reaches them all.
 */
const website = field("website", "url", { aliases: ["url", "link"] });
const logo = field("logo", "image", { aliases: ["logo_url", "image_url"] });
const role = field("role");
const city = field("city", "text", { factual: true });
const slot = [
  field("starts_at", "datetime", { aliases: ["start_time"] }),
  field("ends_at", "datetime", { aliases: ["end_time"] }),
];

/** The kinds of content that a website lists, in the order in which they are offered. */
export const COLLECTION_TYPES = {
  artists: {
    hasPhotos: true,
    fields: [
      field("billing", "select", {
        aliases: ["tier"],
        options: BILLINGS.map((value) => ({ value, labelKey: value })),
      }),
      field("stage", "text", { factual: true }),
      field("day", "text", { factual: true }),
      ...slot,
      website,
    ],
  },
  speakers: { hasPhotos: true, fields: [role, field("company"), website] },
  sessions: {
    fields: [
      ...slot,
      field("speakers"),
      field("stage"),
      field("room", "text", { aliases: ["location"] }),
      field("track"),
    ],
  },
  blog_posts: { fields: [field("cover", "image"), field("author", "text", { factual: true }), field("category")] },
  galleries: { hasPhotos: true, fields: [] },
  sponsors: { fields: [logo, field("tier", "text", { factual: true }), website] },
  team: { hasPhotos: true, fields: [role, field("email", "text", { factual: true })] },
  testimonials: { hasPhotos: true, fields: [role] },
  press: { fields: [logo, website] },
  venues: { hasPhotos: true, fields: [field("address", "textarea", { factual: true }), city, website] },
  vendors: { hasPhotos: true, fields: [field("category"), field("stand", "text", { factual: true }), website] },
  menu: { hasPhotos: true, fields: [field("price", "text", { factual: true }), field("category")] },
  faqs: { fields: [field("category")] },
  videos: {
    fields: [
      field("video_url", "url"),
      field("provider", "select", { options: ["youtube", "vimeo"].map((value) => ({ value, labelKey: value })) }),
    ],
  },
  external_events: {
    hasPhotos: true,
    fields: [
      field("external_url", "url"),
      field("starts_at", "datetime", { aliases: ["date"] }),
      field("venue", "text", { factual: true }),
      city,
      field("price", "text", { factual: true }),
    ],
  },
  places: { hasPhotos: true, fields: [field("category"), field("address", "textarea", { factual: true }), website] },
  custom: { hasPhotos: true, hasDetails: true, fields: [field("file", "url"), website] },
} satisfies Record<string, CollectionTypeDef>;

export type CollectionType = keyof typeof COLLECTION_TYPES;

/**
 * `Object.hasOwn` keeps inherited names such as "constructor" from passing as types. A name that
 * isn't in the table gets the definition of `custom`, details included.
 */
export const collectionTypeOf = (type: string): CollectionTypeDef =>
  Object.hasOwn(COLLECTION_TYPES, type) ? COLLECTION_TYPES[type as CollectionType] : COLLECTION_TYPES.custom;

export interface EntryDetail {
  name: string;
  value: string;
}

/** Whether the type itself gives its entries this field. */
export const hasField = ({ fields }: CollectionTypeDef, name: string): boolean =>
  ["photos", "cover"].includes(name) || fields.some(({ key, aliases = [] }) => [key, ...aliases].includes(name));

/** The fields that an entry has beside those of its type. */
export function readDetails(content: BlockContent, type: CollectionTypeDef): EntryDetail[] {
  // Aliases count as the type's own fields. For `custom`, content with "link", "photos" and "size"
  // leaves only "size", since "link" is an older key of `website`.
  const own = type.hasDetails ? Object.keys(content).filter((name) => !hasField(type, name)) : [];
  // Values come back as text, so 0 is kept as "0", while lists, maps, booleans and empty strings
  // read as "" and are dropped.
  return own.map((name) => ({ name, value: readBlockField(content, { key: name }) })).filter(({ value }) => value);
}
