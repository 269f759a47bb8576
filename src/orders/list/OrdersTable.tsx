/*
 * Shows an event's orders as a table that can be searched and filtered, with progress or a count
 * above it and a menu on each row. The search text, filters and rows live in `list` and change
 * through its functions, while this component keeps only whether the filter panel is open.
 * `loaded` decides what may be claimed: until it is complete, no filter value is called unknown,
 * and an empty table says "not found yet" instead of "no matches". A click on a row, its menu and
 * Enter in the search field all lead to `onViewOrder`.
 */
import { ListFilter } from "lucide-react";
import { useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import { failureMessage } from "@/kernel/api/failures";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { isComposingKey } from "@/kit/browser/composing";
import { SearchInput } from "@/kit/inputs/SearchInput";
import { Callout } from "@/kit/status/Callout";
import { Spinner } from "@/kit/status/Spinner";
import { DataTable } from "@/kit/table/DataTable";
import { sentences } from "@/kit/values/sentences";
import { useCopy, type OpenCustomer } from "../detail/OrderCustomer";
import { useOrderActions } from "../detail/useOrderActions";
import { completeFilters, namesWithoutOrder } from "./order-filters";
import { OrderFilterPanel, SavedViewSelect } from "./OrderFilters";
import type { EventOrders } from "./orders-query";
import type { OrderList } from "./useOrderList";

interface OrdersTableProps {
  list: OrderList;
  /**
   * What has arrived so far, with the total. It comes apart from `list.query`, whose data may
   * still be undefined.
   */
  loaded: EventOrders;
  onViewOrder: (orderId: string) => void;
  /**
   * Without it no row offers its customer.
   */
  onViewCustomer?: OpenCustomer;
}

export function OrdersTable({ list, loaded, onViewOrder, onViewCustomer }: OrdersTableProps) {
  const { t } = useTranslation("orders");
  const format = useFormat();
  const event = useOpenEvent();
  const copy = useCopy();
  // One instance serves all rows: `actionsOf` fills each menu, and `dialog` is rendered once,
  // after the table.
  const { actionsOf, dialog } = useOrderActions(event);
  const { query, filters } = list;
  // Counts only conditions with a known type and a value, so the blank one from `toggleFilters`
  // never shows on the badge.
  const filterCount = completeFilters(filters).length;
  // The count matters only at the first render: filters that are set later neither open nor close
  // the panel.
  const [isFiltering, setFiltering] = useState(filterCount > 0);
  // Stays empty until every order is here, since a name that is missing so far may be on a later
  // page.
  const unknownNames = useMemo(
    () => (loaded.isComplete ? namesWithoutOrder(loaded.orders, filters) : []),
    [loaded, filters],
  );
  const progress = { loaded: format.number(loaded.orders.length), total: format.number(loaded.total) };

  function toggleFilters() {
    // An empty panel would give nothing to fill in, so the first opening adds a blank condition.
    // It has no value and hides no rows. The test is on `filters`, not on `filterCount`, so that a
    // half-chosen condition isn't replaced.
    if (!isFiltering && !filters.length)
      list.setFilters([{ type: "ticketType", value: "", isNot: false, isAnd: true }]);
    // Hiding the panel leaves its filters in force; the badge still counts them.
    setFiltering(!isFiltering);
  }

  // A scanner types a code and Enter before the rows have followed.
  function openOnly(field: HTMLInputElement) {
    // Searches for the field's own text, because `list.rows` may still belong to the text before
    // it. With no match, `only` is undefined and `others` is empty, so that case passes the next
    // line too.
    const [only, ...others] = list.find(field.value);
    if (others.length) return;
    // The next code or name takes its place.
    field.select();
    if (only) onViewOrder(only.id);
    // They may have bought since.
    else list.lookAgain();
  }

  // A failed query doesn't take the table away: the callout says whether the orders are merely not
  // renewed or only partly loaded. In the count, the plain number picks the plural form, while
  // `replace` puts in the formatted one. Enter that ends an input method's composition must not
  // open an order, hence `isComposingKey`.
  return (
    <>
      {query.isError && (
        <Callout role="alert" iconName="warning">
          <span>{`${t(loaded.isComplete ? "table.notRenewed" : "table.partialLoad", progress)} ${failureMessage(query.error)}`}</span>
          <Button
            variant="tertiary"
            size="sm"
            title={t("table.partialLoadRetryTooltip")}
            isLoading={query.isFetching}
            onClick={() => void query.refetch()}
          >
            {t("common:tryAgain")}
          </Button>
        </Callout>
      )}
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <SearchInput
          {...list.search}
          placeholder={t("table.search")}
          onKeyDown={(event) => event.key === "Enter" && !isComposingKey(event) && openOnly(event.currentTarget)}
          className="tw:w-72 tw:max-md:w-0 tw:max-md:grow"
        />
        <Button
          variant="tertiary"
          aria-expanded={isFiltering}
          startIcon={<ListFilter aria-hidden size={16} />}
          endIcon={filterCount > 0 ? <Badge variant="orin" size="small" text={filterCount} /> : undefined}
          onClick={toggleFilters}
        >
          {t(isFiltering ? "table.filterHide" : "table.filterShow")}
        </Button>
        <SavedViewSelect {...list} />
        <output className="tw:flex tw:items-center tw:gap-2 tw:text-sm tw:text-ink-soft tw:tabular-nums tw:max-md:w-full tw:md:ml-auto">
          {!loaded.isComplete && query.isFetching ? (
            <>
              <Spinner size={14} />
              {t("table.loadingOrders", progress)}
            </>
          ) : list.isLooking ? (
            <Spinner size={14} />
          ) : (
            t("table.orders", { count: list.rows.length, replace: { count: format.number(list.rows.length) } })
          )}
        </output>
      </div>
      {isFiltering && <OrderFilterPanel {...list} />}
      {unknownNames.length > 0 && (
        <Callout iconName="warning">
          {sentences(...unknownNames.map((name) => t("filters.unknownName", { name })))}
        </Callout>
      )}
      <DataTable
        {...list.table}
        aria-label={t("view.title")}
        data-walkthrough="orders-table"
        primaryColumnIndex={1}
        mobileBreakpoint={940}
        isSortableOnMobile
        emptyViewProps={
          loaded.isComplete
            ? { emptyDataTitle: t("table.noMatches"), emptyDataText: t("table.noMatchesText") }
            : {
                emptyDataTitle: t("table.notFoundYet"),
                emptyDataText: t(query.isFetching ? "table.loadingOrders" : "table.partialLoad", progress),
              }
        }
        onRowClick={(row) => onViewOrder(row.id)}
        rowMenu={({ id, raw, customerEmail: email }) => [
          { label: t("common:view"), startIcon: "eye", onClick: () => onViewOrder(id) },
          onViewCustomer &&
            raw.order.customerId && {
              label: t("table.rowActions.viewCustomer"),
              startIcon: "customer",
              // The condition above has made sure of the id, so an order without one gets no such
              // entry.
              onClick: () => onViewCustomer({ customerId: raw.order.customerId, email }),
            },
          email && { label: t("customerType.copyEmail"), startIcon: "copy", onClick: () => void copy(email) },
          ...actionsOf(raw),
        ]}
      />
      {dialog}
    </>
  );
}
