import { lazyPart } from "@/kit/lazy-part";

/** Whether an event has them: those where vendors bring what is tasted. */
export const hasVendorAllocations = (verticals: readonly string[]): boolean => verticals.includes("food_drink");

/** What the vendors bring, as a view of another section. */
export const VendorAllocationsList = lazyPart(async () => (await import("./lists/AllocationsList")).AllocationsList);
