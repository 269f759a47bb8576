import { html } from "hono/html";
import type { Api } from "../api.ts";
import { oneTimeTokens } from "../auth/one-time.ts";
import { outsidePage } from "../auth/outside-page.ts";
import { brandFor } from "../rights.ts";

const CALLBACK = "/account-link/callback";

export function addPayoutRoutes({ app, world }: Api): void {
  const connections = oneTimeTokens<string>(world, "payout connections", 60);

  app.get("/api/brands/:id/payment-data", (c) =>
    c.json({ data: { isStripeConnected: !!brandFor(c, "brand.banking").flagIsStripeConnected } }),
  );

  app.post("/api/brands/:id/payment-data/connect", (c) => {
    const path = `/_outside/payouts/${connections.issue(brandFor(c, "brand.banking").id)}`;
    return c.json({ data: { url: new URL(path, c.req.url).href } });
  });

  app.get("/_outside/payouts/:token", (c) => {
    const brand = world.brands.find(connections.peek(c.req.param("token")));
    const cancelled = `${CALLBACK}?error_message=${encodeURIComponent(btoa("The connection was cancelled."))}`;
    const form = html`<form method="post">
      <p>Kestrune asks to send the money of <b>${brand?.displayName}</b> to your account.</p>
      <button>Connect my account</button>
      <p><a href="${cancelled}">Cancel</a></p>
    </form>`;
    return c.html(outsidePage("Payout provider", brand ? form : html`<p>This link is no longer valid.</p>`));
  });

  app.post("/_outside/payouts/:token", (c) => {
    const brandId = connections.spend(c.req.param("token"));
    if (!brandId) return c.redirect(c.req.path);
    world.brands.change(brandId, { flagIsStripeConnected: true });
    return c.redirect(`${CALLBACK}?state=accountAttached`);
  });
}
