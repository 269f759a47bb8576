import { useWalletBalance } from "./wallet";

const USUAL_CURRENCIES = ["GBP", "EUR", "USD"];

/** The brand's balances, and their currencies for a choice; the usual ones stand in while it has none. */
export function useBalances(brandId: string) {
  const balances = useWalletBalance(brandId).balanceData?.balance ?? [];
  return { balances, currencies: balances.length ? balances.map(({ currency }) => currency) : USUAL_CURRENCIES };
}
