/*
 * Checks which items a day has and in what order, and how one stay in a space is set against the
 * others: who is confirmed, who is first in line, whose open hold it is and which events have no
 * space yet. Each test parses plain records into a VenueCalendar and calls the functions on it
 * directly. Many records leave fields out, so the results also depend on what parsing makes of
 * those.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { VenueCalendar } from "../work/records";
import {
  calendarItemsOfDay,
  eventsWithoutSpace,
  hasOtherHolds,
  openHoldFor,
  othersConfirmed,
  othersHeldFirst,
} from "./calendar-items";

/**
 * The end follows the start unless it is given, so a hold with three arguments lasts one day.
 */
const hold = (id: number, space_id: number, rank: number, starts_on = "2030-05-02", ends_on = starts_on) => ({
  id,
  space_id,
  rank,
  starts_on,
  ends_on,
});
/**
 * Hold 1 is in space 10 and the others in space 2. Compared as text, 10 would come before 2, so
 * the order expected below holds only while space ids are compared as numbers.
 */
const calendar = parse(VenueCalendar, {
  events: [{ id: 1, name: "Fair", starts_on: "2030-05-01", ends_on: "2030-05-03" }],
  holds: [hold(1, 10, 1), hold(2, 2, 2), hold(3, 2, 1, "2030-05-01", "2030-05-02")],
  offers: [{ id: 1, space_id: 2, show_date: "2030-05-02", show_end_date: null }],
});

// The offer has no last day and so counts for 2 May alone. The fair runs until 3 May, but is left
// out as soon as a space is given.
test.each([
  ["2030-05-02", undefined, ["event 1", "hold 3", "hold 2", "hold 1", "offer 1"]],
  ["2030-05-02", "2", ["hold 3", "hold 2", "offer 1"]],
  ["2030-05-03", undefined, ["event 1"]],
  ["2030-05-03", "2", []],
])("on %s in space %s", (day, spaceId, expected) => {
  const names = calendarItemsOfDay(calendar, day, spaceId).map((item) => {
    const record = item.kind === "event" ? item.event : item.kind === "hold" ? item.hold : item.offer;
    return `${item.kind} ${record.id}`;
  });
  expect(names).toEqual(expected);
});

test("a space is taken by whoever has confirmed it, and shared by the acts of one event", () => {
  const held = { id: 1, space_id: 1, event_id: 7, status: "confirmed", hold_for: "Velvet Foxes" };
  const offered = { id: 1, space_id: 1, status: "accepted", performer_name: "Harbour Choir" };
  const booked = parse(VenueCalendar, {
    holds: [
      held,
      { ...held, space_id: 2, event_id: null, hold_for: "Brass Tides" },
      { ...held, status: "hold", hold_for: "Quay Dental" },
    ],
    offers: [
      offered,
      { ...offered, status: "sent", performer_name: "Ada Quill" },
      // Moved to the other space since.
      { ...offered, performer_name: "Brass Tides" },
    ],
  });
  const takers = (name: string, eventId: string | null) => othersConfirmed(booked, { spaceId: "1", name, eventId });
  // Brass Tides have an accepted offer for space 1, but their confirmed hold in space 2 goes
  // before it. Quay Dental's hold isn't confirmed, and Ada Quill's offer is only sent.
  expect(takers("Paper Comets", null)).toEqual(["Velvet Foxes", "Harbour Choir"]);
  // The hold of Velvet Foxes is for event 7 too, so they share the space. Harbour Choir's offer
  // names no event and still counts.
  expect(takers("Paper Comets", "7")).toEqual(["Harbour Choir"]);
  // Their own offer is recognised whatever the case of the name.
  expect(takers("harbour choir", "7")).toEqual([]);
  const headliner = parse(VenueCalendar, {
    holds: [{ ...held, event_id: null }],
    offers: [{ ...offered, event_id: 7, performer_name: "Velvet Foxes" }],
  });
  // The hold names no event, but its performer's offer leads to event 7, which is also that of Ada
  // Quill.
  expect(othersConfirmed(headliner, { spaceId: "1", name: "Ada Quill", eventId: "7" })).toEqual([]);
  const holdOf = (name: string) => openHoldFor(booked, { spaceId: "1", name, eventId: null })?.holdFor;
  const offeredFrom = (holdId: string) => ({ spaceId: "1", name: "Paper Comets", eventId: null, holdId });
  // The offer comes from hold 1, so the confirmed hold with that id is their own, though it bears
  // another name.
  expect(othersConfirmed(booked, offeredFrom("1"))).toEqual(["Harbour Choir"]);
  // Velvet Foxes' hold is already confirmed and Ada Quill has an offer but no hold, so neither has
  // an open one.
  expect(["quay dental", "Velvet Foxes", "Ada Quill"].map(holdOf)).toEqual(["Quay Dental", undefined, undefined]);
});

