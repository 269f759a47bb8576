import type { Format } from "@/kernel/format/useFormat";
import { asClock } from "@/kernel/format/wall-clock";
import { formatZonedDateTime, momentInZone } from "@/kernel/format/zoned-time";
import { parseUtc } from "@/kit/values/parse-utc";

/** Rewards belong to one event or to a whole brand. */
export interface PrizeScope {
  type: "event" | "brand";
  id: string;
  /** The event's. */
  timezone?: string;
}

/** Without `below`, the root that a write refreshes. */
export const rewardsPath = ({ type, id }: PrizeScope, ...below: string[]): string =>
  [`${type}s`, id, "rewards", ...below].join("/");

const viewersZone = () => Intl.DateTimeFormat().resolvedOptions().timeZone;

// An event's dates are typed, sent and shown on its own clock. A brand's travel in UTC and are shown on the viewer's.

export function toFieldTime({ type }: PrizeScope, stamp: string): string {
  const time = stamp && type === "brand" ? formatZonedDateTime(viewersZone(), parseUtc(stamp)) : stamp;
  return time.replace(" ", "T").slice(0, 19);
}

export function toStamp({ type }: PrizeScope, time: string): string | null {
  if (!time) return null;
  return type === "brand" ? formatZonedDateTime("UTC", momentInZone(time, viewersZone())) : asClock(time);
}

export const fieldTimeNow = ({ type, timezone }: PrizeScope): string =>
  formatZonedDateTime(type === "event" ? timezone || "UTC" : viewersZone()).replace(" ", "T");

export const showStamp = ({ type }: PrizeScope, stamp: string, format: Format): string =>
  type === "event" ? format.venueTime(stamp) : format.moment(stamp);
