// Paying for a booking: the platform's routes, and the travel provider's script with its framed form.
import { html } from "hono/html";
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { oneTimeTokens } from "../../auth/one-time.ts";
import { addOutsidePage, inlineScript, outsidePage } from "../../outside/frame.ts";
import { answerOf, bookingOf, paid, record, type BookingRow } from "./bookings.ts";
import { FLIGHTS } from "./flights.ts";
import { HOTELS } from "./hotels.ts";
import type { Outcome } from "./offers.ts";
import { installPaymentForm, installPaymentTheme } from "./payment-client.ts";

/**
 * Both scripts share a folder with the framed page: the form resolves the secret against its own
 * script's address, so form.js can't move without that page.
 */
export const travelSettings = {
  TRAVEL_PAYMENT_SCRIPT: "/_outside/travel-payment/form.js",
  TRAVEL_PAYMENT_THEME_SCRIPT: "/_outside/travel-payment/theme.js",
};

/**
 * Record asks for a text for each Outcome, so a new outcome doesn't compile until it is described
 * here.
 */
const OUTCOMES: Record<Outcome, string> = {
  slow: "Its price is held after a quarter of a minute.",
  refused: "Nothing is left at its price.",
  silent: "Its price is held, but the answer is lost.",
  dearer: "Its price has risen by the time of payment.",
  late: "Its confirmation comes three minutes after the payment.",
  retimed: "The airline confirms it with new times.",
};

export function addTravelPayment(api: Api, root: string): void {
  const { app, world } = api;
  // One secret is looked up twice, when the form is shown and again when it is sent, so the page
  // reads it with peek and leaves the ending to the booking's status.
  const sessions = oneTimeTokens<BookingRow>(world, "travel payments", 30);

  app.post(`${root}/:ref/payment`, (c) => {
    const booking = bookingOf(c);
    if (booking.status === "expired") throw new Refusal(409, "The price is no longer held", { code: "hold_expired" });
    if (booking.status !== "held") throw new Refusal(409, "This booking needs no payment now");
    // The rise happens once: the change that sets the new price also clears the outcome, so the
    // next attempt skips this branch. A price of 190 becomes Math.round(205.2) = 205, and 190 is
    // kept as priceBefore.
    if (booking.outcome === "dearer") {
      const { amount, currency } = booking.price;
      const price = { amount: Math.round(amount * 1.08), currency };
      record(world, booking, "price_changed", { price, priceBefore: amount, outcome: undefined });
    }
    const answer = answerOf(world, booking);
    // No secret is issued while the answer reports a changed price, so the payer can't reach the
    // form before the new price has been dealt with.
    if (answer.price_changed) return c.json({ data: answer });
    return c.json({
      data: {
        ...answer,
        payment: { sdk_secret: sessions.issue(booking) },
        payment_environment: "sandbox",
        payment_return_url: `${c.req.path}-return`,
      },
    });
  });

  // The payer's browser comes back here from the provider.
  app.get(`${root}/:ref/payment-return`, (c) => {
    // The payment answer builds this address by adding "-return" to its own path, so the endings
    // of the two routes must change together.
    const { eventId, type, id } = bookingOf(c);
    return c.redirect(`/event/${eventId}/travel/${type}/${id}`);
  });

  // A function in a template string turns into its source text, and the brackets and call around
  // it run it as soon as the browser loads the script.
  const script = (install: () => void) => [`(${install})()`, 200, { "Content-Type": "text/javascript" }] as const;
  app.get(travelSettings.TRAVEL_PAYMENT_SCRIPT, (c) => c.body(...script(installPaymentForm)));
  app.get(travelSettings.TRAVEL_PAYMENT_THEME_SCRIPT, (c) => c.body(...script(installPaymentTheme)));

  // Registered after the two scripts because this pattern matches their addresses too: put first,
  // it would take "form.js" for a secret and answer with a page.
  app.on(["GET", "POST"], "/_outside/travel-payment/:secret", (c) => {
    const booking = sessions.peek(c.req.param("secret"));
    // An unknown secret gives no booking and so ends here as well, as does a second sending of the
    // form once the status has moved on from held.
    if (booking?.status !== "held")
      return c.html(outsidePage("Payment", html`<p>This payment is over.</p>`, { isFramed: true }));
    if (c.req.method === "POST") {
      paid(world, booking);
      // The text must stay exactly what handlePayment compares with, or the payer is never sent on
      // to the return address.
      return c.html(inlineScript(`parent.postMessage("travel-paid", "*")`));
    }
    const { price } = booking;
    return c.html(
      outsidePage(
        "Card payment",
        html`<form method="post">
            <label>Card number <input name="card" value="4242 4242 4242 4242" /></label>
            <button>${c.req.query("text") || "Pay"} · ${price.amount} ${price.currency}</button>
          </form>
          ${inlineScript(`addEventListener("message", ({ data }) => {
            const colour = data?.variables?.colorPrimary;
            if (colour) document.querySelector("button").style.background = colour;
          })`)}`,
        { isFramed: true },
      ),
    );
  });

  addOutsidePage(
    api,
    { name: "travel", title: "Travel provider", about: "What comes of holding a hotel or a flight." },
    () =>
      [...HOTELS, ...FLIGHTS].map((offer) => {
        const name = "carrier" in offer ? offer.carrier : offer.name;
        const outcome = offer.outcome ? OUTCOMES[offer.outcome] : "It is held, paid and confirmed at once.";
        return html`<article><b>${name}</b><br />${outcome}</article>`;
      }),
  );
}
