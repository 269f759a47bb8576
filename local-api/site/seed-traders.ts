/*
 * Makes the starting rows for the trade side of two events: fees and traders for "101" and "108",
 * and load-in times for "101" alone. One fee list is copied to both events, and the traders find
 * their fee again by rebuilding its id from the event id and the fee's position. Traders are
 * written as short tuples grouped by status, and a trader's place in the whole list then decides
 * its id, extra tables, payment, papers and load-in time. Nothing here is random, so the same
 * world gives the same rows, and moving a tuple changes everything worked out from its place.
 */
import { DAY } from "../clock.ts";
import { seededHour } from "../events/event-rules.ts";
import { slugOf } from "../names.ts";
import { seededDay } from "../seed.ts";
import { toApiDay, toApiTime } from "../times.ts";
import type { Seed } from "../workspace/collection.ts";
import type { loadInSlotFields } from "./traders/load-in.ts";
import { wantedPapers } from "./traders/paperwork.ts";
import type { tradeFeeFields, traderFields } from "./traders.ts";

/**
 * The order is part of the data. The first three are the pitches that `FEE_OF` points to by
 * position, and the fifth is the table that traders rent as an extra. A new fee belongs at the
 * end, or the ids and prices of the traders shift.
 */
const FEES = [
  {
    kind: "pitch",
    name: "Food pitch, 3 × 3 m",
    price_cents: 25_000,
    deposit_cents: 5_000,
    share_percent: 3,
    share_min_cents: 5_000,
  },
  { kind: "pitch", name: "Drinks pitch, 4 × 3 m", price_cents: 32_000, deposit_cents: 8_000 },
  { kind: "pitch", name: "Market stall, 2 × 2 m", price_cents: 9_000 },
  { kind: "extra", name: "Extra 16 A socket", price_cents: 3_500 },
  { kind: "extra", name: "Trestle table", price_cents: 1_200 },
];

/**
 * The id is the event id followed by the one-based position: the third fee of "108" is "1083".
 * `seedTraders` puts the same digits together for `pitch_fee_id` and `extras`, so both have to
 * change at once.
 */
export const seedTradeFees: Seed<typeof tradeFeeFields> = () =>
  ["101", "108"].flatMap((eventId) => FEES.map((fee, index) => ({ id: `${eventId}${index + 1}`, eventId, ...fee })));

/** Name, kind, what they sell, amps and, for those who have one, the contact's name. Most need water where they cook. */
type Line = [name: string, kind: string, offering: string, amps: number | null, contact: string];

/**
 * Ids count through the groups in the order written: confirmed 1 to 8, approved 9 to 13, on site
 * 14, applied 15 to 22, and so on up to 30. The first eight are also those with a load-in time,
 * six food and drink traders in slot 1 and two market stalls in slot 2, which is why the market
 * stalls stand last among the confirmed. The trader directory picks its examples by the ids 1, 2,
 * 3 and 5.
 */
