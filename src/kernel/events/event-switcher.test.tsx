/*
 * Checks the switcher's order, its merging of candidates into a list, and the class on the body
 * that a shared count of open switchers controls.
 */
import { expect, it, vi } from "vitest";
import {
  markEventSwitcherClosed,
  markEventSwitcherOpen,
  mergeEventsFirst,
  sortEventsForSwitcher,
} from "./event-switcher";

const event = (id: string, day: string, displayName = "Gig") => ({ id, displayName, startDate: `${day} 20:00:00` });

it("lists what comes next first, then what has just been", () => {
  vi.setSystemTime("2026-06-15T12:00:00Z");
  const events = [
    event("1", "2026-01-01"),
    event("2", "2026-09-01"),
    event("3", "2026-05-01"),
    event("4", "2026-07-01"),
  ];
  expect(sortEventsForSwitcher(events).map(({ id }) => id)).toEqual(["4", "2", "3", "1"]);
});

it("puts usable candidates first, once each, as their full records", () => {
  const list = [event("1", "2026-01-01"), event("2", "2026-02-01", "Full record")];
  // 0 and abc give no usable number, the second 2 is a repeat, 9 is refused and 7 has no readable
  // date. 2 comes from the known list; 8 stands alone.
  const candidates = ["0", "abc", "2", "2", "8", "9"].map((id) => event(id, "2026-03-01"));
  const merged = mergeEventsFirst(list, list, [...candidates, event("7", "soon")], ({ id }) => id !== "9");
  expect(merged.map(({ id, displayName }) => `${id} ${displayName}`)).toEqual(["2 Full record", "8 Gig", "1 Gig"]);
});

it("marks the page until the last switcher closes, however often one was closed before", () => {
  // The count stays at zero here. At -1, the first close after the two opens would already clear
  // the class.
  markEventSwitcherClosed();
  markEventSwitcherOpen();
  markEventSwitcherOpen();
  markEventSwitcherClosed();
  expect(document.body.className).toBe("event-switcher-open");
  markEventSwitcherClosed();
  expect(document.body.className).toBe("");
});
