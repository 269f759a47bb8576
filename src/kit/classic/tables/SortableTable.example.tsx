/*
 * Shows the older tables at work on one set of example orders. The first table orders, searches,
 * pages, expands and sums them; the second lets the user rearrange three of them by dragging; the
 * last draws its own markup from the rows and header helpers that JSONDatatable hands it. Only the
 * ranking is state here.
 */
import { useState } from "react";
import { exampleOrders, type ExampleOrder } from "../../table/example-orders";
import { JSONDatatable } from "./JSONDatatable";
import { sortableTableUtils } from "./sortable-table/cell-formats";
import { buildSortableColumns } from "./sortable-table/columns";
import { SortableTable } from "./SortableTable";

const orders = exampleOrders(23);
/**
 * Takes major units, while the price sums are in minor ones, so the footbar divides first: a sum
 * of 1250 is formatted as 12.50 pounds.
 */
const money = sortableTableUtils.money("GBP");
/**
 * The first table fills the sold column with a running total of quantity. Its values depend on the
 * order of the rows, which is why ordering by it is switched off.
 */
const columns = buildSortableColumns<ExampleOrder>(
  [
    { key: "createdAt", label: "Date", width: "minmax(150px, 1fr)" },
    { key: "reference", label: "Order", enableItemCopy: true },
    { key: "name", label: "Customer" },
    { key: "price", label: "Total", align: "right" },
    { key: "quantity", label: "Tickets", align: "right" },
    { key: "sold", label: "Running total", align: "right", isSortable: false },
  ],
  "GBP",
);

/**
 * In the last table the status cell spans two columns, because the header has a fourth cell for
 * the clipboard button.
 */
export default function SortableTableExample() {
  // The owner applies each move itself. Moving 0 to 2 in a, b, c first leaves b, c and then puts a
  // back at 2, giving b, c, a. Both steps copy the list, so the state is never changed in place.
  const [ranked, setRanked] = useState(orders.slice(0, 3));
  return (
    <div className="tw:grid tw:gap-6">
      <SortableTable
        tableColumns={columns}
        data={orders}
        calculatedColumns={[{ column: "quantity", for: "sold" }]}
        footbar={{ label: "Total", columns: ["quantity", { key: "price", normalizer: (sum) => money(sum / 100) }] }}
        detailsRows={orders.map(({ id, ticket }) => ({ id, component: ticket }))}
        enableSort
        enableCopyTable
        enableContextMenu
        isSearchable
        isPaginationEnabled
        pageSizeOptions={[3, 10]}
      />
      <SortableTable
        aria-label="Ranked"
        tableColumns={buildSortableColumns(
          [
            { key: "ticket", label: "Ticket" },
            { key: "price", label: "Price" },
          ],
          "GBP",
        )}
        data={ranked}
        statuses={["active"]}
        enableDefaultActions
        enableCopyTable
        isDnDEnabled
        onMoveItem={(from, to) =>
          setRanked(ranked.toSpliced(from, 1).toSpliced(to, 0, ...ranked.slice(from, from + 1)))
        }
      />
      <JSONDatatable
        type="array"
        data={orders}
        sort={{ index: 0, asc: true }}
        usePagination
        paginationPageSize={3}
        hasStatusFilter
        getFilteredRows={(rows, [text = ""]) => rows.filter(({ name }) => name.includes(text))}
        getSortedRows={(rows, { asc }) => rows.sort((a, b) => a.name.localeCompare(b.name) * (asc ? 1 : -1))}
        getClipboardText={(rows) => rows.map(({ name }) => name).join("\n")}
        getTableData={(table, rows) => (
          <table>
            <thead>
              {table.getHeaderRow([
                { title: "Customer", sort: true },
                { title: "Email" },
                { title: "Status" },
                { title: table.getClipboardColumn(), className: "column-clipboard" },
              ])}
            </thead>
            <tbody>
              {rows.map(({ id, name, email, status }) => (
                <tr key={id}>
                  <td>{name}</td>
                  <td>{email}</td>
                  <td colSpan={2}>{status}</td>
                </tr>
              ))}
            </tbody>
          </table>
        )}
      />
    </div>
  );
}
