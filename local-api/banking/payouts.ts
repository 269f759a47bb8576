/*
 * Connects a brand to a payout provider by way of a consent page. The dashboard asks for a link,
 * whose token stands for the brand's id; the page peeks at it to ask and spends it to answer.
 * Consent sets the same flag that the payment-data route reports, and each outcome leads back to
 * the callback.
 */
import { html } from "hono/html";
import type { Api } from "../api.ts";
import { oneTimeTokens } from "../auth/one-time.ts";
import { addConsentPage } from "../outside/consent.ts";
import { brandFor } from "../rights.ts";

const CALLBACK = "/account-link/callback";

export function addPayoutRoutes(api: Api): void {
  const { app, world } = api;
  const connections = oneTimeTokens<string>(world, "payout connections", 60);

  app.get("/api/brands/:id/payment-data", (c) =>
    c.json({ data: { isStripeConnected: !!brandFor(c, "brand.banking").flagIsStripeConnected } }),
  );

  app.post("/api/brands/:id/payment-data/connect", (c) => {
    const path = `/_outside/payouts/${connections.issue(brandFor(c, "brand.banking").id)}`;
    return c.json({ data: { url: new URL(path, c.req.url).href } });
  });

  addConsentPage(api, {
    path: "payouts/:token",
    title: "Payout provider",
    question(c) {
      const brand = world.brands.find(connections.peek(c.req.param("token")));
      return brand && html`<p>Kestrune asks to send the money of <b>${brand.displayName}</b> to your account.</p>`;
    },
    answer(c, choice) {
      const brandId = connections.spend(c.req.param("token"))!;
      // The message travels as base64, whose "+", "/" and "=" need the URL encoding around it.
      // `btoa` throws on characters beyond Latin-1, so these texts must stay within that.
      const problem =
        choice === "decline" ? "The connection was cancelled." : "The provider couldn't connect the account.";
      if (choice !== "allow") return c.redirect(`${CALLBACK}?error_message=${encodeURIComponent(btoa(problem))}`);
      world.brands.change(brandId, { flagIsStripeConnected: true });
      return c.redirect(`${CALLBACK}?state=accountAttached`);
    },
  });
}
