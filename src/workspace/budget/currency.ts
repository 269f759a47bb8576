import { minorUnitFactor } from "@/kernel/format/currencies";

/** An amount in minor units of another currency; null where no rate is known. */
export type Convert = (cents: number, from: string, to: string) => number | null;

export const convertBy =
  (rates: Record<string, number>): Convert =>
  (cents, from, to) => {
    if (from === to) return cents;
    const [sold, bought] = [rates[from], rates[to]];
    if (!sold || !bought) return null;
    return Math.round((cents / minorUnitFactor(from) / sold) * bought * minorUnitFactor(to));
  };