// Holds are ranked only against those on the same days, and equal ranks go by id: in the last case
// both have rank 2, and hold 2 stands before hold 3.
test("whoever is first in line for a space is named to others, until somebody is confirmed there", () => {
  const first = { id: 1, space_id: 1, rank: 1, status: "hold", hold_for: "Quay Dental" };
  const second = { ...first, id: 2, rank: 2, hold_for: "Ada Quill" };
  const firstFor = (name: string, holds: object[]) =>
    othersHeldFirst(parse(VenueCalendar, { holds }), { spaceId: "1", name, eventId: null });
  expect(firstFor("Ada Quill", [first, second])).toEqual(["Quay Dental"]);
  expect(firstFor("quay dental", [first, second])).toEqual([]);
  // One confirmed hold empties the answer, even when its rank is behind the first.
  expect(firstFor("Ada Quill", [first, { ...second, status: "confirmed" }])).toEqual([]);
  // Second because of another day of its own.
  expect(firstFor("Quay Dental", [second, { ...second, id: 3, hold_for: "Harbour Choir" }])).toEqual(["Ada Quill"]);
});

test("the others who hold a space on the same days are found, also where a hold of one day names no end", () => {
  const { holds } = parse(VenueCalendar, {
    holds: [hold(1, 2, 1), { ...hold(2, 2, 2), ends_on: null }, { ...hold(3, 2, 1, "2030-05-03"), ends_on: null }],
  });
  const others = (of: number) => hasOtherHolds({ ...calendar, holds }, holds[of]!);
  // Holds 1 and 2 meet on 2 May, while hold 3 is alone on 3 May. A missing end must count as the
  // first day for this to come out.
  expect([0, 1, 2].map(others)).toEqual([true, true, false]);
});

test("whoever holds or offers a space reads which events of those days may need it as well", () => {
  const days = { starts_on: "2030-05-02", ends_on: "2030-05-02" };
  const planned = parse(VenueCalendar, {
    events: ["Beer Fair", "Quiz", "Gala", "Velvet Night"].map((name, place) => ({ id: place + 1, name, ...days })),
    holds: [{ id: 1, space_id: 2, event_id: 2, hold_for: "Pub quiz" }],
    offers: [{ id: 1, space_id: 2, event_id: 4, status: "accepted", performer_name: "Velvet Foxes" }],
  });
  // Quiz has a space through its hold, Velvet Night through its accepted offer, and Gala is the
  // asker's own event. Only Beer Fair is left.
  expect(eventsWithoutSpace(planned, { spaceId: "1", name: "Ada Quill", eventId: "3" })).toEqual(["Beer Fair"]);
});

test("whoever holds a space for an evening or one of its acts isn't warned of that same evening", () => {
  const days = { starts_on: "2030-05-02", ends_on: "2030-05-02" };
  const act = { id: 1, space_id: 1, event_id: 7, status: "accepted", performer_name: "Ada Quill" };
  const evening = parse(VenueCalendar, {
    // Two evenings of one name, in a hold for both.
    events: [7, 8].map((id) => ({ id, name: "Spring Ceilidh", ...days })),
    holds: [{ id: 1, space_id: 1, rank: 1, status: "hold", hold_for: "Spring ceilidh", ...days }],
    offers: [act, { ...act, id: 2, status: "sent", performer_name: "Brass Tides" }],
  });
  // Joins the answers of all three functions, so an empty list means that none of them warns.
  const warned = (name: string, eventId: string | null = null) =>
    [othersConfirmed, othersHeldFirst, eventsWithoutSpace].flatMap((of) =>
      of(evening, { spaceId: "1", name, eventId }),
    );
  // The evening is recognised by its own name and by the performers of its offers, even one that
  // is only sent.
  expect(["Spring Ceilidh", "Brass Tides", "Ada Quill"].flatMap((name) => warned(name))).toEqual([]);
  expect(warned("Paper Comets", "7")).toEqual([]);
  // Ada Quill is confirmed and the hold is first in line. Neither event is named, because the
  // hold's name matches both 7 and 8.
  expect(warned("Paper Comets")).toEqual(["Ada Quill", "Spring ceilidh"]);
  // The hold is found for one of the acts, since its name leads to event 7.
  expect(openHoldFor(evening, { spaceId: "1", name: "Ada Quill", eventId: "7" })?.id).toBe("1");
});
