/*
 * Plays a Shopify shop that can be connected to a brand, a tour or an event. Connect issues a
 * request token and a link to the consent page; a yes there trades the token for a code, and
 * authorize spends the code to store the shop. After that products can be chosen, and the
 * catalogue moves on at each refresh. Every route under an owner's path first checks the right to
 * manage that owner.
 */
import type { Context } from "hono";
import { html } from "hono/html";
import { readAttributes, Refusal, refuseFields } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { oneTimeTokens } from "../auth/one-time.ts";
import { addConsentPage } from "../outside/consent.ts";
import { brandFor, eventFor, tourFor } from "../rights.ts";
import { table } from "../table.ts";

const ARTICLES = ["T-shirt", "Hoodie", "Tote bag", "Poster", "Vinyl LP", "Enamel pin"];
/**
 * In the order of ARTICLES, since one index picks both.
 */
const PRICES = ["25.00", "48.00", "14.00", "12.00", "28.00", "6.50"];
/**
 * Each name covers six products in a row: number 7 gives floor(7 / 6) = 1 and 7 % 6 = 1, a Velvet
 * Foxes Hoodie at 48.00 with id 7008.
 */
const LINES = ["Lantern", "Velvet Foxes", "Northlight", "Harbour", "Midwinter", "Encore"];

/** The shop has 30 products. Whenever it is read again, the oldest has gone and another has come. */
const productsAt = (turn: number) =>
  Array.from({ length: 30 }, (_, place) => place + turn).map((number) => ({
    id: String(7001 + number),
    title: `${LINES[Math.floor(number / 6) % 6]} ${ARTICLES[number % 6]}`,
    price: PRICES[number % 6],
    currency: "GBP",
    imageUrl: null,
  }));

/** By the owner's type and id. */
const shops = table<{ id: string; shopUrl: string; syncs: number; addedIds: string[] }>();

/**
 * A key becomes part of the routes' paths, of the return path and of the shop's id.
 */
const OWNERS = {
  brand: (c: Context) => brandFor(c, "brand.manage"),
  tour: (c: Context) => tourFor(c, "tour.manage"),
  event: (c: Context) => eventFor(c, "event.manage"),
};

export function addShopifyRoutes(api: Api): void {
  const { app, world } = api;
  type Request = { owner: string; userId: string; shopUrl: string; returnPath: string; nonce: string };
  const requests = oneTimeTokens<Request>(world, "shopify requests", 30);
  const codes = oneTimeTokens<Request>(world, "shopify codes", 10);

  function answer(c: Context, owner: string) {
    const shop = shops(world).find(owner);
    const allProducts = shop ? productsAt(shop.syncs) : [];
    // Leaves out ids that the shop no longer has. After one refresh the products run from 7002 to
    // 7031, so 7001 drops out of the answer though the row still holds it.
    const addedIds = allProducts.map(({ id }) => id).filter((id) => shop?.addedIds.includes(id));
    return c.json({ data: { connected: !!shop, shopUrl: shop?.shopUrl, allProducts, addedIds } });
  }

  for (const [type, ownerFor] of Object.entries(OWNERS)) {
    const path = `/api/${type}/:id/shopify`;
    // The type keeps brand 10 and tour 10 apart, as "brand/10" and "tour/10".
    const ownerOf = (c: Context) => `${type}/${ownerFor(c).id}`;
    function shopOf(c: Context) {
      const shop = shops(world).find(ownerOf(c));
      if (!shop) throw new Refusal(404, "No shop is connected");
      return shop;
    }

    app.get(path, (c) => answer(c, ownerOf(c)));

    app.post(`${path}/connect`, async (c) => {
      const owner = ownerOf(c);
      const { shopUrl = "" } = await readAttributes<{ shopUrl?: string }>(c);
      // Takes a bare host with at most a closing slash; one with a scheme in front fails on the
      // colon.
      refuseFields({ shopUrl: !/^[\w.-]+\/?$/.test(shopUrl) && "This isn't the address of a Shopify store" });
      // Given to the caller and kept with the request; authorize wants the same one back.
      const nonce = crypto.randomUUID();
      const returnPath = `/shopify/${type}/redirect-url`;
      const token = requests.issue({ owner, userId: userOf(c, world).id, shopUrl, returnPath, nonce });
      return c.json({ data: { auth_url: new URL(`/_outside/shopify?request=${token}`, c.req.url).href, nonce } });
    });

    app.post(`${path}/authorize`, async (c) => {
      const owner = ownerOf(c);
      const { code, nonce } = await readAttributes<{ code?: string; nonce?: string }>(c);
      const request = codes.spend(code);
      // Owner, nonce and user must all be those that began the request. Without a request the
      // owner is undefined and already differs, so the later reads are reached only when there is
      // one.
      if (request?.owner !== owner || request.nonce !== nonce || request.userId !== userOf(c, world).id)
        throw new Refusal(422, "This link wasn't made for this connection, or it has been used.");
      shops(world).add({ id: owner, shopUrl: request.shopUrl, syncs: 0, addedIds: [] });
      return answer(c, owner);
    });

    app.put(`${path}/products`, async (c) => {
      const shop = shopOf(c);
      const { productIds } = await readAttributes(c);
      if (!Array.isArray(productIds)) throw new Refusal(422, "The products must be a list");
      shop.addedIds = productIds.map(String);
      return answer(c, shop.id);
    });

    app.post(`${path}/refresh`, (c) => {
      const shop = shopOf(c);
      shop.syncs += 1;
      return answer(c, shop.id);
    });

    app.delete(path, (c) => {
      shops(world).remove(ownerOf(c));
      return c.body(null, 204);
    });
  }

  addConsentPage(api, {
    path: "shopify",
    title: "Shopify",
    // Peeks, since showing the question must leave the token for the answer to spend.
    question(c) {
      const request = requests.peek(c.req.query("request"));
      return request && html`<p>Kestrune asks to read and sell the products of <b>${request.shopUrl}</b>.</p>`;
    },
    answer(c, choice) {
      const request = requests.spend(c.req.query("request"))!;
      const query = new URLSearchParams({ shop: request.shopUrl, state: c.req.query("state") ?? "" });
      // Only "allow" makes a code; "decline" returns access_denied, and another choice
      // server_error.
      if (choice === "allow") query.set("code", codes.issue(request));
      else query.set("error", choice === "decline" ? "access_denied" : "server_error");
      return c.redirect(`${request.returnPath}?${query}`);
    },
  });
}
