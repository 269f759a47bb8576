/*
 * Makes up the door scans of an event from its orders and the door times of their ticket types.
 * Tickets that are let in are marked on the orders themselves, so the caller's orders change along
 * with the list that is returned.
 */
import { DAY, HOUR, MINUTE } from "../clock.ts";
import type { Chance } from "./chance.ts";
import type { Order, Scan } from "./records.ts";

export const DOOR_STAFF = ["Jonas Weber", "Rhys Morgan", "Tilly Marsh", "Sam Adeyemi"];
export const ZONES = ["Main gate", "North gate", "Accessible entrance"];

/** Nine in ten came, an order's holders together; at an event of several days some came back. */
export function seedScans(
  chance: Chance,
  orders: Order[],
  doors: Map<string, [opens: number, closes: number]>,
): Scan[] {
  const scans: Scan[] = [];
  for (const { tickets } of orders) {
    if (chance.is(0.09)) continue;
    const [opens, closes] = doors.get(tickets[0]!.typeId)!;
    const days = Math.ceil((closes - opens) / DAY);
    // The power favours the first day: of three days, a draw of 0.6 gives about 0.28 times 3, so
    // day 0, and 0.9 gives day 2.
    const day = Math.floor(chance.next() ** 2.5 * days);
    const wait = ((chance.next() + chance.next()) / 2) * Math.min(8 * HOUR, (closes - opens) / 2);
    const door = { staff: chance.mostlyFirst(DOOR_STAFF), zone: chance.mostlyFirst(ZONES) };
    for (const [place, ticket] of tickets.entries()) {
      const scan = { ...door, code: ticket.id, at: Math.round(opens + day * DAY + wait + place * 5000) };
      if (ticket.status !== "valid") {
        if (chance.is(0.15)) scans.push({ ...scan, refusal: "not_valid" });
        continue;
      }
      Object.assign(ticket, { status: "checked in", checkIn: scan });
      scans.push(scan);
      if (chance.is(0.015)) scans.push({ ...scan, at: scan.at + 9 * MINUTE, refusal: "already_checked_in" });
      if (chance.is(0.005)) scans.push({ ...scan, code: String(chance.between(1e9, 1e10)), refusal: "unknown_ticket" });
      if (day + 1 < days && chance.is(0.2)) scans.push({ ...scan, at: scan.at + DAY });
    }
  }
  // Scans were added order by order, with returns on later days in between, so they need sorting
  // by time.
  return scans.toSorted((a, b) => a.at - b.at);
}
