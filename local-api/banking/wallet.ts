/*
 * Answers with what the brand holds in each currency, once the bank's check has let the request
 * through. The ledger's balances and the open global accounts are added up by currency, and each
 * sum is also estimated in the first one.
 */
import type { Api } from "../api.ts";
import { SECOND } from "../clock.ts";
import { canConvert, toDecimal } from "../sales/figures.ts";
import { toIso } from "../times.ts";
import { BANK, bankFor } from "./account.ts";
import { balancesOf, movementsOf } from "./ledger.ts";
import { globalAccounts } from "./money/global-accounts.ts";
import { totalsByCurrency } from "./money.ts";
import { midRateOf } from "./rates.ts";
import { requireSca } from "./security.ts";

/** For this long after money has moved, the platform says that it is asking the bank again. */
const REFRESH_TAKES = 3 * SECOND;

export function addWallet({ app, world }: Api): void {
  app.get(`${BANK}/wallet/balance`, (c) => {
    const { brand } = bankFor(c);
    requireSca(c, brand.id);
    // Open accounts join the sum with an amount of 0, so a currency that has no money yet is still
    // listed.
    const opened = globalAccounts(world).all((row) => row.brandId === brand.id && !row.isClosed);
    const held = totalsByCurrency([
      ...balancesOf(world, brand.id),
      ...opened.map(({ currency }) => ({ amount: 0, currency })),
    ]);
    // The order of the totals matters, as the first one's currency is what the estimates are in.
    const core = held[0]!.currency;
    const balance = held.map(({ amount, currency }) => {
      const [all, none] = [toDecimal(amount, currency), toDecimal(0, currency)];
      return {
        currency,
        available_amount: all,
        pending_amount: none,
        reserved_amount: none,
        prepayment_amount: none,
        total_amount: all,
        estimated_amount: canConvert(currency, core) ? (Number(all) * midRateOf(currency, core)).toFixed(2) : null,
      };
    });
    // Two seconds after the last movement this is true, at three it is false. A brand without
    // movements counts from 0, so it is never refreshing.
    const refreshing = world.now().getTime() - (movementsOf(world, brand.id).at(-1)?.at ?? 0) < REFRESH_TAKES;
    const ordered_at = toIso(world.now());
    return c.json({ balance, core_currency: core, ordered_at, refreshing, refresh_failed: false });
  });
}
