import { useQueryClient } from "@tanstack/react-query";
import { useMemo } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import type { Event } from "@/events/event";
import { isEventCancelled } from "@/kernel/events/event-time";
import { Button } from "@/kit/Button";
import { cn } from "@/kit/cn";
import { SortableList } from "@/kit/drag/SortableList";
import { EmptyState } from "@/kit/EmptyState";
import { Icon } from "@/kit/Icon";
import { LoadingBar } from "@/kit/LoadingBar";
import { LoadState } from "@/kit/LoadState";
import { useConfirm } from "@/kit/useConfirm";
import { toAddOnEntries } from "../add-on";
import { AddonsApi } from "../add-on-service";
import { refreshInventory, useEventAddonsQuery } from "../inventory-queries";
import { InventoryCard } from "../page/InventoryCard";
import { SortHistoryBar } from "../page/ordering/SortHistoryBar";
import { useOrdering } from "../page/ordering/useOrdering";
import { COLUMNS } from "../page/TypeList";
import { useUnsavedMark } from "../page/useUnsavedMark";
import { AddOnRow } from "./AddOnRow";
import { useAddOnActions } from "./useAddOnActions";

/** The extras that an event sells with its tickets, in the order that buyers see. */
export function AddOnsSection({ event }: { event: Event }) {
  const { t } = useTranslation("events");
  const client = useQueryClient();
  const query = useEventAddonsQuery(event.id);
  const addOns = useMemo(() => toAddOnEntries(query.data ?? []), [query.data]);
  const actions = useAddOnActions(event.id, addOns);
  const question = useConfirm();
  const isLocked = isEventCancelled(event);

  const places = useMemo(
    () => addOns.map((addOn) => ({ id: addOn.key, displayName: addOn.name, sortOrder: addOn.sortOrder, addOn })),
    [addOns],
  );
  const ordering = useOrdering(places, async (order) => {
    const positions = (isGroup: boolean) =>
      order.flatMap(({ id, sortOrder }) => {
        const addOn = addOns.find(({ key }) => key === id);
        return addOn?.isGroup === isGroup ? { id: addOn.id, sortOrder } : [];
      });
    await AddonsApi.sortAddons(event.id, { addOns: positions(false), addOnGroups: positions(true) });
    await refreshInventory(client, event.id, ["addons"]);
  });
  useUnsavedMark("addOnOrder", ordering.isChanged);

  async function refresh() {
    if (!ordering.isChanged) return void query.refetch();
    const request = {
      title: t("common:areYouSure"),
      message: t("addons.saveSortConfirm"),
      confirmLabel: t("common:save"),
    };
    if (await question.confirm(request)) await ordering.save();
  }

  const createButton = (label: string) => (
    <Button
      variant="tertiary"
      size="sm"
      aria-label={t("addons.createAddon")}
      disabled={isLocked}
      startIcon={<Icon name="plus" size={14} />}
      onClick={() => actions.run({ name: "create" })}
    >
      {label}
    </Button>
  );

  return (
    <InventoryCard
      title={t("addons.cardTitle")}
      icon="basket"
      anchor="event-tickets-add-ons"
      count={addOns.length}
      subtitle={
        isLocked ? (
          t("addons.cancelledEventRestriction")
        ) : (
          <>
            {t("addons.accommodationHint")}{" "}
            <Link to={`/event/${event.id}/accommodation/`} className="tw:text-accent tw:hover:underline">
              {t("addons.accommodationHintLink")}
            </Link>
          </>
        )
      }
      actions={
        <>
          <Button
            variant="ghost"
            size="icon-compact"
            title={t("eventTickets.refreshAction")}
            aria-label={t("eventTickets.refreshAction")}
            isLoading={query.isRefetching}
            startIcon={<Icon name="refresh" size={16} />}
            onClick={refresh}
          />
          {addOns.length > 0 && createButton(t("eventTickets.createAction"))}
        </>
      }
    >
      <LoadState
        of={query}
        failedTitle={t("addons.loadFailed")}
        loading={<LoadingBar title={t("addons.loading")} />}
        isEmpty={() => !addOns.length}
        empty={
          <EmptyState
            title={t("addons.emptyTitle")}
            description={t("addons.emptyMessage")}
            className="tw:border-t tw:border-line tw:py-7"
            actions={createButton(t("addons.createAddon"))}
          />
        }
      >
        {() => (
          <div className="tw:@container">
            <div
              aria-hidden
              className={cn(
                "tw:hidden tw:border-t tw:border-line tw:py-2 tw:pr-5 tw:pl-11 tw:text-xs tw:font-medium tw:text-ink-soft tw:@3xl:grid",
                COLUMNS,
              )}
            >
              {["common:name", "common:status", "common:price", "addons.stock"].map((head) => (
                <span key={head}>{t(head)}</span>
              ))}
            </div>
            <SortableList
              aria-label={t("addons.cardTitle")}
              items={ordering.rows}
              getItemId={({ id }) => id}
              getItemLabel={({ displayName }) => displayName}
              disabled={ordering.isSaving || isLocked}
              onReorder={(_, { from, to }) => ordering.move(from, to)}
              className="tw:gap-0"
              itemClassName="tw:rounded-none tw:border-t tw:border-line tw:py-3 tw:pr-3 tw:pl-2 tw:@3xl:pr-5 tw:@3xl:pl-3"
              renderItem={({ addOn }, { handle }) => (
                <AddOnRow
                  addOn={addOn}
                  currency={event.currency?.currency}
                  handle={handle}
                  isBusy={actions.isSwitching(addOn)}
                  isLocked={isLocked}
                  onAction={actions.run}
                />
              )}
            />
          </div>
        )}
      </LoadState>
      <SortHistoryBar ordering={ordering} />
      {actions.dialogs}
      {question.dialog}
    </InventoryCard>
  );
}
