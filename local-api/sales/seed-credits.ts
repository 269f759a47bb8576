// The promo codes and tracking links that seeded orders and visits have used.
import type { Attribution, Traffic } from "./records.ts";

/**
 * An order can take one of these only at the event with the same `eventId`.
 */
export const SEEDED_CODES = [
  { id: "601", eventId: "101", name: "Winter newsletter", code: "WINTER10", percent: 10 },
  { id: "602", eventId: "101", name: "Members' price", code: "MEMBERS", percent: 25 },
  { id: "603", eventId: "105", name: "Returning visitors", code: "COMEBACK", percent: 15 },
  { id: "604", eventId: "108", name: "Neighbours", code: "LOCALS", percent: 20 },
];

export const SEEDED_LINKS = [
  { id: "651", eventId: "101", name: "On-sale newsletter", source: "newsletter" },
  { id: "652", eventId: "101", name: "Line-up advert", source: "facebook" },
  { id: "653", eventId: "101", name: "Ines on Instagram", source: "instagram", promoterId: "3" },
  { id: "654", eventId: "105", name: "Last tickets video", source: "tiktok" },
];

/**
 * The first link that matches event, source and promoter, or undefined. A missing promoter must
 * match too: instagram traffic to 101 finds 653 only with promoter 3, and newsletter traffic with
 * a promoter finds none. Without traffic nothing matches, as each link has a source.
 */
export const seededLinkIdOf = (eventId: string, { traffic, promoterId }: Attribution & { traffic?: Traffic }) =>
  SEEDED_LINKS.find(
    (link) => link.eventId === eventId && link.source === traffic?.source && link.promoterId === promoterId,
  )?.id;
