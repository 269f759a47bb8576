/*
 * Gives buyers a percentage off when they enter one of the event's codes at the checkout. The hook
 * finds the code's row, notes it on the draft and sets each ticket line's discount.
 */
import type { Api } from "../api.ts";
import { joinCheckout } from "../outside/checkout.ts";
import { table } from "../table.ts";

export interface PromoCodeRow {
  id: string;
  eventId: string;
  code: string;
  percent: number;
}

/** The codes that seeded orders have used. */
export const SEEDED_CODES: PromoCodeRow[] = [
  { id: "601", eventId: "101", code: "WINTER10", percent: 10 },
  { id: "602", eventId: "101", code: "MEMBERS", percent: 25 },
  { id: "603", eventId: "105", code: "COMEBACK", percent: 15 },
  { id: "604", eventId: "108", code: "LOCALS", percent: 20 },
];

export const promoCodes = table(() => structuredClone(SEEDED_CODES));

/**
 * Rounded to whole minor units: 15 percent of 1250 is 187.5, so 188.
 */
export const discountOf = ({ percent }: PromoCodeRow, price: number): number => Math.round((price * percent) / 100);

export function addPromoCodesToCheckout({ world }: Api): void {
  joinCheckout(world, {
    prepare(draft, { event, params }) {
      // " winter10 " becomes "WINTER10"; rows must hold upper-case codes to match.
      const typed = params.promo?.trim().toUpperCase();
      const [promo] = promoCodes(world).all(({ eventId, code }) => eventId === event.id && code === typed);
      if (!promo) return;
      Object.assign(draft, { promoCode: promo.code, promotionId: promo.id });
      for (const line of draft.tickets) line.discount = discountOf(promo, line.price);
    },
  });
}
