/*
 * Shows `DataTable` in five settings that share columns and row ids: a full one with search,
 * sorting, pages and selection, one with expandable rows, a nested one, one that is loading and
 * one that is empty. Only the first has state, the set of selected ids; the others get fixed data.
 */
import { useState } from "react";
import { Badge } from "../badges/Badge";
import { CustomContextMenu } from "../actions/CustomContextMenu";
import { formatMoney } from "../classic/money";
import type { DataTableColumn } from "./column";
import { DataTable } from "./DataTable";
import { exampleOrders, type ExampleOrder } from "./example-orders";
import type { RowAction } from "./RowActions";

/**
 * Made once for the module, so a new render passes the same array to the table. At five to a page,
 * 137 orders fill 27 pages and leave two for a 28th.
 */
const orders = exampleOrders(137);
/**
 * Serves both as `render` and as `copyValueNormalizer`, so that the price is formatted alike in
 * the cell and in the copy.
 */
const total = (order: ExampleOrder) => formatMoney(order.price, "GBP", "en-GB");

/**
 * Each key names a field of the order. Columns without `render` leave the cell to the table, and
 * the two marked `isMobileSummary` are the reference and the price.
 */
export const orderColumns: DataTableColumn<ExampleOrder>[] = [
  { key: "name", title: "Customer", sortable: true, width: "minmax(160px, 1.5fr)" },
  { key: "email", title: "Email", sortable: true, width: "minmax(260px, 2fr)" },
  { key: "reference", title: "Order", sortable: true, isMobileSummary: true },
  { key: "ticket", title: "Ticket", sortable: true, width: "minmax(140px, 1.5fr)" },
  {
    key: "status",
    title: "Status",
    // Any status other than "Paid" gets the silver badge.
    render: ({ status }) => <Badge size="small" text={status} variant={status === "Paid" ? "success" : "silver"} />,
  },
  {
    key: "price",
    title: "Total",
    sortable: true,
    align: "right",
    isMobileSummary: true,
    render: total,
    copyValueNormalizer: total,
  },
];

/**
 * The content is a ready-made node, so the menu brings its own trigger and items. It ignores the
 * row and gives the same single entry for each.
 */
const menu = (): RowAction<ExampleOrder>[] => [
  {
    type: "node",
    content: <CustomContextMenu items={[{ key: "resend", label: "Resend tickets", startIcon: "send" }]} />,
  },
];

export default function DataTableExample() {
  // Starts with one row ticked, the one whose id is the string "2". The ids must be of the kind
  // that `getRowId` returns, or no row would match. The setter is handed over as `onChange`, so
  // the table's new set replaces the old one.
  const [selectedIds, onChange] = useState<ReadonlySet<string>>(new Set(["2"]));
  const common = { columns: orderColumns, getRowId: ({ id }: ExampleOrder) => id };
  return (
    <div className="tw:grid tw:gap-6">
      <DataTable
        {...common}
        data={orders}
        tableHeader={{ title: "Orders", isCopyAction: true }}
        initialSort={{ key: "reference", direction: "asc" }}
        isSearchable
        isSortableOnMobile
        isPaginationEnabled
        initialPageSize={5}
        pageSizeOptions={[5, 20, "all"]}
        selection={{ selectedIds, onChange }}
        getRowActions={menu}
      />
      <DataTable
        {...common}
        data={orders.slice(0, 2)}
        getExpandedContent={({ quantity, ticket }) => `${quantity} × ${ticket}`}
        getRowActions={() => [{ type: "button", content: "View", onClick: () => {} }]}
      />
      <DataTable {...common} data={orders.slice(0, 2)} isNestedTable />
      <DataTable {...common} data={[]} isLoading />
      <DataTable
        {...common}
        data={[]}
        emptyViewProps={{ emptyDataTitle: "No orders yet", emptyDataText: "They appear here as tickets sell." }}
      />
    </div>
  );
}
