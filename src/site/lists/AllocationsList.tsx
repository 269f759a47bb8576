import type { VendorAllocation } from "./vendor-allocations";
import { EventList } from "./EventList";
import { VendorAllocationForm } from "./VendorAllocationForm";

/** How much of each product the vendors bring. */
export const AllocationsList = () => (
  <EventList
    list="allocations"
    form={(row, { onClose }) => (
      <VendorAllocationForm allocation={row as unknown as VendorAllocation | undefined} onClose={onClose} />
    )}
  />
);
