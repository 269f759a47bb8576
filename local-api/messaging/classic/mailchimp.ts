import type { Context } from "hono";
import { html } from "hono/html";
import { readAttributes } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { oneTimeTokens } from "../../auth/one-time.ts";
import { addConsentPage } from "../../outside/consent.ts";
import { brandFor, eventFor } from "../../rights.ts";
import { table } from "../../table.ts";

/** The least configuration under which the dashboard offers Mailchimp. */
export const WHITE_LABEL_PATH = "/_outside/white-label.json";

const LISTS = [
  { id: "newsletter", name: "Newsletter" },
  { id: "buyers", name: "Ticket buyers" },
];

/** By "<origin's type> <its id>". */
const connections = table<{ id: string }>();

const originOf = (c: Context, type: string, id?: string) =>
  `${type} ${(type === "brand" ? brandFor(c, "brand.manage", id) : eventFor(c, "event.manage", id)).id}`;

export function addMailchimpRoutes(api: Api): void {
  const { app, world } = api;
  const requests = () => oneTimeTokens<{ origin: string; returnPath: string }>(world, "mailchimp", 15);

  app.get(WHITE_LABEL_PATH, (c) => {
    const offered = { appearance: { showMailchimpSection: true } };
    return c.json({ "/event/:id/messaging": offered, "/brand/:id/messaging": offered });
  });

  for (const [type, path] of [
    ["events", "connect_account"],
    ["brand", "brand_connect_account"],
  ] as const) {
    app.get(`/api/${type}/:id/relationships/mailchimp_lists`, (c) => {
      const connected = !!connections(world).find(originOf(c, type));
      return c.json({ data: { connected, lists: connected ? LISTS : [] } });
    });
    app.post(`/api/${path}`, async (c) => {
      const { id, return_uri = "" } = await readAttributes<{ id?: string; return_uri?: string }>(c);
      const returnPath = (URL.parse(return_uri)?.pathname ?? "/").replace(/^\/+/, "/");
      const state = requests().issue({ origin: originOf(c, type, String(id)), returnPath });
      return c.json({ data: { redirect_uri: new URL(`/_outside/mailchimp?state=${state}`, c.req.url).href } });
    });
  }

  addConsentPage(api, {
    path: "mailchimp",
    title: "Mailchimp",
    question: (c) => requests().peek(c.req.query("state")) && html`<p>Let the dashboard add buyers to your lists?</p>`,
    answer(c, choice) {
      const { origin, returnPath } = requests().spend(c.req.query("state"))!;
      if (choice === "allow") connections(world).add({ id: origin });
      return c.redirect(
        `${returnPath}?mailchimp=${{ allow: "connected", decline: "declined", fail: "failed" }[choice]}`,
      );
    },
  });
}
