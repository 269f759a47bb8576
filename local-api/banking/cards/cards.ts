/*
 * Issues cards, one at a time or in bulk, and lets a brand list, activate, change and close them.
 * New cards pass through issue, which checks the holder and the controls before a row is made. The
 * full number doesn't appear in the API's answers: the API gives out a token, and a framed page
 * outside it exchanges that token for the number. The page reads the token from its own address
 * and posts it to a second route, which spends it and shows the card.
 */
import type { Context } from "hono";
import { html } from "hono/html";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { oneTimeTokens } from "../../auth/one-time.ts";
import { inlineScript, readForm } from "../../outside/frame.ts";
import { toDecimal } from "../../sales/figures.ts";
import { toIso } from "../../times.ts";
import { BANK, bankFor } from "../account.ts";
import { bankEventOf } from "../bank-events.ts";
import { parseAmount } from "../money.ts";
import { requireSca } from "../security.ts";
import { bankPage, bankRefusal, oncePerRequestId, refuseInvalid } from "../wire.ts";
import { cards, isOpen, numberOf, toCardAnswer, type CardRow, type Controls } from "./card-record.ts";
import { cardholders, nameOf } from "./cardholders.ts";
import { remainingOf } from "./spending.ts";

export const CARD_FRAME_PATH = "/_outside/bank/cards";

type Sent = Partial<CardRow> & { request_id?: string; activate_on_issue?: boolean; event_id?: string | null };

/**
 * parseAmount has to give a truthy result for each limit, so zero is refused along with text it
 * can't read. Missing controls leave the list of limits empty and are refused as well, which is
 * why the final assertion holds.
 */
function checked(controls: Controls | undefined): Controls {
  const { currency, limits = [], cash_withdrawal_limits: cash = [] } = controls?.transaction_limits ?? {};
  const areGood = limits.length > 0 && [...limits, ...cash].every(({ amount }) => parseAmount(amount, currency));
  refuseInvalid({ authorization_controls: !areGood && "Set at least one spending limit, each above zero" });
  return controls!;
}

