/*
 * Joins promotions to the checkout and serves the routes through which managers list, create,
 * change, share and export them. Created and changed rows pass through changed, which merges what
 * was sent, and then check, which refuses bad values before the table is touched. The checkout
 * reads the same table, so an edit counts from the next cart on. Uses of a code aren't stored:
 * they are counted from the event's orders, by promotion and code together. Deleting only switches
 * a row off, which leaves those orders a promotion to point to.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { promoCodeSales } from "../analytics/performance/sales-sections.ts";
import { readAttributes, Refusal, refuseFields, toResource } from "../answers.ts";
import type { Api } from "../api.ts";
import { isOnPage } from "../events/event-rules.ts";
import { csvFile, sendFile } from "../files.ts";
import { joinCheckout, type ShopDraft, type Shopping } from "../outside/checkout.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor } from "../rights.ts";
import { sum } from "../rows.ts";
import { isLive, mainCurrencyOf, toMinor } from "../sales/figures.ts";
import { salesOf } from "../sales/ledger.ts";
import { ticketTypes } from "../tickets/inventory.ts";
import type { EventRow, World } from "../world.ts";
import { blankPromotion, isRunning, isSameCode, promotions, promotionsOf } from "./promotions.ts";
import type { DiscountRow, PromotionRow } from "./promotions.ts";

type Sent = Partial<PromotionRow> & { relationships?: { event?: { data?: { id?: string } } } };

/**
 * Both the promotion and the code must match. An order that used the same code under another
 * promotion isn't counted here.
 */
const ordersWith = (world: World, promotion: PromotionRow, code: string) =>
  salesOf(world, promotion.eventId).orders.filter(
    (order) => order.promotionId === promotion.id && isSameCode(code, order.promoCode),
  );

/**
 * A ticket that no longer passes isLive drops out of the count, and so gives its use of the code
 * back.
 */
const ticketsWith = (world: World, promotion: PromotionRow, code: string) =>
  ordersWith(world, promotion, code).flatMap(({ tickets }) => tickets.filter(isLive));

/**
 * `id` is the row being changed and is left out for a new one. Without it, a promotion would clash
 * with its own codes on each save.
 */
function check(world: World, row: Omit<PromotionRow, "id">, id?: string): void {
  const others = promotionsOf(world, row.eventId).filter((other) => other.id !== id);
  // Codes are compared in lower case, and only with enabled promotions of the same event, so a
  // deleted promotion's codes can be used again.
  const taken = new Set(others.flatMap(({ codes }) => codes.map((code) => code.toLowerCase())));
  const clash = row.codes.find((code) => taken.has(code.toLowerCase()));
  // Null means no limit. Zero, negative numbers and fractions are refused.
  const isCount = (value: number | null) => value === null || (Number.isInteger(value) && value > 0);
  // The ticket type must belong to the promotion's own event. A missing value turns into 0 and
  // fails, except for "none", which needs no value.
  const isSound = ({ ticketTypeID, discountType, discountValue, quantityLimit }: DiscountRow) =>
    ticketTypes(world).find(ticketTypeID)?.eventId === row.eventId &&
    isCount(quantityLimit) &&
    (discountType === "none" || Number(discountValue) > 0) &&
    (discountType !== "percentage" || Number(discountValue) <= 100);
  // Each entry is either a message or something falsy. The dates go together: both empty passes,
  // one alone doesn't, and as text they compare in order of time.
  refuseFields({
    name: !row.name && "Enter a description",
    codes: clash ? `Another promotion of this event already uses ${clash}` : !row.codes.length && "Add a code",
    endDate:
      (row.startDate || row.endDate) &&
      !(row.startDate && row.endDate && row.startDate < row.endDate) &&
      "Set a start, and an end after it",
    sharedQuantityLimit: !isCount(row.sharedQuantityLimit) && "Enter a whole number above 0",
    autoApplyMinQuantity: !isCount(row.autoApplyMinQuantity) && "Enter a whole number above 0",
    items: !(row.items.length && row.items.every(isSound)) && "Check the discounts and their ticket types",
  });
}

/** The row with what was sent; what wasn't stays. */
function changed(before: Omit<PromotionRow, "id">, sent: Sent): Omit<PromotionRow, "id"> {
  // An explicit null in `sent` clears a field, while an absent key keeps the old value. Only these
  // names are taken over, so a sent `eventId` or `enabled` has no effect here. Tokens of codes
  // that were removed go too; a code that only changes its case keeps its token.
  const { name, codes, startDate, endDate, sharedQuantityLimit, autoApplyMinQuantity, items } = { ...before, ...sent };
  return {
    ...before,
    name,
    codes,
    startDate,
    endDate,
    sharedQuantityLimit,
    autoApplyMinQuantity,
    items: items.map((item) => ({ ...item, id: item.id ?? randomUUID(), quantityLimit: item.quantityLimit ?? null })),
    promoCodeTokens: before.promoCodeTokens.filter(({ code }) => codes.some((kept) => isSameCode(kept, code))),
  };
}

