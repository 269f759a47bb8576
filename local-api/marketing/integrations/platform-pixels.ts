/*
 * Links a brand to a Meta ad account and puts one of that account's pixels on the brand. The steps
 * build on each other: `authorize` leaves a short-lived visit, `select-account` trades it for an
 * account, and `provision` accepts only pixels of that account. The choice of account and pixel is
 * kept in `setUps`, while the pixels in use live on the brand itself. `open` gathers both for the
 * routes and applies the same access check as the other integrations.
 */
import type { Context } from "hono";
import type { MetaPixel } from "../../../src/kernel/brands/brand.ts";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { MINUTE } from "../../clock.ts";
import { askToConnect, CONNECT_RESULTS } from "../../outside/connect.ts";
import { table } from "../../table.ts";
import { integratingBrandFor } from "./connections.ts";

const ACCOUNTS = [
  { externalAccountId: "act_1", accountName: "Lantern Hall Ads" },
  { externalAccountId: "act_3", accountName: "Tokyo Tour" },
];

const accountPixels = table(() => [
  { id: "7001001", accountId: "act_1", name: "Ticket shop" },
  { id: "7001002", accountId: "act_1", name: "Website" },
]);

/** By the brand's id. */
const setUps = table<{ id: string; accountId?: string; pixelId?: string }>();

/** An allowed visit to Meta: its id lets an account be chosen for a while. */
const visits = table<{ id: string; brandId: string; choosesUntil: number }>();

export function addPlatformPixelRoutes(api: Api): void {
  const { app, world } = api;
  const base = "/api/brands/:brandId/platform-pixels";

  function open(c: Context) {
    const brand = integratingBrandFor(c);
    // The first request of a brand stores an empty set-up, even if it only reads, so callers can
    // write to `setUp` directly.
    const setUp = setUps(world).find(brand.id) ?? setUps(world).add({ id: brand.id });
    // Before an account is chosen `accountId` is undefined, which matches none of the pixels, so
    // nothing is offered.
    const offered = accountPixels(world).all(({ accountId }) => accountId === setUp.accountId);
    return { brand, setUp, offered, held: (brand.pixels ?? []) as MetaPixel[] };
  }
  function statusOf(c: Context) {
    const { setUp, held } = open(c);
    const account = ACCOUNTS.find(({ externalAccountId }) => externalAccountId === setUp.accountId);
    // Looked up among the brand's own pixels, so one that was taken off the brand is no longer
    // reported, even if the set-up still names it.
    const pixel = held.find(({ pixelId }) => pixelId === setUp.pixelId);
    return { isConnected: !!account, accountName: account?.accountName, pixelId: pixel?.pixelId };
  }
  function visitFor(c: Context, selection?: string) {
    const visit = visits(world).find(selection);
    // An unknown selection, another brand's and an expired one get the same refusal. At exactly
    // `choosesUntil` the visit still holds.
    if (visit?.brandId !== open(c).brand.id || visit.choosesUntil < +world.now())
      throw new Refusal(422, "This choice has expired. Connect with Meta again.");
    return visit;
  }

  app.get(`${base}/status`, (c) => c.json({ data: statusOf(c) }));
  app.get(`${base}/pixels`, (c) => c.json({ data: { pixels: open(c).offered } }));

  app.post(`${base}/pixels`, async (c) => {
    const { accountId } = open(c).setUp;
    if (!accountId) throw new Refusal(422, "Connect with Meta first.");
    const { name = "" } = await readAttributes<{ name?: string }>(c);
    // Goes into the table that `open` reads, so the new pixel can be provisioned by the next
    // request.
    return c.json({ data: { pixel: accountPixels(world).create({ accountId, name }) } }, 201);
  });

  app.post(`${base}/provision`, async (c) => {
    const { brand, setUp, offered, held } = open(c);
    const { pixelId = "" } = await readAttributes<{ pixelId?: string }>(c);
    if (!offered.some(({ id }) => id === pixelId)) throw new Refusal(422, "This pixel isn't in the ad account.");
    const pixel = { id: crypto.randomUUID(), pixelId, platform: "facebook", hasAccessToken: true };
    // Takes out the pixel set up before and any other entry for the new one, then adds it. Moving
    // from 7001001 to 7001002 leaves one entry for 7001002, and the brand's unrelated pixels stay.
    // This must read `setUp.pixelId` before the next line overwrites it.
    brand.pixels = [...held.filter((one) => one.pixelId !== setUp.pixelId && one.pixelId !== pixelId), pixel];
    setUp.pixelId = pixelId;
    return c.json({ data: { pixel } });
  });

  app.get(`${base}/authorize`, (c) => {
    const brandId = open(c).brand.id;
    const authorizeUrl = askToConnect(c, {
      question: "May Kestrune manage your pixels at Meta?",
      answer(choice) {
        const back = `/brand/${brandId}/marketing-platform?meta=`;
        // Any other choice goes back with its result and leaves no visit behind.
        if (choice !== "allow") return back + CONNECT_RESULTS[choice];
        // Consent alone connects nothing yet. The visit's id travels in the address and gives ten
        // minutes to pick an account.
        const { id } = visits(world).add({
          id: crypto.randomUUID(),
          brandId,
          choosesUntil: +world.now() + 10 * MINUTE,
        });
        return `${back}choose_account&meta_selection=${id}`;
      },
    });
    return c.json({ data: { authorizeUrl } });
  });

  app.get(`${base}/pending-accounts`, (c) => {
    // Only checks the visit and doesn't use it up, so the list can be loaded again.
    visitFor(c, c.req.query("selection"));
    return c.json({ data: { accounts: ACCOUNTS } });
  });

  app.post(`${base}/select-account`, async (c) => {
    const sent = await readAttributes<{ selection?: string; externalAccountId?: string }>(c);
    const visit = visitFor(c, sent.selection);
    // Tested before the visit is removed, so after a wrong account the user can choose again with
    // the same selection.
    if (!ACCOUNTS.some(({ externalAccountId }) => externalAccountId === sent.externalAccountId))
      throw new Refusal(422, "Choose an ad account.");
    // A selection works once; a repeat is told that it has expired.
    visits(world).remove(visit.id);
    open(c).setUp.accountId = sent.externalAccountId;
    return c.json({ data: { connection: statusOf(c) } });
  });
}
