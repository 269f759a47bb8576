/*
 * Checks the rules behind guest lists without rendering a screen: how a line of a file becomes a
 * recipient, when stock runs short, which types can be issued, how refused fields are named, and
 * when a seat reservation counts. One small inventory serves the tables of cases. `judge` takes a
 * line through a file layout and the row reader, and the stock test feeds its results onward. The
 * reservation tests put a map in place of `sessionStorage` and undo that after each test.
 */
import { afterEach, describe, expect, test, vi } from "vitest";
import type { TFunction } from "i18next";
import type { Event } from "@/kernel/events/event";
import { judgeRow } from "@/kernel/imports/recipient-file";
import { runSignOutSteps } from "@/kernel/session/sign-out-steps";
import { normalizeAddonsResponse } from "@/tickets/add-on";
import { toTicketType, type TicketResource } from "@/tickets/ticket-type";
import { keepReservation, runningReservationId } from "../guest-seating";
import { guestFile, timeSlotFile, type GuestFileLayout } from "./guest-files";
import { listItems, refusedLabels } from "./guest-form";
import { classifyIssuableInventory, computeStockStatus } from "./guest-inventory";

/**
 * Returns the last part of a key, split at dots and colons, so that the expectations can name bare
 * keys.
 */
const t = ((key: string) => key.split(/[.:]/).at(-1)) as TFunction;
const type = (id: string, displayName: string, more: TicketResource["attributes"] = {}) =>
  toTicketType({ id, attributes: { displayName, stock: 5, ...more } });
/**
 * Every slot made here is called "Place", so only its group and start tell it from the others.
 */
const slot = (id: string, slotGroupName: string, slotStartDate: string) =>
  type(id, "Place", { slotGroupName, slotStartDate });

/**
 * Types 3 and 6 share a group and a start and differ only by name, while type 4 sits in a group
 * named like a year. Camping states no stock, Parking has 3.
 */
const inventory = {
  tickets: [
    type("1", "VIP", { seatMapId: "9" }),
    slot("2", "Pottery", "2027-03-04 09:00:00"),
    slot("3", "Pottery", "2027-04-03 14:00:00"),
    slot("4", "2027", "2027-03-20 14:00:00"),
    type("6", "Child", { slotGroupName: "Pottery", slotStartDate: "2027-04-03 14:00:00" }),
  ],
  tables: [type("5", "Booth")],
  addOns: normalizeAddonsResponse({
    attributes: {
      add_ons: [
        { id: "1", attributes: { name: "Camping" } },
        { id: "2", attributes: { name: "Parking", stock: 3 } },
      ],
    },
  }),
};

/**
 * Pipes separate the cells, and a short line just has fewer of them. Errors without a text are
 * dropped, so a good line ends with an empty list.
 */
function judge(file: GuestFileLayout, line: string) {
  const { recipient, errors } = judgeRow(file(inventory, ["Crew"], t), { line: 1, cells: line.split("|") });
  return { ...recipient, errors: Object.values(errors).filter(Boolean) };
}

// A count out of range is pulled to the nearest limit, 75 to 50 and -3 to 1, but what is no count
// at all is an error. "Place" fits types 2, 3 and 4, so it names none of them.
test.each([
  ["Jo|Li|jo@x.example|75|vip|camping, Parking|Hi|Crew", { quantity: 50, ticketAddOns: ["1", "2"], tags: ["Crew"] }],
  ["Jo|Li|jo@x.example|-3|Booth", { quantity: 1, ticketTypeID: "5" }],
  ["Jo|Li|jo@x.example|２|VIP", { quantity: 2 }],
  ["Jo|Li|jo@x.example|2.0|VIP", { quantity: 2 }],
  ["Jo|Li|jo@x.example|7700900123|VIP", { errors: ["validationRequired"] }],
  ["Jo|Li|jo@x.example|12abc|VIP", { errors: ["validationRequired"] }],
  ["Jo|Li|jo..li@x.example|1|VIP", { errors: ["validationInvalid"] }],
  ["Jo|Li|jo@x.example|1|Crew", { errors: ["validationInvalid"] }],
  ["Jo|Li|jo@x.example|1|VIP|Campng", { errors: ["validationInvalid"] }],
  ["Jo|Li|jo@x.example|1|Place", { errors: ["ambiguousType"] }],
])("a guest's line %s", (line, expected) => {
  // A case that names no errors must have none, because the empty list applies unless the case's
  // own replaces it.
  expect(judge(guestFile, line)).toMatchObject({ errors: [], ...expected });
});

