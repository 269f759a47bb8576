/*
 * Builds the ticket types, time slots, add-ons and carts that the events start with, along with
 * the number sold of each. Short tuples hold the data, and the exported functions expand them into
 * full rows with defaults. The sold counts stay out of those rows: `SEEDED_SALES` collects them
 * from the same tuples, keyed by id, so an id has to be the same in both. Ticket types and slots
 * are made from the events passed in, while add-ons and carts name their event themselves.
 */
import type { EventRow } from "../world.ts";
import type { AddOnGroupRow, AddOnRow, CartRow, TicketTypeRow } from "./inventory.ts";

/**
 * Here `quantity` is the whole inventory with the sold ones in it, so 350 with 212 sold leaves 138
 * before holds and carts.
 */
type TypeSketch = [
  id: number,
  name: string,
  price: number,
  quantity: number,
  sold: number,
  more?: Partial<TicketTypeRow>,
];

/**
 * The literal `kind` replaces the default "ticket" when the row is built. A table has as many
 * seats as its largest party: `table(4, 6, 4000, 50)` has 6.
 */
const table = (minGuests: number, maxGuests: number, guestPrice: number, depositPercent: number) =>
  ({ kind: "table", minGuests, maxGuests, seats: maxGuests, guestPrice, depositPercent }) as const;

const inEuros = (faceValue: number) => ({ currencies: [{ currency: "EUR", faceValue }] });

/**
 * The keys are event ids. An event without an entry here gets no types of this sort, though it may
 * still have slots.
 */
const types: Record<string, TypeSketch[]> = {
  101: [
    [201, "Early Bird", 1800, 100, 100, { tags: ["Early Bird"] }],
    [
      202,
      "General Admission",
      2400,
      350,
      212,
      {
        description: "<p>Standing, on the main floor.</p>",
        ticketHolds: [{ id: "1", description: "Artists' guests", quantity: 20, sales: 0 }],
      },
    ],
    [203, "Balcony", 3250, 80, 41, { badgeText: "Best view", seatMapId: "501", maxQuantity: 6 }],
    [204, "Student", 1500, 40, 0, { maxQuantityPerAccount: 2 }],
    [205, "Press", 0, 15, 0, { flagHidden: true, hidingOption: "always_hidden" }],
    [211, "Stage-side Booth", 24_000, 6, 4, table(4, 6, 4000, 50)],
    [212, "Mezzanine Table", 12_000, 10, 0, table(2, 4, 3000, 100)],
  ],
  102: [
    [221, "First Release", 1600, 150, 131],
    [222, "Second Release", 2000, 250, 0, { flagAlwaysAvailable: false }],
    [223, "Soundcheck Package", 5500, 20, 9],
  ],
  103: [
    [231, "Standard", 1200, 90, 0],
    [
      232,
      "Pay What You Can",
      800,
      30,
      0,
      { flagSlidingScale: true, minPrice: 300, priceRanges: [{ from: 300, to: 2000 }] },
    ],
  ],
  104: [[241, "Market Entry", 0, 1200, 0]],
  105: [
    [251, "Weekend Camping", 16_500, 4000, 1846, { ticketScanRules: [{ period: "day", quantity: 5 }] }],
    [252, "Saturday Only", 7500, 1000, 263],
    [253, "Teen Weekend", 8500, 118, 118, { tags: ["Early Bird"] }],
    [254, "Under 12s", 0, 600, 204, { maxQuantity: 4 }],
  ],
  107: [
    [271, "Supper Seat", 4500, 140, 140],
    [272, "Child", 1800, 30, 22],
  ],
  108: [
    [281, "Weekend Camping", 15_000, 3500, 3500, inEuros(17_500)],
    [282, "Saturday Only", 6800, 1000, 934, inEuros(7900)],
  ],
  111: [[341, "Standing", 1600, 250, 187]],
  112: [[342, "Seated", 2200, 120, 120]],
  113: [[343, "Standing", 2000, 450, 388]],
  114: [[344, "Standing", 1400, 250, 96]],
  115: [[345, "Standing", 1800, 250, 241]],
  116: [[346, "Seated", 1900, 120, 88]],
};

/**
 * The id is a base for the slots' ids and is itself the group's id. Every hour listed starts one
 * slot.
 */
type SlotGroupSketch = [id: number, group: string, name: string, price: number, quantity: number, hours: number[]];

/** Hourly slots on the day of the event. */
const slotGroups: Record<string, SlotGroupSketch[] | undefined> = {
  104: [
    [300, "Pottery Wheel", "Workshop Place", 1400, 12, [10, 11, 12, 14, 15]],
    [310, "Screen Printing", "Workshop Place", 1100, 12, [11, 13, 15]],
  ],
  110: [[320, "Evening Walk", "Garden Entry", 3500, 80, [18, 19, 20]]],
};

/**
 * Slots are numbered from the group's id plus one, so group 320 with three hours gives 321, 322
 * and 323. Bases ten apart leave room for nine slots before ids would run into the next group.
 */
