/*
 * Makes up the visits to an event from its seeded orders. Each order with traffic gives one visit
 * that bought and some that stopped earlier, which share its promoter, referrer and view but draw
 * their own traffic and place. The visits are then sorted by time, numbered and matched to
 * tracking links.
 */
import { HOUR, MINUTE } from "../clock.ts";
import type { World } from "../world.ts";
import { chanceOf, type Chance } from "./chance.ts";
import { customers, madeUpCustomer, PLACES, SEEDED_CUSTOMERS } from "./customers.ts";
import type { Order, Traffic, Visit } from "./records.ts";
import { seededLinkIdOf } from "./seed-credits.ts";

const SOURCES = [
  { source: "instagram", medium: "social" },
  { source: "direct", medium: "none" },
  { source: "google", medium: "organic" },
  { source: "newsletter", medium: "email", campaign: "on-sale" },
  { source: "facebook", medium: "paid", campaign: "line-up" },
  { source: "tiktok", medium: "social", campaign: "last-tickets" },
];

const DEVICES = [
  { device: "mobile", system: "iOS", browser: "Safari" },
  { device: "mobile", system: "Android", browser: "Chrome" },
  { device: "desktop", system: "Windows", browser: "Chrome" },
  { device: "desktop", system: "macOS", browser: "Safari" },
  { device: "tablet", system: "iOS", browser: "Safari" },
  { device: "desktop", system: "Linux", browser: "Firefox" },
] as const;

const TRAFFIC = SOURCES.map((source) => DEVICES.map((device): Traffic => ({ ...source, ...device })));

/**
 * The inner pick chooses a source's row, the outer one a device in it.
 */
export const madeUpTraffic = (chance: Chance): Traffic => chance.mostlyFirst(chance.mostlyFirst(TRAFFIC));

/** The visit behind each seeded online order, and around it some that came to nothing. */
export function seedVisits(world: World, eventId: string, orders: Order[]): Visit[] {
  const chance = chanceOf(Number(eventId) + 1);
  const visits: Omit<Visit, "id">[] = [];
  for (const { id, placedAt, traffic, customerId, tickets, promoterId, referrerId, viewId } of orders) {
    // Orders without traffic, such as guest and box office ones, and those placed since the world
    // started get no made-up visits.
    if (!traffic || placedAt >= world.startedAt.getTime()) continue;
    const credit = { promoterId, referrerId, viewId };
    const { place } = customers(world).find(customerId) ?? {};
    visits.push({ at: placedAt - 4 * MINUTE, traffic, place, stage: "bought", orderId: id, ...credit });
    for (let others = chance.between(2, 9); others > 0; others--) {
      // The second draw comes only after the first has failed: about 4% reach the checkout, 29%
      // the tickets, and the rest stop at the page.
      const stage = chance.is(0.04) ? "checkout" : chance.is(0.3) ? "tickets" : "page";
      const abandoned = stage === "checkout" && {
        customerId: madeUpCustomer(chance.between(0, SEEDED_CUSTOMERS)).id,
        typeId: tickets[0]!.typeId,
        quantity: chance.between(1, 5),
        isOrderStarted: chance.is(0.4),
      };
      const at = placedAt - chance.between(0, 6 * HOUR);
      const from = { traffic: madeUpTraffic(chance), place: chance.mostlyFirst(PLACES) };
      visits.push({ at, stage, ...from, ...credit, ...(abandoned && { abandoned }) });
    }
  }
  // Numbering follows sorting, so ids rise with time. An order's own visit has the same traffic
  // and promoter as the order, hence the same tracking link.
  return visits
    .toSorted((a, b) => a.at - b.at)
    .map((visit, place) => ({ id: String(place + 1), trackingLinkId: seededLinkIdOf(eventId, visit), ...visit }));
}
