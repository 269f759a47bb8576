/*
 * Describes, for the section types that keep a list of rows, what fields a row has and where in
 * the content the list lies, and turns that content into rows and back. `readRows` takes the list
 * that `storedRows` finds and passes each row through `readEntry`, if the schema has one.
 * `rowsPatch` goes the other way and expects rows that came from `readRows`: a logo stored with
 * nothing but `image_url` would lose its picture there otherwise. The content passed in stays as
 * it is, since `rowsPatch` only returns what is to be stored.
 */
import type { BlockContent } from "./block-fields";

export type Row = Record<string, unknown>;

export interface RowFieldDef {
  key: string;
  type: "text" | "textarea" | "richtext" | "url" | "toggle";
  labelKey: string;
  placeholderKey?: string;
}

/** How a section keeps a list of rows in its content. All texts are below `editor.blockEditor`. */
export interface RowListSchema {
  /**
   * Read before the older keys, and the one key under which `rowsPatch` stores rows.
   */
  contentKey: string;
  maxRows?: number;
  fields: RowFieldDef[];
  titleKey: string;
  rowLabelKey: string;
  addKey: string;
  emptyKey: string;
  /** Older keys of the same rows. */
  aliasKeys?: string[];
  /** Turns a stored row into the one that editors and pages see. */
  readEntry?: (row: Row) => Row;
  /** For a field, the older ones that it replaces. */
  replacedKeys?: Record<string, string[]>;
}

const field = (type: RowFieldDef["type"], key: string, label: string, hint?: string): RowFieldDef => ({
  key,
  type,
  labelKey: `fields.${label}`,
  ...(hint && { placeholderKey: `fields.${hint}` }),
});

const texts = (titleKey: string, rowLabelKey: string, addKey: string, emptyKey: string) => ({
  titleKey,
  rowLabelKey,
  addKey,
  emptyKey,
});

/** Columns have pictures; tabs and the panels of an accordion don't. */
const panels = (keys: ReturnType<typeof texts>, hasPictures = false): RowListSchema => ({
  ...keys,
  contentKey: "panels",
  fields: [
    ...(hasPictures ? [field("url", "image", "panelImage")] : []),
    field("text", "title", "panelTitle"),
    field("textarea", "text", "panelText"),
  ],
});

/**
 * Empty values are passed over as well as missing ones: `{ url: "", image_url: "a.png" }` gives
 * "a.png". With nothing found it is an empty text, not undefined.
 */
const firstOf = (row: Row, ...keys: string[]) => keys.map((key) => row[key]).find((value) => value) ?? "";

export const ROW_LIST_BLOCKS = {
  getting_there: {
    ...texts("arrivalAirports", "airportRowLabel", "addAirport", "airportsEmpty"),
    contentKey: "airports",
    maxRows: 6,
    fields: [
      field("text", "name", "airportName"),
      field("text", "code", "airportCode", "airportCodeHint"),
      field("textarea", "transfer_text", "airportTransfer", "airportTransferHint"),
      field("richtext", "notes", "airportNotes"),
    ],
  },
  pricing_table: {
    ...texts("pricingTiers", "tierLabel", "addTier", "tiersEmpty"),
    contentKey: "tiers",
    fields: [
      field("text", "name", "tierName"),
      field("text", "price", "tierPrice"),
      field("text", "period", "tierPeriod"),
      field("textarea", "features", "tierFeatures", "tierFeaturesHint"),
      field("text", "ctaLabel", "tierCtaLabel"),
      field("url", "ctaUrl", "tierCtaUrl"),
      field("toggle", "highlighted", "tierHighlighted"),
    ],
  },
  stats_counter: {
    ...texts("statsItems", "statLabel", "addStat", "statsEmpty"),
    contentKey: "stats",
    fields: [field("text", "value", "statValue"), field("text", "label", "statLabel")],
  },
  section_columns: panels(texts("columnsItems", "columnLabel", "addColumn", "columnsEmpty"), true),
  tabs: panels(texts("tabsItems", "tabLabel", "addTab", "tabsEmpty")),
  accordion: panels(texts("panelsItems", "panelLabel", "addPanel", "panelsEmpty")),
  venue_info: {
    ...texts("hoursItems", "hoursRowLabel", "addHours", "hoursEmpty"),
    contentKey: "opening_hours",
    aliasKeys: ["hours", "openingHours"],
    fields: [
      field("text", "label", "hoursLabel", "hoursLabelHint"),
      field("text", "hours", "hoursTimes", "hoursTimesHint"),
    ],
  },
  logo_marquee: {
    ...texts("logosItems", "logoLabel", "addLogo", "logosEmpty"),
    contentKey: "logos",
    fields: [field("url", "url", "logoImage"), field("text", "alt", "logoName"), field("url", "link", "logoLink")],
    // The older keys are still in the row after this; `rowsPatch` takes them out when it is
    // stored.
    readEntry: (row) => ({ ...row, url: firstOf(row, "url", "image_url", "imageUrl") }),
    replacedKeys: { url: ["image_url", "imageUrl"] },
  },
} satisfies Record<string, RowListSchema>;

const isRow = (value: unknown): value is Row => typeof value === "object" && value !== null && !Array.isArray(value);
/**
 * Whatever isn't a row is dropped, so `["a", { name: "b" }, null]` gives one row, and its place
 * can differ from the one in the content.
 */
const rowsAt = (content: BlockContent, key: string) =>
  Array.isArray(content[key]) ? (content[key] as unknown[]).filter(isRow) : [];

/** The rows as they are stored, under whichever key has any. */
export const storedRows = ({ contentKey, aliasKeys = [] }: RowListSchema, content: BlockContent): Row[] =>
  [contentKey, ...aliasKeys].map((key) => rowsAt(content, key)).find((rows) => rows.length) ?? [];

export const readRows = (schema: RowListSchema, content: BlockContent): Row[] =>
  storedRows(schema, content).map((row) => schema.readEntry?.(row) ?? row);

/** The change that stores these rows, without the keys that they replace. */
export function rowsPatch({ contentKey, aliasKeys = [], replacedKeys = {} }: RowListSchema, rows: Row[]) {
  // If `image_url` stayed in a row, a picture that an editor has emptied would come back, as
  // `readEntry` would find the older value again.
  const replaced = new Set(Object.values(replacedKeys).flat());
  const stored = rows.map((row) => Object.fromEntries(Object.entries(row).filter(([key]) => !replaced.has(key))));
  const patch: Record<string, Row[] | null> = { [contentKey]: stored.length ? stored : null };
  // Without this, `storedRows` would turn to an older key once the last row is deleted, and old
  // rows would reappear. Opening hours without rows give `{ opening_hours: null, hours: null,
  // openingHours: null }`.
  for (const key of aliasKeys) patch[key] = null;
  return patch;
}
