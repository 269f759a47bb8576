/*
 * Converts a stored section into the values its editor holds, and those values back into the
 * smallest change to save. Both directions meet in the opened snapshot: toBlockChange reads it
 * again with readBlockValues and compares the result with the present values. Lists also travel
 * with the rows they started from, so that useBlockMutations can join them with a colleague's
 * changes.
 */
import { isSame } from "@/kernel/form/form-values";
import { fieldsPatch, readFieldValues, storePhotos, type FieldValues } from "../../fields/field-values";
import { readFormMode, readOwnQuestions, type FormMode, type FormQuestion } from "../../page/form-questions";
import { readPhotos, type SitePhoto } from "../../page/photos";
import { readRows, rowsPatch, storedRows, type Row } from "../../page/row-lists";
import { sectionTypeOf } from "../../page/section-types";
import type { SiteBlock } from "../../sites/site-records";
import type { BlockChange, RowListBase } from "../useBlockMutations";

/** What the editor of a section holds. */
export interface BlockValues {
  id: string;
  version: number | null;
  /** The section as the editor opened it: only what differs from it is saved. */
  opened: Pick<SiteBlock, "content" | "settings" | "collectionId">;
  fields: FieldValues;
  images: SitePhoto[];
  rows: Row[];
  mode: FormMode;
  questions: FormQuestion[];
  collectionId: string;
}

/**
 * The older photos key counts only when images yields no readable photo and photos does: images []
 * with photos ["/b.jpg"] gives the photos list. With neither readable, images is returned,
 * whatever it holds.
 */
const storedImages = ({ images, photos }: SiteBlock["content"]): unknown =>
  readPhotos(images).length || !readPhotos(photos).length ? images : photos;

export function readBlockValues({
  id,
  blockType,
  content,
  settings,
  collectionId,
  lockVersion,
}: SiteBlock): BlockValues {
  const type = sectionTypeOf(blockType);
  const fields = readFieldValues(type?.fields ?? [], content);
  // The list used to be a setting.
  if ("mailing_list" in fields && typeof settings.mailing_list_slug === "string")
    fields.mailing_list ||= settings.mailing_list_slug;
  return {
    id,
    version: lockVersion,
    opened: { content, settings, collectionId },
    fields,
    images: readPhotos(storedImages(content)),
    rows: type?.rows ? readRows(type.rows, content) : [],
    mode: readFormMode(blockType, content),
    questions: readOwnQuestions(content),
    collectionId: collectionId ?? "",
  };
}

/** The save that these values need. */
export function toBlockChange(blockType: string, now: BlockValues): BlockChange {
  const type = sectionTypeOf(blockType);
  const { id, version, opened } = now;
  const { content } = opened;
  // Both sides go through the same reader, so defaults and tidied values cancel out and untouched
  // parts produce no patch. The value of isEnabled only completes the record; the reader ignores
  // it.
  const before = readBlockValues({ ...opened, id, blockType, isEnabled: true, lockVersion: version });
  const patch: Record<string, unknown> = fieldsPatch(type?.fields ?? [], before.fields, now.fields);
  const rowListBases: Record<string, RowListBase> = {};

  if (type?.hasGallery && !isSame(before.images, now.images)) {
    const stored = storedImages(content);
    const images = storePhotos(now.images, stored, before.images);
    // The older key is cleared along with the write. Otherwise, emptying the gallery would let
    // storedImages fall back to photos and bring the old pictures back.
    Object.assign(patch, { images: images.length ? images : null, photos: null });
    // The base is the raw stored list, not the photos read from it, because the join compares it
    // with a colleague's raw list.
    rowListBases.images = { rows: Array.isArray(stored) ? stored : [], aliases: ["photos"] };
  }
  if (type?.rows && !isSame(before.rows, now.rows)) {
    Object.assign(patch, rowsPatch(type.rows, now.rows));
    rowListBases[type.rows.contentKey] = { rows: storedRows(type.rows, content), aliases: type.rows.aliasKeys };
  }
  if (type?.isForm && !isSame([before.mode, before.questions], [now.mode, now.questions])) {
    patch.mode = now.mode;
    // Leaving custom mode patches the mode alone, so the user's own questions stay in the content.
    // The builtIn mark is dropped before saving.
    if (now.mode === "custom") patch.fields = now.questions.map(({ builtIn: _, ...question }) => question);
    // After a switch from another mode there is no base, so joinLists sends the questions as they
    // are.
    if (now.mode === "custom" && before.mode === "custom")
      rowListBases.fields = { rows: before.questions.map(({ builtIn: _, ...each }) => each), identity: "key" };
  }

  // The old setting has to go once the field is saved: readBlockValues falls back to it when the
  // field is empty, so a cleared mailing list would return.
  const isListMoved = "mailing_list" in patch && !!opened.settings.mailing_list_slug;
  return {
    id,
    version,
    changes: {
      ...(Object.keys(patch).length && { content: patch }),
      ...(now.collectionId !== before.collectionId && { collection_id: now.collectionId || null }),
    },
    ...(isListMoved && { removeSettingKeys: ["mailing_list_slug"] }),
    ...(Object.keys(rowListBases).length && { rowListBases }),
  };
}
