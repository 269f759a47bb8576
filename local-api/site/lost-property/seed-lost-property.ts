/*
 * Gives the lost property tables their first rows, dated back from the world's start so that their
 * ages stay the same whenever it runs. The field types are imported as types only, because the
 * routes import these seeds in turn.
 */
import { DAY, HOUR } from "../../clock.ts";
import { toApiTime } from "../../times.ts";
import type { Seed } from "../../workspace/collection.ts";
import type { foundItemFields, lostReportFields } from "./lost-property-routes.ts";

/**
 * `days` is the item's age at the start: 0.2 is 4.8 hours.
 */
type Found = Partial<typeof foundItemFields> & { eventId: string; days: number };

const FOUND: Found[] = [
  {
    eventId: "101",
    days: 0.2,
    reference: "F-001",
    description: "Black leather wallet with a tram card",
    category: "wallet",
    found_where: "Loading bay",
    kept_at: "Production office, drawer 2",
  },
  {
    eventId: "101",
    days: 1,
    reference: "F-002",
    description: "Grey beanie",
    category: "clothing",
    found_where: "Balcony Bar",
    kept_at: "Production office, shelf",
  },
  {
    eventId: "108",
    days: 150,
    reference: "F-001",
    description: "Blue two-person tent",
    category: "other",
    found_where: "Camping field",
    kept_at: "Store room",
  },
  {
    eventId: "108",
    days: 150,
    reference: "F-002",
    description: "Silver phone with a cracked screen",
    category: "phone",
    found_where: "Main stage",
    kept_at: "Safe",
  },
];

/**
 * Ids run on across events while references start anew in each, so the third item is "3" but F-001
 * of event 108. An entry with its own `found_at` would override the derived one.
 */
export const seedFoundItems: Seed<typeof foundItemFields> = (world) =>
  FOUND.map(({ days, eventId, ...item }, index) => ({
    id: String(index + 1),
    eventId,
    found_at: toApiTime(+world.startedAt - days * DAY),
    ...item,
  }));

/**
 * The first report matches the first item by category, by words such as "wallet" and "tram", and
 * by "loading". References have to agree with the number of rows per event, from which the next
 * one is counted.
 */
export const seedLostReports: Seed<typeof lostReportFields> = (world) => [
  {
    id: "1",
    eventId: "101",
    created_at: toApiTime(+world.startedAt - 2 * HOUR),
    reference: "L-001",
    description: "My wallet, black, with a tram card in it",
    category: "wallet",
    source: "public",
    lost_where: "Near the loading bay",
    lost_when: "This morning",
    contact_name: "Yusuf Karim",
    contact_email: "yusuf.karim@post.example",
  },
  {
    id: "2",
    eventId: "101",
    created_at: toApiTime(+world.startedAt - 20 * HOUR),
    reference: "L-002",
    description: "Set of keys on a red ribbon",
    category: "keys",
    lost_where: "Main Hall",
    lost_when: "Yesterday evening",
    contact_name: "Bea Holloway",
    contact_phone: "+44 7700 900461",
  },
];