const WINTER: Record<string, Line[]> = {
  confirmed: [
    ["Ember & Ash Pizza", "food", "Wood-fired pizza, Garlic bread", 16, "Nico Ferrante"],
    ["Mulled", "drink", "Mulled wine", 32, "Greta Sommer"],
    ["Steam & Bun", "food", "Bao and dumplings", 32, "Wei Lam"],
    ["The Toastie Van", "food", "Cheese toasties, soup", 16, "Polly Atkins"],
    ["Saffron Street", "food", "Biryani and pakoras", 32, "Asha Menon"],
    ["Harbour Coffee", "drink", "Coffee, hot chocolate", 32, "Jem Rowe"],
    ["Paper Lantern Press", "market", "Screen prints and cards", null, "Ottilie Marsh"],
    ["Wick & Wax", "market", "Candles", null, "Sam Tolley"],
  ],
  approved: [
    ["Churro Club", "food", "Churros with chocolate", 32, "Ines Robledo"],
    ["Green Pan", "food", "Vegan curries", 16, "Dara Quinn"],
    ["North Quay Cider", "drink", "Warm cider", 16, "Rob Penhallow"],
    ["Knit Wit", "market", "Hats and scarves", null, "Bryony Clegg"],
    ["Second Spin", "market", "Used records", 16, "Leon Achterberg"],
  ],
  on_site: [["Quayside Brewing bar", "sponsor", "Beer from the headline sponsor", 32, "Hugh Dale"]],
  applied: [
    ["Burger Fold", "food", "Smash burgers", 32, "Tyrell James"],
    ["Dough & Co", "food", "Filled doughnuts", 16, "Maisie Burt"],
    ["Raclette Republic", "food", "Raclette on potatoes", 63, "Luc Perrin"],
    ["Hot Toddy Cart", "drink", "Hot toddies", 16, "Morag Sinclair"],
    ["Cocoa Works", "drink", "Hot chocolate", 16, "Ed Farrow"],
    ["Pin Badge Bazaar", "market", "Enamel pins", null, "Yuki Tanabe"],
    ["Tin Can Toys", "market", "Toys from old tins", null, "Abel Moreno"],
    ["Brightwell Energy", "sponsor", "Phone charging", 32, "Claire Osei"],
  ],
  waitlisted: [
    ["Loaded Fries Ltd", "food", "Loaded fries", 32, "Craig Nutt"],
    ["Fish Supper Club", "food", "Fish and chips", 63, "Val Hutchins"],
    ["Gin Trolley", "drink", "Gin and tonic", 16, "Pippa Lyle"],
    ["Crystal Corner", "market", "Crystals", null, "Fern Whitlow"],
  ],
  declined: [
    ["Mega Kebab", "food", "Kebabs", 63, "Deniz Arslan"],
    ["Cheap Shades", "market", "Sunglasses", null, "Kev Dodd"],
  ],
  withdrawn: [
    ["Waffle House on Wheels", "food", "Waffles", 32, "Anneke Smit"],
    ["Old Maps & Prints", "market", "Maps", null, "Gerald Frayne"],
  ],
};

/**
 * Some traders of the winter event come back here as rows of their own, with ids from 201, so
 * nothing links the two but the name.
 */
const FESTIVAL: Record<string, Line[]> = {
  settled: [
    ["Ember & Ash Pizza", "food", "Wood-fired pizza", 16, "Nico Ferrante"],
    ["Saffron Street", "food", "Biryani and pakoras", 32, "Asha Menon"],
    ["Green Pan", "food", "Vegan curries", 16, "Dara Quinn"],
    ["Burger Fold", "food", "Smash burgers", 32, "Tyrell James"],
    ["Lake Lemonade", "drink", "Lemonade", 16, "Joss Ferry"],
    ["Harbour Coffee", "drink", "Coffee", 32, "Jem Rowe"],
    ["North Quay Cider", "drink", "Cider", 16, "Rob Penhallow"],
    ["Paper Lantern Press", "market", "Screen prints", null, "Ottilie Marsh"],
    ["Festival Threads", "market", "Clothes", null, "Bea Ashdown"],
  ],
  declined: [["Mega Kebab", "food", "Kebabs", 63, "Deniz Arslan"]],
};

/**
 * The one-based position in `FEES`, which is also the last digit of the fee's id. Sponsors have no
 * entry, so they get no pitch fee, a price of 0 and therefore no invoice.
 */
const FEE_OF: Record<string, number> = { food: 1, drink: 2, market: 3 };

/**
 * The groups are flattened before the second `map`, so `index` runs on across all statuses of an
 * event and starts again at 0 for the next one. The first ids, 1 and 201, lie far enough apart
 * that the thirty winter traders don't reach the festival's.
 */
