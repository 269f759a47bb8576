import { toApiDay } from "../../times.ts";
import type { World } from "../../world.ts";

/** The day that lies so many months from today. */
export function monthsFromNow(world: World, months: number): string {
  const day = new Date(world.now());
  day.setUTCMonth(day.getUTCMonth() + months);
  return toApiDay(day);
}