/**
 * The discount on one ticket, in minor units like `price`. For a ticket at 2400, 10 per cent gives
 * 240, an amount of 5 gives 500 and a price of 15 gives 900.
 */
function discountOf({ discountType, discountValue, currencies }: DiscountRow, price: number, currency: string): number {
  if (discountType === "none") return 0;
  if (discountType === "percentage") return Math.round((price * Number(discountValue)) / 100);
  // A value set for the cart's currency comes before the general one. If it is null or there is no
  // such entry, the general one counts.
  const own = currencies.find((each) => each.currency === currency);
  const amount = toMinor(Number(own?.discountValue ?? discountValue), currency);
  // Neither kind can leave its bounds: a fixed price above the ticket's own gives 0, not a
  // surcharge, and an amount takes off no more than the ticket costs.
  return discountType === "price" ? Math.max(0, price - amount) : Math.min(price, amount);
}

function addPromotionsToCheckout(world: World): void {
  // `ticketTypeID` may be a number or a string, so it is turned into text before it is compared.
  const itemOf = ({ items }: PromotionRow, typeId: string) => items.find((item) => `${item.ticketTypeID}` === typeId);
  const coveredBy = (row: PromotionRow, draft: ShopDraft) => draft.tickets.filter(({ typeId }) => itemOf(row, typeId));
  const countOf = (lines: { quantity: number }[]) => sum(lines, ({ quantity }) => quantity);

  // Returns the code as the promotion spells it, so "radio5" is recorded as "RADIO5". The result
  // is undefined if nothing was typed or nothing matches.
  function typedAt({ event, params }: Shopping) {
    for (const promotion of promotionsOf(world, event.id)) {
      const code = promotion.codes.find((each) => isSameCode(each, params.promo?.trim()));
      if (code) return { promotion, code };
    }
  }
  // Limits hold for each code by itself, not for the promotion as a whole. With a shared limit of
  // 2 and one ticket used, a cart with two covered tickets makes 3 and doesn't fit.
  function fitsLimits(promotion: PromotionRow, code: string, draft: ShopDraft): boolean {
    // Tickets bought in the same order but outside the promotion don't use up its limit.
    const used = ticketsWith(world, promotion, code).filter(({ typeId }) => itemOf(promotion, typeId));
    const lines = coveredBy(promotion, draft);
    // A shared limit replaces those of the single ticket types, which then aren't looked at.
    if (promotion.sharedQuantityLimit) return used.length + countOf(lines) <= promotion.sharedQuantityLimit;
    return lines.every(
      ({ typeId, quantity }) =>
        used.filter((ticket) => ticket.typeId === typeId).length + quantity <=
        (itemOf(promotion, typeId)!.quantityLimit ?? Infinity),
    );
  }
  // Works out discounts without writing them, so that promotions can be compared before one is
  // applied.
  const discountsOf = (promotion: PromotionRow, draft: ShopDraft, event: EventRow) =>
    coveredBy(promotion, draft).map((line) => ({
      line,
      discount: discountOf(itemOf(promotion, line.typeId)!, line.price, draft.currency ?? mainCurrencyOf(event)),
    }));
  const savedBy = (...promoted: Parameters<typeof discountsOf>) =>
    sum(discountsOf(...promoted), ({ line, discount }) => line.quantity * discount);
  // Changes the draft in place. The code is recorded even when the discount is 0, which is how
  // orders of a "none" promotion can still be counted.
  function apply(promotion: PromotionRow, code: string, draft: ShopDraft, event: EventRow): void {
    Object.assign(draft, { promoCode: code, promotionId: promotion.id });
    for (const { line, discount } of discountsOf(promotion, draft, event)) line.discount = discount;
  }

  joinCheckout(world, {
    // A code for all types shows hidden ones, but not what another page sells.
    unlocks(type, shopping) {
      const { promotion } = typedAt(shopping) ?? {};
      // A promotion outside its schedule unlocks nothing. Limits aren't checked until the cart is
      // prepared.
      const isCovered = !!promotion && isRunning(promotion, shopping.event, world) && !!itemOf(promotion, type.id);
      return isCovered && isOnPage(world, type, shopping.viewId);
    },
    // A typed code takes precedence over automatic discounts, even if one would save more. When it
    // can't be used the buyer gets a refusal, not another promotion.
    prepare(draft, shopping) {
      const { event, params } = shopping;
      const typed = typedAt(shopping);
      if (typed) {
        const { promotion, code } = typed;
        if (!isRunning(promotion, event, world)) throw new Refusal(422, "This promo code doesn't work at the moment");
        // Must come before the limits: with no covered tickets there is nothing to count, and a
        // code without a shared limit would pass.
        if (!coveredBy(promotion, draft).length) throw new Refusal(422, "This promo code isn't for these tickets");
        if (!fitsLimits(promotion, code, draft)) throw new Refusal(422, "This promo code has too few uses left");
        return apply(promotion, code, draft, event);
      }
      // Text that matches no code leaves the draft as it is, and no automatic discount steps in.
      if (params.promo?.trim()) return;
      // Only covered tickets count towards the minimum, and a row without a minimum needs
      // Infinity, so it never applies by itself. Uses are counted against the row's first code,
      // the one that gets recorded. Sorting is by the whole cart's saving; on a tie the earlier
      // row stays first.
      const [best] = promotionsOf(world, event.id)
        .filter(
          (row) =>
            countOf(coveredBy(row, draft)) >= (row.autoApplyMinQuantity ?? Infinity) &&
            isRunning(row, event, world) &&
            fitsLimits(row, row.codes[0]!, draft),
        )
        .toSorted((a, b) => savedBy(b, draft, event) - savedBy(a, draft, event));
      if (best) apply(best, best.codes[0]!, draft, event);
    },
  });
}

