/*
 * Builds the questions that templates put together, with the ticket, table and add-on rows that
 * each answer brings. Rows hold no final amounts: most prices are multiples of the organiser's
 * price, and sizes are a share of the capacity or a quantity, worked out when a template is
 * applied. The ready-made toggles and the seating question are single objects shared by whichever
 * templates use them, so they must not be changed in place; the structures are functions that
 * return a fresh option at each call.
 */
import { ON, QUESTION } from "./template";
import type { TemplateOption, TemplateQuestion, TemplateRow } from "./template";

/** A row whose price is a multiple of the price that the organiser sets. */
export const row = (name: string, timesAnchor: number, more: Partial<TemplateRow> = {}): TemplateRow => ({
  nameKey: `wizard.templates.rows.${name}`,
  price: { timesAnchor },
  ...more,
});

/**
 * Takes the first option apart from the others so that there is at least one. Its place matters:
 * its id becomes the default, which counts as the answer until another is given.
 */
export const strategy = (first: TemplateOption, ...others: TemplateOption[]): TemplateQuestion => ({
  id: QUESTION.strategy,
  kind: "single",
  options: [first, ...others],
  defaultOptionId: first.id,
});

/** The two figures that every template asks for, with what it starts from. */
export const figures = (price: number, capacity: number): TemplateQuestion[] => [
  { id: QUESTION.price, kind: "money", options: [], defaultOptionId: String(price) },
  { id: QUESTION.capacity, kind: "number", options: [], defaultOptionId: String(capacity) },
];

/**
 * Has no default option, so the question is off until its answer is `ON`, the id of its one
 * option.
 */
const toggle = (id: string, keywords: string[], rows: Omit<TemplateOption, "id" | "keywords">): TemplateQuestion => ({
  id,
  kind: "toggle",
  options: [{ id: ON, keywords, ...rows }],
});

/**
 * Against a price of 100 a single day costs 60 at a two-day event and 45 at a three-day one, so
 * that buying the days one by one comes to 120 or 135.
 */
const singleDay = { capacityShare: 0.2, isForOneDay: true };

/** One, two or three days; longer events also sell single days. */
export const days = (defaultDays: 1 | 2 | 3): TemplateQuestion => ({
  id: QUESTION.days,
  kind: "single",
  defaultOptionId: String(defaultDays),
  options: [
    { id: "1", patch: { days: 1 } },
    { id: "2", patch: { days: 2 }, addTickets: [row("singleDay", 0.6, singleDay)] },
    { id: "3", patch: { days: 3 }, addTickets: [row("singleDay", 0.45, singleDay)] },
  ],
});

/**
 * Standing adds no rows. With a price of 20, a balcony seat costs 28.
 */
export const seating: TemplateQuestion = {
  id: QUESTION.seating,
  kind: "single",
  defaultOptionId: "standing",
  options: [
    { id: "standing", keywords: ["standing"] },
    {
      id: "balcony",
      keywords: ["balcony", "some seats", "seats upstairs"],
      addTickets: [row("balconySeat", 1.4, { capacityShare: 0.2 })],
    },
  ],
};

