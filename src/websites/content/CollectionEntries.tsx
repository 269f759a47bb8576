/*
 * Lists a collection's entries and opens one of them for editing. What is open is held as an id,
 * or as an object without one for a new entry, and the entry itself is looked up in the loaded
 * data. Ordinary entries take the place of the list, while news posts open in a dialog over it.
 * The list can be searched, sorted by dragging and shown in portions. Unsaved changes in the
 * ordinary form are reported to the question that the parent passes in, which is asked before
 * going back.
 */
import { useQuery } from "@tanstack/react-query";
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useOpenRow } from "@/kernel/lists/useStaying";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { SortableList } from "@/kit/drag/SortableList";
import { Icon } from "@/kit/icons/Icon";
import { SearchInput } from "@/kit/inputs/SearchInput";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { useFirstRows } from "@/kit/table/useFirstRows";
import { searchFor } from "@/kit/values/typed-search";
import type { FieldValues } from "../fields/field-values";
import { toPicture } from "../page/links";
import { readItemPhotos } from "../page/photos";
import { isScheduled } from "../page/shown-entries";
import { useLocalOrder } from "../saving/useLocalOrder";
import { itemsQuery } from "../sites/site-queries";
import type { Site, SiteCollection, SiteCollectionItem } from "../sites/site-records";
import { ArticleEditor } from "./ArticleEditor";
import { BackButton } from "./BackButton";
import { EntryForm } from "./EntryForm";
import { useCollectionItemMutations } from "./useCollectionItemMutations";
import type { EntryQuestion } from "./useEntryQuestion";

/** An entry that is edited, or without an id a new one with what it starts with. */
export interface OpenEntry {
  /**
   * Left out for a new entry. An empty object is therefore not the same as undefined: the first
   * opens an empty form, the second shows the list.
   */
  id?: string;
  firstFields?: FieldValues;
}

interface CollectionEntriesProps {
  brandId: string;
  site: Site;
  collection: SiteCollection;
  /** What is open at first, in place of the list. */
  firstOpen?: OpenEntry;
  question: EntryQuestion;
  /** Stands over the list. */
  header?: ReactNode;
}

/** The entries of a collection, one of which can be open. */
export function CollectionEntries({ firstOpen, question, header, ...of }: CollectionEntriesProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "collectionItems" });
  const { brandId, site, collection } = of;
  const entries = useQuery(itemsQuery(brandId, site.id, collection.id));
  // firstOpen counts only at mounting. To open something else from outside, the parent must change
  // the key.
  const [open, setOpen] = useState(firstOpen);
  const item = useOpenRow(entries.data, open?.id);
  const close = () => setOpen(undefined);
  const hasArticles = collection.collectionType === "blog_posts";

  return (
    <LoadState of={entries} isEmpty={() => false}>
      {(items) => {
        // A new entry is open at once, an existing one only when it has been found. An id that
        // isn't among the entries, say of one deleted elsewhere, thus leads to the list and not to
        // an empty form that would create a new entry.
        const isOpen = !!open && (!open.id || !!item);
        if (isOpen && !hasArticles)
          return (
            <div className="tw:flex tw:flex-col tw:gap-4">
              <BackButton onClick={async () => (await question.mayLeave()) && close()}>{collection.name}</BackButton>
              <h3 className="tw:text-base tw:font-semibold tw:wrap-anywhere">{item?.title ?? t("new")}</h3>
              <EntryForm
                {...of}
                item={item}
                firstFields={open.firstFields}
                onUnsaved={question.onUnsaved}
                onDone={close}
              />
            </div>
          );
        // Reached when nothing is open, and also for articles, whose editor is a dialog drawn on
        // top. That is why isOpen is asked again further down.
        return (
          <div className="tw:flex tw:flex-col tw:gap-3">
            {header}
            <EntryList {...of} items={items} onOpen={(id) => setOpen({ id })} />
            <Button
              variant="tertiary"
              fitContent
              startIcon={<Icon name="plus" size={16} />}
              onClick={() => setOpen({})}
            >
              {t("add")}
            </Button>
            {isOpen && <ArticleEditor {...of} item={item} onClose={close} />}
          </div>
        );
      }}
    </LoadState>
  );
}

/** A festival's line-up can have hundreds of entries, which would take long to draw. */
const PAGE_SIZE = 60;

/**
 * Takes the loaded entries from its parent, so that the list and the open entry come from the same
 * data.
 */
interface EntryListProps extends Pick<CollectionEntriesProps, "brandId" | "site" | "collection"> {
  items: SiteCollectionItem[];
  onOpen: (id: string) => void;
}

