import { monthsAfter } from "../../tickets/passes/holders.ts";
import type { World } from "../../world.ts";

/** The day that lies so many months from today. */
export const monthsFromNow = (world: World, months: number): string => monthsAfter(world.now(), months).slice(0, 10);
