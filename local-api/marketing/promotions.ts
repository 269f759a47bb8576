/*
 * Keeps the table of promotions with its seeded rows, and the rules on which codes match and when
 * a promotion runs. Schedules are text on the venue's clock and are compared as text, so they must
 * keep one fixed format. Callers that want usable promotions go through promotionsOf, which leaves
 * out disabled rows; the table itself still has them. The functions that copy or mass-produce rows
 * write to the table directly, without the checks of the routes.
 */
import { DAY } from "../clock.ts";
import { clockAt } from "../events/event-rules.ts";
import { SEEDED_CODES } from "../sales/seed-credits.ts";
import { table } from "../table.ts";
import { ticketTypes } from "../tickets/inventory.ts";
import type { Mover } from "../times.ts";
import type { EventRow, World } from "../world.ts";

/** Amounts are decimals: 2.5 is £2.50. */
export interface DiscountRow {
  id: string;
  /**
   * Seeded and copied rows have numbers here, while ticket types have string ids, so convert
   * before comparing.
   */
  ticketTypeID: number | string;
  /** "none", "percentage", "amount" (off) or "price". */
  discountType: string;
  discountValue: number | null;
  /**
   * A value here replaces `discountValue` for carts in that currency; null falls back to it.
   */
  currencies: { currency: string; discountValue: number | null }[];
  /**
   * Counted for each code separately, null being no limit. It has no effect while the promotion
   * has a shared limit.
   */
  quantityLimit: number | null;
}

export interface PromotionRow {
  id: string;
  eventId: string;
  name: string;
  codes: string[];
  /**
   * One token at most for each code, as a new one replaces the old.
   */
  promoCodeTokens: { code: string; token: string }[];
  /** On the venue's clock. */
  startDate: string | null;
  /**
   * The first moment at which the promotion no longer runs.
   */
  endDate: string | null;
  /**
   * The covered tickets that each single code may sell, across all ticket types.
   */
  sharedQuantityLimit: number | null;
  /**
   * How many covered tickets a cart needs to get the discount without a code. Null means that a
   * code must be typed.
   */
  autoApplyMinQuantity: number | null;
  items: DiscountRow[];
  /** A deleted promotion stays for its orders' sake. */
  enabled: boolean;
}

/**
 * Makes new arrays on each call, so rows don't share them.
 */
export const blankPromotion = (eventId: string): Omit<PromotionRow, "id"> => ({
  eventId,
  name: "",
  codes: [],
  promoCodeTokens: [],
  startDate: null,
  endDate: null,
  sharedQuantityLimit: null,
  autoApplyMinQuantity: null,
  items: [],
  enabled: true,
});

/**
 * A missing `other` matches no code.
 */
export const isSameCode = (one: string, other?: string): boolean => one.toLowerCase() === other?.toLowerCase();

export const promotions = table<PromotionRow>((world) => {
  // Gives each ticket type of the event that isn't hidden the same discount. The item's id joins
  // both ids: promotion 606 and type 202 make "606202".
  function seeded(id: string, eventId: string, discount: Partial<DiscountRow>, more: Partial<PromotionRow>) {
    const blank = { discountType: "none", discountValue: null, currencies: [], quantityLimit: null };
    const items = ticketTypes(world)
      .all((type) => type.eventId === eventId && !type.flagHidden)
      .map((type) => ({ ...blank, ...discount, id: `${id}${type.id}`, ticketTypeID: Number(type.id) }));
    return { ...blankPromotion(eventId), id, items, ...more };
  }
  // Takes the day from the venue's clock, the first ten characters, and sets the time to noon.
  const noonIn = (days: number) =>
    `${clockAt(world.events.find("101")!, new Date(+world.startedAt + days * DAY)).slice(0, 10)} 12:00:00`;
  const rows = [
    seeded(
      "605",
      "101",
      { discountType: "amount", discountValue: 5, quantityLimit: 20 },
      { name: "Radio weekend", codes: ["RADIO5", "BREAKFAST5"], startDate: noonIn(2), endDate: noonIn(4) },
    ),
    seeded(
      "606",
      "101",
      { discountType: "price", discountValue: 15, quantityLimit: 2 },
      {
        name: "Crew's friends",
        codes: Array.from({ length: 12 }, (_, place) => `CREW-${101 + place}`),
        sharedQuantityLimit: 2,
        startDate: noonIn(-30),
        endDate: noonIn(-20),
      },
    ),
    seeded("607", "101", {}, { name: "Poster campaign", codes: ["POSTER"] }),
    ...SEEDED_CODES.map(({ id, eventId, name, code, percent }) =>
      seeded(id, eventId, { discountType: "percentage", discountValue: percent }, { name, codes: [code] }),
    ),
  ];
  // Relies on SEEDED_CODES having an entry 601; without it, seeding the table throws.
  rows.find(({ id }) => id === "601")!.promoCodeTokens = [{ code: "WINTER10", token: "winter-newsletter" }];
  return rows;
});

export const promotionsOf = (world: World, eventId: string): PromotionRow[] =>
  promotions(world).all((row) => row.eventId === eventId && row.enabled);

/**
 * The start is included and the end isn't: a promotion that ends at 12:00:00 is over at exactly
 * that time. A missing date leaves its side open.
 */
export function isRunning({ startDate, endDate }: PromotionRow, event: EventRow, world: World): boolean {
  const now = clockAt(event, world.now());
  return (!startDate || startDate <= now) && (!endDate || now < endDate);
}

/** `typeIds` leads from the source's ticket types to their copies. Shared links stay behind. */
export function copyPromotions(
  world: World,
  sourceId: string,
  eventId: string,
  typeIds: Map<string, string>,
  moved: Mover,
): void {
  // The deep clone keeps the copies from sharing codes or currencies with the source's rows.
  for (const row of structuredClone(promotionsOf(world, sourceId))) {
    const items = row.items.flatMap((item) => {
      // A discount whose ticket type wasn't copied is dropped, since it would point to the other
      // event.
      const id = typeIds.get(String(item.ticketTypeID));
      return id ? { ...item, ticketTypeID: Number(id) } : [];
    });
    const schedule = { startDate: moved(row.startDate), endDate: moved(row.endDate) };
    // Codes can stay the same because they need to be unique only within an event. Tokens can't:
    // they are looked up across all events, and the first match wins.
    promotions(world).create({ ...row, eventId, items, promoCodeTokens: [], ...schedule });
  }
}

/** For measuring. The last of them, "Partners", has all of `codeCount` codes. */
export function addManyPromotions(world: World, eventId: string, count: number, codeCount: number): void {
  // The event needs at least one enabled promotion, whose discounts all the new ones reuse.
  const { items } = promotionsOf(world, eventId)[0]!;
  const add = (name: string, codes: string[]) =>
    promotions(world).create({ ...blankPromotion(eventId), items, name, codes });
  // Starts at 1 to leave room for "Partners": a `count` of 3 adds OFFER1, OFFER2 and then that
  // one.
  for (let made = 1; made < count; made++) add(`Offer ${made}`, [`OFFER${made}`]);
  add(
    "Partners",
    Array.from({ length: codeCount }, (_, place) => `PARTNER${place + 1}`),
  );
}
