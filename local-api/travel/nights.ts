import { DAY } from "../clock.ts";
import { toApiDay } from "../times.ts";

/** The nights of a stay, each named by its evening: the day of departure is none. */
export function nightsBetween(checkIn: string | null | undefined, checkOut: string | null | undefined): string[] {
  const [first, end] = [checkIn, checkOut].map((day) => Date.parse(day ?? ""));
  const count = Math.round((end! - first!) / DAY);
  return count > 0 ? Array.from({ length: count }, (_, night) => toApiDay(first! + night * DAY)) : [];
}
