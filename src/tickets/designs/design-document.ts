/*
 * Defines what a ticket design consists of: page settings, blocks in order, and artwork layers
 * placed by position. The default objects are both the source of the types and the values that
 * fill gaps, so a new field belongs there first. Unknown input becomes a document in
 * `normalizeTicketDesignDocument`, which builds each block and layer with the same functions that
 * can make new ones.
 */
import { isObject, readList, readRecord } from "@/kernel/api/loose-values";

export const LIMITS = { blocks: 30, layers: 10, logos: 12 };

/** Stands for the logo of the brand's guidelines, whichever that is when a ticket is drawn. */
export const BRAND_LOGO = "brand:logo";

/** In millimetres. */
export const PAGE_SIZES = { A4: { width: 210, height: 297 }, LETTER: { width: 216, height: 279 } };
export type PageSize = keyof typeof PAGE_SIZES;

export interface SponsorLogo {
  src: string;
  name: string;
  linkUrl: string;
}

/**
 * The cast keeps `pageSize` to the known sizes; without it the derived type would accept any
 * string.
 */
const DEFAULT_SETTINGS = {
  pageSize: "A4" as PageSize,
  fontFamily: "helvetica",
  headingFontFamily: "helvetica",
  backgroundColor: "#ffffff",
  textColor: "#14131f",
  mutedColor: "#5f5e6b",
};
export type TicketDesignSettings = typeof DEFAULT_SETTINGS;

/** Heights are in millimetres, text sizes and thicknesses in points. An empty colour leaves the page's. */
const DEFAULT_DATA = {
  header: {
    logo: BRAND_LOGO,
    logoHeight: 14,
    title: "",
    subtitle: "",
    layout: "left",
    backgroundColor: "",
    textColor: "",
  },
  ticket: {
    showOrderLine: true,
    codePosition: "right",
    showEventName: true,
    showDate: true,
    showVenue: true,
    showHolder: true,
    showTicketType: true,
    showTicketId: true,
    stubImage: "",
    cardColor: "#ffffff",
    stubColor: "#f4f4f6",
    borderColor: "#d9d9e0",
  },
  heading: { text: "", size: 18, align: "left", color: "" },
  text: { html: "", size: 10, align: "left", color: "" },
  image: { src: "", width: 100, align: "center", linkUrl: "", alt: "" },
  sponsors: {
    source: "event",
    logos: [] as SponsorLogo[],
    title: "",
    perRow: 4,
    showNames: false,
    backgroundColor: "",
  },
  line: { style: "solid", thickness: 1, color: "#d9d9e0" },
  space: { height: 8 },
};
export type BlockData = typeof DEFAULT_DATA;
export type BlockType = keyof BlockData;
export const BLOCK_TYPES = Object.keys(DEFAULT_DATA) as BlockType[];

/**
 * A union with one member per block type, so that checking `type` also tells TypeScript the shape
 * of `data`.
 */
export type TicketDesignBlock = { [Type in BlockType]: { id: string; type: Type; data: BlockData[Type] } }[BlockType];

/** Millimetres from the page's top left corner; the height follows the image. */
const DEFAULT_LAYER = { x: 10, y: 200, width: 50, opacity: 100, position: "front" };
export type ArtworkLayer = typeof DEFAULT_LAYER & { id: string; src: string };

export interface TicketDesignDocument {
  version: 1;
  settings: TicketDesignSettings;
  blocks: TicketDesignBlock[];
  layers: ArtworkLayer[];
}

const newId = (kind: string) => `${kind}-${Math.random().toString(36).slice(2, 10)}`;
const textOf = (value: unknown) => (typeof value === "string" ? value : "");

/** A field that is null or of another type keeps its default; one that this version doesn't know is passed on. */
function overlaid<Values extends object>(defaults: Values, given: unknown): Values {
  // Comparing constructors tells a list from a plain object, which `typeof` doesn't. For `perRow`,
  // "many" is a String where the default 4 is a Number, so 4 stays. Only the kind of value is
  // compared: any string passes for `align`.
  const fits = ([name, value]: [string, unknown]) =>
    !(name in defaults) || (value !== null && value?.constructor === readRecord(defaults)[name]?.constructor);
  // A list's entries would otherwise come through as fields named "0", "1" and so on.
  const fields = Array.isArray(given) ? [] : Object.entries(readRecord(given));
  // The clone keeps documents from sharing nested defaults: two sponsors blocks would otherwise
  // hold the same `logos` array.
  return structuredClone({ ...defaults, ...Object.fromEntries(fields.filter(fits)) });
}

export function newBlock(type: BlockType, given?: unknown, id = newId(type)): TicketDesignBlock {
  const block = { id, type, data: overlaid(DEFAULT_DATA[type], given) } as TicketDesignBlock;
  // `overlaid` checks only that `logos` is a list, so each logo in it is completed separately.
  if (block.type === "sponsors") block.data.logos = block.data.logos.map((logo) => newLogo(logo));
  return block;
}

export const newLogo = (given?: unknown): SponsorLogo => overlaid({ src: "", name: "", linkUrl: "" }, given);

/**
 * Unknown fields are passed on by `overlaid`, so `id` and `src` come after the spread to replace
 * whatever was given. A `src` of 5 becomes "", and a missing id is made up.
 */
export const newLayer = (given: Record<string, unknown>): ArtworkLayer => ({
  ...overlaid(DEFAULT_LAYER, given),
  id: textOf(given.id) || newId("layer"),
  src: textOf(given.src),
});

/**
 * Blocks of an unknown type and entries that aren't objects are dropped. An empty id is turned
 * into undefined because only that triggers the default id of `newBlock`.
 */
export function normalizeTicketDesignDocument(value: unknown): TicketDesignDocument {
  const { settings, blocks, layers } = readRecord(value);
  return {
    version: 1,
    settings: overlaid(DEFAULT_SETTINGS, settings),
    blocks: readList(blocks)
      .filter(isObject)
      .filter(({ type }) => BLOCK_TYPES.includes(type as BlockType))
      .map(({ type, data, id }) => newBlock(type as BlockType, data, textOf(id) || undefined)),
    layers: readList(layers).filter(isObject).map(newLayer),
  };
}

/** The list with one item a place up or down; nothing moves past its ends. */
export function moved<Item>(items: Item[], at: number, step: number): Item[] {
  if (at < 0 || at + step < 0 || at + step >= items.length) return items;
  // For a, b, c with `at` 0 and `step` 1, taking out a leaves b, c, and putting it back at 1 gives
  // b, a, c. The given list isn't changed.
  return items.toSpliced(at, 1).toSpliced(at + step, 0, items[at]!);
}

/**
 * `&amp;` is decoded last, so that "&amp;nbsp;" stays visible text and isn't taken for a space.
 * "<p>&nbsp;</p>" ends up empty.
 */
export const plainTextOf = (html: string): string =>
  html
    .replaceAll(/<[^>]*>|&nbsp;/g, " ")
    .replaceAll(/\s+/g, " ")
    .replaceAll("&amp;", "&")
    .trim();

export const isWebAddress = (text: string): boolean => /^https?:\/\/[^\s/]/i.test(text);
export const isImageAddress = (text: string): boolean => text === BRAND_LOGO || isWebAddress(text);
