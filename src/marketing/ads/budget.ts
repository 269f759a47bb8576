import { readDate } from "@/kernel/format/dates";
import type { AdNetworkDescriptor, AdsCampaign } from "./ads-records";

const DAY_MS = 86_400_000;

export type Weights = Record<string, number | null | undefined>;

export interface BudgetSplit extends Pick<AdsCampaign, "budgetCents" | "budgetMode" | "currency"> {
  networks: string[];
  weights: Weights;
  descriptors: AdNetworkDescriptor[];
  startsAt?: string | null;
  endsAt?: string | null;
}

const normalizeBudgetWeight = (weight: number | null | undefined): number =>
  weight && Number.isFinite(weight) ? Math.max(1, Math.round(weight)) : 1;

/** The weights as the platform takes them. */
export const weightsFor = (networks: string[], weights: Weights): Record<string, number> =>
  Object.fromEntries(networks.map((network) => [network, normalizeBudgetWeight(weights[network])]));

export const splitOf = (campaign: AdsCampaign, descriptors: AdNetworkDescriptor[] = []): BudgetSplit => ({
  ...campaign,
  descriptors,
  networks: campaign.deployments.map(({ network }) => network),
  weights: Object.fromEntries(campaign.deployments.map(({ network, budgetWeight }) => [network, budgetWeight])),
});

/** The days that the budget has to cover; 0 where that isn't known yet. */
function daysCovered({ budgetMode, startsAt, endsAt }: BudgetSplit): number {
  if (budgetMode === "daily") return 1;
  const [start, end] = [readDate(startsAt, "UTC") ?? new Date(), readDate(endsAt, "UTC")];
  return end ? Math.max(1, Math.ceil((end.getTime() - start.getTime()) / DAY_MS)) : 0;
}

/**
 * Each network's share. The shares sum to the budget: what rounding leaves goes to the largest remainders.
 * A network that names no floor in the campaign's currency is never below it.
 */
export function computeBudgetSplit(split: BudgetSplit) {
  const budget = split.budgetCents ?? 0;
  const weights = Object.entries(weightsFor(split.networks, split.weights));
  const total = weights.reduce((sum, [, weight]) => sum + weight, 0);
  const whole = (weight: number) => Math.floor((budget * weight) / total);
  const left = weights.reduce((rest, [, weight]) => rest - whole(weight), budget);
  const roundedUp = weights.toSorted(([, a], [, b]) => ((budget * b) % total) - ((budget * a) % total)).slice(0, left);
  const days = daysCovered(split);

  return weights.map((entry) => {
    const [network, weight] = entry;
    const floors = split.descriptors.find((each) => each.network === network)?.dailyFloors;
    const amountCents = whole(weight) + Number(roundedUp.includes(entry));
    const ownFloorCents = (floors?.[split.currency] ?? 0) * days;
    const belowFloor = budget > 0 && amountCents < ownFloorCents;
    // `floorCents` is in US dollars, in which the networks set it.
    return { network, weight, amountCents, belowFloor, floorCents: (floors?.USD ?? 0) * days, ownFloorCents };
  });
}

export const hasBudgetBelowFloor = (split: BudgetSplit): boolean =>
  computeBudgetSplit(split).some(({ belowFloor }) => belowFloor);

/** The first thing that keeps a budget from being spent: its field, and its text under "builder". */
export function budgetProblemOf(split: BudgetSplit) {
  const [start, end] = [split.startsAt, split.endsAt].map((each) => readDate(each, "UTC"));
  if (!split.budgetCents) return ["budgetCents", "budgetRequired"] as const;
  if (start && end && end <= start) return ["endsAt", "endBeforeStart"] as const;
  if (split.budgetMode === "lifetime" && !end) return ["endsAt", "lifetimeNeedsEnd"] as const;
  return hasBudgetBelowFloor(split) ? (["budgetCents", "fixFloors"] as const) : undefined;
}
