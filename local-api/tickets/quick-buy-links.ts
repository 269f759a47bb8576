/*
 * Lets a brand make short links that send a buyer to an event's shop with a ticket type or add-on
 * already chosen, and holds the checkout to the link's limits. The public page finds a link by its
 * code and redirects to the shop with that code as the quickBuy parameter, by which the checkout
 * hooks know it again. Page and hooks each test afresh whether the link can be used, so one that
 * ends between the redirect and the order is refused.
 */
import { randomBytes } from "node:crypto";
import type { Context } from "hono";
import { html } from "hono/html";
import QRCode from "qrcode";
import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { readApiTime } from "../events/event-rules.ts";
import { sendFile } from "../files.ts";
import { isRunning, isSameCode, promotionsOf } from "../marketing/promotions.ts";
import { joinCheckout, shopPathOf } from "../outside/checkout.ts";
import { outsidePage } from "../outside/frame.ts";
import { isOnSale } from "../outside/shop.ts";
import { addResource } from "../resource.ts";
import { sum } from "../rows.ts";
import { table } from "../table.ts";
import { fromApiTime } from "../times.ts";
import type { World } from "../world.ts";
import { addOns, addOnStockOf, ticketTypes } from "./inventory.ts";
import { sellableOf } from "./on-offer.ts";

/**
 * Both the default values and, through LinkRow, the type of a row. The casts are needed because a
 * bare null would leave no room for a number.
 */
const FIELDS = {
  event_id: 0,
  active: true,
  label: "",
  promo_code: "",
  currency: "",
  expires_at: "",
  quantity: null as number | null,
  max_quantity: null as number | null,
  add_on_id: null as number | null,
  option_matrix_id: null as number | null,
};
type LinkRow = typeof FIELDS & { id: string; brandId: string; code: string };

export const quickBuyLinks = table<LinkRow>(() => [
  { ...FIELDS, id: "1", brandId: "10", event_id: 101, code: "7F3A21", label: "Foyer poster" },
  {
    ...FIELDS,
    id: "2",
    brandId: "10",
    event_id: 101,
    code: "C04B9E",
    label: "Newsletter pair",
    option_matrix_id: 202,
    quantity: 2,
    max_quantity: 4,
    promo_code: "WINTER10",
  },
]);

const PUBLIC_PATH = "/_outside/quick-buy";

const typeOf = (world: World, link: LinkRow) => ticketTypes(world).find(link.option_matrix_id ?? "");
const addOnOf = (world: World, link: LinkRow) => addOns(world).find(link.add_on_id ?? "");

function isFulfillable(world: World, link: LinkRow): boolean {
  const [event, type, addOn] = [world.events.find(link.event_id), typeOf(world, link), addOnOf(world, link)];
  if (!link.active || !event || !isOnSale(world, event) || fromApiTime(link.expires_at) <= +world.now()) return false;
  // A ticket type decides before an add-on does. It must still exist, be active and have enough
  // left for the preset quantity, which counts as 1 when it isn't set.
  if (link.option_matrix_id) return !!type?.active && sellableOf(world, type) >= (link.quantity ?? 1);
  // A link without any target needs no stock. An add-on whose stock is null or undefined counts as
  // unlimited.
  return !link.add_on_id || (!!addOn?.active && (addOnStockOf(world, addOn) ?? Infinity) >= (link.quantity ?? 1));
}

