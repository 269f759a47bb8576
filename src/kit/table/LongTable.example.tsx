import { DataTable } from "./DataTable";
import { orderColumns } from "./DataTable.example";
import { exampleOrders } from "./example-orders";

const orders = exampleOrders(10_000);
// On its own it scrolls with the page, as in the product; among the other examples, in a box.
const isAlone = location.search.includes("LongTable");

/** What `npm run bench` measures. */
export default function LongTableExample() {
  return (
    <div className={isAlone ? undefined : "tw:max-h-96 tw:overflow-y-auto"}>
      <DataTable title="10,000 orders" columns={orderColumns} data={orders} getRowId={({ id }) => id} isSearchable />
    </div>
  );
}
