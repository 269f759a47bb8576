/*
 * Turns a stored entry into the values that its editor holds, and those values into what is sent
 * on saving. toEntryChanges reads the opened entry a second time with readEntryValues and compares
 * the two sets of values. Both sides are thus read alike, and tidying done while reading doesn't
 * count as an edit. In the result, null clears a field.
 */
import { changesOf, isSame } from "@/kernel/form/form-values";
import { fromFieldTime, toFieldTime } from "@/kernel/format/dates";
import { fieldsPatch, readFieldValues, storePhotos, type FieldValues } from "../fields/field-values";
import type { BlockFieldDef } from "../page/block-fields";
import { collectionTypeOf, readDetails, type EntryDetail } from "../page/collection-types";
import { readItemPhotos, readPhotos, type SitePhoto } from "../page/photos";
import type { SiteCollection, SiteCollectionItem } from "../sites/site-records";

/** What the editor of an entry holds. */
export interface EntryValues {
  id: string | undefined;
  /**
   * The entry's lockVersion when it was read, which goes along with an update. Null for a new
   * entry.
   */
  version: number | null;
  /** The entry as the editor opened it: only what differs from it is saved. */
  opened: SiteCollectionItem | undefined;
  title: string;
  excerpt: string;
  slug: string;
  status: string;
  /** On the viewer's clock. */
  publishAt: string;
  fields: FieldValues;
  photos: SitePhoto[];
  details: EntryDetail[];
  /** HTML. */
  text: string;
}

/** Its answer is a text, which older entries keep as their excerpt. */
const isQuestion = ({ collectionType }: SiteCollection) => collectionType === "faqs";
export const hasExcerpt = (collection: SiteCollection) => !isQuestion(collection);
/**
 * A question has a text even without detail pages, as its answer is kept there.
 */
export const hasText = (collection: SiteCollection) => isQuestion(collection) || collection.hasDetailPages;

/**
 * The ampersand has to go first. Otherwise the one in a fresh "&lt;" would be escaped again, into
 * "&amp;lt;".
 */
const escapeHtml = (text: string) => text.replaceAll("&", "&amp;").replaceAll("<", "&lt;");

function readText(collection: SiteCollection, { body, excerpt }: SiteCollectionItem): string {
  // A stored string counts even when it is empty. Only without one does a question fall back to
  // its excerpt.
  if (typeof body.html === "string") return body.html;
  return isQuestion(collection) && excerpt ? `<p>${escapeHtml(excerpt)}</p>` : "";
}

/** A new entry may start with some of its fields. */
export function readEntryValues(
  collection: SiteCollection,
  item: SiteCollectionItem | undefined,
  firstFields: FieldValues = {},
): EntryValues {
  const type = collectionTypeOf(collection.collectionType);
  const content = item?.fields ?? {};
  // firstFields comes last and so wins over what was read. toEntryChanges reads without it, so
  // these fields differ from its starting values and are sent.
  return {
    id: item?.id,
    version: item?.lockVersion ?? null,
    opened: item,
    title: item?.title ?? "",
    excerpt: item?.excerpt ?? "",
    slug: item?.slug ?? "",
    status: item?.status ?? "published",
    publishAt: toFieldTime(item?.publishAt),
    fields: { ...readFieldValues(type.fields, content), ...firstFields },
    photos: type.hasPhotos ? readItemPhotos(content) : [],
    details: readDetails(content, type),
    text: item ? readText(collection, item) : "",
  };
}

/**
 * Both sides of the comparison pass through here, so "Ada " against "Ada" is no change.
 */
const toMainFields = ({ title, excerpt, slug, status, publishAt }: EntryValues) => ({
  title: title.trim(),
  excerpt: excerpt.trim(),
  slug: slug.trim(),
  status,
  publish_at: fromFieldTime(publishAt),
});

/**
 * storePhotos is also given what is stored and the photos read from it, so that stored items which
 * can't be read as pictures are kept. The cover follows the first picture and is cleared with the
 * last.
 */
function changedPhotos(photos: SitePhoto[], stored: unknown) {
  const kept = storePhotos(photos, stored, readPhotos(stored));
  return { photos: kept.length ? kept : null, cover: photos[0]?.url ?? null };
}

/**
 * Rows without a name are dropped. Changing Size from "M" to "L" sends only Size, and emptying its
 * value sends null, just as removing the row does.
 */
function changedDetails(before: EntryDetail[], now: EntryDetail[]) {
  const named = now.map(({ name, value }) => ({ name: name.trim(), value: value.trim() })).filter(({ name }) => name);
  const gone = before.filter(({ name }) => !named.some((detail) => detail.name === name));
  const changed = named.filter((detail) => !before.some((each) => isSame(each, detail)));
  return Object.fromEntries([
    ...gone.map(({ name }) => [name, null]),
    ...changed.map(({ name, value }) => [name, value || null]),
  ]);
}

/**
 * Lets the text be compared by fieldsPatch in the same way as a type's own fields.
 */
const TEXT: BlockFieldDef = { key: "html", type: "richtext", labelKey: "body" };

/** What the server is sent, under its names: of an entry that is there only what has changed. */
export function toEntryChanges(collection: SiteCollection, now: EntryValues): Record<string, unknown> {
  const { opened } = now;
  const stored = opened?.fields ?? {};
  // For a new entry these are the empty values, so whatever was filled in counts as changed.
  const before = readEntryValues(collection, opened);
  const patch = fieldsPatch(collectionTypeOf(collection.collectionType).fields, before.fields, now.fields);
  const fields = {
    // An older key is cleared only where the entry has it.
    ...Object.fromEntries(Object.entries(patch).filter(([name, value]) => value !== null || name in stored)),
    ...(!isSame(before.photos, now.photos) && changedPhotos(now.photos, stored.photos)),
    ...changedDetails(before.details, now.details),
  };
  const body = fieldsPatch([TEXT], { html: before.text }, { html: now.text });
  const isTextNew = Object.keys(body).length > 0;
  // Once a question's text changes, its excerpt is emptied, or readText would bring the old answer
  // back after the text is cleared.
  const main = toMainFields(isTextNew && isQuestion(collection) ? { ...now, excerpt: "" } : now);
  // Spreading 0 or false adds nothing, so unchanged fields and body are left out altogether.
  // EntryForm relies on this when it looks for an empty result. A new entry sends its main fields
  // even where they are blank.
  return {
    ...(opened ? changesOf(toMainFields(before), main) : main),
    ...(Object.keys(fields).length && { fields }),
    ...(isTextNew && { body }),
  };
}
