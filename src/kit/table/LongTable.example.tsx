import { DataTable } from "./DataTable";
import { orderColumns } from "./DataTable.example";
import { exampleOrders } from "./example-orders";

const orders = exampleOrders(10_000);

/** What `npm run bench` measures. */
export default function LongTableExample() {
  return (
    <div className="tw:max-h-[85vh] tw:overflow-y-auto">
      <DataTable title="10,000 orders" columns={orderColumns} data={orders} getRowId={({ id }) => id} isSearchable />
    </div>
  );
}
