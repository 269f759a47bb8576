/*
 * Checks how an event's times, and what hangs on them, follow its start. The first tests call
 * chooseStart directly with plain strings. The others open the wizard on a simulated server, edit
 * its fields as a user would, and look at the screen or at the stored records. Each of those
 * begins with a fresh world, so what one test changes doesn't reach the next.
 */
import { screen, waitFor } from "@testing-library/react";
import { expect, it } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { ticketTypes } from "../../../../local-api/tickets/inventory.ts";
import { World } from "../../../../local-api/world.ts";
import { chooseStart } from "./event-times";

/**
 * Without dates there is no length to keep, so chooseStart falls back on the template's hours or
 * the usual ones.
 */
const none = { startDate: "", endDate: "" };

// Each row holds a title, the times before, the chosen start, whether only a day was chosen, and
// the expected start and end. From 22:00 to 04:00 is (4 - 22 + 24) % 24 = 6 hours, so the night
// ends on the 15th. Three days from 12:00 to 23:00 last 11 + 2 × 24 = 59 hours, counted from 12:00
// even if the start is 16:00, so both end on the 16th at 23:00. Without a template the usual 19:00
// to 22:00 gives three hours.
it.each([
  [
    "a night that passes midnight",
    { ...none, startTime: "22:00", endTime: "04:00" },
    "03-14T00:00",
    true,
    "03-14T22:00",
    "03-15T04:00",
  ],
  [
    "three days",
    { ...none, startTime: "12:00", endTime: "23:00", days: 3 },
    "03-14T00:00",
    true,
    "03-14T12:00",
    "03-16T23:00",
  ],
  [
    "three days from an afternoon",
    { ...none, startTime: "12:00", endTime: "23:00", days: 3 },
    "03-14T16:00",
    false,
    "03-14T16:00",
    "03-16T23:00",
  ],
  ["a time of one's own", none, "03-14T10:00", false, "03-14T10:00", "03-14T13:00"],
  [
    "a start that moves",
    { startDate: "2031-03-14T10:00:00", endDate: "2031-03-14T11:30:00" },
    "04-01T10:00",
    true,
    "04-01T10:00",
    "04-01T11:30",
  ],
  [
    "a weekend without its Friday",
    { startDate: "2031-03-14T18:00:00", endDate: "2031-03-16T14:00:00" },
    "03-15T10:00",
    false,
    "03-15T10:00",
    "03-16T14:00",
  ],
  [
    "an exhibition that opens later",
    { startDate: "2031-03-01T10:00:00", endDate: "2031-05-31T17:00:00" },
    "03-08T10:00",
    false,
    "03-08T10:00",
    "05-31T17:00",
  ],
  [
    "an end chosen first",
    { ...none, endDate: "2031-03-20T12:00:00" },
    "03-14T10:00",
    false,
    "03-14T10:00",
    "03-20T12:00",
  ],
])("sets the times of %s", (_, times, chosen, isDayOnly, start, end) => {
  // The rows leave out year and seconds, which are added here. toEqual passes over keys that are
  // undefined, but any further date with a value would fail the test.
  expect(chooseStart(times, `2031-${chosen}:00`, { isDayOnly })).toEqual({
    startDate: `2031-${start}:00`,
    endDate: `2031-${end}:00`,
  });
});

it("takes sales along that end with the event, or on its first evening", () => {
  // The event moves 18 days, from 14 March to 1 April. Sales that end with it at 06:00 or on its
  // first evening at 23:30 shift by as much and keep their clock time.
  const [startDate, endDate, evening] = ["2031-03-14T22:00:00", "2031-03-15T06:00:00", "2031-03-14T23:30:00"];
  const moved = (salesEndDate: string) =>
    chooseStart({ startDate, endDate, salesEndDate }, "2031-04-01T22:00:00").salesEndDate;
  // Sales that end the day before the event are not part of the change, so the form keeps the date
  // it has.
  const earlier = moved("2031-03-13T12:00:00");
  expect([moved(endDate), moved(evening), earlier]).toEqual(["2031-04-02T06:00:00", "2031-04-01T23:30:00", undefined]);
});

it("takes along when buyers are told the place", () => {
  // The event moves back a week, and the disclosure date goes from the 13th to the 6th at the same
  // hour.
  const night = { startDate: "2031-03-14T22:00:00", endDate: "2031-03-15T06:00:00", hideUntil: "2031-03-13T18:00:00" };
  expect(chooseStart(night, "2031-03-07T22:00:00").hideUntil).toBe("2031-03-06T18:00:00");
});

it("keeps an event's length when its start is cleared to type another", async () => {
  const world = new World();
  const times = { startDate: "2099-03-14 20:00:00", endDate: "2099-03-14 23:30:00" };
  world.events.change("103", { flagDraft: true, ...times });
  await openScreen("/events/new?eventId=103", { world });
  // A typed date counts once its field is left.
  for (const typed of ["", "2099-03-07 20:00"]) await fill({ "Start Date": typed, "Event Name": "Cellar jazz" });
  // The event lasted three and a half hours, so 23:30 shows that its length outlived the empty
  // start. The usual three hours would have given 23:00.
  await screen.findByDisplayValue("7 Mar 2099 23:30");
});

