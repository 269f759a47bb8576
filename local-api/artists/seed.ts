/*
 * Turns the shared line-up and deals into the first rows of the artists, stages, programme and
 * event days. An artist's row joins an act with its deal by id, so the fees here agree with the
 * papers made from the same deals. Days count from each event's seeded day.
 */
import { toApiDay } from "../times.ts";
import { seededDay } from "../seed.ts";
import type { Seed } from "../workspace/collection.ts";
import type { artistFields } from "./artists.ts";
import type { eventDayFields, programmingItemFields } from "./programme.ts";
import { dealsOf } from "./seed-deals.ts";
import { ACTS, SEEDED_STAGES, setsOf } from "./seed-line-up.ts";
import type { stageFields } from "./stages.ts";

export const seedArtists: Seed<typeof artistFields> = (world) => {
  const acts = new Map(ACTS.map((act) => [act.id, act]));
  // Deals are made from ACTS one by one, so each finds its act.
  return dealsOf(world).map((deal) => ({
    ...acts.get(deal.actId)!,
    fee_amount_cents: deal.fee,
    fee_currency: deal.currency,
    deposit_amount_cents: deal.deposit,
    deposit_due_date: deal.depositDue,
    balance_amount_cents: deal.fee - deal.deposit,
    balance_due_date: deal.balanceDue,
    travel_party_size: deal.party,
    primary_contact_name: deal.agent,
    primary_contact_email: deal.agentEmail,
  }));
};
export const seedStages: Seed<typeof stageFields> = () => SEEDED_STAGES;
export const seedProgrammingItems: Seed<typeof programmingItemFields> = setsOf;

/** Event 101 is being built from today on. The festival's first two nights last until two. */
export const seedEventDays: Seed<typeof eventDayFields> = (world) => {
  const day = (eventId: string, days: number, start_time: string, end_time: string, day_kind = "show") => {
    const date = toApiDay(seededDay(world, eventId, days));
    // Adding 10 keeps the build days' ids free of a minus: -9 gives "1011" and the show day
    // "10110". An end before the start, as in 12:00 to 02:00, falls on the next day.
    return { id: `${eventId}${days + 10}`, eventId, date, start_time, end_time, day_kind };
  };
  return [
    ...[-9, -8, -7, -6, -5, -4, -3, -2, -1].map((days) => day("101", days, "08:00", "20:00", "build")),
    day("101", 0, "18:00", "23:00"),
    day("108", 0, "12:00", "02:00"),
    day("108", 1, "12:00", "02:00"),
    day("108", 2, "12:00", "00:00"),
  ];
};
