// The passwords that open a protected event's sale.
import type { Context } from "hono";
import { html } from "hono/html";
import { readAttributes, Refusal, refuseFields, toResource } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { joinCheckout } from "../../outside/checkout.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor } from "../../rights.ts";
import { table } from "../../table.ts";
import type { Mover } from "../../times.ts";
import type { World } from "../../world.ts";
import { clockAt, readApiTime } from "../event-rules.ts";

/**
 * One password of an event, which may hold several at a time. The text identifies a row as well as
 * its id does, since the routes below look rows up by either.
 */
interface PasswordRow {
  id: string;
  eventId: string;
  password: string;
  /**
   * Null means no end: the checkout then skips the comparison with the clock.
   */
  expires_at: string | null;
}

const passwords = table<PasswordRow>(() => [{ id: "801", eventId: "102", password: "soundcheck", expires_at: null }]);

/** The copy of a protected event would otherwise be closed to everybody. */
export function copyPasswords(world: World, sourceId: string, eventId: string, moved: Mover): void {
  for (const row of passwords(world).all((one) => one.eventId === sourceId))
    passwords(world).create({ ...row, eventId, expires_at: moved(row.expires_at) });
}

export function addPasswordRoutes({ app, world }: Api): void {
  const path = "/api/event/:eventId/passwords";
  const rowsOf = (id: string) => passwords(world).all(({ eventId }) => eventId === id);
  const resourceOf = (row: PasswordRow) => toResource("passwords", row);

  // Shared start of the three writing routes: it checks the right, reads the attributes and
  // refuses a bad date before any of them touches the table. Nothing is looked up yet, as find and
  // named search only when called.
  async function open(c: Context) {
    const { id: eventId } = eventFor(c, "event.manage");
    const sent = await readAttributes<Partial<PasswordRow>>(c);
    const expiry = readApiTime(sent.expires_at);
    refuseFields({ expires_at: expiry === null && "This is not a valid date" });
    // The first row that matches either key wins, so a caller may name a password by its id or by
    // its text.
    const find = () => rowsOf(eventId).find((row) => row.id === sent.id || row.password === sent.password);
    function named(): PasswordRow {
      const row = find();
      if (!row) throw new Refusal(404, "This password doesn't exist any more");
      return row;
    }
    // Any empty expiry that wasn't refused above is stored as null, meaning no end.
    return { values: { eventId, password: sent.password ?? "", expires_at: expiry || null }, find, named };
  }

  app.get("/api/events/:eventId/relationships/passwords", (c) =>
    c.json({ data: rowsOf(eventFor(c, "event.manage").id).map(resourceOf) }),
  );

  app.post(path, async (c) => {
    const { values, find } = await open(c);
    // The duplicate check belongs inside the callback. Outside it, a repeated request would meet
    // the row that its own first run had created and be refused.
    const row = oncePerRequestKey(c, world, () => {
      refuseFields({ password: values.password ? find() && "The event has this password already" : "Required" });
      return passwords(world).create(values);
    });
    return c.json({ data: resourceOf(row) }, 201);
  });

  app.patch(path, async (c) => {
    const { values, named } = await open(c);
    // Only the expiry changes; the password's text merely helps to find the row.
    return c.json({ data: resourceOf(Object.assign(named(), { expires_at: values.expires_at })) });
  });

  app.delete(path, async (c) => {
    passwords(world).remove((await open(c)).named().id);
    return c.body(null, 204);
  });

  joinCheckout(world, {
    show: ({ event }) =>
      event.flagPasswordProtected ? html`<label>Event password <input name="accessPassword" /></label>` : undefined,
    prepare(draft, { event, params }) {
      if (!event.flagPasswordProtected) return;
      // The search covers this event's rows only and compares the text exactly, capitals included.
      const row = rowsOf(event.id).find(({ password }) => password === params.accessPassword);
      if (!row || (row.expires_at && row.expires_at <= clockAt(event, world.now())))
        throw new Refusal(403, "This password is wrong or has expired");
      // Reached only after the check, so the draft carries a password that was valid at that
      // moment.
      Object.assign(draft, { accessPassword: row.password });
    },
  });
}
