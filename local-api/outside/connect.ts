import type { Context } from "hono";
import { html } from "hono/html";
import type { Api } from "../api.ts";
import { MINUTE } from "../clock.ts";
import { table } from "../table.ts";
import { addConsentPage, type Consent } from "./consent.ts";

interface ConnectRequest {
  question: string;
  /** Does what follows from the choice, and gives the dashboard's address to return to. */
  answer: (choice: Consent) => string;
}

const requests = table<ConnectRequest & { id: string }>();

/** The results as most services name them. */
export const CONNECT_RESULTS = { allow: "connected", decline: "declined", fail: "error" };

/** The address at which an ad network or a marketing tool asks its user, once and for a quarter of an hour. */
export function askToConnect(c: Context, request: ConnectRequest): string {
  const world = c.get("world");
  const { id } = requests(world).add({ id: crypto.randomUUID(), ...request });
  world.clock.after(15 * MINUTE, () => requests(world).remove(id));
  return new URL(`/_outside/connect/${id}`, c.req.url).href;
}

export function addConnectPage(api: Api): void {
  const requestOf = (c: Context) => requests(api.world).find(c.req.param("id"));
  addConsentPage(api, {
    path: "connect/:id",
    title: "Connect your account",
    question: (c) => requestOf(c) && html`<p>${requestOf(c)?.question}</p>`,
    answer(c, choice) {
      const { id, answer } = requestOf(c)!;
      requests(api.world).remove(id);
      return c.redirect(answer(choice));
    },
  });
}
