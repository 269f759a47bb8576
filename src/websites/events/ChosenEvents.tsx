/*
 * Shows the events chosen for a website page by page and lets the user add, reorder, move and
 * remove them. `ChosenEvents` owns the paged query and hands the loaded rows to `EventOrder`, with
 * `isWhole` telling whether more remain to be loaded. That flag decides how a drag is written: a
 * whole list is sent as a complete order, a partial one as the move of a single event. A complete
 * order is held locally during its write and after most failures, and while it is held the panel
 * counts as unsaved and the menu moves are disabled.
 */
import { useEffect, useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import { useShowMore } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { CustomContextMenu } from "@/kit/actions/CustomContextMenu";
import { SortableList } from "@/kit/drag/SortableList";
import { Icon } from "@/kit/icons/Icon";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import type { PanelProps } from "../editor/panels";
import { useLocalOrder } from "../saving/useLocalOrder";
import { clearFailedWrites } from "../saving/useSaveStatus";
import { ReloadedError } from "../saving/versioned-write";
import { siteEventsQuery } from "../sites/site-queries";
import type { SiteEvent } from "../sites/site-records";
import { useSiteEventMutations } from "./useSiteEventMutations";
import { EventMoveDialog } from "./EventMoveDialog";
import { EventSearch } from "./EventSearch";
import { SiteEventLine, useSiteEventName } from "./SiteEventLine";
import { useRemoveEvent } from "./useRemoveEvent";

/** Past every end: the server puts the event last. */
const BOTTOM = 999_999;

interface ChosenEventsProps extends Pick<PanelProps, "brandId" | "onUnsaved"> {
  siteId: string;
}

/** The events that were chosen for a website, in their order. */
export function ChosenEvents({ brandId, siteId, onUnsaved }: ChosenEventsProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "events" });
  const [isAdding, setIsAdding] = useState(false);
  const events = useShowMore(siteEventsQuery(brandId, siteId), { prefix: "events-", moreFailed: t("loadMoreError") });
  return (
    <section className="tw:flex tw:flex-col tw:gap-4">
      <Button
        variant="tertiary"
        fitContent
        aria-expanded={isAdding}
        startIcon={<Icon name={isAdding ? "check" : "plus"} size={16} />}
        onClick={() => setIsAdding(!isAdding)}
      >
        {t(isAdding ? "doneAdding" : "add")}
      </Button>
      {isAdding && (
        <EventSearch
          brandId={brandId}
          siteId={siteId}
          isListed={(id) => !!events.data?.some(({ shopProductId }) => shopProductId === id)}
        />
      )}
      <div>
        <h3 className="tw:mb-1 tw:text-base tw:font-semibold">{t("listLabel")}</h3>
        <LoadState
          of={events}
          loading={<LoadingPanel rows={4} label={t("loading")} />}
          failedTitle={t("loadError")}
          empty={<EmptyState iconName="ticket" title={t("empty.title")} description={t("empty.body")} />}
        >
          {(rows) => (
            <EventOrder brandId={brandId} siteId={siteId} onUnsaved={onUnsaved} rows={rows} isWhole={!events.hasMore} />
          )}
        </LoadState>
      </div>
      <ShowMoreButton of={events} label={t("showMore")} />
    </section>
  );
}

/**
 * The list draws `order.items` rather than `rows`, so a held order wins over what the query
 * returned.
 */
