/*
 * Shows the website's collections, and in their place the entries of the one that is open. Only
 * the id of the open collection is kept, and its record is looked up in the loaded list at each
 * drawing, so a renamed collection shows its new name. A place handed in by the editor can open a
 * collection or one of its entries, after the user has been asked about unsaved changes. Creating
 * and editing a collection share one dialog, which lies over either view.
 */
import { useQuery } from "@tanstack/react-query";
import { useEffect, useEffectEvent, useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { RowMenu } from "@/kit/actions/Actions";
import { SortableList } from "@/kit/drag/SortableList";
import { Icon } from "@/kit/icons/Icon";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { websiteBuilderContentWalkthrough } from "@/kit/walkthrough/definitions/websites";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import type { PanelProps } from "../editor/panels";
import { useLocalOrder } from "../saving/useLocalOrder";
import { collectionsQuery } from "../sites/site-queries";
import type { SiteCollection } from "../sites/site-records";
import { BackButton } from "./BackButton";
import { CollectionDialog } from "./CollectionDialog";
import { CollectionEntries } from "./CollectionEntries";
import { useCollectionMutations } from "./useCollectionMutations";
import { useEntryQuestion } from "./useEntryQuestion";

/**
 * What is open, by ids alone. The itemId is used only when the entries are mounted; what the user
 * opens afterwards is known to CollectionEntries and not here.
 */
interface OpenCollection {
  id: string;
  itemId?: string;
  /** Asked for again, it opens anew. */
  turn: number;
}

/** The website's lists of content, one of which can be open with its entries. */
export function ContentPanel({ brandId, site, place, onUnsaved }: PanelProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "collections" });
  const collections = useQuery(collectionsQuery(brandId, site.id));
  // One question serves the whole panel: the entry form reports unsaved changes to it, and the
  // steps that leave the form ask it. The back button in the header below doesn't need to ask,
  // since CollectionEntries draws the header only over its list, never over the ordinary form.
  const question = useEntryQuestion(site.id, onUnsaved);
  const [open, setOpen] = useState<OpenCollection>();
  // The turn is the key of CollectionEntries. Opening the same collection again raises it, say
  // from 1 to 2, so the entries are mounted anew and take up the new itemId. Without it, asking
  // for another entry of the collection already open would change nothing on the page.
  const openList = (id: string, itemId?: string) =>
    setOpen((before) => ({ id, itemId, turn: (before?.turn ?? 0) + 1 }));
  // Undefined while the dialog is closed, an empty object for a new collection, and with a
  // collection for editing that one.
  const [dialog, setDialog] = useState<{ collection?: SiteCollection }>();
  useWalkthrough(websiteBuilderContentWalkthrough, { skipIfActive: true });

  // Lets the effect ask the question as it stands at that moment, with no need to name it as a
  // dependency. Otherwise a new question object could run the effect again and reopen the place.
  const mayLeave = useEffectEvent(() => question.mayLeave());
  // Runs for each new place object, even if it holds the same ids, so the same entry can be asked
  // for twice. A place without a collection changes nothing. The answer comes later, and only a
  // yes opens the collection; after a no, the user stays with the open form.
  useEffect(() => {
    const { collectionId, itemId } = place ?? {};
    if (collectionId) void mayLeave().then((may) => may && openList(collectionId, itemId));
  }, [place]);

  return (
    <LoadState
      of={collections}
      isEmpty={() => false}
      loading={<LoadingPanel rows={4} label={t("loading")} />}
      failedTitle={t("loadError")}
    >
      {(loaded) => {
        // No match means that the list of collections is shown. This covers the start, when
        // nothing is open, as well as an id that the loaded data doesn't hold, such as that of a
        // collection just created whose list hasn't been loaded again.
        const collection = loaded.find(({ id }) => id === open?.id);
        return (
          <div data-walkthrough="website-content-tab">
            {collection ? (
              <CollectionEntries
                key={open?.turn}
                brandId={brandId}
                site={site}
                collection={collection}
                firstOpen={open?.itemId ? { id: open.itemId } : undefined}
                question={question}
                header={
                  <>
                    <BackButton onClick={() => setOpen(undefined)}>{t("title")}</BackButton>
                    <div className="tw:flex tw:items-center tw:justify-between tw:gap-2">
                      <h3 className="tw:text-base tw:font-semibold tw:wrap-anywhere">{collection.name}</h3>
                      <Button
                        variant="ghost"
                        size="icon-compact"
                        aria-label={t("modal.editTitle")}
                        title={t("modal.editTitle")}
                        startIcon={<Icon name="settings" size={16} />}
                        onClick={() => setDialog({ collection })}
                      />
                    </div>
                  </>
                }
              />
            ) : (
              <div className="tw:flex tw:flex-col tw:gap-3">
                <CollectionList
                  brandId={brandId}
                  siteId={site.id}
                  collections={loaded}
                  onOpen={openList}
                  onEdit={(edited) => setDialog({ collection: edited })}
                />
                <Button
                  variant="tertiary"
                  fitContent
                  className={loaded.length ? undefined : "tw:self-center"}
                  startIcon={<Icon name="plus" size={16} />}
                  onClick={() => setDialog({})}
                >
                  {t("add")}
                </Button>
              </div>
            )}
            {dialog && (
              <CollectionDialog
                brandId={brandId}
                site={site}
                collection={dialog.collection}
                onCreated={({ id }) => openList(id)}
                onClose={() => setDialog(undefined)}
              />
            )}
            {question.dialog}
          </div>
        );
      }}
    </LoadState>
  );
}

