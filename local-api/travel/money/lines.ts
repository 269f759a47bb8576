/*
 * Builds the table of earning lines that exist from the start, with dates counted back from the
 * world's own start.
 */
import { DAY } from "../../clock.ts";
import { table } from "../../table.ts";
import { toApiDay } from "../../times.ts";

/** What one booking has earned, in minor units. */
export interface TravelLineRow {
  id: string;
  eventId: string;
  /** "organisation" for what a team has booked for itself, "guest" for what buyers have booked beside their tickets. */
  channel: "organisation" | "guest";
  type: "hotel" | "flight";
  /**
   * The booking's id, by which earningsOf sees that a booking already has its line.
   */
  ref: string;
  guest: string;
  earned: number;
  currency: string;
  bookedOn: string;
  payoutId: string;
}

type Sketch = [payout: number, event: string, type: TravelLineRow["type"], guest: string, earned: number, ref?: string];

/**
 * The position gives the id and, where none is written, the ref, so a line put in between
 * renumbers those after it.
 */
const SKETCHES: Sketch[] = [
  [1, "108", "hotel", "Rosa Lindgren", 2140],
  [1, "108", "hotel", "Carla Mendes", 1860],
  [1, "108", "flight", "Stefan Gruber", 740],
  [2, "108", "hotel", "Imogen Tate", 1990],
  [2, "101", "flight", "DJ Marigold", 1120],
  [3, "101", "hotel", "Aidan Byrne", 2480, "0123456789abcdef0123456789"],
  [3, "101", "hotel", "Grace Okoro", 910],
  [4, "101", "flight", "Mira Solberg", 1360],
  [4, "101", "hotel", "Kit Adeyemi", 1720],
];

/**
 * Five hexadecimal digits, filled up in front to 26 characters, as long as the ref written out
 * above.
 */
const refOf = (index: number) => (0xa51c0 + index * 7919).toString(16).padStart(26, "4be7");

/**
 * Payouts lie 21 days apart and each line goes back one day more: the first is (5 - 1) * 21 = 84
 * days before the start, the last 21 + 8 = 29.
 */
export const travelLines = table<TravelLineRow>((world) =>
  SKETCHES.map(([payout, eventId, type, guest, earned, ref], index) => ({
    id: String(index + 1),
    eventId,
    channel: guest === "Carla Mendes" || guest === "Grace Okoro" ? "guest" : "organisation",
    type,
    ref: ref ?? refOf(index),
    guest,
    earned,
    currency: "GBP",
    bookedOn: toApiDay(+world.startedAt - (5 - payout) * 21 * DAY - index * DAY),
    payoutId: String(payout),
  })),
);

export const asDecimal = (minor: number): string => (minor / 100).toFixed(2);
