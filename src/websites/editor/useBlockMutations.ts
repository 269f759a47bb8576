/*
 * Holds the four writes of a page's sections and keeps the cached list in step with their results.
 * Creating, deleting and reordering share the kind blockOrder, which useIsBlockOrderBusy watches
 * for. Updating goes through versionedWrite instead: it sends the version it expects, and when it
 * has to go over a newer one, joinLists merges the lists that both people may have changed. What
 * an update returns is put into the cache, where later changes find their version.
 */
import { useSyncExternalStore } from "react";
import { useTranslation } from "react-i18next";
import { queryClient } from "@/kernel/cache/query-client";
import type { Row } from "../page/row-lists";
import { changeCachedList, readRow, withRow } from "../saving/cached-list";
import { useConflictChoice } from "../saving/ConflictChoiceProvider";
import { mergeRowLists } from "../saving/merge-lists";
import { siteWrites, watchSiteWrites, type RecordChange } from "../saving/site-writes";
import { useSiteWrite } from "../saving/useSiteWrite";
import { versionedWrite } from "../saving/versioned-write";
import { blocksQuery } from "../sites/site-queries";
import { SiteBlock } from "../sites/site-records";
import { WebsiteBuilderService } from "../sites/website-builder-service";

/** A list in a section's content as its editor opened it, so that two people's changes to it can be joined. */
export interface RowListBase {
  /**
   * The rows as they were stored when the editor opened, before either person's change; the merge
   * measures both against them.
   */
  rows: unknown[];
  /** Older keys that may hold the same list. */
  aliases?: string[];
  /** The member that identifies a row. */
  identity?: string;
}

export interface BlockChange extends RecordChange {
  /** `content` holds only the changed keys, null for one that is cleared; beside it other fields of the section. */
  changes: { content?: Record<string, unknown>; collection_id?: string | null; is_enabled?: boolean };
  /**
   * Keys to delete from the section's settings, sent beside the changes as remove_settings.
   */
  removeSettingKeys?: string[];
  rowListBases?: Record<string, RowListBase>;
}

/**
 * The first list with rows wins, so an empty one under the main key gives way to an alias: {
 * images: [], photos: ["/b.jpg"] } yields the photos.
 */
const listIn = (content: Record<string, unknown>, keys: string[]): unknown[] =>
  keys.map((key) => content[key]).find((value): value is unknown[] => Array.isArray(value) && value.length > 0) ?? [];

/** The change as it goes over a colleague's newer version: lists that both have changed are joined. */
function joinLists({ changes, rowListBases = {} }: BlockChange, theirs: SiteBlock) {
  const content = { ...changes.content };
  for (const [key, { rows, aliases = [], identity }] of Object.entries(rowListBases)) {
    // A stored row can be a bare string, such as a photo's address, so each is put into an object
    // for the merge and taken out again afterwards.
    const wrap = (list: unknown[]) => list.map((row) => ({ row }));
    // Gives an empty string where the list has no identity member or the row lacks it.
    const identityOf = ({ row }: { row: unknown }) => String((identity && (row as Row | null)?.[identity]) || "");
    // A list that the user cleared arrives as null and counts as empty here.
    const mine = Array.isArray(content[key]) ? (content[key] as unknown[]) : [];
    const merged = mergeRowLists(
      wrap(rows),
      wrap(mine),
      wrap(listIn(theirs.content, [key, ...aliases])),
      identityOf,
    ).map(({ row }) => row);
    content[key] = merged.length ? merged : null;
    // The rows under older keys are already part of the merged list, so those keys are cleared to
    // keep them from being read in its place.
    for (const alias of aliases) content[alias] = null;
  }
  return content;
}

