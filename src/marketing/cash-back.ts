/*
 * Models the cash back a buyer earns in three tiers of tickets sold. ladderOf reads the tiers from
 * an event and ladderToAttributes turns them back into event attributes. stepCashBack moves one
 * value at a time between limits set by its neighbours, which keeps a ladder that passes isInOrder
 * passing it.
 */
import type { Event } from "@/kernel/events/event";

export const DEFAULT_LADDER = {
  tier1Tickets: 3,
  tier1Percent: 20,
  tier2Tickets: 6,
  tier2Percent: 50,
  tier3Tickets: 10,
};
export type CashBackLadder = typeof DEFAULT_LADDER;

export const TOP_REBATE = 100;
const MOST_TICKETS = 100;
const MOST_REBATE = 95;
const REBATE_STEP = 5;

/**
 * The third tier has no percentage to store, since tiersOf always gives it TOP_REBATE.
 */
const ATTRIBUTES = {
  tier1Tickets: "referralTier1Sales",
  tier1Percent: "referralTier1Percentage",
  tier2Tickets: "referralTier2Sales",
  tier2Percent: "referralTier2Percentage",
  tier3Tickets: "referralTier3Sales",
} as const;
const FIELDS = Object.keys(ATTRIBUTES) as (keyof CashBackLadder)[];

export function ladderOf(event: Partial<Event>): CashBackLadder {
  const ladder = { ...DEFAULT_LADDER };
  for (const name of FIELDS) {
    // Missing, zero and negative values leave the default. An event with only tier1Tickets set to
    // 8 therefore gets 8, 6 and 10, which isInOrder rejects.
    const value = event[ATTRIBUTES[name]] ?? 0;
    if (value > 0) ladder[name] = value;
  }
  return ladder;
}

export function tiersOf(event: Partial<Event>): { tickets: number; percent: number }[] {
  const ladder = ladderOf(event);
  return [
    { tickets: ladder.tier1Tickets, percent: ladder.tier1Percent },
    { tickets: ladder.tier2Tickets, percent: ladder.tier2Percent },
    { tickets: ladder.tier3Tickets, percent: TOP_REBATE },
  ];
}

export const tierSettingsOf = ({ id }: Event) => `/event/${id}/tickets?tab=settings&scrollTo=rewards-system`;

export const ladderToAttributes = (ladder: CashBackLadder) =>
  Object.fromEntries(FIELDS.map((name) => [ATTRIBUTES[name], ladder[name]]));

/** More tickets never bring less. */
export const isInOrder = ({ tier1Tickets, tier1Percent, tier2Tickets, tier2Percent, tier3Tickets }: CashBackLadder) =>
  tier1Tickets < tier2Tickets && tier2Tickets < tier3Tickets && tier1Percent < tier2Percent;

/** One step of one field; the very same ladder where the step would break its order. */
export function stepCashBack(ladder: CashBackLadder, name: keyof CashBackLadder, direction: 1 | -1): CashBackLadder {
  const { tier1Tickets, tier1Percent, tier2Tickets, tier2Percent, tier3Tickets } = ladder;
  // above is the lowest value the field may take and below the highest. In the default ladder
  // tier1Tickets may run from 1 to 5, as tier2Tickets is 6.
  const { above, below, by } = {
    tier1Tickets: { above: 1, below: Math.min(MOST_TICKETS, tier2Tickets - 1), by: 1 },
    tier2Tickets: { above: tier1Tickets + 1, below: Math.min(MOST_TICKETS, tier3Tickets - 1), by: 1 },
    tier3Tickets: { above: tier2Tickets + 1, below: MOST_TICKETS, by: 1 },
    tier1Percent: { above: REBATE_STEP, below: Math.min(MOST_REBATE, tier2Percent - REBATE_STEP), by: REBATE_STEP },
    tier2Percent: { above: tier1Percent + REBATE_STEP, below: MOST_REBATE, by: REBATE_STEP },
  }[name];
  const value = ladder[name];
  if (direction > 0 ? value >= below : value <= above) return ladder;
  const next = value + direction * by;
  // A stored percentage needn't be a multiple of the step: 93 is under the limit, but one step up
  // would make 98, so it is held at 95.
  return { ...ladder, [name]: name === "tier2Percent" ? Math.min(next, MOST_REBATE) : next };
}
