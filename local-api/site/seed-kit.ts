/*
 * Builds the starting rows for kit, its loans and offers, equipment orders, radio channels and
 * call signs. Rows refer to each other by ids that come from positions in the arrays below, so
 * moving an entry can point a loan or a call sign at something else. Times are counted from the
 * world's start or from an event's seeded day, so they move along with it.
 */
import { DAY, HOUR } from "../clock.ts";
import { seededDay } from "../seed.ts";
import { toApiDay, toApiTime } from "../times.ts";
import type { Seed } from "../workspace/collection.ts";
import type { equipmentOrderFields, kitItemFields, kitLoanFields } from "./kit.ts";
import type { callSignFields, radioChannelFields } from "./kit/radio-plan.ts";

/**
 * Tags run from R-001 to R-024. Index 11 is the damaged one, R-012.
 */
const RADIOS = Array.from({ length: 24 }, (_, index) => ({
  name: "Radio",
  tag: `R-${String(index + 1).padStart(3, "0")}`,
  ownership: "hired",
  condition: index === 11 ? "damaged" : "good",
}));

/**
 * The radios must stay first: they take ids 1 to 24, which makes the vests item 25, the id that a
 * loan below uses. Add new kit at the end to keep the ids.
 */
const KIT: Partial<typeof kitItemFields>[] = [
  ...RADIOS,
  { name: "Hi-vis vest", quantity: 60 },
  { name: "Head torch", quantity: 20 },
  { name: "Trestle table", quantity: 30, ownership: "hired" },
  { name: "Extension reel, 25 m", quantity: 12 },
  { name: "Scanner tablet", tag: "TAB-1" },
  { name: "Scanner tablet", tag: "TAB-2" },
  { name: "Yard gate key", tag: "KEY-7" },
  { name: "Pallet truck", tag: "PT-1", ownership: "hired", condition: "not_in_use", notes: "Waits for a new wheel" },
];

/** At the festival, which is over. */
const FESTIVAL_KIT: Partial<typeof kitItemFields>[] = [
  { name: "Radio", tag: "F-1", ownership: "hired" },
  { name: "Radio", tag: "F-2", ownership: "hired" },
  { name: "Hi-vis vest", quantity: 200 },
  { name: "Golf buggy", tag: "BUGGY-1", ownership: "hired" },
];

/**
 * Festival ids start at 801, well clear of the 32 items of event 101. The radio F-2 becomes 802
 * and the festival's vests 803, as the festival loans expect.
 */
export const seedKitItems: Seed<typeof kitItemFields> = () => [
  ...KIT.map((item, index) => ({ id: String(index + 1), eventId: "101", ...item })),
  ...FESTIVAL_KIT.map((item, index) => ({ id: String(index + 801), eventId: "108", ...item })),
];

/** The crew that builds up has the first radios and some vests; one vest has come back. */
export const seedKitLoans: Seed<typeof kitLoanFields> = (world) => {
  const out_at = toApiTime(+world.startedAt - 3 * HOUR);
  const crew = ["Aidan Byrne", "Rosa Lindgren", "Kit Adeyemi", "Paula Wren"];
  // Crew member and radio share a position, so Aidan Byrne holds item 1, tagged R-001. Of the 8
  // vests under item 25, one is back and 7 are still out.
  const now = [
    ...crew.map((holder_name, index) => ({
      item_id: index + 1,
      holder_kind: "crew",
      holder_id: index + 1,
      holder_name,
    })),
    { item_id: 25, quantity: 8, returned_quantity: 1, holder_name: "Harbour Haulage" },
  ];
  const atFestival = toApiTime(seededDay(world, "108", 0) + 9 * HOUR);
  // Counted from the same day 0 as the hand-out, so the loss falls after it.
  const lost = toApiTime(seededDay(world, "108", 0) + 4 * DAY);
  // The two vest loans share item 803 and together take 17 of its 200.
  const notReturned = [
    { item_id: 802, holder_name: "Moira Tarn" },
    { item_id: 803, quantity: 14, holder_name: "Fellside Stewarding" },
    { item_id: 803, quantity: 3, holder_name: "Car park team", lost_at: lost },
  ];
  // Each loan is spread last, so a value of its own would win over the shared ones. Ids follow the
  // item scheme: 1 to 5 for event 101, 801 to 803 for event 108.
  return [
    ...now.map((loan, index) => ({ id: String(index + 1), eventId: "101", out_at, ...loan })),
    ...notReturned.map((loan, index) => ({
      id: String(index + 801),
      eventId: "108",
      out_at: atFestival,
      ...loan,
    })),
  ];
};