const slotsOf = (event: EventRow) =>
  (slotGroups[event.id] ?? []).flatMap(([id, slotGroupName, name, price, quantity, hours]) =>
    hours.map((hour, index): TypeSketch => {
      // An event with slot groups needs a start date, whose first ten characters become the day.
      // Hours aren't padded, so they need two digits to give times like "18:00:00".
      const day = event.startDate?.slice(0, 10);
      const times = { checkInStart: `${day} ${hour}:00:00`, checkInEnd: `${day} ${hour + 1}:00:00` };
      const slot = { flagTicketHasTimeSlots: true, slotGroupId: String(id), slotGroupName, ...times };
      return [id + index + 1, name, price, quantity, 0, slot];
    }),
  );

/**
 * The position in the joined list sets the order, so plain types come before slots: for event 104
 * the market entry is 1 and the slots are 2 to 9. `more` is spread last and overrides the
 * defaults. It is cloned so that a change to a row's nested lists doesn't reach the sketches, and
 * cloning an absent one adds nothing.
 */
export const seedTicketTypes = (events: EventRow[]): TicketTypeRow[] =>
  events.flatMap((event) =>
    [...(types[event.id] ?? []), ...slotsOf(event)].map(
      ([id, displayName, faceValue, maxInventory, , more], index): TicketTypeRow => ({
        id: String(id),
        eventId: event.id,
        kind: "ticket",
        displayName,
        active: true,
        faceValue,
        maxInventory,
        sortOrder: index + 1,
        quantityIncrement: 1,
        flagAlwaysAvailable: true,
        ...structuredClone(more),
      }),
    ),
  );

/**
 * Order 3 comes after the event's two add-ons outside the group, which have 1 and 2. The shirts
 * inside the group count from 1 again.
 */
export const seedAddOnGroups = (): AddOnGroupRow[] => [
  { id: "451", eventId: "101", name: "Winter Lights T-shirt", sortOrder: 3 },
];

/**
 * Unlike a ticket type's quantity, `left` leaves out what is sold. Null means there is no stock
 * figure.
 */
type AddOnSketch = [
  id: number,
  eventId: string,
  name: string,
  pence: number,
  left: number | null,
  sold: number,
  sortOrder: number,
  more?: Partial<AddOnRow>,
];

const shirt = {
  addOnGroupId: "451",
  flagLimitToTicketQuantity: false,
  description: "Collect it at the merch stand.",
};
const addOns: AddOnSketch[] = [
  [401, "101", "Cloakroom", 250, null, 96, 1],
  [402, "101", "Interval Drinks", 1200, 34, 26, 2, { prerequisiteTicketTypeIds: ["203", "211"] }],
  [403, "101", "Small", 2000, 22, 8, 1, shirt],
  [404, "101", "Medium", 2000, 31, 19, 2, shirt],
  [405, "101", "Large", 2000, 40, 0, 3, shirt],
  [411, "105", "Car Park Pass", 2500, 612, 588, 1],
  [412, "105", "Campervan Pitch", 8000, 47, 153, 2, { prerequisiteTicketTypeIds: ["251"], maxQuantity: 1 }],
];

/**
 * Stock is the total, so 34 left and 26 sold give 60. A null `left` has to stay null, as adding to
 * it would turn it into a number.
 */
export const seedAddOns = (): AddOnRow[] =>
  addOns.map(([id, eventId, name, faceValue, left, sold, sortOrder, more]) => ({
    id: String(id),
    eventId,
    name,
    description: "",
    faceValue,
    stock: left === null ? null : left + sold,
    sortOrder,
    active: true,
    prerequisiteTicketTypeIds: null,
    flagLimitToTicketQuantity: true,
    maxQuantity: null,
    limitPerTicket: null,
    withholdFromResale: false,
    ...structuredClone(more),
  }));

/**
 * The keys are the ids that `slotsOf` works out for the evening walk. If that group's base id or
 * its hours change, these must follow.
 */
const soldInSlots = { 321: 74, 322: 66, 323: 41 };

/** How many of each the ledger starts with. */
export const SEEDED_SALES: Record<"types" | "addOns", Record<string, number | undefined>> = {
  types: {
    ...Object.fromEntries(
      Object.values(types)
        .flat()
        .map(([id, , , , sold]) => [id, sold]),
    ),
    ...soldInSlots,
  },
  addOns: Object.fromEntries(addOns.map(([id, , , , , sold]) => [id, sold])),
};

/**
 * A row names either a ticket type or an add-on. The two rows for type 202 hold 5 tickets, which
 * with 212 sold and 20 on hold accounts for 237 of its 350.
 */
export const seedCarts = (): CartRow[] => [
  { id: "1", eventId: "101", customer: "Ada Boateng", ticketTypeId: "202", quantity: 2 },
  { id: "2", eventId: "101", customer: "Luca Moretti", ticketTypeId: "202", quantity: 3 },
  { id: "3", eventId: "101", customer: "Noor Haddad", ticketTypeId: "204", quantity: 1 },
  { id: "4", eventId: "101", customer: "Elin Sandberg", ticketTypeId: "211", quantity: 1 },
  { id: "5", eventId: "101", customer: "Ada Boateng", addOnId: "404", quantity: 2 },
];
