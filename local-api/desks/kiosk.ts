// Guests who check themselves in and print their own badge.
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { oneTimeTokens } from "../auth/one-time.ts";
import { CODE_MINUTES, sendCode, spendCode } from "../outside/messages.ts";
import { onceFor } from "../request-keys.ts";
import { salesOf } from "../sales/ledger.ts";
import { table } from "../table.ts";
import { addDeskRoute, type Desk } from "./desks.ts";
import { checkIn, print, showCard, ticketFor } from "./registration.ts";
import { setupOf } from "./badge-setup.ts";

const KINDS = ["kiosk"];
/**
 * For one address at one event: the counts 0, 1 and 2 let a code through, and the fourth request
 * finds 3 and gets a 429.
 */
const MOST_CODES = 3;

const refuse = (code: string, status: 403 | 409 | 422 | 429 = 422) =>
  new Refusal(status, "This can't be done", { code });

/** How often an address was sent a code, by event. */
const sentCodes = table<{ id: string; count: number }>();

export function addKiosk(api: Api): void {
  const { world } = api;
  /** Whoever has proved that an email address is theirs. */
  const sessions = oneTimeTokens<string>(world, "kiosk", CODE_MINUTES);
  // The email must come trimmed and in lower case, as just the holder's side is lowered here.
  // Tickets in other states, such as pending ones, are left out.
  const ticketsOf = ({ event }: Desk, email: string) =>
    salesOf(world, event.id)
      .orders.flatMap((order) => order.tickets)
      .filter(({ holder, status }) => holder.email.toLowerCase() === email && /^(valid|checked in)$/.test(status));

  function printFor(desk: Desk, ticketId: string, request_key: string | undefined) {
    const ticket = ticketFor(world, desk.event, ticketId);
    // Checking in comes first, so no badge is printed for a ticket that the desk refuses. A ticket
    // that was checked in before isn't refused here and goes on to print, which has its own rules.
    // Both steps share one key, so a repeated request does neither again.
    function act() {
      const { outcome } = checkIn(world, desk, ticket);
      if (outcome === "refused") throw refuse("not_printable");
      return print(world, desk, ticket, { channel: "kiosk" });
    }
    return onceFor(world, `${desk.who.id} kiosk ${request_key}`, act, { ticketId });
  }

  addDeskRoute(api, ["GET", "kiosk"], KINDS, ({ event }) => ({ email_lookup: setupOf(world, event).email_lookup }));

  // The code on the ticket is enough here; no email or session is asked for.
  addDeskRoute(api, ["POST", "kiosk/scan"], KINDS, async (desk, c) => {
    const { code = "", request_key } = await readAttributes<{ code?: string; request_key?: string }>(c);
    return printFor(desk, code.trim(), request_key);
  });

  addDeskRoute(api, ["POST", "kiosk/codes"], KINDS, async (desk, c) => {
    const sent = await readAttributes<{ email?: string }>(c);
    const email = sent.email?.trim().toLowerCase() ?? "";
    if (!setupOf(world, desk.event).email_lookup) throw refuse("email_lookup_off", 403);
    if (!/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email)) throw refuse("email_invalid");
    const id = `${desk.event.id} ${email}`;
    const { count } = sentCodes(world).find(id) ?? { count: 0 };
    if (count >= MOST_CODES) throw refuse("too_many_codes", 429);
    // Counted before the tickets are looked up, so an address without any reaches the limit just
    // as one with tickets does. Otherwise the 429 would tell them apart.
    sentCodes(world).add({ id, count: count + 1 });
    // Whether the address has a ticket is told to its owner only.
    if (ticketsOf(desk, email).length) sendCode(world, email, `Your code for ${desk.event.displayName}`);
    return {};
  });

  addDeskRoute(api, ["POST", "kiosk/sessions"], KINDS, async (desk, c) => {
    const sent = await readAttributes<{ email?: string; code?: string }>(c);
    const email = sent.email?.trim().toLowerCase() ?? "";
    // The code is spent before any ticket is looked up, so cards are shown to whoever could read
    // that mailbox. An address without tickets was sent no code.
    if (!spendCode(world, email, sent.code?.trim())) throw refuse("code_wrong");
    const cards = ticketsOf(desk, email).map((ticket) => showCard(world, ticket));
    return { session: sessions.issue(email), cards };
  });

  addDeskRoute(api, ["POST", "kiosk/print"], KINDS, async (desk, c) => {
    const sent = await readAttributes<{ session?: string; ticket_id?: string; request_key?: string }>(c);
    const email = sessions.peek(sent.session);
    if (!email) throw refuse("session_expired", 403);
    // The session proves an address, not a ticket, so the ticket is looked for again among that
    // address's own. One that was cancelled since the cards were shown is no longer found.
    if (!ticketsOf(desk, email).some(({ id }) => id === sent.ticket_id)) throw refuse("not_found");
    return printFor(desk, sent.ticket_id!, sent.request_key);
  });
}