// "Pottery" alone fits both types 3 and 6 at that hour, whereas the group "2027" has a single type
// and is enough. A name shared by several groups stays ambiguous even if one slot starts then.
// 03/04/2027 would hit type 3 if read as 3 April, yet it is refused. Here 51 is an error and isn't
// cut to 50.
test.each([
  ["Jo|||2|Pottery: Place|2027-04-03|2 pm", { ticketTypeID: "3" }],
  ["Jo|||2|Pottery|2027-04-03|2 pm", { ticketTypeID: "", errors: ["invalid"] }],
  ["Jo|||2|Child|2027-04-03|14:00", { ticketTypeID: "6" }],
  ["Jo|||2|2027|20/3/2027|14:00:00", { ticketTypeID: "4" }],
  ["Jo|||2|2027|3/20/2027|14.00", { ticketTypeID: "4" }],
  ["Jo|||2|Pottery: Place|03/04/2027|14:00", { errors: ["invalid"] }],
  ["Jo|||2|Pottery: Place|2027-03-04|14:00", { errors: ["invalid"] }],
  ["Jo|||2|Place|2027-03-20|14:00", { errors: ["ambiguousType"] }],
  ["Jo|||51|Pottery: Place|2027-03-04|9:00", { errors: [">50"] }],
])("a time slot's line %s", (line, expected) => {
  expect(judge(timeSlotFile, line)).toMatchObject({ errors: [], ...expected });
});

// VIP adds up to 3 + 4 = 7 against 5, and Parking counts once for each of Bo's 4 tickets. Booth
// asks for exactly its 5, which is still enough.
test("stock is counted over the whole list, and an add-on without a limit never runs out", () => {
  const guests = ["Jo|Li|jo@x.example|3|VIP|Camping", "Bo|Ng|bo@x.example|4|VIP|Parking", "Cy|Po|cy@x.example|5|Booth"];
  expect(computeStockStatus(listItems(guests.map((line) => judge(guestFile, line))), inventory)).toEqual([
    { name: "VIP", requested: 7, available: 5 },
    { name: "Parking", requested: 4, available: 3 },
  ]);
});

// Without the flag even types 1 and 5 count as regular. With it both move to the map, and for the
// seat map type "table" type 1 stands on both sides.
test.each([
  [{}, "123465", ""],
  [{ flagSeatMapAllowed: true }, "2346", "15"],
  [{ flagSeatMapAllowed: true, seatMapType: "table" }, "12346", "15"],
])("an event with %o issues the types %s without a seat, and %s on the map", (event, ...expected) => {
  const { regular, onMap } = classifyIssuableInventory(event as Event, inventory, ["5"]);
  expect([regular, onMap].map((types) => types.map(({ id }) => id).join(""))).toEqual(expected);
});

// Fields of different holders fold into one label, and "seat" comes out as it went in.
test("the refused fields of one list are named once", () => {
  const fields = ["ticketHolders[0].first_name", "ticketHolders[1].last_name", "recipients[3].email", "seat"];
  expect(refusedLabels(fields, t)).toEqual(["fieldTicketHolders", "fieldRecipientsFromCsv", "seat"]);
});

describe("a seat reservation", () => {
  afterEach(() => vi.unstubAllGlobals());
  function reserve(expiresAt = Date.now() + 60_000) {
    const kept = new Map<string, string>();
    // Map methods throw when called on another object, so they are bound before they become the
    // storage's own.
    const [getItem, setItem, removeItem] = [kept.get, kept.set, kept.delete].map((method) => method.bind(kept));
    vi.stubGlobal("sessionStorage", { getItem, setItem, removeItem });
    keepReservation("r1", { eventId: "101", userId: "1", expiresAt });
    return kept;
  }

  test("counts only for its event and its user", () => {
    reserve();
    // The matching question comes last, so the two mismatches must also have left the reservation
    // in place.
    const asked = [
      runningReservationId("102", "1"),
      runningReservationId("101", "2"),
      runningReservationId("101", "1"),
    ];
    expect(asked).toEqual([null, null, "r1"]);
  });

  test("is forgotten when it has expired, and at a sign-out", async () => {
    const expired = reserve(Date.now() - 1);
    // The size is read after the call in the same array, which shows that asking is what removes
    // an expired entry.
    expect([runningReservationId("101", "1"), expired.size]).toEqual([null, 0]);
    const kept = reserve();
    await runSignOutSteps("1");
    expect(kept.size).toBe(0);
  });
});
