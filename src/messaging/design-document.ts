// The blocks that emails, templates and designs are made of. The local API reads this file too, hence the plain imports.
import { escapeHtml } from "../kit/values/escape-html.ts";
import { toWebAddress } from "../kit/values/web-address.ts";

/** In a colour or a font: take the brand kit's. */
export const BRAND_KIT_MARKER = "brand";
/** In a picture's address: show the brand kit's logo, or the brand's name where it has none. */
export const BRAND_LOGO_MARKER = "brand:logo";
/** Blocks inside columns count too. */
export const MAX_DESIGN_BLOCKS = 100;

/** A "design" is the look around every email; "content" is what one email puts into its message area. */
export type DesignMode = "design" | "content";
export type Align = "left" | "center" | "right";

/**
 * The keys are the block types, and BlockType is derived from them. A type added here must also
 * get its defaults in defaultsOf, or that function no longer compiles.
 */
interface DataByType {
  /**
   * An optional color that is missing means that the block follows the document's style;
   * readBlocks leaves it missing for that reason.
   */
  heading: { text: string; level: "h1" | "h2" | "h3"; align: Align; color?: string };
  text: { html: string; align: Align; color?: string };
  button: {
    text: string;
    href: string;
    align: Align;
    borderRadius: number;
    backgroundColor?: string;
    textColor?: string;
    fullWidth?: boolean;
  };
  /**
   * The src may also be BRAND_LOGO_MARKER in place of an address.
   */
  image: { src: string; alt: string; align: Align; widthPercent: number; href?: string };
  divider: { color?: string; thickness: number };
  spacer: { height: number };
  /**
   * Blocks can nest here, so whatever must see every block has to go through flattenBlocks or
   * recurse itself.
   */
  columns: { gap: number; columns: { blocks: DesignBlock[] }[] };
  event_card: {
    imageSrc: string;
    name: string;
    dateText: string;
    venueText: string;
    ctaText: string;
    ctaHref: string;
    backgroundColor?: string;
  };
  ticket_cta: { headline: string; subtext: string; buttonText: string; href: string; backgroundColor?: string };
  social: { links: { platform: string; url: string }[]; align: Align; linkColor?: string };
  footer: {
    companyName: string;
    addressText: string;
    showUnsubscribe: boolean;
    unsubscribeText: string;
    color?: string;
  };
  /**
   * The place in a design where an email's own blocks go; it has no fields of its own.
   */
  content: object;
}

export type BlockType = keyof DataByType;
export type BlockData<Type extends BlockType> = DataByType[Type] & { paddingTop?: number; paddingBottom?: number };
/**
 * Builds one object type per block type and joins them into a union. Checking type therefore
 * narrows data as well, which a plain generic interface wouldn't do.
 */
export type DesignBlock<Type extends BlockType = BlockType> = {
  [Each in Type]: { id: string; type: Each; data: BlockData<Each> };
}[Type];

/**
 * A colour or the font may hold BRAND_KIT_MARKER, a value of its own, or nothing.
 */
export interface DesignStyleSettings {
  backgroundColor?: string | null;
  contentBackgroundColor?: string | null;
  contentWidth?: number | null;
  fontFamily?: string | null;
  textColor?: string | null;
  linkColor?: string | null;
}

export interface EmailDesignDocument {
  blocks: DesignBlock[];
  settings?: DesignStyleSettings;
}

/**
 * The ending "_url" decides what may stand as a link: event_url gives the token {event_url} with
 * isLink true, first_name gives {first_name} with isLink false.
 */
export const MERGE_FIELDS = (
  [
    "first_name",
    "event_name",
    "event_date",
    "event_time",
    "venue_name",
    "event_url",
    "unsubscribe_url",
    "brand_name",
  ] as const
).map((key) => ({ key, token: `{${key}}`, isLink: key.endsWith("_url") }));
export type MergeField = (typeof MERGE_FIELDS)[number];
/**
 * The capturing group keeps the tokens in the result when a text is split by this pattern. It
 * matches by form only, so an unknown {foo} is found too. Being global, it remembers its position
 * between calls of test or exec.
 */
export const MERGE_TOKEN = /(\{[a-z][a-z\d_]*\})/g;

export const SOCIAL_PLATFORMS: Record<string, string> = {
  instagram: "Instagram",
  facebook: "Facebook",
  tiktok: "TikTok",
  x: "X",
  youtube: "YouTube",
  spotify: "Spotify",
};

/**
 * Tells a missing link from a forbidden one, so that each can be reported in its own way. Anything
 * but a string counts as empty.
 */