export function addCards({ app, world }: Api): void {
  const path = `${BANK}/cards`;
  const numberTokens = oneTimeTokens<string>(world, "card-numbers", 1);
  const answer = (c: Context, card: CardRow) => c.json({ card: toCardAnswer(card) });
  // An empty or missing event id gives empty metadata, which means no link.
  const linkTo = (brandId: string, eventId?: string | null) =>
    eventId ? { ks_event_id: bankEventOf(world, brandId, eventId).id } : {};

  function cardFor(c: Context, intent?: "manage"): CardRow {
    const { brand } = bankFor(c, intent);
    const card = cards(world).find(c.req.param("id"));
    if (card?.brandId !== brand.id) throw bankRefusal(404, "CARD_NOT_FOUND", "There is no such card");
    return card;
  }

  function issue(brandId: string, sent: Sent): CardRow {
    const holder = cardholders(world).find(sent.cardholder_id);
    if (holder?.brandId !== brandId) throw bankRefusal(404, "CARDHOLDER_NOT_FOUND", "There is no such cardholder");
    if (holder.status !== "READY") throw bankRefusal(409, "CARDHOLDER_NOT_READY", "This cardholder isn't ready yet");
    const isPhysical = sent.form_factor === "PHYSICAL";
    // A personalized card can't go to a DELEGATE holder, and a physical card must be personalized.
    // A delegate can therefore only have a virtual card that isn't personalized.
    refuseInvalid({
      created_by: !sent.created_by && "Say who asks for the card",
      is_personalized: (sent.is_personalized ? holder.type === "DELEGATE" : isPhysical) && "Not for this card",
    });
    // The controls and the event are checked while this argument is being built, before create is
    // called, so a refusal leaves no card behind. A physical card starts as PENDING unless
    // activate_on_issue is set; a virtual one is active at once.
    return cards(world).create({
      brandId,
      cardholder_id: holder.id,
      card_status: isPhysical && !sent.activate_on_issue ? "PENDING" : "ACTIVE",
      nick_name: sent.nick_name,
      note: sent.note,
      purpose: sent.purpose,
      form_factor: isPhysical ? "PHYSICAL" : "VIRTUAL",
      brand: sent.brand ?? "VISA",
      is_personalized: !!sent.is_personalized,
      created_by: sent.created_by!,
      authorization_controls: checked(sent.authorization_controls),
      metadata: linkTo(brandId, sent.event_id),
      created_at: toIso(world.now()),
    });
  }

  app.get(path, (c) => {
    const { brand } = bankFor(c);
    requireSca(c, brand.id);
    const status = c.req.query("status");
    const found = cards(world)
      .all((card) => card.brandId === brand.id && (!status || card.card_status === status))
      .toSorted((a, b) => b.created_at.localeCompare(a.created_at));
    return c.json(bankPage(c, found, toCardAnswer, "pageFromZero"));
  });

  app.post(path, async (c) => {
    const { brand } = bankFor(c, "manage");
    requireSca(c, brand.id);
    const sent = await readAttributes<Sent>(c);
    const card = oncePerRequestId(c, sent, () => issue(brand.id, sent));
    return answer(c, card);
  });

  app.post(`${path}/bulk`, async (c) => {
    const { brand } = bankFor(c, "manage");
    requireSca(c, brand.id);
    const { cards: entries = [] } = await readAttributes<{ cards?: Sent[] }>(c);
    refuseInvalid({ cards: (!entries.length || entries.length > 50) && "Issue 1 to 50 cards at once" });
    // Each entry succeeds or fails by itself and reports under its index, so one refusal doesn't
    // stop the others.
    const items = entries.map((sent, index) => {
      const holder = cardholders(world).find(sent.cardholder_id);
      const error = holder?.brandId === brand.id ? holder.mishap : undefined;
      // The mishap strikes once: it is cleared before anything else happens, and a second try for
      // the same holder goes through.
      if (error) delete holder!.mishap;
      // Here no card is made. With CARD_ISSUE_UNCONFIRMED the code goes on and does make one, but
      // still answers with the error, so the caller can't tell from the answer that the card
      // exists.
      if (error === "CARD_ISSUE_FAILED") return { index, error };
      try {
        // Keyed by the entry's own request, not by the whole batch, so an unconfirmed entry can be
        // sent again without making a second card.
        const card = oncePerRequestId(c, sent, () => issue(brand.id, sent));
        return error ? { index, error } : { index, card: toCardAnswer(card) };
      } catch (refusal) {
        // Only refusals become an item's error; anything else ends the whole request.
        if (refusal instanceof Refusal) return { index, error: refusal.more.code };
        throw refusal;
      }
    });
    return c.json({ items });
  });

  app.get(`${path}/:id`, (c) => {
    const card = cardFor(c);
    requireSca(c, card.brandId);
    return answer(c, card);
  });

  app.get(`${path}/:id/limits`, (c) => {
    const card = cardFor(c);
    const { currency, limits } = card.authorization_controls.transaction_limits;
    // Each limit is answered with what is left of it: a monthly 6000.00 with 1250.00 spent this
    // month has 4750.00 remaining.
    const left = limits.map((each) => ({ ...each, remaining: toDecimal(remainingOf(world, card, each), currency) }));
    return c.json({ currency, limits: left });
  });

  app.post(`${path}/:id/activate`, (c) => {
    const card = cardFor(c, "manage");
    if (card.card_status !== "PENDING") throw bankRefusal(409, "CARD_NOT_PENDING", "This card isn't waiting for that");
    return answer(c, cards(world).change(card.id, { card_status: "ACTIVE" }));
  });

  app.post(`${path}/:id/update`, async (c) => {
    const card = cardFor(c, "manage");
    requireSca(c, card.brandId);
    const sent = await readAttributes<Sent>(c);
    const status = sent.card_status ?? card.card_status;
    if (!isOpen(card)) throw bankRefusal(409, "CARD_CLOSED", "This card can't be changed any more");
    // A pending card can only stay as it is or be closed. It becomes active through the activate
    // route, and no card can go back to PENDING.
    const next = card.card_status === "PENDING" ? ["PENDING", "CLOSED"] : ["ACTIVE", "INACTIVE", "CLOSED"];
    refuseInvalid({ card_status: !next.includes(status) && "This card can't be given that status" });
    // What isn't sent keeps its value, but controls that are sent replace the old ones whole. For
    // the event, presence decides: null removes the link, while leaving event_id out keeps it.
    const changed = cards(world).change(card.id, {
      card_status: status,
      nick_name: sent.nick_name ?? card.nick_name,
      authorization_controls: checked(sent.authorization_controls ?? card.authorization_controls),
      metadata: "event_id" in sent ? linkTo(card.brandId, sent.event_id) : card.metadata,
    });
    return answer(c, changed);
  });

  app.post(`${path}/:id/pan-token`, (c) => {
    const card = cardFor(c, "manage");
    requireSca(c, card.brandId);
    // The token stands for this one card; the number route compares it with the id in its path.
    return c.json({ token: numberTokens.issue(card.id) });
  });

  // The token comes in the address's fragment, which no server sees or logs.
  const sendToken = `const form = document.forms[0];
    form.token.value = JSON.parse(decodeURIComponent(location.hash.slice(1))).token;
    form.submit();`;
  const framed = (body: unknown) =>
    html`<!doctype html>
      <html lang="en">
        <title>Card number</title>
        <body style="margin: 16px; font: 14px/24px system-ui">
          ${body}
        </body>
      </html>`;
  // The form's relative action leads from this card's "details" address to its "number" address,
  // so the two routes must stay side by side.
  app.get(`${CARD_FRAME_PATH}/:id/details`, (c) =>
    c.html(
      framed(
        html`<form method="post" action="number"><input type="hidden" name="token" /></form>
          ${inlineScript(sendToken)}`,
      ),
    ),
  );
  app.post(`${CARD_FRAME_PATH}/:id/number`, async (c) => {
    // The token is spent before the card is compared with the path, so a token used under the
    // wrong id has to be asked for again. An unknown token finds no card and ends in the same 401.
    const card = cards(world).find(numberTokens.spend((await readForm(c)).token));
    if (card?.id !== c.req.param("id")) return c.html(framed("Hide the number, then show it again."), 401);
    // The name stays blank for a card that isn't personalized and for one whose holder has been
    // removed.
    const holder = card.is_personalized && cardholders(world).find(card.cardholder_id);
    // December, four years after the card was made: a card from 2025 shows 12/29.
    const expiry = `12/${(Number(card.created_at.slice(0, 4)) + 4) % 100}`;
    // The security code is the last three digits of the number, so card_1, ending in 4382, shows
    // 382.
    return c.html(
      framed(
        html`<code style="font-size: 20px">${numberOf(card)}</code><br />Expires ${expiry} · Security code
          ${numberOf(card).slice(-3)}<br />${holder ? nameOf(holder) : ""}`,
      ),
    );
  });
}