/**
 * Keys repeat the names in the kit list letter for letter. Each pair is a price in cents and a
 * limit; the null defaults replace only a missing value, so the reel's price of 0 stays 0. The
 * event is part of the id, as in "101/Radio".
 */
export const seedKitOffers = () =>
  Object.entries({ Radio: [1500, 10], "Trestle table": [800, null], "Extension reel, 25 m": [0, 4] }).map(
    ([name, [price_cents = null, limit = null]]) => ({ id: `101/${name}`, price_cents, limit, version: 1 }),
  );

/**
 * Order lines repeat the offers' names and prices, and their quantities stay within the limits: 8
 * radios of 10 and 2 reels of 4.
 */
export const seedEquipmentOrders: Seed<typeof equipmentOrderFields> = (world) => {
  const at = (hours: number) => toApiTime(+world.startedAt - hours * HOUR);
  const day = (days: number) => toApiDay(seededDay(world, "101", days));
  // Takes the same hours as the order's own created_at, so that the request and the order carry
  // one time.
  const asked = (actor_name: string, hours: number) => ({
    kind: "requested",
    actor_kind: "contact",
    actor_name,
    note: null,
    created_at: at(hours),
  });
  const tables = { id: 1, item_name: "Trestle table", quantity: 6, price_cents: 800 };
  // Twenty hours before the start, which is ten hours after the request at 30.
  const approved = { kind: "approved", actor_kind: "user", actor_name: null, note: null, created_at: at(20) };
  return [
    {
      id: "1",
      eventId: "101",
      created_at: at(30),
      number: "K-101",
      organisation_id: 1,
      status: "approved",
      lines: [tables],
      needed_from: day(0),
      needed_until: day(0),
      delivery_location: "Press room",
      invoice: { status: "open" },
      history: [asked("Laila Prosser", 30), approved],
    },
    {
      id: "2",
      eventId: "101",
      created_at: at(5),
      number: "K-102",
      organisation_id: 2,
      lines: [
        { id: 1, item_name: "Radio", quantity: 8, price_cents: 1500 },
        { id: 2, item_name: "Extension reel, 25 m", quantity: 2, price_cents: 0 },
      ],
      needed_from: day(-1),
      needed_until: day(1),
      delivery_location: "Gate A",
      note: "With spare batteries if you have them",
      history: [asked("Duncan Rhee", 5)],
    },
  ];
};

const CHANNELS: [name: string, notes: string | null, signs: [string, string | null, string | null][]][] = [
  [
    "Production",
    "Keep it free for the stage",
    [
      ["Control", "Rosa Lindgren", "Production manager"],
      ["Stage 1", "Aidan Byrne", "Stage manager"],
    ],
  ],
  ["Security", null, [["Gate A", null, "Front doors"]]],
  ["Medical", "Emergencies only", []],
];

export const seedRadioChannels: Seed<typeof radioChannelFields> = () =>
  CHANNELS.map(([name, notes], index) => ({
    id: String(index + 1),
    eventId: "101",
    channel_label: String(index + 1),
    name,
    notes,
  }));

/**
 * The id joins channel and place as text: "Stage 1" is second on channel 1 and gets "12". Ids stay
 * distinct while both numbers have one digit. A channel with an empty list, like Medical, adds no
 * rows.
 */
export const seedCallSigns: Seed<typeof callSignFields> = () =>
  CHANNELS.flatMap(([, , signs], index) =>
    signs.map(([call_sign, person_name, role], place) => ({
      id: `${index + 1}${place + 1}`,
      eventId: "101",
      channel_id: index + 1,
      call_sign,
      person_name,
      role,
    })),
  );
