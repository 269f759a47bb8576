/*
 * Draws the shop's order form from a list of offers and prices each one with its booking fee. The
 * caller in shop.ts decides what is offered and how many; here that only becomes fields, links or
 * "Sold out". Field names come from fieldOf, which the purchase uses again to read the quantities.
 */
import { html } from "hono/html";
import { feeOf, mainCurrencyOf, toMoneyText } from "../sales/figures.ts";
import type { EventRow } from "../world.ts";
import type { Params } from "./checkout.ts";

/** A ticket type or an add-on, as a buyer sees it. */
export interface Offer {
  kind: "tickets" | "addOns";
  typeId: string;
  /**
   * Travels with the offer into the order's line; the form doesn't show it.
   */
  holdId?: string;
  name: string;
  /**
   * Without the booking fee, which priceFor works out.
   */
  price: number;
  /** How many one order may take. */
  most: number;
  /** The other website that sells it. */
  soldAt?: string | null;
}

/**
 * Drawing and reading must agree on this name, for example tickets-202 or addOns-402.
 */
export const fieldOf = ({ kind, typeId }: Offer): string => `${kind}-${typeId}`;

function priceFor(event: EventRow, price: number): string {
  const money = (amount: number) => toMoneyText(amount, mainCurrencyOf(event));
  const fee = feeOf(event, price);
  // Comes before the fee, so a free ticket reads "Free" whatever feeOf gives. Otherwise, a price
  // of 1000 with a fee of 100 shows as 1000 + 100 under forward_checkout, and as 1100 with the fee
  // included under other types.
  if (!price) return "Free";
  if (!fee) return money(price);
  return event.bookingFeeType === "forward_checkout"
    ? `${money(price)} + ${money(fee)} fee`
    : `${money(price + fee)}, fee included`;
}

export function shopForm(event: EventRow, offers: Offer[], typed: Params, more: unknown[]) {
  // The link is tried first, because an offer sold elsewhere has a most of 0 and would read "Sold
  // out".
  const row = (offer: Offer) =>
    html`<label class="row">
      <span>${offer.name}<br /><small>${priceFor(event, offer.price)}</small></span>
      ${
        offer.soldAt
          ? html`<a href="${offer.soldAt}" style="flex: none">Get tickets</a>`
          : offer.most
            ? html`<input
                type="number"
                name="${fieldOf(offer)}"
                min="0"
                max="${offer.most}"
                placeholder="0"
                value="${typed[fieldOf(offer)]}"
              />`
            : html`<small style="flex: none">Sold out</small>`
      }
    </label>`;
  const section = (title: string, kind: Offer["kind"]) => {
    const own = offers.filter((offer) => offer.kind === kind);
    return (
      own.length > 0 &&
      html`<h2>${title}</h2>
        ${own.map(row)}`
    );
  };
  // Has no action, so it posts to the address it was opened at and keeps the query, such as ref or
  // an invitation. The typed values fill the form again after a refusal.
  return html`<form method="post">
    ${section("Tickets", "tickets")} ${section("Add-ons", "addOns")} ${more}
    <div class="row">
      <label>First name <input name="firstName" required value="${typed.firstName ?? "Robin"}" /></label>
      <label>Last name <input name="lastName" required value="${typed.lastName ?? "Ashby"}" /></label>
    </div>
    <label>Email <input name="email" type="email" required value="${typed.email ?? "robin@post.example"}" /></label>
    <label>Phone <input name="phone" type="tel" value="${typed.phone}" /></label>
    <label>Promo code <input name="promo" value="${typed.promo}" /></label>
    <label><input type="checkbox" name="optIn" ${typed.optIn && "checked"} /> The organiser may send me news</label>
    <button>Buy</button>
  </form>`;
}
