/*
 * Answers the brand's wallet history from the ledger, filtered by time, currency and type, and
 * gives a movement the shape that clients see. The account transactions use that same shape.
 */
import type { Api } from "../../api.ts";
import { toIso } from "../../times.ts";
import { BANK, bankFor } from "../account.ts";
import { movementsOf, type Movement } from "../ledger.ts";
import { toMoney } from "../money.ts";
import { requireSca } from "../security.ts";
import { bankPage } from "../wire.ts";

export const toMovementAnswer = ({ id, type, description, at, amount, currency, fee, balanceAfter }: Movement) => ({
  id,
  type,
  description,
  posted_at: toIso(at),
  amount: toMoney({ amount, currency }),
  fee: fee ? toMoney({ amount: fee, currency }) : null,
  balance_after: toMoney({ amount: balanceAfter, currency }),
});

export function addHistory({ app, world }: Api): void {
  app.get(`${BANK}/wallet/history`, (c) => {
    const { brand } = bankFor(c);
    requireSca(c, brand.id);
    const { from_post_at: from = "", to_post_at: to = "", currency, type } = c.req.query();
    // A missing or unreadable date parses to NaN and so leaves that end open. Both ends are
    // inclusive.
    const [first, last] = [Date.parse(from) || 0, Date.parse(to) || Infinity];
    // The ledger's order is reversed below, so the latest movements come first.
    const found = movementsOf(world, brand.id)
      .filter(({ at }) => at >= first && at <= last)
      .filter((each) => (!currency || each.currency === currency) && (!type || each.type === type));
    return c.json(bankPage(c, found.toReversed(), toMovementAnswer, "pageToken"));
  });
}
