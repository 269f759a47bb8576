/*
 * Ties the server calls for a collection's entries to the cached list, with the messages and the
 * question that go along. Changing an entry takes the longest path: a version to expect is chosen,
 * partial maps are laid over the stored entry, and the answer is noted and put in the list. The
 * means to read the row again and to ask the user are handed to versionedWrite for when versions
 * clash. Later updates take their base and often their version from the cached list, so it has to
 * be kept current after each write.
 */
import { useTranslation } from "react-i18next";
import { isObject } from "@/kernel/api/loose-values";
import { queryClient } from "@/kernel/cache/query-client";
import { sentences } from "@/kit/values/sentences";
import { changeCachedList, readRow, withRow } from "../saving/cached-list";
import { useConflictChoice } from "../saving/ConflictChoiceProvider";
import type { RecordChange } from "../saving/site-writes";
import { useSiteWrite } from "../saving/useSiteWrite";
import { versionedWrite } from "../saving/versioned-write";
import { itemsQuery } from "../sites/site-queries";
import { SiteCollectionItem, type SiteCollection } from "../sites/site-records";
import { WebsiteBuilderService } from "../sites/website-builder-service";

/** Maps of an entry that go whole, with the changes laid over them. */
const MAPS = ["fields", "body", "seo"] as const;

/** The writes of a collection's entries. Each leaves the cached list as the server has it now. */
export function useCollectionItemMutations(brandId: string, siteId: string, collection: SiteCollection) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "collectionItems" });
  const { t: ofSite } = useTranslation("websiteBuilder", { keyPrefix: "settings" });
  const { t: common } = useTranslation();
  const { askChoice, markReloaded, ownSaves } = useConflictChoice();
  const { id: collectionId, hasDetailPages } = collection;
  const query = itemsQuery(brandId, siteId, collectionId);
  // Updates and reorders of one collection carry the same scope, such as items:7 for collection 7.
  // Creating and deleting carry none.
  const scope = `items:${collectionId}`;
  const shared = { brandId, siteId, kind: "items" };
  // Reads the cache when called and not when rendered, so a write sees what an earlier one kept.
  // It gives undefined if the list isn't loaded or lacks the entry.
  const cached = (id: string) => queryClient.getQueryData(query.queryKey)?.find((item) => item.id === id);
  const keep = (item: SiteCollectionItem) =>
    changeCachedList(query, (items: SiteCollectionItem[]) => withRow(items, item));

  const createItem = useSiteWrite({
    ...shared,
    write: (payload: Record<string, unknown>, attempt) =>
      WebsiteBuilderService.createCollectionItem(brandId, siteId, collectionId, payload, attempt),
    onSuccess: keep,
    success: (_, { status }) => t(status === "draft" ? "toasts.created" : "toasts.savedForNextPublish"),
    failure: t("errors.createFailed"),
  });

  const updateItem = useSiteWrite({
    ...shared,
    scope,
    write: ({ id, changes, version }: RecordChange, attempt) =>
      versionedWrite({
        subject: "item",
        of: SiteCollectionItem,
        // A version given by the caller goes through ownSaves, which hears of finished updates
        // below under the same key. Without one, the cached lockVersion is used.
        readCachedVersion: () =>
          version === undefined ? cached(id)?.lockVersion : ownSaves.after(`item:${id}`, version),
        // A copy passed in by versionedWrite goes before the cached entry as the base for the
        // maps.
        async write(expected_version, copy) {
          const stored = copy ?? cached(id);
          // With a stored seo of title A and description B, a change of the title to C sends title
          // C and description B. The merge is one level deep, so an object inside a map is
          // replaced whole, and leaving a key out doesn't remove it.
          const maps = MAPS.filter((name) => isObject(changes[name])).map((name) => [
            name,
            { ...stored?.[name], ...(changes[name] as object) },
          ]);
          // The order matters: the merged maps must come after the changes to replace the partial
          // ones, and expected_version comes last so that no changed key can override it.
          const body = { ...changes, ...Object.fromEntries(maps), expected_version };
          const item = await WebsiteBuilderService.updateCollectionItem(brandId, siteId, id, body, attempt);
          // The id gets the item: prefix because the version lookup and markReloaded use that key.
          // All three have to agree.
          ownSaves.note(expected_version, { ...item, id: `item:${id}` });
          await keep(item);
          return item;
        },
        readNow: () => readRow(query, id),
        applyServerRecord: (item) => void keep(item),
        askChoice,
        onReloaded: () => markReloaded(`item:${id}`),
      }),
    // Also a post that was scheduled comes out at its time, unless the website is published without it.
    success: (_, { changes }) =>
      t("status" in changes || "publish_at" in changes ? "toasts.savedForNextPublish" : "toasts.saved"),
    failure: t("errors.saveFailed"),
  });

  const deleteItem = useSiteWrite({
    ...shared,
    write: ({ id }: SiteCollectionItem, attempt) =>
      WebsiteBuilderService.deleteCollectionItem(brandId, siteId, id, attempt),
    // The sentence about changed addresses is for entries that have a page of their own and aren't
    // drafts. Otherwise sentences gets false in its place.
    confirm: ({ title, status }) => ({
      title: t("deleteTitle"),
      message: sentences(
        t("deleteBody", { title }),
        hasDetailPages && status !== "draft" && ofSite("redirects.addressChanged"),
      ),
      confirmLabel: common("delete"),
      tone: "danger",
    }),
    onSuccess: (_, { id }) =>
      changeCachedList(query, (items: SiteCollectionItem[]) => items.filter((each) => each.id !== id)),
    success: (_, { status }) => t(status === "draft" ? "toasts.deleted" : "toasts.savedForNextPublish"),
    failure: t("errors.deleteFailed"),
  });

  const reorderItems = useSiteWrite({
    ...shared,
    kind: "itemOrder",
    scope,
    write: (ids: string[], attempt) =>
      WebsiteBuilderService.reorderCollectionItems(brandId, siteId, collectionId, ids, attempt),
    // The answer replaces the cached list as a whole, so it has to hold the full list in its new
    // order.
    onSuccess: (items) => changeCachedList(query, () => items),
    failure: t("errors.reorderFailed"),
  });

  return { createItem, updateItem, deleteItem, reorderItems };
}
