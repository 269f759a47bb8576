/*
 * Lets the people of a venue see who looks after its page and invite others by email. An
 * invitation is a row with a token. The token travels in a message as part of a link, and whoever
 * opens that link gets a form whose POST turns the row into a membership and removes it. The
 * signed-in routes find their venue through venueFor, which also checks rights, while the link's
 * route asks for nothing but the token. Sending and resending share one hourly limit per venue.
 */
import type { Context } from "hono";
import { html } from "hono/html";
import { isValidEmail } from "../../../src/kit/values/email-address.ts";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { newToken } from "../../auth/one-time.ts";
import { HOUR } from "../../clock.ts";
import { SHOP_PATH } from "../../outside/checkout.ts";
import { outsidePage } from "../../outside/frame.ts";
import { sendMessage } from "../../outside/messages.ts";
import { pageOf, paged } from "../../paging.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { table } from "../../table.ts";
import { joinVenue, venueFor, venueMembers, venues, type MemberRow, type VenueRow } from "./venues.ts";

const SENDS_AN_HOUR = 20;
const LINK_PATH = `${SHOP_PATH}/venue-invitations`;

type InvitationRow = MemberRow & { token: string; sentAt: string };
const invitations = table<InvitationRow>();
const sends = table<{ id: string; venueId: string; at: number }>();

/**
 * Takes the token out of what the API answers, since the token alone is enough to join.
 */
const show = ({ token: _token, ...invitation }: InvitationRow) => invitation;

export function addVenueTeamRoutes({ app, world }: Api): void {
  const rows = invitations(world);

  // Counts earlier sends before adding its own: the twentieth within an hour passes, the next is
  // refused with 429. Callers run it while they build the new values, so a refusal leaves the
  // invitation's row as it was.
  function send(venue: VenueRow, { email, token }: Pick<InvitationRow, "email" | "token">): string {
    const now = world.now();
    const recent = sends(world).all(({ venueId, at }) => venueId === venue.id && at > now.getTime() - HOUR);
    if (recent.length >= SENDS_AN_HOUR) throw new Refusal(429, "Too many invitations");
    sends(world).create({ venueId: venue.id, at: now.getTime() });
    const link = { label: "Join", path: `${LINK_PATH}/${token}` };
    sendMessage(world, { to: email, subject: `Help look after the page of ${venue.name}`, link });
    return now.toISOString();
  }

  function named(c: Context) {
    const venue = venueFor(c);
    const row = rows.find(c.req.param("id"));
    // An invitation of another venue is answered just like one that doesn't exist.
    if (row?.venueId !== venue.id) throw new Refusal(404, "This invitation isn't open any more");
    return { venue, row };
  }

  app.get("/api/venues/:venueId/roster", (c) => {
    const { id } = venueFor(c);
    const members = venueMembers(world).all(({ venueId }) => venueId === id);
    return c.json(paged.offset(pageOf(members, c.req.query())));
  });

  app.get("/api/venues/:venueId/invitations", (c) => {
    const { id } = venueFor(c);
    const open = rows.all(({ venueId }) => venueId === id);
    return c.json(paged.offset(pageOf(open.map(show).toReversed(), c.req.query())));
  });

  app.post("/api/venues/:venueId/invitations", async (c) => {
    const venue = venueFor(c);
    const sent = await readAttributes<Record<string, string | undefined>>(c);
    const email = sent.email?.toLowerCase() ?? "";
    // Whatever isn't exactly "owner" becomes "admin", so a missing or misspelt role never makes an
    // owner.
    const role = sent.role === "owner" ? "owner" : "admin";
    refuseFields({ email: !isValidEmail(email) && "Enter an email address we can send to." });
    const invite = () => {
      const [waiting] = rows.all((row) => row.venueId === venue.id && row.email === email);
      // Inviting an address again changes the waiting row instead of adding a second. With the
      // same role the token stays, so the link sent earlier still works; with another role a new
      // token replaces it and the earlier link finds no row.
      const token = waiting?.role === role ? waiting.token : newToken();
      const name = [sent.firstName, sent.lastName].filter(Boolean).join(" ");
      const values = { venueId: venue.id, email, role, name, token, sentAt: send(venue, { email, token }) } as const;
      return show(waiting ? rows.change(waiting.id, values) : rows.create(values));
    };
    return c.json({ data: oncePerRequestKey(c, world, invite, sent) }, 201);
  });

  app.post("/api/venues/:venueId/invitations/:id/resend", (c) => {
    const { venue, row } = named(c);
    const resend = () => show(rows.change(row.id, { sentAt: send(venue, row) }));
    return c.json({ data: oncePerRequestKey(c, world, resend) });
  });

  app.delete("/api/venues/:venueId/invitations/:id", (c) => {
    rows.remove(named(c).row.id);
    return c.body(null, 204);
  });

  app.on(["GET", "POST"], `${LINK_PATH}/:token`, (c) => {
    const [row] = rows.all(({ token }) => token === c.req.param("token"));
    if (!row) return c.html(outsidePage("This invitation no longer works", ""), 404);
    const { venueId, email, name, role } = row;
    const title = venues(world).find(venueId)?.name ?? "";
    // GET only shows the form, so a mail program that fetches the link ahead of its reader doesn't
    // accept the invitation.
    if (c.req.method === "GET")
      return c.html(outsidePage(title, html`<form method="post"><button>Join as ${email}</button></form>`));
    // Address and role come from the row, not from the request, so the form can't alter them.
    // Removing the row afterwards makes the link work once.
    joinVenue(world, { venueId, email, name, role });
    rows.remove(row.id);
    return c.html(outsidePage(title, html`<p class="card good">You now look after this venue's page.</p>`));
  });
}