// A step names the field and the day in March that is typed into it; the last column is the day on
// which the doors must end up. Event and doors begin on the 14th. In "start 21", "start 20", "end
// 21" the second step is a move of its own, measured from the 21st; the third then only adds a
// day, so the doors return to the 21st.
it.each([
  ["moves a week earlier, its end first", ["end 07", "start 07"], "07"],
  ["gets a day before", ["start 13", "end 14"], "14"],
  ["gets a day before and moves a week", ["start 13", "end 14", "start 20"], "21"],
  ["moves a week and gets a day before", ["start 21", "start 20", "end 21"], "21"],
  ["moves a week and gets a day after and one before", ["start 21", "end 22", "start 20"], "21"],
])("lets a ticket's own doors follow an event that %s", async (_, steps, day) => {
  const world = new World();
  world.events.change("103", { flagDraft: true, startDate: "2099-03-14 20:00:00", endDate: "2099-03-14 23:30:00" });
  // The doors differ from the event's own 20:00 and 23:30, so the test shows that they keep their
  // hours while the day changes.
  const doors = { checkInStart: "2099-03-14 19:00:00", checkInEnd: "2099-03-14 21:00:00" };
  const slot = { ...ticketTypes(world).change("231", doors), slotGroupId: "9", slotGroupName: "Tours" };
  const slots = [slot, slot].map((each) => ticketTypes(world).create(each));
  const { user } = await openScreen("/events/new?eventId=103", { world });
  for (const step of steps) {
    const [end, to] = step.split(" ");
    const [label, time] = end === "end" ? ["End Date", "23:30"] : ["Start Date", "20:00"];
    // Filling in the name takes the focus off the date, which makes the date count. It also leaves
    // a mark by which the saved event is recognised below.
    await fill({ [label]: `2099-03-${to} ${time}`, "Event Name": "Cellar jazz" });
  }
  await user.click(screen.getAllByRole("button", { name: "Save as Draft" })[0]!);
  const times = { checkInStart: `2099-03-${day} 19:00:00`, checkInEnd: `2099-03-${day} 21:00:00` };
  // The event is saved before its rows, so its new name is awaited first and then each ticket's
  // times.
  await waitFor(() => expect(world.events.find("103")).toMatchObject({ displayName: "Cellar jazz" }));
  for (const id of ["231", ...slots.map((each) => each.id)])
    await waitFor(() => expect(ticketTypes(world).find(id)).toMatchObject(times));
});

it("lets in on both days of a course that gets a second one, and with its day tickets if the organiser says so", async () => {
  const { world, user } = await openScreen("/events/new?brandId=10&displayName=Lantern+Hall");
  await press("Use the template Workshop or class");
  await press("Use this template");
  await fill({ "Start Date": "2099-03-14 10:00", "End Date": "2099-03-15 16:00", "Event Name": "Pottery weekend" });
  await user.click(screen.getAllByRole("button", { name: "Save as Draft" })[0]!);
  // A function, so that every retry of waitFor reads the store again. Matching against a list of
  // one also fails if the ticket was stored twice.
  const places = () => ticketTypes(world).all(({ displayName }) => displayName === "Workshop place");
  await waitFor(() => expect(places()).toMatchObject([{ ticketScanRules: [{ period: "day", quantity: 1 }] }]));
  await fill({ "Venue name": "The Kiln" });
  await press("Next step");
  await screen.findByText("Sales start");
  await press("Next step");
  // A ticket that the template brings along starts unchecked and needs the organiser's click,
  // while the one added by hand below starts checked.
  await user.click(await screen.findByRole("checkbox", { name: "Lets in once each day: Day ticket", checked: false }));
  await press("Add ticket type");
  await fill({ Name: "Students", Price: "9", "Max number of sales": "5" }, await findDialog());
  await press("Create Ticket Type");
  await screen.findByRole("checkbox", { name: "Lets in once each day: Students", checked: true });
  await user.click(screen.getAllByRole("button", { name: "Save as Draft" })[0]!);
  const dayTickets = () => ticketTypes(world).all(({ displayName }) => displayName === "Day ticket");
  await waitFor(() => expect(dayTickets()).toMatchObject([{ ticketScanRules: [{ period: "day", quantity: 1 }] }]));
});

it("lets in on each day with the tickets of a weekend that was begun without a template", async () => {
  const world = new World();
  world.events.change("103", { flagDraft: true, startDate: "2099-03-13 16:00:00", endDate: "2099-03-15 14:00:00" });
  // The event's own tickets are removed, so that the one added below is the first.
  for (const { id } of ticketTypes(world).all(({ eventId }) => eventId === "103")) ticketTypes(world).remove(id);
  await openScreen("/events/new?eventId=103&step=tickets", { world });
  await press("Add ticket type");
  await fill({ Name: "Adults", Price: "9", "Max number of sales": "5" }, await findDialog());
  await press("Create Ticket Type");
  // The event runs from the 13th to the 15th, which is enough to have the box checked without a
  // template.
  await screen.findByRole("checkbox", { name: "Lets in once each day: Adults", checked: true });
});

it("tells who hides a new event's location that buyers won't see it before the date that is chosen", async () => {
  const world = new World();
  world.events.change("103", { flagDraft: true });
  const { user } = await openScreen("/events/new?eventId=103", { world });
  await user.click(await screen.findByLabelText("Hide the location from buyers"));
  const warning = /buyers won't see where the event is until you show it yourself/;
  await screen.findByText(warning);
  await fill({ "Location Disclosure Date (optional)": "2099-03-07 20:00", "Event Name": "Cellar jazz" });
  // queryByText gives null where getByText would throw, so the absence can be awaited.
  await waitFor(() => expect(screen.queryByText(warning)).toBeNull());
});
