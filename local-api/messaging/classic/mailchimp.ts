/*
 * Simulates connecting Mailchimp to an event or a brand. The lists route says whether the origin
 * is connected; the connect route answers with the address of a question. When that question is
 * answered, its callback stores the connection on "allow" and returns the path to go back to, with
 * the outcome in the query. From then on the lists route returns LISTS instead of an empty array.
 */
import type { Context } from "hono";
import { readAttributes } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { askToConnect } from "../../outside/connect.ts";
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

/**
 * Ids of events and brands may coincide, so the type is part of the key: event 10 is kept as
 * "events 10". Building the key also runs the rights lookup, so both routes call this before they
 * touch the connections.
 */
const originOf = (c: Context, type: string, id?: string) =>
  `${type} ${(type === "brand" ? brandFor(c, "brand.manage", id) : eventFor(c, "event.manage", id)).id}`;

export function addMailchimpRoutes(api: Api): void {
  const { app, world } = api;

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
      // Keeps the path alone and folds its leading slashes, so that the result can't be read as
      // another host: a pathname of "//b/c" becomes "/b/c". A missing or unreadable address gives
      // "/".
      const returnPath = (URL.parse(return_uri)?.pathname ?? "/").replace(/^\/+/, "/");
      const origin = originOf(c, type, String(id));
      const redirect_uri = askToConnect(c, {
        question: "Let the dashboard add buyers to your Mailchimp lists?",
        answer(choice) {
          if (choice === "allow") connections(world).add({ id: origin });
          return `${returnPath}?mailchimp=${{ allow: "connected", decline: "declined", fail: "failed" }[choice]}`;
        },
      });
      return c.json({ data: { redirect_uri } });
    });
  }
}
