/*
 * Lets the user build filters for the orders list, and save, pick and delete named sets of them.
 * The filters themselves live in the order list handed in, and both components change them through
 * its setFilters. Which saved view is current isn't stored anywhere: useSavedViews works it out by
 * comparing the filters with each view. So picking a view just sets its filters, and editing them
 * afterwards makes the view no longer current.
 */
import { useQuery } from "@tanstack/react-query";
import { useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { id, list, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite } from "@/kernel/form/useWrite";
import { whenWanted } from "@/kernel/when-wanted";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { Select } from "@/kit/select/Select";
import { FilterConditionBuilder } from "@/kit/table/FilterConditionBuilder";
import { buildOrderFiltersConfig, completeFilters, OrderFilter } from "./order-filters";
import type { OrderList } from "./useOrderList";

const SaveViewDialog = whenWanted(async () => (await import("./SaveViewDialog")).SaveViewDialog);

const SavedView = record({ id, name: text, filters: list(OrderFilter) });
type SavedView = Infer<typeof SavedView>;

/**
 * Serves as the address for reading, saving and deleting alike, and names what to refresh after a
 * deletion.
 */
const viewsPath = (eventId: string) => `events/${eventId}/order-views`;

/** The user's saved views of the open event, and the one that these filters are. */
function useSavedViews(filters: OrderFilter[]) {
  const query = useQuery(listQuery({ path: viewsPath(useOpenEvent().id), of: SavedView }));
  // Unfinished conditions are left out before comparing, so starting a new one doesn't yet turn a
  // saved view into an unsaved one.
  const applied = JSON.stringify(completeFilters(filters));
  // The comparison is by text, so order counts: the same two filters the other way round are a
  // different view. The fields of a filter must also come in the same order on both sides, or no
  // view is recognised.
  return { query, current: query.data?.find((view) => JSON.stringify(view.filters) === applied) };
}

export function SavedViewSelect({ filters, setFilters }: OrderList) {
  const { t } = useTranslation("orders");
  const { query, current } = useSavedViews(filters);
  const options = (query.data ?? []).map((view) => ({ ...view, value: view.id, label: view.name }));
  // Offers another try in the place of the select, and only if there are no views from an earlier
  // load.
  if (query.isLoadingError)
    return (
      <Button variant="ghost" startIcon={<Icon name="warning" />} onClick={() => void query.refetch()}>
        {t("savedViews.notLoaded")}
      </Button>
    );
  // Nothing is drawn while loading or if no view was saved. Clearing the select hands over no
  // view, which empties the filters.
  return (
    options.length > 0 && (
      <Select
        className="tw:w-full tw:md:w-56"
        ariaLabel={t("savedViews.selectView")}
        placeholder={t("savedViews.selectView")}
        isClearable
        options={options}
        value={options.find((option) => option.id === current?.id) ?? null}
        onChange={(view) => setFilters(view?.filters ?? [])}
      />
    )
  );
}

export function OrderFilterPanel({ orders, filters, setFilters }: OrderList) {
  const { t } = useTranslation("orders");
  const event = useOpenEvent();
  const path = viewsPath(event.id);
  const { current } = useSavedViews(filters);
  const [isNaming, setNaming] = useState(false);
  // What gets saved, and what decides whether there is anything to save. The builder below works
  // with all the filters, finished or not.
  const complete = completeFilters(filters);
  // Renames type to value and options to values, as the condition builder expects them. The config
  // depends on the filters too, so it is built again whenever they change.
  const items = useMemo(
    () =>
      buildOrderFiltersConfig(orders, event, t, filters).map(({ type, label, options }) => ({
        value: type,
        label,
        values: options,
      })),
    [orders, event, t, filters],
  );
  // Deleting refreshes the views but leaves the filters set. With the view gone from the list,
  // current becomes undefined and the button offers to save again.
  const remove = useWrite({
    write: ({ id: viewId }: SavedView) => apiClient.delete(`${path}/${viewId}`),
    refreshes: { path },
    success: t("savedViews.deleted"),
    // The question is shown through remove.dialog, which has to be rendered below or the user
    // could never confirm.
    confirm: ({ name }) => ({
      title: t("savedViews.deleteTitle"),
      message: t("savedViews.deleteMessage", { name }),
      confirmLabel: t("savedViews.deleteConfirm"),
      tone: "danger",
    }),
  });

  // The builder calls a filter's type itemId, so it is renamed on the way in and back on the way
  // out. A condition without a type or value yet is kept with empty text, so that it doesn't
  // vanish while it is being filled in.
  return (
    <SurfaceCard className="tw:flex tw:flex-col tw:gap-3">
      <FilterConditionBuilder
        items={items}
        nestLabel={t("filters.addNested")}
        conditions={filters.map(({ type, ...filter }) => ({ ...filter, itemId: type }))}
        onChange={(conditions) =>
          setFilters(
            conditions.map(({ itemId, value, isNot, isAnd, isNested }) => ({
              type: String(itemId ?? ""),
              value: String(value ?? ""),
              isNot,
              isAnd,
              isNested,
            })),
          )
        }
      />
      <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-end tw:gap-2 tw:border-t tw:border-line tw:pt-3">
        {!complete.length && <span className="tw:text-sm tw:text-ink-soft">{t("savedViews.addFilterFirst")}</span>}
        <Button variant="ghost" size="sm" disabled={!filters.length} onClick={() => setFilters([])}>
          {t("filters.clearAll")}
        </Button>
        {current ? (
          <Button variant="tertiary" size="sm" isLoading={remove.isPending} onClick={() => remove.start(current)}>
            {t("savedViews.deleteView", { name: current.name })}
          </Button>
        ) : (
          <Button variant="tertiary" size="sm" disabled={!complete.length} onClick={() => setNaming(true)}>
            {t("savedViews.saveView")}
          </Button>
        )}
      </div>
      {remove.dialog}
      {isNaming && <SaveViewDialog path={path} filters={complete} onClose={() => setNaming(false)} />}
    </SurfaceCard>
  );
}
