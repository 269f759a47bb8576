/*
 * Adds sections to a page and puts pictures into them, on top of the writes from
 * useBlockMutations. Inserting a picture takes three steps in a fixed order: get an address for
 * the source, create an image section, then fill that section. Replacing one skips the creation
 * and offers an undo that writes the former values back.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { showToast } from "@/kit/popups/toast";
import { knownDescription } from "../fields/known-description";
import { useMediaUpload, type PictureSource } from "../fields/useMediaUpload";
import { blockFieldPatch, type BlockContent, type BlockFieldDef } from "../page/block-fields";
import { SECTION_TYPES, sectionTypeOf } from "../page/section-types";
import type { SiteBlock } from "../sites/site-records";
import { useBlockMutations, useIsBlockOrderBusy } from "./useBlockMutations";

interface NewBlock {
  blockType: string;
  collectionId?: string;
  /** The place among `orderedIds`, from 0; without it the section goes to the page's end. */
  insertIndex?: number;
  /**
   * The ids of the page's sections in their present order; only their number is used, to tell
   * whether insertIndex lies before the end.
   */
  orderedIds?: string[];
  content?: BlockContent;
}

export function useAddBlock(brandId: string, siteId: string, pageId: string) {
  const { createBlock } = useBlockMutations(brandId, siteId, pageId);
  return {
    addBlock({ blockType, collectionId, insertIndex, orderedIds, content }: NewBlock): Promise<SiteBlock> {
      // A collection is sent only for section types that take one; for others a given collectionId
      // is ignored.
      const isBound = !!sectionTypeOf(blockType)?.collection;
      // With three sections, index 1 is sent as the position, while index 3 is left out and the
      // section is appended.
      const isInside = insertIndex !== undefined && orderedIds !== undefined && insertIndex < orderedIds.length;
      return createBlock({
        block_type: blockType,
        is_enabled: true,
        ...(content && { content }),
        ...(isBound && collectionId && { collection_id: Number(collectionId) }),
        ...(isInside && { insert_position: insertIndex }),
      });
    },
    isPending: createBlock.isPending,
    isBlocked: useIsBlockOrderBusy(siteId),
  };
}

/**
 * The first image field of the type is the one that a dropped picture fills; types without one
 * give undefined.
 */
const pictureFieldOf = (blockType: string) => sectionTypeOf(blockType)?.fields.find(({ type }) => type === "image");

/** Whether a picture that is dropped on the section replaces its own. */
export const hasPicture = ({ blockType }: SiteBlock): boolean => !!pictureFieldOf(blockType);

export function useBlockImageActions(brandId: string, siteId: string, pageId: string) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.media" });
  const { addBlock } = useAddBlock(brandId, siteId, pageId);
  const { updateBlock } = useBlockMutations(brandId, siteId, pageId);
  const { addressOf, isUploading } = useMediaUpload(brandId, siteId);
  const [isInsertingImage, setIsInsertingImage] = useState(false);

  /** The picture with its description, where the loaded part of the media library has one. */
  const pictureContent = (field: BlockFieldDef, address: string) => ({
    ...blockFieldPatch(field, address),
    ...(field.descriptionKey && { [field.descriptionKey]: knownDescription(brandId, siteId, address) || null }),
  });

  // Resolves to undefined when the source yields no address. The busy flag is set before the
  // upload and cleared in finally, so it also falls after an early return or an error.
  async function insertImageAt(insertIndex: number, source: PictureSource, orderedIds: string[]) {
    setIsInsertingImage(true);
    try {
      const address = await addressOf(source);
      // Checked before the section is created, so that a source without an address leaves no empty
      // image section on the page.
      if (!address) return undefined;
      const block = await addBlock({ blockType: "image", insertIndex, orderedIds });
      const content = pictureContent(SECTION_TYPES.image.fields[0]!, address);
      // No version is passed, so updateBlock takes the cached one of the section just created.
      return await updateBlock({ id: block.id, changes: { content } });
    } finally {
      setIsInsertingImage(false);
    }
  }

  // Does nothing for a section type without an image field or a source without an address.
  async function replaceBlockImage(block: SiteBlock, source: PictureSource): Promise<void> {
    const field = pictureFieldOf(block.blockType);
    const address = field && (await addressOf(source));
    if (!address) return;
    const content = pictureContent(field, address);
    // Only the keys about to be written are remembered. One that the section lacked is kept as
    // null, so that undo clears it again; leaving it out would keep the new value.
    const before = Object.fromEntries(Object.keys(content).map((key) => [key, block.content[key] ?? null]));
    await updateBlock({ id: block.id, changes: { content } });
    showToast(t("imageReplaced"), "success", {
      action: { label: t("undo"), onClick: () => updateBlock.start({ id: block.id, changes: { content: before } }) },
    });
  }

  return { insertImageAt, replaceBlockImage, isUploading, isInsertingImage };
}
