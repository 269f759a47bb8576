/*
 * Makes unsubscribe links and serves the page behind them. A link's random token leads to a stored
 * brand and address, and confirming adds that pair to the unsubscribed table.
 */
import { randomUUID } from "node:crypto";
import { html } from "hono/html";
import type { Api } from "../api.ts";
import { outsidePage } from "../outside/frame.ts";
import { table } from "../table.ts";
import type { World } from "../world.ts";
import { unsubscribed } from "./audiences.ts";

const PATH = "/_outside/unsubscribe";

const links = table<{ id: string; brandId: string; to: string }>();

/**
 * Each call stores a new link, even for the same address. Lower case makes differently written
 * addresses share one entry.
 */
export const unsubscribePathOf = (world: World, brandId: string, to: string): string =>
  `${PATH}/${links(world).add({ id: randomUUID(), brandId, to: to.toLowerCase() }).id}`;

export function addUnsubscribePage({ app, world }: Api): void {
  app.on(["GET", "POST"], `${PATH}/:token`, (c) => {
    const link = links(world).find(c.req.param("token"));
    if (!link) return c.html(outsidePage("Unsubscribe", html`<p class="card bad">This link doesn't work.</p>`), 404);
    const id = `${link.brandId} ${link.to}`;
    // Opening the link only asks; the button's POST does it. This comes before the lookup below,
    // so the same request already shows the confirmation.
    if (c.req.method === "POST") unsubscribed(world).add({ id });
    const brand = world.brands.find(link.brandId)?.displayName;
    const body = unsubscribed(world).find(id)
      ? html`<p class="card good">${brand} sends no more marketing to ${link.to}.</p>`
      : html`<form method="post">
          <p>Stop marketing from ${brand} to ${link.to}?</p>
          <button>Unsubscribe</button>
        </form>`;
    return c.html(outsidePage("Unsubscribe", body));
  });
}