export function testLink(value: unknown): "ok" | "empty" | "blocked" {
  const link = typeof value === "string" ? value.trim() : "";
  if (!link) return "empty";
  // The whole link must be the token. "{event_url}" passes, while "{first_name}" is no link and
  // ends up blocked.
  const isToken = MERGE_FIELDS.some(({ token, isLink }) => isLink && token === link);
  return isToken || toWebAddress(link, ["https:", "http:", "mailto:", "tel:"]) ? "ok" : "blocked";
}

/** What a text block may hold. Other elements show only their content. */
export const TEXT_TAGS = "p br a img b strong i em u s span ul ol li blockquote h1 h2 h3 h4".split(" ");
export const TEXT_STYLES = ["color", "background-color", "text-align", "font-weight", "font-style", "text-decoration"];

/** The words of a new block. */
export const DEFAULT_TEXT_NAMES = [
  "heading",
  "text",
  "button",
  "eventCardCta",
  "ticketHeadline",
  "ticketButton",
  "companyName",
  "unsubscribe",
] as const;
type DefaultTexts = Partial<Record<(typeof DEFAULT_TEXT_NAMES)[number], string>>;

/**
 * A function and not a constant, so each call makes fresh arrays and objects and no two blocks
 * share their columns or links. The text is escaped because it goes into HTML; the other words are
 * kept as plain text.
 */
const defaultsOf = (texts: DefaultTexts): DataByType => ({
  heading: { text: texts.heading ?? "", level: "h2", align: "left" },
  text: { html: `<p>${escapeHtml(texts.text ?? "")}</p>`, align: "left" },
  button: { text: texts.button ?? "", href: "{event_url}", align: "center", borderRadius: 6 },
  image: { src: "", alt: "", align: "center", widthPercent: 100 },
  divider: { color: "#dddddd", thickness: 1 },
  spacer: { height: 24 },
  columns: { gap: 16, columns: [{ blocks: [] }, { blocks: [] }] },
  event_card: {
    imageSrc: "",
    name: "{event_name}",
    dateText: "{event_date}",
    venueText: "{venue_name}",
    ctaText: texts.eventCardCta ?? "",
    ctaHref: "{event_url}",
  },
  ticket_cta: {
    headline: texts.ticketHeadline ?? "",
    subtext: "",
    buttonText: texts.ticketButton ?? "",
    href: "{event_url}",
  },
  social: { links: [], align: "center" },
  footer: {
    companyName: texts.companyName ?? "",
    addressText: "",
    showUnsubscribe: true,
    unsubscribeText: texts.unsubscribe ?? "",
  },
  content: {},
});

/**
 * Asks for own properties only, so a stored type such as "constructor" isn't taken for a known
 * one.
 */
const isBlockType = (type: string): type is BlockType => Object.hasOwn(defaultsOf({}), type);

/**
 * An unknown type has no defaults, which lets readBlocks pass its data through unchanged.
 */
const defaultBlockData = <Type extends BlockType>(type: Type, texts: DefaultTexts = {}) =>
  (isBlockType(type) ? defaultsOf(texts)[type] : {}) as BlockData<Type>;

/**
 * Skips the "0." of the random number and keeps up to ten characters. Nothing here checks for a
 * clash; readBlocks sorts out duplicates when a document is read.
 */
export const newBlockId = () => `b${Math.random().toString(36).slice(2, 12)}`;

/**
 * The given data goes last and replaces defaults field by field, not deeply: passing columns
 * replaces both empty ones.
 */
export const createBlock = <Type extends BlockType>(
  type: Type,
  texts: DefaultTexts = {},
  data: Partial<BlockData<Type>> = {},
) => ({ id: newBlockId(), type, data: { ...defaultBlockData(type, texts), ...data } }) as DesignBlock<Type>;

export const createContentBlock = (): DesignBlock => createBlock("content");

/**
 * An empty list for other blocks spares callers a check of the type.
 */
export const columnsOf = (block: DesignBlock) => (block.type === "columns" ? block.data.columns : []);

/**
 * Each block comes before those inside it: columns holding a button, followed by a text, give
 * columns, button, text.
 */
export const flattenBlocks = (blocks: DesignBlock[]): DesignBlock[] =>
  blocks.flatMap((block) => [block, ...columnsOf(block).flatMap((column) => flattenBlocks(column.blocks))]);

/**
 * A message area alone doesn't count, so a blank design has no blocks of its own. Looking at the
 * top level is enough, since a columns block counts itself.
 */
export const hasOwnBlocks = (document: EmailDesignDocument | null | undefined) =>
  !!document?.blocks.some(({ type }) => type !== "content");

/** Finished HTML, such as an uploaded template's: it goes out as it is, in no design. */
export const isWholeEmail = (html: string) => /<html/i.test(html);

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === "object" && value !== null && !Array.isArray(value);
/**
 * Drops null and other stray entries, and makes an empty list of anything that is no array.
 */