export const seedTraders: Seed<typeof traderFields> = (world) =>
  [
    { eventId: "101", firstId: 1, lines: WINTER },
    { eventId: "108", firstId: 201, lines: FESTIVAL },
  ].flatMap(({ eventId, firstId, lines }) =>
    Object.entries(lines)
      .flatMap(([status, rows]) => rows.map((row) => ({ status, row })))
      .map(({ status, row: [business_name, kind, offering, power_amps, contact_name] }, index) => {
        // Kept as a number for the sums below and turned into a string for the row. Paper ids are
        // this times ten plus the paper's position, so trader 12 has 120, 121 and so on; they stay
        // unique as long as nobody has more than ten papers.
        const id = firstId + index;
        const fee = FEE_OF[kind];
        // These have a place at the event. The others get no staff, allowance, invoice or papers.
        const isTrading = /^(confirmed|approved|on_site|settled)$/.test(status);
        const cooks = kind === "food" || kind === "drink";
        const due_date = toApiDay(seededDay(world, eventId, -14));
        // Every fifth trader rents two trestle tables, whatever the status: indexes 0, 5, 10 and
        // so on.
        const tables = index % 5 === 0 ? 2 : 0;
        // In cents, without the deposit. The first winter trader sells food and has two tables:
        // 25,000 + 2 × 1,200 = 27,400. Without a pitch fee the tables don't count either.
        const price = fee ? FEES[fee - 1]!.price_cents + tables * FEES[4]!.price_cents : 0;
        // The approved haven't been invoiced yet; of the confirmed, every third is late.
        const isInvoiced = isTrading && status !== "approved" && price > 0;
        // Among the confirmed this leaves indexes 2 and 5 with an open invoice. Settled traders
        // have paid in any case, whatever their index.
        const isPaid = status === "settled" || index % 3 !== 2;
        // Every fourth of the trading has sent nothing, beginning with index 3. For the rest, the
        // first paper is still "received" and the later ones are "checked".
        const hasSentPapers = isTrading && index % 4 !== 3;
        return {
          id: String(id),
          eventId,
          business_name,
          kind,
          offering,
          power_amps,
          contact_name,
          status,
          needs_water: cooks,
          email: `${slugOf(contact_name).split("-")[0]}@${slugOf(business_name)}.example`,
          phone: `+44 7700 900${300 + (id % 100)}`,
          pitch_fee_id: fee ? Number(`${eventId}${fee}`) : null,
          extras: tables ? [{ fee_id: Number(`${eventId}5`), quantity: tables }] : [],
          staff_allowance: isTrading ? 4 : null,
          load_in_slot_id: eventId === "101" && index < 8 ? (index < 6 ? 1 : 2) : null,
          staff: isTrading ? [{ name: contact_name }] : [],
          invoices: isInvoiced
            ? [
                {
                  id,
                  purpose: "fees",
                  status: isPaid ? "paid" : "open",
                  amount_cents: price,
                  currency: "GBP",
                  tax_rate: 20,
                  due_date,
                },
              ]
            : [],
          paperwork: hasSentPapers
            ? wantedPapers(kind).map((label, at) => ({
                id: id * 10 + at,
                label,
                filename: `${slugOf(label)}.pdf`,
                status: at ? "checked" : "received",
                expires_on: toApiDay(+world.startedAt + (200 + index) * DAY),
                expiry_source: at ? "user" : "orin",
              }))
            : [],
        };
      }),
  );

/** The morning before the doors open. */
export const seedLoadInSlots: Seed<typeof loadInSlotFields> = (world) =>
  [
    { label: "Food and drink, yard gate", from: 8, until: 10 },
    { label: "Market stalls", from: 10, until: 11.5 },
    { label: null, from: 12, until: 13 },
  ].map(({ from, until, ...slot }, index) => {
    // Hours may be fractions: 11.5 stands for half past eleven. `from` and `until` are taken out
    // of `slot`, so they don't end up on the row.
    const [starts_at, ends_at] = [from, until].map((hour) => toApiTime(seededHour(world, "101", hour)));
    // The ids "1" to "3" follow the order above, and `load_in_slot_id` in `seedTraders` relies on
    // the first two. The capacity stands before the spread, so a slot could bring its own.
    return { id: String(index + 1), eventId: "101", capacity: 8, ...slot, starts_at, ends_at };
  });
