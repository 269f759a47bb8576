import { lazy, type ReactNode } from "react";

const AllocationsList = lazy(async () => ({ default: (await import("./lists/AllocationsList")).AllocationsList }));

/** Whether an event has them: those where vendors bring what is tasted. */
export const hasVendorAllocations = (verticals: readonly string[]): boolean => verticals.includes("food_drink");

/** What the vendors bring, as a view of another section, whose `views` lead to the others. */
export const VendorAllocationsList = (props: { title: string; views: ReactNode }) => <AllocationsList {...props} />;