const recordsOf = (value: unknown) => (Array.isArray(value) ? value.filter(isRecord) : []);

/** Gives each block an id of its own and every field of its type. Unknown types and fields are kept as they are. */
function readBlocks(stored: unknown, ids: Set<string>): DesignBlock[] {
  return recordsOf(stored).map((block) => {
    const type = String(block.type) as BlockType;
    // The set is shared with the blocks inside columns, so ids are unique across the whole
    // document and not just in one list.
    let id = typeof block.id === "string" && block.id ? block.id : `block-${ids.size}`;
    // Repeats until the id is free: a third "a" finds "a-2" taken and becomes "a-2-2".
    while (ids.has(id)) id += "-2";
    // Has to happen before the columns are read, so that an inner block can't take its parent's
    // id.
    ids.add(id);
    // A copy, because the loop below fills in fields and the stored value should stay as it was.
    const data = isRecord(block.data) ? { ...block.data } : {};
    for (const [name, fallback] of Object.entries(defaultBlockData(type))) {
      const followsStyle = name === "color";
      // Null needs its own test, since typeof calls it "object" just like the arrays that columns
      // and links default to. Zero and empty strings have the right type and stay.
      if (!followsStyle && (data[name] === null || typeof data[name] !== typeof fallback)) data[name] = fallback;
    }
    // An object in place of the list passes the typeof test above, and recordsOf then makes it
    // empty.
    if (type === "social")
      data.links = recordsOf(data.links).map((link) => ({ platform: `${link.platform}`, url: `${link.url ?? ""}` }));
    if (type === "columns") {
      const columns = recordsOf(data.columns);
      // Fills up to two columns, but keeps a third or fourth if one is stored.
      while (columns.length < 2) columns.push({});
      data.columns = columns.map((column) => ({ ...column, blocks: readBlocks(column.blocks, ids) }));
    }
    // The repaired fields come after the stored ones, so they win while unknown fields survive.
    return { ...block, id, type, data } as DesignBlock;
  });
}

/** Null for what is no document. In a record: `designDocument: field(readDesignDocument)`. */
export function readDesignDocument(value: unknown): EmailDesignDocument | null {
  // Only a value that is no record gives null. A record without blocks gives a document with an
  // empty list.
  if (!isRecord(value)) return null;
  return {
    ...value,
    blocks: readBlocks(value.blocks, new Set()),
    settings: isRecord(value.settings) ? value.settings : {},
  };
}

/**
 * Leaves out contentWidth, as the marker stands only for colours and the font.
 */
export const BRAND_STYLE: DesignStyleSettings = {
  backgroundColor: BRAND_KIT_MARKER,
  contentBackgroundColor: BRAND_KIT_MARKER,
  textColor: BRAND_KIT_MARKER,
  linkColor: BRAND_KIT_MARKER,
  fontFamily: BRAND_KIT_MARKER,
};

/**
 * The list of blocks is new on each call, but the settings of a design are the shared BRAND_STYLE
 * object, so change a copy of them.
 */
export const blankDocument = (mode: DesignMode): EmailDesignDocument =>
  mode === "design"
    ? { blocks: [{ id: "content", type: "content", data: {} }], settings: BRAND_STYLE }
    : { blocks: [], settings: {} };

/**
 * The blank document steps in only for null. An empty record stays an empty document, even for a
 * design, and gets no message area.
 */
export const parseDesignDocument = (value: unknown, mode: DesignMode) =>
  readDesignDocument(value) ?? blankDocument(mode);

/**
 * Types that aren't named here, such as a divider or columns, have an empty summary. The field
 * names are plain strings, so the compiler won't notice when one is renamed in DataByType.
 */
const SUMMARY_FIELDS: Partial<Record<BlockType, string>> = {
  heading: "text",
  text: "html",
  button: "text",
  image: "alt",
  event_card: "name",
  ticket_cta: "headline",
  footer: "companyName",
};
const SUMMARY_LENGTH = 40;

export function blockSummary({ type, data }: DesignBlock): string {
  // Tags and entities become spaces before the spaces are merged, so "<p>Hi</p><p>you</p>" reads
  // "Hi you" and not "Hiyou".
  const words = `${(data as Record<string, unknown>)[SUMMARY_FIELDS[type] ?? ""] ?? ""}`
    .replaceAll(/<[^>]*>|&#?\w+;/g, " ")
    .replaceAll(/\s+/g, " ")
    .trim();
  // The ellipsis is part of the limit: 40 characters stay whole, while 41 are cut to 39 and the
  // ellipsis.
  return words.length > SUMMARY_LENGTH ? `${words.slice(0, SUMMARY_LENGTH - 1)}…` : words;
}
