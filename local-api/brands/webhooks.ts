/*
 * Serves the webhooks of brands, tours and events: listing, adding, changing, deleting and testing
 * them. Routes on an owner's path check the right to manage that owner through OWNERS, while
 * routes on a webhook's own id go through current, which finds the row, checks the right for its
 * scope and compares versions. Rows are answered through show, which shortens the address for
 * everyone but its creator, and the PUT route recognises that short form when it comes back.
 */
import type { Context } from "hono";
import { readAttributes, Refusal, toResource } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { MINUTE } from "../clock.ts";
import { nameOf } from "../names.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { brandFor, eventFor, tourFor, userFor } from "../rights.ts";
import { table } from "../table.ts";
import { addWebhookReceiver, deliver, webhooks, type WebhookRow } from "./webhook-deliveries.ts";

type Sent = Partial<Pick<WebhookRow, "url" | "notificationType" | "responseFormat">> & {
  enabled?: number;
  version?: string;
};

const TYPES = ["orders", "new_events", "event_updates", "event_published"];
const TESTS_A_MINUTE = 10;
const tests = table<{ id: string; userId: string; at: number }>();

const OWNERS = {
  brand: (c: Context) => brandFor(c, "brand.manage"),
  tour: (c: Context) => tourFor(c, "tour.manage"),
  event: (c: Context) => eventFor(c, "event.manage"),
};

/** An address often holds a secret, so others see only its host. */
const partOf = (url: string) => `${new URL(url).origin}/…`;

/**
 * canParse accepts other schemes too, hence the second test. A shortened address would also parse,
 * so the "…" is looked for to keep one from being saved as if it were whole.
 */
function check({ url = "", notificationType = "" }: Sent): void {
  if (!URL.canParse(url) || !/^https:\/\//i.test(url)) throw new Refusal(422, "The address must start with https://");
  if (url.includes("…")) throw new Refusal(422, "Enter the full web address.");
  if (!TYPES.includes(notificationType)) throw new Refusal(422, "Choose what to send.");
}

export function addWebhookRoutes(api: Api): void {
  const { app, world } = api;
  const rows = webhooks(world);
  addWebhookReceiver(api);

  // scopeId and createdById are taken out of the spread and leave as attributeId, a number, and
  // createdBy, an id with a name. createdBy is undefined when the user isn't found.
  function show(c: Context, { scopeId, createdById, ...row }: WebhookRow) {
    const author = world.users.find(createdById);
    const urlIsPartial = createdById !== userOf(c, world).id;
    const shown = {
      ...row,
      attributeId: Number(scopeId),
      url: urlIsPartial ? partOf(row.url) : row.url,
      urlIsPartial,
      method: "POST",
      version: String(row.version),
      createdBy: author && { id: author.id, name: nameOf(author) },
    };
    return toResource("webhook", shown);
  }

  /** The path's webhook, unless it has changed since this version was read. */
  function current(c: Context, version = c.req.query("version")): WebhookRow {
    userFor(c, "signedIn");
    const row = rows.find(c.req.param("id"));
    if (!row) throw new Refusal(404, "This webhook doesn't exist any more");
    userFor(c, `${row.scope}.manage`, row.scopeId);
    // Without a version this check is skipped. If the row is at 3 and the request read 2, it gets
    // 409 together with the row as it is now.
    if (version && Number(version) !== row.version)
      throw new Refusal(409, "Somebody else has changed this webhook", { data: show(c, row) });
    return row;
  }

  for (const scope of ["brand", "tour", "event"] as const) {
    app.get(`/api/${scope}s/:id/webhooks`, (c) => {
      const { id } = OWNERS[scope](c);
      return c.json({ data: rows.all((row) => row.scope === scope && row.scopeId === id).map((row) => show(c, row)) });
    });

    app.post(`/api/${scope}s/:id/webhooks`, async (c) => {
      const owner = { scope, scopeId: OWNERS[scope](c).id, createdById: userOf(c, world).id };
      const { url = "", notificationType = "", responseFormat = "", enabled } = await readAttributes<Sent>(c);
      const values = { url, notificationType, responseFormat, enabled: !!enabled };
      check({ url, notificationType });
      const row = oncePerRequestKey(c, world, () =>
        rows.create({ ...owner, ...values, source: "local", version: 1, createdAt: world.now().toISOString() }),
      );
      return c.json({ data: show(c, row) }, 201);
    });
  }

  app.put("/api/webhooks/:id", async (c) => {
    const sent = await readAttributes<Sent>(c);
    // A body without a version lets the default parameter take over, which reads it from the
    // query.
    const row = current(c, sent.version);
    const { notificationType = row.notificationType, responseFormat = row.responseFormat } = sent;
    // Somebody who saw only the short address sends it back unchanged; that, or an empty one,
    // keeps the stored address. Other text replaces it and must pass the check.
    const url = !sent.url || sent.url === partOf(row.url) ? row.url : sent.url;
    check({ url, notificationType });
    // Changes the stored row in place and raises the version, so an edit based on the earlier one
    // is refused. Unlike the other fields, enabled isn't carried over: a body without it switches
    // the webhook off.
    Object.assign(row, { url, notificationType, responseFormat, enabled: !!sent.enabled, version: row.version + 1 });
    return c.json({ data: show(c, row) });
  });

  app.delete("/api/webhooks/:id", (c) => {
    rows.remove(current(c).id);
    return c.body(null, 204);
  });

  app.post("/api/webhooks/:id/test", (c) => {
    const row = current(c);
    const now = { userId: userOf(c, world).id, at: world.now().getTime() };
    // The limit is per user, across all webhooks: after ten tests within a minute the next gets
    // 429. A test is counted before it is delivered, so those that fail count too.
    const recent = tests(world).all(({ userId, at }) => userId === now.userId && at > now.at - MINUTE);
    if (recent.length >= TESTS_A_MINUTE) throw new Refusal(429, "Too many tests");
    tests(world).create(now);
    const statusCode = deliver(world, row, { test: true });
    // Where nobody answers, statusCode is null and delivered is false, as it is for a 500.
    return c.json({ data: { delivered: statusCode === 200, statusCode, message: "" } });
  });
}