export function addPromotionRoutes({ app, world }: Api): void {
  addPromotionsToCheckout(world);

  // Finds an enabled promotion and checks the right to manage its event. With an event in the
  // path, the right is checked for that event, so the row must belong to it too; otherwise the
  // right to one event would open another's promotions.
  function named(c: Context): PromotionRow {
    const row = promotions(world).find(c.req.param("id"));
    const eventId = c.req.param("eventId") ?? row?.eventId;
    if (eventId) eventFor(c, "event.manage", eventId);
    if (!row?.enabled || row.eventId !== eventId) throw new Refusal(404, "This promotion doesn't exist any more");
    return row;
  }

  app.get("/api/events/:eventId/relationships/promotions", (c) => {
    const rows = promotionsOf(world, eventFor(c, "event.manage").id);
    return c.json({ data: rows.toReversed().map((row) => toResource("promotion", row)) });
  });

  app.post("/api/promotions", async (c) => {
    const sent = await readAttributes<Sent>(c);
    const event = eventFor(c, "event.manage", sent.relationships?.event?.data?.id ?? "");
    // The row is created only after check has let it pass, so a refused one leaves nothing in the
    // table.
    const row = oncePerRequestKey(c, world, () => {
      const values = changed(blankPromotion(event.id), sent);
      check(world, values);
      return promotions(world).create(values);
    });
    return c.json({ data: toResource("promotion", row) }, 201);
  });

  app.patch("/api/promotions/:id", async (c) => {
    const sent = await readAttributes<Sent>(c);
    const row = oncePerRequestKey(c, world, () => {
      const before = named(c);
      // Deleting ignores all other fields and skips check. It can't be undone by this route,
      // because named no longer finds the row.
      if (sent.enabled === false) return Object.assign(before, { enabled: false });
      const values = changed(before, sent);
      check(world, values, before.id);
      // The stored row is altered only now, so a refused change leaves it as it was.
      return Object.assign(before, values);
    });
    return c.json({ data: toResource("promotion", row) });
  });

  app.get("/api/event/:eventId/promotion/:id/generate-promotion-token/:code", (c) => {
    const row = named(c);
    const code = row.codes.find((each) => isSameCode(each, c.req.param("code")));
    if (!code) throw new Refusal(404, "This promotion has no such code");
    const token = randomUUID();
    // Each code has one token at a time. Dropping the earlier one is what ends its link.
    row.promoCodeTokens = [...row.promoCodeTokens.filter((each) => !isSameCode(code, each.code)), { code, token }];
    return c.json({ token });
  });

  app.get("/api/event/:eventId/promotions/:id/export", (c) => {
    const row = named(c);
    // Counts live tickets of all types in these orders, covered or not, so the number can be
    // higher than the uses held against the limit.
    const uses = row.codes.map((code) => [code, ticketsWith(world, row, code).length]);
    return sendFile(c, csvFile(`promotion_${row.id}.csv`, [["Code", "Uses"], ...uses]));
  });

  app.get("/api/get-promo-codes-breakdown", (c) => {
    const isAsked = ({ token }: { token: string }) => token === c.req.query("token");
    // The token alone picks the promotion and the code; no event right is asked for. Disabling a
    // promotion ends its links as well.
    const [row] = promotions(world).all(({ enabled, promoCodeTokens }) => enabled && promoCodeTokens.some(isAsked));
    const event = world.events.find(row?.eventId);
    if (!row || !event) throw new Refusal(404, "This link is not valid");
    const { code } = row.promoCodeTokens.find(isAsked)!;
    const currency = mainCurrencyOf(event);
    const sales = promoCodeSales({ world, event, orders: ordersWith(world, row, code), currency, money: "net" });
    // Without sales the answer still has one row of zeros, which tells the reader the code and
    // currency.
    return c.json({
      data: sales.length ? sales : [{ code, currency, orders: 0, quantity: 0, discount: 0, revenue: 0 }],
    });
  });
}