/**
 * The parent decides what opening and editing do; deleting and sorting are handled in the list
 * itself.
 */
interface CollectionListProps {
  brandId: string;
  siteId: string;
  collections: SiteCollection[];
  onOpen: (id: string) => void;
  onEdit: (collection: SiteCollection) => void;
}

function CollectionList({ brandId, siteId, collections, onOpen, onEdit }: CollectionListProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "collections" });
  const { t: common } = useTranslation();
  const { deleteCollection, reorderCollections } = useCollectionMutations(brandId, siteId);
  // Drawn from order.items, so that the rows follow the order in which the user has put them. All
  // collections are shown here, so the dragged result is already the whole order and needs nothing
  // added, unlike that of the entries.
  const order = useLocalOrder(collections, reorderCollections);
  // Comes after the hooks, whose order must not depend on whether there are collections. The
  // button for adding one is drawn by the parent and so remains.
  if (!collections.length) return <EmptyState title={t("none")} description={t("empty")} />;
  return (
    <div data-walkthrough="website-content-collections">
      <SortableList
        aria-label={t("title")}
        items={order.items}
        getItemId={({ id }) => id}
        getItemLabel={({ name }) => name}
        onReorder={order.onDragEnd}
        className="tw:gap-0.5"
        itemClassName="tw:flex tw:items-center tw:gap-1 tw:rounded-control tw:pr-1 tw:hover:bg-hover"
        renderItem={(collection, { handle }) => (
          <>
            {handle}
            <button
              type="button"
              onClick={() => onOpen(collection.id)}
              className="tw:flex tw:min-h-11 tw:min-w-0 tw:flex-1 tw:flex-col tw:justify-center tw:rounded-control tw:text-left tw:-outline-offset-2"
            >
              <span className="tw:max-w-full tw:truncate tw:font-medium">{collection.name}</span>
              <span className="tw:text-sm tw:text-ink-soft">
                {t(`types.${collection.collectionType}`, { defaultValue: collection.collectionType })}
              </span>
            </button>
            <RowMenu
              name={collection.name}
              actions={[
                { label: t("modal.editTitle"), startIcon: "settings", onClick: () => onEdit(collection) },
                {
                  label: common("delete"),
                  startIcon: "trash",
                  variant: "danger",
                  // Hands over the whole collection, not just its id; the dialog of the deletion
                  // is drawn once below the list.
                  onClick: () => deleteCollection.start(collection),
                },
              ]}
            />
          </>
        )}
      />
      {deleteCollection.dialog}
    </div>
  );
}
