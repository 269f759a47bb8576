import type { Api } from "../api.ts";
import { SECOND } from "../clock.ts";
import { toDecimal } from "../sales/figures.ts";
import { toIso } from "../times.ts";
import { BANK, bankFor } from "./account.ts";
import { balancesOf, movementsOf } from "./ledger.ts";
import { requireSca } from "./security.ts";

/** For this long after money has moved, the platform says that it is asking the bank again. */
const REFRESH_TAKES = 3 * SECOND;

export function addWallet({ app, world }: Api): void {
  app.get(`${BANK}/wallet/balance`, (c) => {
    const { brand } = bankFor(c);
    requireSca(c, brand.id);
    const balance = balancesOf(world, brand.id).map(({ amount, currency }) => ({
      currency,
      available_amount: toDecimal(amount, currency),
      pending_amount: toDecimal(0, currency),
      total_amount: toDecimal(amount, currency),
    }));
    const refreshing = world.now().getTime() - (movementsOf(world, brand.id).at(-1)?.at ?? 0) < REFRESH_TAKES;
    return c.json({ balance, refreshing, refresh_failed: false, as_of: toIso(world.now()) });
  });
}
