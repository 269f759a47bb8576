import type { VendorThread } from "./vendor-threads";

const hasEnded = ({ status }: VendorThread) => ["confirmed", "declined", "lost"].includes(status);

/** A vendor who has quoted and is being written to again stands in two. */
export const VENDOR_LANES = {
  in_flight: (thread: VendorThread) => !hasEnded(thread) && thread.status !== "quote_received",
  quotes: (thread: VendorThread) => !hasEnded(thread) && (!!thread.quote || thread.status === "quote_received"),
  closed: hasEnded,
};

export type VendorLane = keyof typeof VENDOR_LANES;

/** The one that has spoken last comes first. */
export const threadsIn = (lane: VendorLane, threads: readonly VendorThread[]): VendorThread[] =>
  threads
    .filter(VENDOR_LANES[lane])
    .toSorted((one, other) => Date.parse(other.lastMessageAt) - Date.parse(one.lastMessageAt));
