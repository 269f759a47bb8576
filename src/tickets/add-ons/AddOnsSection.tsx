/*
 * Lists the add-ons of an event and lets organisers create, change and reorder them. The query's
 * rows become entries, the entries become places for `useOrdering`, and the list hands each
 * place's entry to an `AddOnRow`. Row actions and the create buttons all go through
 * `useAddOnActions`, whose dialogs are rendered here. A new order is held unsaved by `ordering`
 * until it is saved, which is why a refresh asks first. A cancelled event locks the list and
 * creation.
 */
import { useQueryClient } from "@tanstack/react-query";
import { useMemo } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import type { Event } from "@/kernel/events/event";
import { isEventCancelled } from "@/kernel/events/event-time";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { sentenceGap } from "@/kit/values/sentences";
import { toAddOnEntries } from "../add-on";
import { AddonsApi } from "../add-on-service";
import { refreshInventory, useEventAddonsQuery } from "../inventory-queries";
import { CreateButton, InventoryCard, InventoryEmpty, RefreshButton } from "../page/InventoryCard";
import { InventoryList } from "../page/InventoryList";
import { SortHistoryBar } from "../SortHistoryBar";
import { useOrdering } from "../page/ordering/useOrdering";
import { useUnsavedMark } from "../page/useUnsavedMark";
import { AddOnRow } from "./AddOnRow";
import { useAddOnActions } from "./useAddOnActions";

/** The extras that an event sells with its tickets, in the order that buyers see. */
export function AddOnsSection({ event }: { event: Event }) {
  const { t } = useTranslation("events");
  const client = useQueryClient();
  const query = useEventAddonsQuery(event.id);
  // Memoized so that the entries, and the places made from them, stay the same objects until the
  // query brings new data.
  const addOns = useMemo(() => toAddOnEntries(query.data ?? []), [query.data]);
  const actions = useAddOnActions(event.id, addOns);
  const question = useConfirm();
  const isLocked = isEventCancelled(event);

  // Places go by `key`, not by `id`, since groups and add-ons count their ids apart: add-on 5 has
  // the key "5" and group 5 has "group-5".
  const places = useMemo(
    () => addOns.map((addOn) => ({ id: addOn.key, displayName: addOn.name, sortOrder: addOn.sortOrder, addOn })),
    [addOns],
  );
  const ordering = useOrdering(places, async (order) => {
    // Splits the one mixed order into the two lists that the API takes, and turns keys back into
    // ids. The positions aren't numbered anew: add-on 5 at 0 and group 5 at 1 are sent as 5 at 0
    // and 5 at 1, each in its own list.
    const positions = (isGroup: boolean) =>
      order.flatMap(({ id, sortOrder }) => {
        // A place whose entry is no longer there matches neither kind and is left out of both
        // lists.
        const addOn = addOns.find(({ key }) => key === id);
        return addOn?.isGroup === isGroup ? { id: addOn.id, sortOrder } : [];
      });
    // The refresh waits for the save, since a reload before it could bring back the old order. If
    // the save fails, the error goes on to the caller of this function and nothing is reloaded.
    await AddonsApi.sortAddons(event.id, { addOns: positions(false), addOnGroups: positions(true) });
    await refreshInventory(client, event.id, ["addons"]);
  });
  useUnsavedMark("addOnOrder", ordering.isChanged);

  async function refresh() {
    // Without a changed order there is nothing to lose, so the list is simply fetched again.
    if (!ordering.isChanged) return void query.refetch();
    const request = {
      title: t("common:areYouSure"),
      message: t("addons.saveSortConfirm"),
      confirmLabel: t("common:save"),
    };
    // Declining leaves both the new order and the list as they are. After a yes no separate fetch
    // is needed, because saving the order refreshes the add-ons.
    if (await question.confirm(request)) await ordering.save();
  }

  const create = { label: t("addons.createAddon"), disabled: isLocked, onClick: () => actions.run({ name: "create" }) };

  // The create button is in the header only when there are add-ons, as the empty state has its
  // own.
  return (
    <InventoryCard
      title={t("addons.cardTitle")}
      icon="basket"
      anchor="event-tickets-add-ons"
      count={addOns.length}
      actions={
        <>
          <RefreshButton isLoading={query.isRefetching} onClick={refresh} />
          {addOns.length > 0 && <CreateButton {...create} isShort />}
        </>
      }
    >
      <p className="tw:-mt-3 tw:px-4 tw:pb-4 tw:text-sm tw:text-ink-soft tw:md:pr-5 tw:md:pl-12">
        {isLocked ? (
          t("addons.cancelledEventRestriction")
        ) : (
          <>
            {t("addons.accommodationHint")}
            {sentenceGap()}
            <Link to={`/event/${event.id}/accommodation/`} className="tw:link">
              {t("addons.accommodationHintLink")}
            </Link>
          </>
        )}
      </p>
      <LoadState
        of={query}
        failedTitle={t("addons.loadFailed")}
        loading={
          <LoadingPanel label={t("addons.loading")} rows={2} className="tw:border-t tw:border-line tw:p-4 tw:md:px-5" />
        }
        isEmpty={() => !addOns.length}
        empty={
          <InventoryEmpty
            title={t("addons.emptyTitle")}
            description={t("addons.emptyMessage")}
            actions={<CreateButton {...create} />}
          />
        }
      >
        {() => (
          <InventoryList
            title={t("addons.cardTitle")}
            quantityHead={t("addons.stock")}
            ordering={ordering}
            isLocked={isLocked}
          >
            {({ addOn }) => (
              <AddOnRow
                event={event}
                addOn={addOn}
                isBusy={actions.isSwitching(addOn)}
                isLocked={isLocked}
                onAction={actions.run}
              />
            )}
          </InventoryList>
        )}
      </LoadState>
      <SortHistoryBar ordering={ordering} />
      {actions.dialogs}
      {question.dialog}
    </InventoryCard>
  );
}