/** The writes of a page's sections. Each leaves the cached list as the server has it now. */
export function useBlockMutations(brandId: string, siteId: string, pageId: string) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor" });
  const { askChoice, markReloaded, ownSaves } = useConflictChoice();
  const query = blocksQuery(brandId, siteId, pageId);
  // Looks the section up at the time of the call, not of the render, so it sees the version left
  // by the latest write.
  const cached = (id: string) => queryClient.getQueryData(query.queryKey)?.find((block) => block.id === id);
  const keep = (block: SiteBlock) => changeCachedList(query, (blocks: SiteBlock[]) => withRow(blocks, block));

  const order = { brandId, siteId, kind: "blockOrder" };
  const createBlock = useSiteWrite({
    ...order,
    write: (payload: Record<string, unknown>, attempt) =>
      WebsiteBuilderService.createBlock(brandId, siteId, pageId, payload, attempt),
    // The block is taken out before it is put in, so a list that already holds it doesn't show it
    // twice. Without a position the old length is the index; if the filter shortened the list,
    // toSpliced clamps that to the end.
    onSuccess: (block, { insert_position }) =>
      changeCachedList(query, (blocks: SiteBlock[]) =>
        blocks
          .filter(({ id }) => id !== block.id)
          .toSpliced(typeof insert_position === "number" ? insert_position : blocks.length, 0, block),
      ),
    failure: t("errors.blockCreateFailed"),
  });

  const updateBlock = useSiteWrite({
    brandId,
    siteId,
    kind: "blocks",
    scope: `blocks:${pageId}`,
    write: (change: BlockChange, attempt) =>
      versionedWrite({
        subject: "section",
        of: SiteBlock,
        // Only an undefined version falls back to the cache, as with a picture replacement or a
        // choice of list; null counts as given. A version from an editor is looked up in ownSaves
        // under the same block key that write notes below, so that the user's own earlier saves
        // can be told from a colleague's.
        readCachedVersion: () =>
          change.version === undefined
            ? cached(change.id)?.lockVersion
            : ownSaves.after(`block:${change.id}`, change.version),
        async write(expected_version, copy) {
          const { id, changes, removeSettingKeys: remove_settings } = change;
          // Lists are joined only when there is a colleague's copy to go over; otherwise the
          // content is sent as patched.
          const content = copy && changes.content ? joinLists(change, copy) : changes.content;
          const body = { ...changes, ...(content && { content }), remove_settings, expected_version };
          const saved = await WebsiteBuilderService.updateBlock(brandId, siteId, pageId, id, body, attempt);
          // Where the server's answer carries no record, the section is read afresh; if it can't
          // be found, the write yields undefined and the cache stays as it is.
          const block = saved ?? (await readRow(query, id));
          if (!block) return undefined;
          // Of a larger step, somebody else has a part.
          if (saved || block.lockVersion === (expected_version ?? 0) + 1)
            ownSaves.note(expected_version, { ...block, id: `block:${id}` });
          // Stored before returning, so that a following change without a version of its own
          // starts from this one.
          await keep(block);
          return block;
        },
        readNow: () => readRow(query, change.id),
        applyServerRecord: (block) => void keep(block),
        askChoice,
        onReloaded: () => markReloaded(`block:${change.id}`),
      }),
    failure: t("errors.blockSaveFailed"),
  });

  const deleteBlock = useSiteWrite({
    ...order,
    write: ({ id }: SiteBlock, attempt) => WebsiteBuilderService.deleteBlock(brandId, siteId, pageId, id, attempt),
    confirm: {
      title: t("canvas.deleteTitle"),
      message: t("canvas.deleteBody"),
      confirmLabel: t("canvas.delete"),
      tone: "danger",
    },
    onSuccess: (_, { id }) => changeCachedList(query, (blocks: SiteBlock[]) => blocks.filter((each) => each.id !== id)),
    success: t("toasts.blockDeleted"),
    failure: t("errors.blockDeleteFailed"),
  });

  const reorderBlocks = useSiteWrite({
    ...order,
    write: (ids: string[], attempt) => WebsiteBuilderService.reorderBlocks(brandId, siteId, pageId, ids, attempt),
    // Without a list from the server, the cached sections are sorted by the ids just sent. A
    // section missing from them gets index -1 and so moves to the front.
    onSuccess: (saved, ids) =>
      changeCachedList(
        query,
        (blocks: SiteBlock[]) => saved ?? blocks.toSorted((one, other) => ids.indexOf(one.id) - ids.indexOf(other.id)),
      ),
    failure: t("errors.reorderFailed"),
  });

  return { createBlock, updateBlock, deleteBlock, reorderBlocks };
}

/** Whether sections are being added or moved: their places are then uncertain. */
export function useIsBlockOrderBusy(siteId: string): boolean {
  // Returns a plain boolean, so useSyncExternalStore redraws only when the answer flips, not on
  // every change to the writes. Updates have the kind blocks and don't count.
  const read = () =>
    siteWrites().some((write) => write.siteId === siteId && write.kind === "blockOrder" && write.state === "running");
  return useSyncExternalStore(watchSiteWrites, read);
}
