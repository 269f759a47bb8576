/*
 * Ties the server calls for a site's collections to the cached list of collections and to the
 * messages shown afterwards. Created and changed collections are put in the list as the server
 * answers them, a deleted one is filtered out by its id, and a new order replaces the list as a
 * whole. Deleting asks first, and its texts are partly borrowed from the entries and the site
 * settings.
 */
import { useTranslation } from "react-i18next";
import { changeCachedList, withRow } from "../saving/cached-list";
import type { RecordChange } from "../saving/site-writes";
import { useSiteWrite } from "../saving/useSiteWrite";
import { collectionsQuery } from "../sites/site-queries";
import type { SiteCollection } from "../sites/site-records";
import { WebsiteBuilderService } from "../sites/website-builder-service";

/** The writes of a site's lists of content. Each leaves the cached list as the server has it now. */
export function useCollectionMutations(brandId: string, siteId: string) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "collections" });
  const { t: ofEntries } = useTranslation("websiteBuilder", { keyPrefix: "collectionItems" });
  const { t: ofSite } = useTranslation("websiteBuilder", { keyPrefix: "settings" });
  const { t: common } = useTranslation();
  const query = collectionsQuery(brandId, siteId);
  const shared = { brandId, siteId, kind: "collections" };
  const keep = (collection: SiteCollection) =>
    changeCachedList(query, (collections: SiteCollection[]) => withRow(collections, collection));

  const createCollection = useSiteWrite({
    ...shared,
    write: (payload: Record<string, unknown>, attempt) =>
      WebsiteBuilderService.createCollection(brandId, siteId, payload, attempt),
    onSuccess: keep,
    success: t("toasts.created"),
    failure: t("errors.createFailed"),
  });

  const updateCollection = useSiteWrite({
    ...shared,
    // Only the id and the changes are sent. A version that a RecordChange may carry isn't used
    // here, unlike with the entries of a collection.
    write: ({ id, changes }: RecordChange, attempt) =>
      WebsiteBuilderService.updateCollection(brandId, siteId, id, changes, attempt),
    onSuccess: keep,
    success: t("toasts.saved"),
    failure: t("errors.saveFailed"),
  });

  const deleteCollection = useSiteWrite({
    ...shared,
    write: ({ id }: SiteCollection, attempt) => WebsiteBuilderService.deleteCollection(brandId, siteId, id, attempt),
    // A collection without detail pages has no page addresses to lose, so the message is false and
    // the question consists of its title.
    confirm: ({ name, hasDetailPages }) => ({
      title: t("deleteConfirm", { name }),
      message: hasDetailPages && ofSite("redirects.addressChanged"),
      confirmLabel: common("delete"),
      tone: "danger",
    }),
    // The list is filtered by the id of the collection that was passed in, so nothing is needed
    // from the server's answer.
    onSuccess: (_, { id }) =>
      changeCachedList(query, (collections: SiteCollection[]) => collections.filter((each) => each.id !== id)),
    success: ofEntries("toasts.savedForNextPublish"),
    failure: t("errors.deleteFailed"),
  });

  // The kind has to come after the shared values, since it replaces their collections with
  // collectionOrder.
  const reorderCollections = useSiteWrite({
    ...shared,
    kind: "collectionOrder",
    scope: "collections",
    write: (ids: string[], attempt) => WebsiteBuilderService.reorderCollections(brandId, siteId, ids, attempt),
    onSuccess: (collections) => changeCachedList(query, () => collections),
    failure: t("errors.reorderFailed"),
  });

  return { createCollection, updateCollection, deleteCollection, reorderCollections };
}
