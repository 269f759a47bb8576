import type { ReactNode } from "react";
import type { VendorAllocation } from "../vendor-allocations";
import { EventList } from "./EventList";
import { VendorAllocationForm } from "./VendorAllocationForm";

/** How much of each product the vendors bring. */
export const AllocationsList = ({ title, views }: { title: string; views: ReactNode }) => (
  <EventList
    list="allocations"
    title={title}
    above={views}
    form={(row, { onClose }) => (
      <VendorAllocationForm allocation={row as unknown as VendorAllocation | undefined} onClose={onClose} />
    )}
  />
);
