/*
 * Supplies the starting figures of the budgets: the standard sections with their estimates, the
 * planned lines and the actual costs. The three are tied together by event id and section key
 * alone, so a key used in a line has to match one in the list of sections. The figures are fixed,
 * apart from those for the hall nights, which are worked out from each night's place in the list.
 */
import { HALL_NIGHTS } from "../people/seed.ts";
import { seededDay } from "../seed.ts";
import { toApiDay } from "../times.ts";
import type { actualFields, planItemFields, sectionFields } from "./budget.ts";
import type { Seed } from "./collection.ts";

/**
 * The third entry is the type; a section without one is an expense.
 */
const SECTIONS = [
  ["talent", "Artists"],
  ["production", "Production"],
  ["marketing", "Marketing"],
  ["hospitality", "Hospitality"],
  ["accessibility", "Accessibility"],
  ["ticket_sales", "Ticket sales", "revenue"],
  ["addon_sales", "Add-on sales", "revenue"],
  ["sponsorship", "Sponsorship", "revenue"],
  ["trading", "Traders", "revenue"],
] as const;

/** In minor units of the event's currency. */
const ESTIMATES: Record<string, Record<string, number>> = {
  "101": { production: 480_000, marketing: 150_000 },
  "107": { production: 90_000, hospitality: 240_000 },
  "108": { production: 5_200_000, marketing: 900_000, hospitality: 1_100_000 },
  ...Object.fromEntries(HALL_NIGHTS.map((eventId) => [eventId, { production: 30_000, marketing: 10_000 }])),
};

/**
 * Gives an event its full list of sections, in the order above, whether it has estimates or not.
 */
export const newSections = (eventId: string): (typeof sectionFields)[] =>
  SECTIONS.map(([key, label, type = "expense"]) => {
    // Event 101 gets 480,000 for production, which is 4,800.00 pounds, and null for hospitality.
    // The currency is then null as well, so there is never a currency without an amount.
    const cents = ESTIMATES[eventId]?.[key] ?? null;
    return {
      key,
      label,
      type,
      estimateAmountCents: cents,
      estimateCurrency: cents === null ? null : "GBP",
      estimateNote: null,
    };
  });

/**
 * What is in more comes last and so wins: the photographer's EUR replaces the GBP set here.
 */
const planned = (id: number, eventId: string, sectionKey: string, label: string, amountCents: number, more = {}) => ({
  id: String(id),
  eventId,
  sectionKey,
  label,
  amountCents,
  currency: "GBP",
  ...more,
});

/**
 * A line can have a type of its own: the bar takings are revenue within hospitality, a section of
 * expenses.
 */
export const seedPlanItems: Seed<typeof planItemFields> = () => [
  planned(1, "101", "production", "Sound and lighting", 240_000, { note: "Two quotes are in", group: "Technical" }),
  planned(2, "101", "production", "Backline", 65_000, { group: "Technical", done: true }),
  planned(3, "101", "marketing", "Posters and flyers", 38_000, { done: true }),
  planned(4, "101", "hospitality", "Catering for crew and artists", 72_000),
  planned(5, "101", "hospitality", "Bar takings", 310_000, { type: "revenue", note: "As at the last two shows" }),
  planned(6, "101", "marketing", "Photographer from Lyon", 45_000, { currency: "EUR" }),
  planned(11, "108", "production", "Main stage and roof", 2_400_000, { done: true }),
  planned(12, "108", "production", "Generators and power", 860_000, { done: true }),
  planned(13, "108", "marketing", "Radio and print", 620_000, { done: true }),
  planned(14, "108", "hospitality", "Crew catering", 980_000, { done: true }),
];

/**
 * Takes the world, unlike the planned lines, because its dates are reckoned from the day of the
 * event.
 */
export const seedActuals: Seed<typeof actualFields> = (world) => {
  const spent = (
    id: number,
    eventId: string,
    sectionKey: string,
    label: string,
    amountCents: number,
    days: number,
  ) => ({
    id: String(id),
    eventId,
    sectionKey,
    label,
    amountCents,
    currency: "GBP",
    incurredOn: toApiDay(seededDay(world, eventId, days)),
  });
  // Each hall night takes two ids, 31 and 32 for the first, 33 and 34 for the second, so they
  // clash neither with each other nor with the fixed ones up to 22. Crew costs rise by 2,000 a
  // night and reach the estimate of 30,000 on the fourth. Posters fall by 900 a night, which stays
  // above zero for up to 13 nights.
  return [
    spent(1, "101", "marketing", "Printworks, invoice 3107", 36_450, -20),
    { ...spent(2, "101", "production", "Backline, deposit", 32_500, -16), note: "The rest is due on the night" },
    spent(11, "108", "production", "Main stage and roof, invoice 88", 2_465_000, 12),
    spent(12, "108", "production", "Generators and fuel", 912_300, 9),
    spent(13, "108", "marketing", "Radio and print", 604_000, -30),
    spent(14, "108", "hospitality", "Crew catering, three days", 941_500, 6),
    spent(21, "107", "production", "Tables and heaters", 96_400, -2),
    spent(22, "107", "hospitality", "Kitchen and produce", 228_750, 1),
    ...HALL_NIGHTS.flatMap((eventId, night) => [
      spent(31 + 2 * night, eventId, "production", "Sound engineer and crew", 24_000 + 2000 * night, 1),
      spent(32 + 2 * night, eventId, "marketing", "Posters and listings", 11_500 - 900 * night, -14),
    ]),
  ];
};
