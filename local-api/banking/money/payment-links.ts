/*
 * Lets a brand create, list, switch and send links for payment, and serves the outside page where
 * a payer uses one. A payment is a deposit in the ledger whose sourceId names the link; the link
 * itself stores no payments. Its status is worked out from those deposits, the expiry and the off
 * switch each time it is needed. The payer's page, the list's filter and the sending of messages
 * all go by that status.
 */
import type { Context } from "hono";
import { html } from "hono/html";
import { isValidEmail } from "../../../src/kit/values/email-address.ts";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { outsidePage, readForm } from "../../outside/frame.ts";
import { sendMessage } from "../../outside/messages.ts";
import { isCurrency, toMoneyText } from "../../sales/figures.ts";
import { table } from "../../table.ts";
import { toIso } from "../../times.ts";
import type { World } from "../../world.ts";
import { BANK, bankAccounts, bankFor, SEEDED } from "../account.ts";
import { bankEventOf } from "../bank-events.ts";
import { deskInput, deskSelect } from "../desk.ts";
import { movementsOf, post } from "../ledger.ts";
import { readMoney, toMoney, totalsByCurrency, type Money } from "../money.ts";
import { bankPage, bankRefusal, oncePerRequestId, refuseInvalid } from "../wire.ts";

const PAYER_PAGE = "/_outside/payment-link";

/**
 * A new link has either a fixed amount or a list of currencies, not both. The status isn't a field
 * here, because statusOf derives it.
 */
interface LinkRow {
  id: string;
  brandId: string;
  title: string;
  description?: string;
  /** Without one, the payer chooses it, in one of the currencies. */
  amount?: Money;
  currencies?: string[];
  /**
   * Without this, the first payment ends the link.
   */
  isReusable?: boolean;
  isOff?: boolean;
  expiresAt?: number;
  eventId?: string;
}

/**
 * The examples cover different states: link 2 expired 20 days before the world's start, and link 3
 * is switched off. Link 1 lets the payer choose the sum.
 */
const paymentLinks = table<LinkRow>(({ startedAt }) => {
  const { brandId } = SEEDED;
  const expiresAt = startedAt.getTime() - 20 * DAY;
  return [
    { id: "1", brandId, title: "Hall hire", currencies: ["GBP", "EUR"], isReusable: true },
    { id: "2", brandId, title: "Programme advert", amount: { amount: 15_000, currency: "GBP" }, expiresAt },
    {
      id: "3",
      brandId,
      title: "Tour poster",
      amount: { amount: 1200, currency: "GBP" },
      isReusable: true,
      isOff: true,
    },
    { id: "4", brandId, title: "Balcony table deposit", amount: { amount: 20_000, currency: "GBP" } },
  ];
});

/**
 * Finds payments by the sourceId that the payer's page writes, so the two must keep the same form.
 */
const paymentsOf = (world: World, { id, brandId }: LinkRow) =>
  movementsOf(world, brandId).filter(({ sourceId }) => sourceId === `link_${id}`);

/**
 * The order decides when several hold: a paid link stays "paid" after its expiry, and an expired
 * one is "expired" even if it was switched off. A reusable link doesn't become "paid", however
 * many payments it has.
 */
function statusOf(world: World, link: LinkRow) {
  if (!link.isReusable && paymentsOf(world, link).length) return "paid";
  // The link ends at the very moment of expiry, not just after it.
  if (link.expiresAt && link.expiresAt <= world.now().getTime()) return "expired";
  return link.isOff ? "inactive" : "active";
}

/** Nobody pays a deposit for an event that is called off. */
export function turnOffLinksOf(world: World, eventId: string): void {
  // Sets the flag on the table's own rows. Links that are paid or expired keep that status, as it
  // is checked before the flag.
  for (const link of paymentLinks(world).all((each) => each.eventId === eventId)) link.isOff = true;
}

/**
 * The count and the totals come from the ledger at the time of asking, with one total per
 * currency.
 */
function toAnswer(world: World, link: LinkRow) {
  const [paid, status] = [paymentsOf(world, link), statusOf(world, link)];
  return {
    id: link.id,
    title: link.title,
    url: `${world.origin}${PAYER_PAGE}/${link.id}`,
    amount: link.amount ? toMoney(link.amount) : null,
    supported_currencies: link.currencies ?? [],
    reusable: !!link.isReusable,
    expires_at: link.expiresAt ? toIso(link.expiresAt) : null,
    status,
    can_send: status === "active",
    paid_count: paid.length,
    collected: totalsByCurrency(paid).map(toMoney),
  };
}

/**
 * Each field is optional because this is what a client sends; the handler checks it before a row
 * is made.
 */
interface NewLink {
  request_id?: string;
  title?: string;
  description?: string;
  amount?: string;
  currency?: string;
  supported_currencies?: string[];
  reusable?: boolean;
  expires_at?: string;
  event_id?: string;
}

