/*
 * Builds a sample orders page to show the kit's pieces working together. The default export sets
 * up the header, its actions and three tabs, whose contents come from `List`, `Figures` and
 * `States`. Of these only `List` holds state: the search text, the chosen status and the order up
 * for a refund. The data is made at module level, and the handlers do no real work: they show a
 * toast or change that state.
 */
import { useState } from "react";
import { MemoryRouter } from "react-router";
import { Button } from "./actions/Button";
import { Badge } from "./badges/Badge";
import { SeriesChart } from "./charts/SeriesChart";
import { ConfirmModal } from "./dialogs/ConfirmModal";
import { DefinitionList, DefinitionItem } from "./display/DefinitionList";
import { StatStrip } from "./display/StatStrip";
import { Icon } from "./icons/Icon";
import { Card } from "./layout/Card";
import { DashboardSectionShell } from "./layout/DashboardSectionShell";
import { showToast } from "./popups/toast";
import { Select } from "./select/Select";
import { Callout } from "./status/Callout";
import { EmptyState } from "./status/EmptyState";
import { LoadingPanel } from "./status/LoadingPanel";
import { RetryPanel } from "./status/RetryPanel";
import { DataTable } from "./table/DataTable";
import { orderColumns } from "./table/DataTable.example";
import { exampleOrders, type ExampleOrder } from "./table/example-orders";
import { FilterBar } from "./table/FilterBar";
import { WizardStepper } from "./tabs/WizardStepper";

/**
 * Made once, outside the components, so each render of `List` filters the same rows.
 */
const orders = exampleOrders(6);
/**
 * The value must equal an order's `status` to the letter, since `List` compares them with `===`.
 */
const statuses = ["Paid", "Refunded"].map((status) => ({ value: status, label: status }));
/**
 * The index becomes the day, counted from 1: the list runs from "1 Mar" with 12 to "5 Mar" with
 * 73. The five numbers add up to 188, the tickets sold that `Figures` states.
 */
const sales = [12, 31, 24, 48, 73].map((sold, day) => ({ day: `${day + 1} Mar`, sold }));
/**
 * The labels serve as ids as well, so no two may be alike.
 */
const steps = ["Audience", "Message", "Review"].map((label) => ({ id: label, label }));

/** One page made of the piece that the house uses for each job. */
export default function HouseExample() {
  // Router links and hooks need a router around them. This one keeps its location in memory, so
  // following a link leaves the browser's address alone.
  return (
    <MemoryRouter>
      <DashboardSectionShell
        back={{ to: "/events", label: "Events" }}
        title="Orders"
        badge={<Badge variant="success" text="On sale" />}
        subtitle="Everything that was bought for this event."
        actions={<Button startIcon={<Icon name="plus" />}>Create order</Button>}
        secondaryActions={[
          { label: "Export", startIcon: "download", onClick: () => showToast("Export started") },
          { label: "Message buyers", startIcon: "send", disabled: true, tooltip: "Publish the event first" },
        ]}
        tabs={[
          { value: "list", label: "List", content: <List /> },
          { value: "figures", label: "Figures", content: <Figures /> },
          { value: "states", label: "States", content: <States /> },
        ]}
      />
    </MemoryRouter>
  );
}

/**
 * Narrows the orders by name and status, and asks before a refund. A row's menu stores its order
 * in `refunding`, which opens the dialog; closing and confirming both clear it again.
 */
function List() {
  const [search, setSearch] = useState("");
  // Holds the whole option, the form in which `Select` takes and returns it; null means no filter.
  const [status, setStatus] = useState<(typeof statuses)[number] | null>(null);
  // Serves as both the dialog's open flag and its subject, so the two can't disagree.
  const [refunding, setRefunding] = useState<ExampleOrder>();
  // Both conditions must hold. Case is ignored, so "AD" finds "Ada", and an empty search lets each
  // name through, because every string includes the empty one.
  const found = orders.filter(
    (order) => order.name.toLowerCase().includes(search.toLowerCase()) && (!status || order.status === status.value),
  );
  // `activeCount` and `onClear` concern the status alone; the search text stays when the filters
  // are cleared.
  return (
    <>
      <FilterBar
        search={{ value: search, onChange: setSearch, placeholder: "Search orders" }}
        activeCount={status ? 1 : 0}
        onClear={() => setStatus(null)}
      >
        <Select ariaLabel="Status" placeholder="All statuses" options={statuses} value={status} onChange={setStatus} />
      </FilterBar>
      <DataTable
        aria-label="Orders"
        columns={orderColumns}
        data={found}
        getRowId={(order) => order.id}
        rowMenu={(order) => [
          { label: "Resend tickets", startIcon: "send", onClick: () => showToast("Tickets sent") },
          order.status === "Paid" && {
            label: "Refund order",
            startIcon: "refund",
            variant: "danger",
            // Only opens the dialog. For an order that isn't "Paid" the `&&` leaves false in the
            // list in place of this entry.
            onClick: () => setRefunding(order),
          },
        ]}
      />
      <ConfirmModal
        isOpen={!!refunding}
        tone="danger"
        title="Refund order?"
        confirmLabel="Refund order"
        onClose={() => setRefunding(undefined)}
        onConfirm={() => setRefunding(undefined)}
      >
        {refunding?.name} gets the money back, and the tickets stop working.
      </ConfirmModal>
    </>
  );
}

/**
 * The strip's values are fixed text, and only the chart reads `sales`. Whoever changes `sales` has
 * to adjust the 188 by hand.
 */
function Figures() {
  return (
    <>
      <StatStrip
        items={[
          { key: "sold", label: "Tickets sold", value: "188" },
          { key: "revenue", label: "Revenue", value: "£4,230.00" },
          { key: "refunds", label: "Refunds", value: "3" },
        ]}
      />
      <Card title="Sales by day">
        <SeriesChart kind="bar" data={sales} xKey="day" series={[{ key: "sold", name: "Tickets sold" }]} />
      </Card>
      <Card title="Details">
        <DefinitionList>
          <DefinitionItem label="First sale">1 March</DefinitionItem>
        </DefinitionList>
      </Card>
    </>
  );
}

/**
 * Gathers what a page shows when it has no ordinary content. The retry handler is empty, as there
 * is no request to repeat here.
 */
function States() {
  return (
    <>
      <WizardStepper ariaLabel="Steps" steps={steps} activeIndex={1} />
      <Callout iconName="warning">Sales end in an hour.</Callout>
      <Card title="Loading">
        <LoadingPanel />
      </Card>
      <Card title="Empty">
        <EmptyState iconName="events" title="No orders yet" description="They appear here as tickets sell." />
      </Card>
      <Card title="Failed">
        <RetryPanel onRetry={() => {}} />
      </Card>
    </>
  );
}
