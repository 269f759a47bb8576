/*
 * Reports on the wallet passes of an event, and revokes them. No pass is stored: the list is
 * worked out from the event's orders at each call, and only revocations are kept, by ticket.
 * Statistics, messages and revoking therefore all start from the same derived list.
 */
import { readAttributes, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor } from "../../rights.ts";
import { isLive } from "../../sales/figures.ts";
import { salesOf } from "../../sales/ledger.ts";
import { table } from "../../table.ts";
import type { EventRow } from "../../world.ts";

/** By the ticket's id. */
const revokedPasses = table<{ id: string }>();

/** Of four buyers, one keeps their tickets in each wallet. */
const WALLETS = ["apple", "google", undefined, undefined];

export function addWalletPassRoutes({ app, world }: Api): void {
  const path = "/api/events/:eventId/wallet-passes";
  const passesOf = (event: EventRow) =>
    salesOf(world, event.id).orders.flatMap((order, index) => {
      // The place of the order decides: orders 0 and 4 get "apple", 1 and 5 "google", while 2 and
      // 3 have no passes.
      const wallet = WALLETS[index % WALLETS.length];
      // A ticket that is no longer live drops out altogether, even from the revoked count.
      const tickets = wallet ? order.tickets.filter(isLive) : [];
      return tickets.map(({ id }) => ({
        id,
        holder: order.id,
        kind: revokedPasses(world).find(id) ? "revoked" : wallet,
      }));
    });
  const activeOf = (event: EventRow) => passesOf(event).filter(({ kind }) => kind !== "revoked");

  app.get(`${path}/stats`, (c) => {
    const passes = passesOf(eventFor(c, "event.manage"));
    const count = (wanted: string) => passes.filter(({ kind }) => kind === wanted).length;
    return c.json({ data: { apple: count("apple"), google: count("google"), revoked: count("revoked") } });
  });

  app.post(`${path}/message`, async (c) => {
    const event = eventFor(c, "event.manage");
    const { body } = await readAttributes<{ body?: string }>(c);
    refuseFields({ body: !body?.trim() && "Required" });
    // Counts orders, not passes: an order with three active passes adds one.
    return c.json({ data: { count: new Set(activeOf(event).map(({ holder }) => holder)).size } });
  });

  app.post(`${path}/revoke`, async (c) => {
    const event = eventFor(c, "event.manage");
    const { alsoDisable } = await readAttributes<{ alsoDisable?: boolean }>(c);
    // Counting and revoking happen in one step, since a second run would find no active passes
    // left and count 0.
    const count = oncePerRequestKey(c, world, () => {
      if (alsoDisable) Object.assign(event, { walletPassesEnabled: false, version: event.version + 1 });
      return activeOf(event).map(({ id }) => revokedPasses(world).add({ id })).length;
    });
    return c.json({ data: { count } });
  });
}