export function addQuickBuyLinkRoutes(api: Api): void {
  const { app, world } = api;
  const path = "brand/:brandId/quick-buy-links";
  const publicUrlOf = ({ code }: LinkRow, origin: string) => `${origin}${PUBLIC_PATH}/${code}`;
  const usable = (code?: string) =>
    quickBuyLinks(world).all((link) => link.code === code && isFulfillable(world, link))[0];
  // Null passes, as both counts are optional. Otherwise false means good: a maximum of 1 beside a
  // quantity of 2 gets "Must be 2 or more".
  const notACount = (count: number | null, least = 1) =>
    count !== null && !(Number.isInteger(count) && count >= least) && `Must be ${least} or more`;

  const resource = addResource(api, {
    path,
    table: quickBuyLinks,
    may: "staff",
    fields: FIELDS,
    filters: ["event_id"],
    // A target that can't be found has no eventId and so is refused like one of another event. The
    // event's id is made text for this comparison, because the link holds it as a number.
    check: (link) => ({
      event_id: world.events.find(link.event_id)?.ownerId !== link.brandId && "This isn't one of the brand's events",
      targetId:
        !!(link.add_on_id ?? link.option_matrix_id) &&
        (addOnOf(world, link) ?? typeOf(world, link))?.eventId !== String(link.event_id) &&
        "This event doesn't sell that",
      quantity: notACount(link.quantity),
      max_quantity: notACount(link.max_quantity, link.quantity ?? 1),
      expires_at: readApiTime(link.expires_at) === null && "Must be a date",
    }),
    // Three random bytes make six hexadecimal digits, so 7f 3a 21 becomes 7F3A21.
    onCreate: () => ({ code: randomBytes(3).toString("hex").toUpperCase() }),
    // Both extra fields are worked out for each answer and not stored, as stock, time and the host
    // of the request change.
    show: (link, { origin }) => ({
      ...link,
      public_url: publicUrlOf(link, origin),
      is_currently_fulfillable: isFulfillable(world, link),
    }),
    // Here count is the number of rows in this answer, not of all that match.
    list: ({ rows, perPage, offset, hasMore }) => ({
      data: rows,
      pagination: { limit: perPage, offset, count: rows.length, has_more: hasMore },
    }),
  });

  app.get(`/api/${path}/:id/qr`, async (c: Context) => {
    const address = publicUrlOf(await resource.rowFor(c), new URL(c.req.url).origin);
    if (c.req.query("format") === "svg")
      return sendFile(
        c,
        new File([await QRCode.toString(address, { type: "svg" })], "qr.svg", { type: "image/svg+xml" }),
      );
    return sendFile(
      c,
      new File([new Uint8Array(await QRCode.toBuffer(address, { scale: 16 }))], "qr.png", { type: "image/png" }),
    );
  });

  app.get(`${PUBLIC_PATH}/:code`, (c) => {
    const link = usable(c.req.param("code"));
    if (!link)
      return c.html(outsidePage("Shop", html`<p class="card">This link can't be used at the moment.</p>`), 404);
    // Can't be missing here, because isFulfillable has already turned down a link without its
    // event.
    const event = world.events.find(link.event_id)!;
    const running = promotionsOf(world, event.id).filter((row) => isRunning(row, event, world));
    // Once its code has ended, a link goes on selling at the usual price.
    const promo = running.flatMap(({ codes }) => codes).find((code) => isSameCode(code, link.promo_code));
    const quantity = String(link.quantity ?? 1);
    // Link C04B9E gives quickBuy=C04B9E and tickets-202=2, and adds its promotion code only while
    // that promotion is running.
    const params = {
      quickBuy: link.code,
      ...(promo && { promo }),
      ...(link.option_matrix_id && { [`tickets-${link.option_matrix_id}`]: quantity }),
      ...(link.add_on_id && { [`addOns-${link.add_on_id}`]: quantity }),
    };
    return c.redirect(shopPathOf(event, params));
  });

  joinCheckout(world, {
    // True just for the ticket type that a usable link names. With no such link the text compared
    // is "undefined", which matches no numbered type.
    unlocks: (type, { params }) => !!params.quickBuy && String(usable(params.quickBuy)?.option_matrix_id) === type.id,
    prepare(draft, { params }) {
      if (!params.quickBuy) return;
      const link = usable(params.quickBuy);
      if (!link) throw new Refusal(422, "This link can't be used any more");
      const target = link.add_on_id ?? link.option_matrix_id;
      // For a link with a target, other types in the order don't count towards its maximum;
      // without one, all ticket lines do. Link C04B9E allows 4, so two lines of type 202 with 3
      // and 2 tickets add up to 5 and are refused.
      const lines = (link.add_on_id ? draft.addOns : draft.tickets).filter(
        ({ typeId }) => !target || typeId === String(target),
      );
      if (sum(lines, ({ quantity }) => quantity) > (link.max_quantity ?? Infinity))
        throw new Refusal(422, `This link sells at most ${link.max_quantity}`);
    },
  });
}
