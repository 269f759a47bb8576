export type BlockContent = Record<string, unknown>;

/** A field of a section or of an entry, as editors show it. */
export interface BlockFieldDef {
  key: string;
  type:
    | "text"
    | "textarea"
    | "richtext"
    | "image"
    | "url"
    | "toggle"
    /** On unless switched off. */
    | "toggleOn"
    | "select"
    | "number"
    | "date"
    | "datetime"
    | "event"
    | "timezone"
    | "mailingList";
  /** Below `editor.blockEditor.fields`. */
  labelKey: string;
  /** Older keys that may hold the same value. */
  aliases?: string[];
  options?: { value: string; labelKey: string }[];
  range?: NumberRange;
  /** Of a picture: the field that describes it for screen readers. */
  descriptionKey?: string;
  /** A fact, with which no writing help can help. */
  factual?: boolean;
}

interface NumberRange {
  min: number;
  max: number;
  usual: number;
}
export const PAGE_SIZE: NumberRange = { min: 6, max: 48, usual: 12 };
export const ENTRY_LIMIT: NumberRange = { min: 1, max: 60, usual: 24 };

const toText = (value: unknown): string =>
  typeof value === "string" ? value : typeof value === "number" ? String(value) : "";

/** The field's own value, or that of an older key where it is blank. */
export function readBlockField(content: BlockContent, { key, aliases = [] }: Pick<BlockFieldDef, "key" | "aliases">) {
  const own = toText(content[key]);
  if (own.trim()) return own;
  return aliases.map((alias) => toText(content[alias])).find((value) => value.trim()) ?? own;
}

export function isTruthySetting(value: unknown): boolean {
  return typeof value === "boolean" ? value : /^(1|yes|true|on|y)$/i.test(toText(value).trim());
}

/** Narrower than `isTruthySetting`: older answers to a yes-or-no question. */
export const isYesValue = (value: unknown): boolean =>
  value === true || value === 1 || (typeof value === "string" && /^(yes|1|true)$/i.test(value));

/** What a switch's editor shows: "0" for one that is switched off, else "". */
export const readToggleOn = (content: BlockContent, { key }: Pick<BlockFieldDef, "key">): "" | "0" =>
  key in content && !isTruthySetting(content[key]) ? "0" : "";

/** The change that gives the field this value, so that no older key can shadow it. */
export function blockFieldPatch({ key, aliases = [] }: Pick<BlockFieldDef, "key" | "aliases">, value: string) {
  const patch: Record<string, string | null> = { [key]: value === "" ? null : value };
  for (const alias of aliases) patch[alias] = null;
  return patch;
}

/** The whole number in the range, or the usual one where there is none. */
export function readNumber(value: unknown, { min, max, usual }: NumberRange): number {
  const given = toText(value).trim();
  return given && Number.isFinite(Number(given)) ? Math.min(max, Math.max(min, Math.trunc(Number(given)))) : usual;
}
