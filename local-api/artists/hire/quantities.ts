// How many of an item the needs for it come to.
import { DAY } from "../../clock.ts";
import { sum } from "../../rows.ts";
import { toApiDay } from "../../times.ts";

interface Need {
  quantity: number;
  days: string[];
  shared: boolean;
}

interface Buffer {
  buffer_before_days: number;
  buffer_after_days: number;
}

const daysOf = (needs: Need[]) => [...new Set(needs.flatMap(({ days }) => days))].toSorted();
const isOn = (day: string) => (need: Need) => need.days.includes(day);
const total = (needs: Need[]) => sum(needs, ({ quantity }) => quantity);

/**
 * Hired gear is used again on other days, so the busiest day counts; what only one act uses stays with it all the time.
 * What is bought is used up on each day.
 */
export function workOut(list: string, needs: Need[]) {
  const days = daysOf(needs);
  const isBought = list === "hospitality";
  const staysOut = (need: Need) => !need.days.length || (!isBought && !need.shared);
  const always = total(needs.filter(staysOut));
  const basis = days.map((day) => {
    const today = needs.filter((need) => !staysOut(need) && isOn(day)(need));
    return { day, quantity: total(today) + (isBought ? 0 : always) };
  });
  const quantity = isBought
    ? always + sum(basis, (each) => each.quantity)
    : Math.max(always, ...basis.map((each) => each.quantity));
  return { quantity, basis };
}

const shifted = (day: string, days: number) => toApiDay(Date.parse(day) + days * DAY);

export const periodFrom = (starts_on: string, ends_on: string) => ({
  starts_on,
  ends_on,
  days: Math.round((Date.parse(ends_on) - Date.parse(starts_on)) / DAY) + 1,
});

/** Hired gear comes some days early and goes some days late. */
export function periodOf(list: string, needs: Need[], buffer: Buffer) {
  const days = daysOf(needs);
  const [first, last] = [days[0], days.at(-1)];
  if (!first || !last) return null;
  if (list === "hospitality") return periodFrom(first, last);
  return periodFrom(shifted(first, -buffer.buffer_before_days), shifted(last, buffer.buffer_after_days));
}
