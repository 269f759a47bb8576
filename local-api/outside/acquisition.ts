// The product's own advertising: the marketing site's consent hand-off, and the two pixels that hear of new brands.
import { randomBytes } from "node:crypto";
import { html } from "hono/html";
import type { Api } from "../api.ts";
import { DAY } from "../clock.ts";
import { table } from "../table.ts";
import type { World } from "../world.ts";
import { addOutsidePage } from "./frame.ts";

const PAGE = "/_outside/advertising";
/**
 * Counted from givenAt, which validating leaves unchanged, so using a consent doesn't prolong it.
 */
const CONSENT_DAYS = 90;

/**
 * The script paths must match the routes that addAcquisition builds from PAGE and the keys of
 * TAKE_OVER. With a key renamed there, its pixel's script would no longer be served at the path
 * given here.
 */
export const acquisitionSettings = {
  META_PIXEL_ID: "local",
  META_PIXEL_SCRIPT: `${PAGE}/meta.js`,
  OPENAI_ADS_PIXEL_ID: "local",
  OPENAI_ADS_SCRIPT: `${PAGE}/openai.js`,
};

/** By its hand-off token. */
export const advertisingConsents = table<{ id: string; reference: string; givenAt: number; isRevoked: boolean }>();
export const pixelCalls = table<{ id: string; pixel: string; call: unknown[] }>();

const newId = () => randomBytes(32).toString("hex");

/** Where the marketing site sends a visitor who came from an advert and has agreed to advertising. */
export function arriveFromAdvert(world: World): string {
  // The two tokens are drawn separately: the address carries the id, and the reference is handed
  // out once that id has been validated.
  const { id } = advertisingConsents(world).add({
    id: newId(),
    reference: newId(),
    givenAt: +world.now(),
    isRevoked: false,
  });
  return `/registration?ksr_consent_handoff=${id}&utm_source=google&utm_campaign=spring&gclid=click-1&ks_ref=partner-7`;
}

/**
 * Code that runs once hear is defined. Both replay the calls queued before the script loaded, and
 * both send later calls straight to hear, so none is lost to slow loading.
 */
const TAKE_OVER = {
  meta: "fbq.callMethod = hear; fbq.queue.splice(0).forEach((call) => hear(...call));",
  openai: "oaiq.q.forEach((call) => hear(...call)); window.oaiq = hear;",
};

export function addAcquisition(api: Api): void {
  const { app, world } = api;

  app.post("/api/v1/acquisition/consent-handoff/:action{validate|revoke}", async (c) => {
    const { advertisingConsentHandoff, advertisingConsentReference } = await c.req.json<Record<string, string>>();
    // Either token will do. A request with neither leaves this undefined, which matches no row.
    const named = advertisingConsentHandoff ?? advertisingConsentReference;
    const [consent] = advertisingConsents(world).all(({ id, reference }) => named === id || named === reference);
    // Revoking answers 204 for an unknown token too. The row is kept, so that a later validate can
    // say "revoked" instead of "expired".
    if (c.req.param("action") === "revoke") {
      if (consent) advertisingConsents(world).change(consent.id, { isRevoked: true });
      return c.body(null, 204);
    }
    // A consent exactly 90 days old still passes, and an unknown token is answered as expired.
    if (!consent || consent.isRevoked || +world.now() > consent.givenAt + CONSENT_DAYS * DAY)
      return c.json({ advertising_allowed: false, consent_status: consent?.isRevoked ? "revoked" : "expired" });
    return c.json({ advertising_allowed: true, consent_status: "allowed", consent_reference: consent.reference });
  });

  for (const [pixel, takeOver] of Object.entries(TAKE_OVER)) {
    const hear = `const hear = (...call) => void navigator.sendBeacon("${PAGE}/${pixel}", JSON.stringify(call));`;
    // The braces keep hear local to its script. As a top-level const, it would make the second
    // pixel's script fail on the same page for declaring the name again.
    app.get(`${PAGE}/${pixel}.js`, (c) =>
      c.body(`{ ${hear} ${takeOver} }`, 200, { "Content-Type": "text/javascript" }),
    );
    app.post(`${PAGE}/${pixel}`, async (c) => {
      pixelCalls(world).add({ id: newId(), pixel, call: await c.req.json() });
      return c.body(null, 204);
    });
  }

  const about = "Come to the dashboard from an advert, and see what its two pixels are told.";
  addOutsidePage(api, { name: "advertising", title: "Advertising", about }, () => [
    html`<form method="post"><button>Agree to advertising and sign up</button></form>`,
    pixelCalls(world)
      .all()
      .map(
        ({ pixel, call }) =>
          html`<article>
            <h2>${pixel}</h2>
            <p>${JSON.stringify(call)}</p>
          </article>`,
      ),
  ]);
  app.post(PAGE, (c) => c.redirect(arriveFromAdvert(world), 303));
}
