/*
 * Gives event 108 five declared takings to start with, covering reports that match, differ, can't
 * be read clearly or failed to be read. The seed turns whole pounds into pence and derives the
 * accepted share, the question to the trader and the reading from the columns of the table.
 */
import { DAY } from "../../clock.ts";
import { seededDay } from "../../seed.ts";
import { toApiDay, toApiTime } from "../../times.ts";
import type { Seed } from "../../workspace/collection.ts";
import type { takingsFields } from "./takings.ts";

/** The festival's traders by id, what they say they took, and what their reports show, in pounds. */
const DECLARED: [trader: number, gross: number, reported: number | null, state: string, status: string][] = [
  [201, 1000, 1100, "differs", "submitted"],
  [202, 4820, 4820, "matches", "submitted"],
  [203, 2310, null, "unclear", "queried"],
  [204, 6140, 6140, "matches", "accepted"],
  [205, 1475, null, "failed", "submitted"],
];

export const seedTakings: Seed<typeof takingsFields> = (world) => {
  const day = (days: number) => seededDay(world, "108", days);
  // Created a day apart in table order, from day 4 for the first to day 8 for the fifth. Pounds
  // times 80 and times 20 are pence that add up to the gross: 1000 gives 80000 by card and 20000
  // in cash, 100000 in all.
  return DECLARED.map(([sales_vendor_id, gross, reported, state, status], index) => ({
    id: String(index + 1),
    eventId: "108",
    created_at: toApiTime(day(4) + index * DAY),
    sales_vendor_id,
    gross_cents: gross * 100,
    card_cents: gross * 80,
    cash_cents: gross * 20,
    source: "trader",
    status,
    // At 3 %.
    accepted_share: status === "accepted" ? gross * 3 : undefined,
    query_note: status === "queried" ? "Your card report covers only one of the days." : null,
    evidence: [{ id: index + 1, filename: "till-report.pdf" }],
    reading: {
      state,
      total_cents: reported && reported * 100,
      from: reported ? toApiDay(day(0)) : null,
      to: reported ? toApiDay(day(2)) : null,
    },
  }));
};
