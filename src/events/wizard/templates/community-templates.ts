/*
 * Reads event set-ups shared by brands and converts them to the shape of the built-in templates,
 * so that the same questions and applyEventTemplate serve both. Tiers are sorted into tickets,
 * tables and add-ons, with prices kept as multiples of the anchor tier. Quantities become shares
 * of a room where that is possible, and the capacity found on the way becomes the figure that the
 * capacity question starts from.
 */
import { toFiniteNumber } from "@/kernel/api/loose-values";
import { field, flag, id, list, number, oneOf, record, text, whereSent, type Infer } from "@/kernel/api/record";
import { days, extras, figures } from "./questions";
import type { EventTemplate, TemplateRow } from "./template";

const CommunityTier = record({
  name: text,
  kind: oneOf("ticket", "table", "addon"),
  ...whereSent({
    /** "free", or the tier's price as a multiple of the anchor tier's; absent when the organiser prices it. */
    price: field((price) => (price === "free" ? price : (toFiniteNumber(price) ?? undefined))),
    quantity: number,
    seats: number,
    minGuests: number,
    maxGuests: number,
    refundedUponCheckIn: flag,
    isAfterPrevious: flag,
  }),
});
export type CommunityTier = Infer<typeof CommunityTier>;

/** An event set-up that a brand has shared, as the server lists it. */
export const CommunityTemplate = record({
  id,
  eventType: text,
  title: text,
  summary: text,
  contributedBy: text,
  tiers: list(CommunityTier),
  anchorTier: text,
});
export type CommunityTemplate = Infer<typeof CommunityTemplate>;

const COMMUNITY = "community:";

export function communityTemplateToWizardTemplate(shared: CommunityTemplate): EventTemplate {
  const { title, summary, eventType, contributedBy, anchorTier } = shared;
  const tiers = shared.tiers.filter((tier) => tier.name);
  const rowsOf = (kinds: (kind: string) => boolean) => tiers.filter((tier) => kinds(tier.kind)).map(toRow);
  // Shared names are plain text, not translation keys, so `name` is set as well and is used before
  // any translation. For tables, seats and maxGuests stand in for each other when one is missing.
  const toRow = ({ name, price, quantity, kind, ...more }: CommunityTier): TemplateRow => ({
    ...more,
    ...(kind === "table" && { seats: more.seats ?? more.maxGuests, maxGuests: more.maxGuests ?? more.seats }),
    nameKey: name,
    name,
    ...(name === anchorTier ? { price: { timesAnchor: 1 } } : price !== undefined && { price: priceOf(price) }),
    ...(quantity !== undefined && { quantity }),
  });
  const {
    tickets,
    tables,
    capacity = 200,
  } = sharingCapacity(
    rowsOf((kind) => kind !== "addon" && kind !== "table"),
    rowsOf((kind) => kind === "table"),
  );
  return {
    id: `${COMMUNITY}${shared.id}`,
    eventType,
    icon: "events",
    title,
    titleKey: title,
    tagline: summary,
    taglineKey: summary,
    description: summary,
    descriptionKey: summary,
    contributedBy,
    highlightKeys: [],
    recommendKeywords: [],
    base: {},
    tickets,
    tables,
    addons: rowsOf((kind) => kind === "addon"),
    questions: [...figures(25, capacity), days(1), extras.vip, extras.merchandise],
  };
}

/** Where every ticket has its quantity, those become shares of the room, so that a new capacity changes them all. */
function sharingCapacity(tickets: TemplateRow[], tables: TemplateRow[]) {
  const placesAt = ({ quantity = 0, seats = 0 }: TemplateRow) => quantity * seats;
  // NaN makes the whole sum fail the test below if a single ticket lacks a quantity; the rows then
  // stay as they are and the capacity defaults to 200.
  const standing = tickets.reduce((sum, { quantity = NaN }) => sum + quantity, 0);
  if (!(standing > 0)) return { tickets, tables };
  // Tickets for 60 and 40 with five tables of ten give 150: ticket shares of 0.6 and 0.4, and a
  // third for the tables. At a capacity of 300 that makes ten tables, leaving 200 places to split
  // into 120 and 80.
  const capacity = tables.reduce((sum, table) => sum + placesAt(table), standing);
  return {
    tickets: tickets.map(({ quantity = 0, ...row }) => ({ ...row, capacityShare: quantity / standing })),
    tables: tables.map((table) => ({ ...table, capacityShare: placesAt(table) / capacity })),
    capacity,
  };
}

const priceOf = (price: "free" | number) => (price === "free" ? 0 : { timesAnchor: price });