function EntryList({ brandId, site, collection, items, onOpen }: EntryListProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "collectionItems" });
  const { t: common } = useTranslation();
  const { updateItem, deleteItem, reorderItems } = useCollectionItemMutations(brandId, site.id, collection);
  // The order as the user sees it, which goes to reorderItems when a drag ends. Filtering, paging
  // and sorting below must start from order.items and not from items, or a drag would work on
  // another order than the one shown.
  const order = useLocalOrder(items, reorderItems);
  const [search, setSearch] = useState("");
  const isFound = searchFor(search);
  // Only these rows are drawn, so a drag reports only them, while the whole order has to be passed
  // on. With 200 entries and 60 shown, the 60 moved ones are joined with the 140 from position 60
  // on. This holds only while the rows shown are the first of the order, which is why dragging is
  // disabled during a search.
  const found = useFirstRows(
    order.items.filter(({ title }) => isFound(title)),
    PAGE_SIZE,
  );
  // Stands below the hooks, which must run in the same order at each drawing. It asks for items
  // and not for found rows, so a search without a match doesn't claim that the collection is
  // empty.
  if (!items.length) return <EmptyState title={t("none")} description={t("noneHint")} />;
  return (
    <div data-walkthrough="website-content-items" className="tw:flex tw:flex-col tw:gap-3">
      {items.length > PAGE_SIZE && <SearchInput size="sm" value={search} onChange={setSearch} />}
      <SortableList
        aria-label={collection.name}
        items={found.rows}
        getItemId={({ id }) => id}
        getItemLabel={({ title }) => title}
        disabled={!!search.trim()}
        onReorder={(moved) => order.onDragEnd([...moved, ...order.items.slice(moved.length)])}
        className="tw:gap-0.5"
        itemClassName="tw:flex tw:items-center tw:gap-1 tw:rounded-control tw:pr-1 tw:hover:bg-hover"
        renderItem={(item, { handle }) => (
          <>
            {handle}
            <EntryButton item={item} onOpen={onOpen} />
            <RowMenu
              name={item.title}
              actions={[
                { label: common("edit"), startIcon: "edit", onClick: () => onOpen(item.id) },
                {
                  label: t(item.status === "draft" ? "show" : "hide"),
                  startIcon: "eye",
                  // Only a draft is published; an entry of another status becomes a draft. The
                  // label above makes the same distinction and must change along with this one.
                  onClick: () =>
                    updateItem.start({
                      id: item.id,
                      changes: { status: item.status === "draft" ? "published" : "draft" },
                    }),
                },
                {
                  label: common("delete"),
                  startIcon: "trash",
                  variant: "danger",
                  // The dialog that belongs to this deletion is drawn once, below the list, and
                  // not in each row.
                  onClick: () => deleteItem.start(item),
                },
              ]}
            />
          </>
        )}
      />
      <ShowMoreButton of={found} />
      {deleteItem.dialog}
    </div>
  );
}

/**
 * The main part of a row, which opens the entry. Its badges tell what keeps a visitor from seeing
 * it: a time still to come, or a status other than "published".
 */
function EntryButton({ item, onOpen }: { item: SiteCollectionItem; onOpen: (id: string) => void }) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "collectionItems" });
  const format = useFormat();
  const { id, title, status, publishAt, fields } = item;
  // The first photo serves as the thumbnail, and the logo only where there is no photo with an
  // address. Without either, the title stands alone.
  const picture = toPicture(readItemPhotos(fields)[0]?.url ?? fields.logo);
  // The time is read once at mounting, which keeps drawing free of a changing clock. A row that
  // stays mounted goes on comparing with that moment, even after the entry's time has come.
  const [now] = useState(Date.now);
  return (
    <button
      type="button"
      onClick={() => onOpen(id)}
      className="tw:flex tw:min-h-11 tw:min-w-0 tw:flex-1 tw:items-center tw:gap-2 tw:rounded-control tw:py-1 tw:text-left tw:font-medium tw:-outline-offset-2"
    >
      {picture && (
        <img
          src={picture}
          alt=""
          loading="lazy"
          className="tw:size-8 tw:shrink-0 tw:rounded-tag tw:bg-sunken tw:object-cover"
        />
      )}
      <span className="tw:line-clamp-2 tw:min-w-0 tw:grow tw:wrap-anywhere">{title}</span>
      {isScheduled(item, now) && (
        <StatusBadge status="scheduled" text={t("shownFrom", { date: format.moment(publishAt) })} />
      )}
      {status !== "published" && <StatusBadge status={status} texts="websiteBuilder:collectionItems.statuses" />}
    </button>
  );
}
