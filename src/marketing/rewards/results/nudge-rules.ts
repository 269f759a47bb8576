import type { Format } from "@/kernel/format/useFormat";
import { parseUtc } from "@/kit/values/parse-utc";
import type { PrizeScope } from "../prize-scope";
import type { Prize, PrizeMetric, PrizeNudge } from "../prize-service";

export const NUDGE = { cooldownDays: 7, longestMessage: 300, audienceCap: 500 };

/** A moment in UTC and, at an event, the same on its clock. */
export interface Stamp {
  utc: string;
  local: string;
}

export const isNudgeable = ({ metric, targetValue }: Prize, metrics: PrizeMetric[]): boolean =>
  !!metric && !!targetValue && !metrics.find(({ key }) => key === metric)?.supportsRank;

export const sentAt = ({ createdAt, createdAtLocal }: PrizeNudge): Stamp => ({ utc: createdAt, local: createdAtLocal });

function afterCooldown(stamp: string): string {
  const time = +parseUtc(stamp) + NUDGE.cooldownDays * 24 * 3_600_000;
  return Number.isNaN(time) ? "" : new Date(time).toISOString();
}

/** From when a prize may be nudged again, by its latest nudge or else by what a refused send said; null when it may now. */
export function nextAllowedAt(
  latest: PrizeNudge | undefined,
  refused: Stamp | undefined,
  now = Date.now(),
): Stamp | null {
  const own = latest && { utc: afterCooldown(latest.createdAt), local: afterCooldown(latest.createdAtLocal) };
  return [own, refused].find((stamp) => stamp && +parseUtc(stamp.utc) > now) ?? null;
}

export const stampLabel = ({ type }: PrizeScope, { utc, local }: Stamp, format: Format): string =>
  type === "event" && local ? format.venueTime(local, { fallback: "-" }) : format.moment(utc, { fallback: "-" });