/** Ticket structures that several templates offer. */
export const structures = {
  // The capacity ranges of the three structures meet without gap or overlap: up to 150, 151 to
  // 800, and from 801. Change a bound together with its neighbour.
  onePrice: (name = "generalAdmission"): TemplateOption => ({
    id: "onePrice",
    keywords: ["one price", "single price", "same price", "one ticket type"],
    tickets: [row(name, 1)],
    bestForCapacity: { max: 150 },
  }),
  // The second row goes on sale after the first, so their order counts: of 500 places, 100 sell at
  // 0.8 of the price, then 400 in full. A name shared with `onePrice` gives the same row key,
  // which keeps edits to that ticket when the structure changes.
  earlyBird: (name = "generalAdmission"): TemplateOption => ({
    id: "earlyBird",
    keywords: ["early bird", "earlybird", "early-bird"],
    tickets: [
      row("earlyBird", 0.8, { capacityShare: 0.2 }),
      row(name, 1, { capacityShare: 0.8, isAfterPrevious: true }),
    ],
    bestForCapacity: { min: 151, max: 800 },
  }),
  // The shares add up to 1 and the prices balance: 1000 tickets at a price of 20 sell as 250 at
  // 16, 500 at 20 and 250 at 24, which averages 20.
  releases: (): TemplateOption => ({
    id: "releases",
    keywords: ["release", "tier", "tiered", "first release", "price steps"],
    tickets: [
      row("firstRelease", 0.8, { capacityShare: 0.25 }),
      row("secondRelease", 1, { capacityShare: 0.5, isAfterPrevious: true }),
      row("finalRelease", 1.2, { capacityShare: 0.25, isAfterPrevious: true }),
    ],
    bestForCapacity: { min: 801 },
  }),
};

/**
 * A fixed quantity, since online guests take no room. `more` is spread last so that a price of 0
 * replaces the multiple. Both variants have the same question id, and so would share one answer
 * within a template.
 */
const online = (more?: Partial<TemplateRow>) =>
  toggle("online", ["online ticket", "livestream", "live stream", "stream", "hybrid"], {
    addTickets: [row("online", 0.4, { quantity: 500, ...more })],
  });

/** Extras that an organiser switches on; each brings its row. */
export const extras = {
  vip: toggle("vip", ["vip ticket", "vip", "premium ticket"], {
    addTickets: [row("vip", 2, { capacityShare: 0.1 })],
  }),
  vipTables: toggle("vipTables", ["vip table", "vip booth", "bottle service"], {
    addTables: [row("vipTable", 12, { quantity: 10, seats: 8, minGuests: 4, maxGuests: 8 })],
  }),
  students: toggle("students", ["student"], {
    addTickets: [row("student", 0.7, { capacityShare: 0.15 })],
  }),
  children: toggle("children", ["child", "children", "kid", "under 12"], {
    addTickets: [row("child", 0.5, { capacityShare: 0.15 })],
  }),
  groups: toggle("groups", ["group ticket", "group of four", "group discount"], {
    addTickets: [row("groupOfFour", 3.5, { capacityShare: 0.2, seats: 4, maxGuests: 4 })],
  }),
  online: online(),
  freeOnline: online({ price: 0 }),
  workshops: toggle("workshops", ["workshop", "masterclass", "training day"], {
    addAddons: [row("workshop", 0.5, { quantity: 40 })],
  }),
  drinks: toggle("drinks", ["drinks", "welcome drink", "drink token", "drink voucher"], {
    addAddons: [row("drink", 0.3, { quantity: 200 })],
  }),
  meal: toggle("meal", ["lunch", "dinner", "meal", "catering"], { addAddons: [row("meal", 0.5, { quantity: 100 })] }),
  merchandise: toggle("merchandise", ["merch", "merchandise", "t-shirt", "tshirt", "tee"], {
    addAddons: [row("tShirt", 0.8, { quantity: 100 })],
  }),
  parking: toggle("parking", ["parking", "car park", "parking space"], {
    addAddons: [row("parking", 0.3, { quantity: 100 })],
  }),
  camping: toggle("camping", ["camping", "campsite", "tent", "camp"], {
    addAddons: [row("camping", 0.5, { quantity: 200 })],
  }),
  meetAndGreet: toggle("meetAndGreet", ["meet and greet", "meet & greet", "photo with"], {
    addAddons: [row("meetAndGreet", 2, { quantity: 30 })],
  }),
  tastingGlass: toggle("tastingGlass", ["tasting glass", "glass", "tankard"], {
    addAddons: [row("tastingGlass", 0.3, { quantity: 300 })],
  }),
  popcorn: toggle("popcorn", ["popcorn", "snack"], { addAddons: [row("popcorn", 0.4, { quantity: 100 })] }),
};