function EventOrder({
  brandId,
  siteId,
  onUnsaved,
  rows,
  isWhole,
}: ChosenEventsProps & { rows: SiteEvent[]; isWhole: boolean }) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "events" });
  const { t: common } = useTranslation();
  const nameOf = useSiteEventName();
  const { reorderEvents, moveEvent } = useSiteEventMutations(brandId, siteId);
  const { remove, dialog } = useRemoveEvent(brandId, siteId);
  // What the move dialog was opened for, copied at that moment so that later changes of the list
  // don't alter its title or starting position. `undefined` means that the dialog is closed, and
  // `position` counts from 1.
  const [moved, setMoved] = useState<{ id: string; name: string; position: number }>();
  // The product id becomes the `id` by which rows are dragged, moved and saved, and it wins over
  // an `id` of the event itself because it comes after the spread. The memo keeps the array
  // identical between renders until `rows` changes.
  const items = useMemo(() => rows.map((event) => ({ ...event, id: event.shopProductId })), [rows]);
  // The callback does nothing because `saveOrder` does the writing and calls `keepOrder` and
  // `revert` itself.
  const order = useLocalOrder(items, () => {});
  const { hasLocalOrder } = order;

  // The cleanup takes the report back when the order is settled and also when the component
  // unmounts, so the panel isn't left marked as unsaved by a list that is gone.
  useEffect(() => {
    if (!hasLocalOrder) return undefined;
    onUnsaved(true);
    return () => onUnsaved(false);
  }, [hasLocalOrder, onUnsaved]);

  // Keeps the new order before the request starts, so the rows stay where they were dropped while
  // it runs. Failures end here, which is why callers can ignore the promise. Saving again from the
  // callout takes the same path with the ids of the held order.
  async function saveOrder(ids: string[]) {
    order.keepOrder(ids);
    try {
      await reorderEvents(ids);
      order.revert();
    } catch (failure) {
      // Only this failure gives the order up. After others it stays held, and the callout with its
      // save and discard buttons appears.
      if (failure instanceof ReloadedError) order.revert();
    }
  }
  // Dropping the order isn't enough: the failed write is recorded under the website and "events"
  // as well, and has to be cleared with it.
  function discardOrder() {
    order.revert();
    clearFailedWrites(siteId, "events");
  }
  // Positions count from 0 here, so 0 is the top. The dialog counts from 1, and its caller
  // subtracts 1: a typed 5 arrives as 4.
  const moveTo = (eventId: string, position: number) => moveEvent({ eventId, position });

  // The callout waits until no reorder is pending, so a drag that saves well shows no warning. It
  // appears only when the write has ended and the order is still held.
  return (
    <>
      <SortableList
        aria-label={t("listLabel")}
        items={order.items}
        getItemId={({ id }) => id}
        getItemLabel={nameOf}
        className="tw:gap-0 tw:divide-y tw:divide-line"
        onReorder={(next, { from, to }) =>
          // An order must name every event.
          void (isWhole ? saveOrder(next.map(({ id }) => id)) : moveTo(order.items[from]!.id, to))
        }
        renderItem={(event, { index, handle }) => {
          const { id } = event;
          const name = nameOf(event);
          // Single moves are relative to the saved order, not to the held one on the screen, so
          // they wait until that one is saved or discarded.
          const move = { disabled: hasLocalOrder };
          // The last loaded row is the last of all only if nothing is left to load. With 50 of 60
          // events loaded, the row at index 49 can still go to the bottom.
          const isLast = isWhole && index === rows.length - 1;
          return (
            <div className="tw:flex tw:items-center tw:gap-1 tw:bg-surface">
              {handle}
              <SiteEventLine event={event}>
                <CustomContextMenu
                  ariaLabel={t("rowActions", { name })}
                  items={[
                    {
                      key: "top",
                      label: t("moveTop"),
                      disabled: hasLocalOrder || index === 0,
                      onClick: () => void moveTo(id, 0),
                    },
                    {
                      ...move,
                      key: "position",
                      label: t("movePosition"),
                      // The row at index 2 opens the dialog with position 3.
                      onClick: () => setMoved({ id, name, position: index + 1 }),
                    },
                    {
                      key: "bottom",
                      label: t("moveBottom"),
                      disabled: hasLocalOrder || isLast,
                      onClick: () => void moveTo(id, BOTTOM),
                    },
                    {
                      key: "remove",
                      label: t("remove", { name }),
                      variant: "danger",
                      onClick: () => void remove(event),
                    },
                  ]}
                />
              </SiteEventLine>
            </div>
          );
        }}
      />
      {hasLocalOrder && !reorderEvents.isPending && (
        <Callout iconName="warning" role="alert" className="tw:mt-3">
          {common("form.unsaved")}
          <div className="tw:flex tw:flex-wrap tw:gap-2">
            <Button variant="tertiary" size="xs" onClick={() => void saveOrder(order.items.map(({ id }) => id))}>
              {common("saveChanges")}
            </Button>
            <Button variant="tertiary" size="xs" onClick={discardOrder}>
              {common("discardChanges")}
            </Button>
          </div>
        </Callout>
      )}
      {moved && (
        <EventMoveDialog
          {...moved}
          onMove={(position) => moveTo(moved.id, position - 1)}
          onClose={() => setMoved(undefined)}
        />
      )}
      {dialog}
    </>
  );
}
