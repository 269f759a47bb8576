import type { Balance } from "../../money/wallet";

/** The largest balance first, then those that the bank couldn't compare with the others, whose currencies it names. */
export function inOrderOfSize(balances: readonly Balance[]) {
  const compared = balances.filter(({ estimate }) => estimate !== null);
  const others = balances.filter(({ estimate }) => estimate === null);
  return {
    balances: [...compared.toSorted((a, b) => b.estimate! - a.estimate!), ...others],
    /** Empty also where none was compared: then they stay in the order in which they came. */
    uncompared: compared.length ? others.map(({ currency }) => currency) : [],
  };
}
