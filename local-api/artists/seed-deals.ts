// What the seeded acts are paid, and how far each deal has come. Bookings, offers, contracts, payments and papers agree.
import { DAY } from "../clock.ts";
import { slugOf } from "../names.ts";
import { seededDay } from "../seed.ts";
import { toApiDay } from "../times.ts";
import type { World } from "../world.ts";
import { ACTS, festivalPlaceOf } from "./seed-line-up.ts";

/** In this order. */
const DEAL_STEPS = ["offered", "accepted", "sent", "signed", "deposit_paid", "paid"] as const;
type DealStep = (typeof DEAL_STEPS)[number];

interface Terms {
  /** Minor units. */
  fee: number;
  step: DealStep;
  agent: string;
  party: number;
  currency?: string;
  /** How long before the show the deposit is due. */
  depositDays?: number;
}

const TERMS: Record<string, Terms> = {
  "1": { fee: 450_000, step: "paid", agent: "Nadia Brandt", party: 7 },
  "2": { fee: 180_000, step: "deposit_paid", agent: "Nadia Brandt", party: 5 },
  "3": { fee: 90_000, step: "signed", agent: "Owen Tasker", party: 14 },
  "4": { fee: 65_000, step: "sent", agent: "Liv Aasen", party: 2 },
  "5": { fee: 120_000, step: "accepted", agent: "Owen Tasker", party: 5, depositDays: 5 },
  "6": { fee: 50_000, step: "offered", agent: "Priya Anand", party: 1 },
  "171": { fee: 300_000, step: "paid", agent: "Haruka Ito", party: 3, currency: "JPY" },
  "172": { fee: 50_000, step: "signed", agent: "Nadia Brandt", party: 5 },
};
/** At the festival the last act of a day on each stage is its biggest. */
const FESTIVAL_FEES = [30_000, 45_000, 70_000, 150_000, 600_000];
const FESTIVAL_AGENTS = ["Nadia Brandt", "Owen Tasker", "Priya Anand"];

export interface Deal extends Required<Terms> {
  actId: string;
  eventId: string;
  name: string;
  agentEmail: string;
  /** Half of the fee. */
  deposit: number;
  depositDue: string;
  /** The rest, on the day of the show. */
  balanceDue: string;
  /** Whether the deal has come so far. */
  has: (step: DealStep) => boolean;
}

export const dealsOf = (world: World): Deal[] =>
  ACTS.map(({ id, eventId, display_name }) => {
    const place = festivalPlaceOf(id);
    const terms = TERMS[id] ?? {
      fee: FESTIVAL_FEES[place]!,
      step: "paid",
      agent: FESTIVAL_AGENTS[Number(id) % 3]!,
      party: 2 + place,
    };
    const day = seededDay(world, eventId);
    return {
      currency: "GBP",
      depositDays: 30,
      ...terms,
      actId: id,
      eventId,
      name: display_name,
      agentEmail: `${slugOf(terms.agent).replace("-", ".")}@northlight-agency.example`,
      deposit: terms.fee / 2,
      depositDue: toApiDay(day - (terms.depositDays ?? 30) * DAY),
      balanceDue: toApiDay(day),
      has: (step) => DEAL_STEPS.indexOf(terms.step) >= DEAL_STEPS.indexOf(step),
    };
  });
