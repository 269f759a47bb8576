/*
 * Plays both ends of webhook deliveries: it picks the webhooks that want a notification, and
 * records what would arrive instead of sending it. notifyWebhooks selects by owner and type and
 * hands each match to deliver, which works out a status from the address and adds a row to
 * deliveries. One page shows the latest of those rows, and another describes the body for
 * developers.
 */
import { html } from "hono/html";
import type { Api } from "../api.ts";
import { addOutsidePage } from "../outside/frame.ts";
import { table } from "../table.ts";
import { toursOf, type Scope } from "../teams.ts";
import type { EventRow, World } from "../world.ts";

/** The one host that deliveries reach. Nothing is ever sent over the network. */
export const RECEIVER = "https://hooks.kestrune.example";

export interface WebhookRow {
  id: string;
  scope: Scope;
  scopeId: string;
  url: string;
  notificationType: string;
  responseFormat: string;
  source: string;
  enabled: boolean;
  version: number;
  createdAt: string;
  createdById: string;
}

export const webhooks = table<WebhookRow>(({ startedAt }) => [
  {
    id: "1",
    scope: "brand",
    scopeId: "10",
    url: `${RECEIVER}/ok/box-office-sheet`,
    notificationType: "orders",
    responseFormat: "zapier",
    source: "zapier",
    enabled: true,
    version: 1,
    createdAt: startedAt.toISOString(),
    createdById: "1",
  },
]);

export const deliveries = table<{ id: string; at: string; url: string; status: number; body: object }>();

/** Gives the status that the address answers with, or null where nobody answers. */
export function deliver(world: World, { url, notificationType, responseFormat }: WebhookRow, about: object) {
  // This throws on an address that can't be parsed, so a webhook must be stored with a valid one;
  // the routes check that before they save.
  const { origin, pathname } = new URL(url);
  // Another host, or a path under /silent, gives null and leaves no row in deliveries. Paths are
  // compared by their beginning: /broken/x gives 500, and whatever matches neither prefix gives
  // 200.
  if (origin !== RECEIVER || pathname.startsWith("/silent")) return null;
  const status = pathname.startsWith("/broken") ? 500 : 200;
  const body = { notificationType, responseFormat, ...about };
  return deliveries(world).create({ at: world.now().toISOString(), url, status, body }).status;
}

/** Tells the webhooks of an event's brand and tour; of an order, the event's own too. */
export function notifyWebhooks(
  world: World,
  event: EventRow,
  type: "orders" | "new_events" | "event_updates" | "event_published",
  about: object = {},
): void {
  const { id, displayName, startDate } = event;
  const tours = toursOf(world, id).map((tour) => tour.id);
  // A webhook's scope picks the list in which its scopeId must stand. For types other than
  // "orders" the event list is empty, so a webhook set on the event itself gets nothing then.
  const owners = { brand: [event.ownerId], tour: tours, event: type === "orders" ? [id] : [] };
  // One pass over the webhooks gives each at most one delivery per call, even if the event belongs
  // to several tours.
  for (const webhook of webhooks(world).all())
    if (webhook.enabled && webhook.notificationType === type && owners[webhook.scope].includes(webhook.scopeId))
      deliver(world, webhook, { event: { id, displayName, startDate }, ...about });
}

export const WEBHOOK_DOCS_PATH = "/_outside/webhook-formats";

export function addWebhookReceiver(api: Api): void {
  const docs = { name: "webhook-formats", title: "Webhook formats", about: "What webhooks send, for developers." };
  addOutsidePage(
    api,
    docs,
    () =>
      html`<p class="card">Each notification is a POST with this JSON body. All formats hold the same members:</p>
        <article>
          <p><b>notificationType</b>: orders, new_events, event_updates or event_published</p>
          <p><b>responseFormat</b>: the format that the webhook asks for</p>
          <p><b>event</b>: its id, displayName and startDate</p>
          <p><b>order</b>: for orders alone, its id, status and billing details</p>
        </article>`,
  );
  // The list takes the last hundred rows and turns them round. Hono's html escapes the values put
  // into it, so addresses and bodies show as text.
  const page = { name: "webhooks", title: "Webhook receiver", about: "What webhooks have delivered." };
  addOutsidePage(
    api,
    page,
    () =>
      html`<p class="card">
          <b>${RECEIVER}/ok</b> answers 200, <b>/broken</b> answers 500 and <b>/silent</b> nothing, whatever follows. No
          other host is reached.
        </p>
        ${deliveries(api.world)
          .all()
          .slice(-100)
          .toReversed()
          .map(
            ({ at, url, status, body }) =>
              html`<article class="${status === 200 ? "good" : "bad"}">
                <h2>${status} ${url}</h2>
                <small>${at}</small>
                <p>${JSON.stringify(body)}</p>
              </article>`,
          )}`,
  );
}