function addPayerPage({ app, world }: Api): void {
  const closed = html`<p class="card bad">This link isn't taking payments.</p>`;
  // A link with a fixed amount asks just for the name and puts the sum on the button. Otherwise
  // the payer fills in the amount and picks one of the link's currencies.
  const formOf = ({ amount, currencies = [] }: LinkRow) =>
    html`<form method="post">
      ${deskInput("Your name", "payer")}
      ${
        !amount && [
          deskInput("Amount", "amount"),
          deskSelect(
            "Currency",
            "currency",
            currencies.map((code) => [code, code]),
          ),
        ]
      }
      <button>Pay${amount && ` ${toMoneyText(amount.amount, amount.currency)}`}</button>
    </form>`;

  // Both methods share one handler, so a refused payment can show the same page with its form
  // again.
  app.on(["GET", "POST"], `${PAYER_PAGE}/:id`, async (c) => {
    const link = paymentLinks(world).find(c.req.param("id"));
    if (!link) return c.html(outsidePage("Payment", closed), 404);
    const about = html`<p>Pay ${bankAccounts(world).find(link.brandId)?.businessName}</p>
      <p>${link.description}</p>`;
    const page = (...body: unknown[]) => outsidePage(link.title, [about, ...body]);
    // False for a GET, which is how the lines below tell showing the page from paying.
    const sent = c.req.method === "POST" && (await readForm(c));
    // Nothing is awaited between this check and the posting, so two payments sent together can't
    // both use up a single-use link. The form has to be read before it for that reason. A late
    // payment gets a 409, while just looking gets a 200.
    if (statusOf(world, link) !== "active") return c.html(page(closed), sent ? 409 : 200);
    if (!sent) return c.html(page(formOf(link)));
    try {
      const money =
        link.amount ??
        readMoney(
          sent.amount,
          link.currencies?.find((code) => code === sent.currency),
        );
      // Gives "Hall hire: Ada", or just the title when no name was sent.
      const description = [link.title, sent.payer].filter(Boolean).join(": ");
      // Posting is all it takes to mark the link as paid, since statusOf finds this deposit by its
      // sourceId.
      post(world, link.brandId, {
        ...money,
        type: "deposit",
        description,
        sourceId: `link_${link.id}`,
        eventId: link.eventId,
      });
      return c.html(
        page(html`<p class="card good" role="status">You have paid ${toMoneyText(money.amount, money.currency)}.</p>`),
      );
    } catch (refusal) {
      // A refusal, such as one over the sum, is shown above the form so the payer can try again.
      // Other errors are passed on.
      if (!(refusal instanceof Refusal)) throw refusal;
      return c.html(page(html`<p class="card bad" role="alert">${refusal.message}</p>`, formOf(link)), refusal.status);
    }
  });
}

export function addPaymentLinks(api: Api): void {
  const { app, world } = api;
  const path = `${BANK}/payment-links`;
  addPayerPage(api);
  // For handlers that act on one link: it asks for the right to manage and treats another brand's
  // link as missing.
  function linkFor(c: Context): LinkRow {
    const { brand } = bankFor(c, "manage");
    const link = paymentLinks(world).find(c.req.param("id"));
    if (link?.brandId !== brand.id) throw bankRefusal(404, "LINK_NOT_FOUND", "There is no such link");
    return link;
  }

  app.get(path, (c) => {
    const { brand } = bankFor(c);
    // Filters by the derived status, so "paid" or "expired" works here without being stored.
    const status = c.req.query("status");
    const found = paymentLinks(world).all(
      (link) => link.brandId === brand.id && (!status || statusOf(world, link) === status),
    );
    return c.json(bankPage(c, found.toReversed(), (link) => toAnswer(world, link)));
  });

  app.post(path, async (c) => {
    const { brand } = bankFor(c, "manage");
    const sent = await readAttributes<NewLink>(c);
    const link = oncePerRequestId(c, sent, () => {
      const { title = "", supported_currencies: currencies } = sent;
      const expiresAt = sent.expires_at ? Date.parse(sent.expires_at) : undefined;
      // An unreadable date becomes NaN, which isn't greater than now, so the negated comparison
      // refuses it too. Leaving out the expiry or the currencies is allowed.
      refuseInvalid({
        title: !title.trim() && "Enter what the payment is for",
        supported_currencies:
          currencies &&
          !(currencies.length && currencies.length <= 10 && currencies.every(isCurrency)) &&
          "Choose 1 to 10 currencies",
        expires_at:
          expiresAt !== undefined && !(expiresAt > world.now().getTime()) && "Choose a day that is still to come",
      });
      // Sending currencies makes the payer choose the sum, and any amount sent along is ignored.
      // Without them, the amount is read from the request.
      return paymentLinks(world).create({
        brandId: brand.id,
        title,
        description: sent.description,
        amount: currencies ? undefined : readMoney(sent.amount, sent.currency),
        currencies,
        isReusable: sent.reusable === true,
        expiresAt,
        eventId: sent.event_id && bankEventOf(world, brand.id, sent.event_id).id,
      });
    });
    return c.json({ item: toAnswer(world, link) }, 201);
  });

  for (const step of ["activate", "deactivate"])
    app.post(`${path}/:id/${step}`, (c) => {
      const link = linkFor(c);
      // Switching would change nothing visible here, as paid and expired come before the switch in
      // statusOf.
      if (["paid", "expired"].includes(statusOf(world, link)))
        throw bankRefusal(409, "LINK_ENDED", "This link has ended");
      return c.json({ item: toAnswer(world, paymentLinks(world).change(link.id, { isOff: step === "deactivate" })) });
    });

  app.post(`${path}/:id/send`, async (c) => {
    const link = linkFor(c);
    const sent = await readAttributes<{ request_id?: string; email?: string }>(c);
    // The checks sit inside the callback with the sending, so a repeated request doesn't send a
    // second message.
    oncePerRequestId(c, sent, () => {
      const { email = "" } = sent;
      refuseInvalid({ email: !isValidEmail(email) && "Enter a valid email address" });
      if (statusOf(world, link) !== "active")
        throw bankRefusal(409, "LINK_NOT_ACTIVE", "This link isn't taking payments");
      return sendMessage(world, {
        to: email,
        subject: `${bankFor(c).brand.displayName} asks you to pay: ${link.title}`,
        text: link.description,
        link: { label: "Pay now", path: `${PAYER_PAGE}/${link.id}` },
      });
    });
    // The answer is the link as it now stands, not the message.
    return c.json({ item: toAnswer(world, link) });
  });
}
