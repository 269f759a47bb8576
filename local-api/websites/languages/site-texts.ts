/*
 * Lists the texts of a site snapshot that can be translated, each with a key that tells where it
 * stands. Every record passes through one reader, which keeps strings with at least one letter and
 * trims them. Field definitions of the section and collection types decide which values count as
 * words. Texts inside a record get a longer id after a dot, so the record can still be read off
 * the start of the key.
 */
import { COLLECTION_TYPES, type CollectionType } from "../../../src/websites/page/collection-types.ts";
import { readOwnQuestions } from "../../../src/websites/page/form-questions.ts";
import { readItemPhotos, readPhotos, type SitePhoto } from "../../../src/websites/page/photos.ts";
import { storedRows } from "../../../src/websites/page/row-lists.ts";
import { sectionTypeOf } from "../../../src/websites/page/section-types.ts";
import type { SiteSnapshot } from "../records.ts";

/** A text that visitors read, and where it stands. */
export interface SiteText {
  /**
   * Place, id and name, as in "page:101:title", or "block:7.2:name" for the row at index 2 of
   * block 7's list.
   */
  key: string;
  place: "site" | "page" | "block" | "collection" | "item";
  source: string;
}

type Values = Record<string, unknown>;

const WORDED = ["text", "textarea", "richtext"];
/**
 * Fields of other types, such as numbers, are left out. Without field definitions the result is
 * empty.
 */
const pick = (values: Values, fields: readonly { key: string; type: string }[] = []): Values =>
  Object.fromEntries(fields.filter(({ type }) => WORDED.includes(type)).map(({ key }) => [key, values[key]]));

/** Texts of a list under their own words, so that each keeps its translation wherever it moves to. */
const listed = (texts: string[]): Values => Object.fromEntries(texts.map((text) => [text, text]));
/**
 * Two photos with the same caption give one entry, and so one translation.
 */
const captionsOf = (photos: SitePhoto[]) => listed(photos.map(({ caption }) => caption));

/** All texts of a website that have a translation in another language. */
export function textsOf({ site, pages, blocks, collections, items }: SiteSnapshot): SiteText[] {
  // The letter may be of any script: "£900" is dropped and "Evening" stays.
  const read = (place: SiteText["place"], id: string, texts: Values): SiteText[] =>
    Object.entries(texts).flatMap(([name, text]) =>
      // A figure, such as a price, is the same everywhere.
      typeof text === "string" && /\p{L}/u.test(text)
        ? { key: `${place}:${id}:${name}`, place, source: text.trim() }
        : [],
    );
  return [
    ...read("site", site.id, { footer: site.settings.footer_text }),
    ...pages.flatMap(({ id, title, nav_label, seo }) =>
      read("page", id, { title, nav_label, search: seo.title, description: seo.description }),
    ),
    ...blocks.flatMap(({ id, block_type, content }) => {
      const type = sectionTypeOf(block_type);
      // A section type that is unknown or has no list gives no rows.
      const rows = type?.rows ? storedRows(type.rows, content) : [];
      return [
        ...read("block", id, {
          ...pick(content, type?.fields),
          ...(block_type === "event_calendar" && { category: "" }),
        }),
        ...rows.flatMap((row, at) => read("block", `${id}.${at}`, pick(row, type?.rows?.fields))),
        ...readOwnQuestions(content).flatMap(({ label, placeholder, type: asked, choices }, at) => [
          ...read("block", `${id}.question-${at}`, { label, placeholder }),
          ...read("block", `${id}.question-${at}.choice`, listed(asked === "select" ? choices : [])),
        ]),
        ...read("block", `${id}.caption`, captionsOf([content.images, content.photos].flatMap(readPhotos))),
      ];
    }),
    ...collections.flatMap(({ id, name }) => read("collection", id, { name })),
    ...items.flatMap(({ id, collectionId, title, excerpt, body, fields }) => {
      // The type of the entry's collection decides which of its fields hold words. If the
      // collection isn't in the snapshot, no fields are picked, while title, excerpt and body
      // still are.
      const type = collections.find((collection) => collection.id === collectionId)?.collection_type as CollectionType;
      return [
        ...read("item", id, { title, excerpt, html: body.html, ...pick(fields, COLLECTION_TYPES[type]?.fields) }),
        ...read("item", `${id}.caption`, captionsOf(readItemPhotos(fields))),
      ];
    }),
  ];
}
