import { htmlToText } from "@/kernel/format/text";
import { asClock } from "@/kernel/format/wall-clock";
import { blockFieldPatch, isTruthySetting, readBlockField, readToggleOn } from "../page/block-fields";
import type { BlockContent, BlockFieldDef } from "../page/block-fields";
import type { SitePhoto } from "../page/photos";

export type FieldValue = string | boolean | number | null;
export type FieldValues = Record<string, FieldValue>;

function readFieldValue(field: BlockFieldDef, content: BlockContent): FieldValue {
  if (field.type === "toggle") return isTruthySetting(content[field.key]);
  if (field.type === "toggleOn") return readToggleOn(content, field) === "";
  const text = readBlockField(content, field);
  if (field.type === "number") return text.trim() && Number.isFinite(Number(text)) ? Number(text) : null;
  return text;
}

/** What a form shows of a section's or an entry's fields. */
export const readFieldValues = (fields: readonly BlockFieldDef[], content: BlockContent): FieldValues =>
  Object.fromEntries(fields.map((field) => [field.key, readFieldValue(field, content)]));

/** Rich text in which there is nothing to see counts as none. */
const tidyRichText = (html: string): string => (htmlToText(html) || /<(img|iframe|hr)\b/i.test(html) ? html : "");

function toStored({ type }: BlockFieldDef, value: FieldValue | undefined): string {
  if (type === "toggle") return value ? "1" : "";
  if (type === "toggleOn") return value ? "" : "0";
  if (type === "richtext") return tidyRichText(String(value ?? ""));
  if (type === "datetime") return asClock(String(value ?? ""));
  return String(value ?? "").trim();
}

/** The change of the content for those fields whose values differ. */
export function fieldsPatch(
  fields: readonly BlockFieldDef[],
  before: FieldValues,
  now: FieldValues,
): Record<string, string | null> {
  const changed = fields.filter(({ key }) => before[key] !== now[key]);
  return Object.assign({}, ...changed.map((field) => blockFieldPatch(field, toStored(field, now[field.key]))));
}

/** The photo as content keeps it, with whatever else was stored with it. */
function storePhoto({ url, caption, stored }: SitePhoto): unknown {
  if (typeof stored === "object" && stored) return { ...stored, url, caption: caption.trim() };
  return caption.trim() ? { url, caption: caption.trim() } : url;
}

/** A list of photos as content keeps it: the edited ones, then those entries that no editor shows. */
export function storePhotos(photos: readonly SitePhoto[], stored: unknown, shown: readonly SitePhoto[]): unknown[] {
  const others = (Array.isArray(stored) ? stored : []).filter((entry) => !shown.some((each) => each.stored === entry));
  return [...photos.map(storePhoto), ...others];
}
