/*
 * Keeps pasted snippets in a table of the world and serves each as a page on a host of its own.
 * The form's post stores a snippet under an id made from its name, then redirects to that id's
 * origin, where the host name leads back to the row.
 */
import type { Context } from "hono";
import { html } from "hono/html";
import type { Api } from "../api.ts";
import { slugOf } from "../names.ts";
import { table } from "../table.ts";
import { originOf } from "../websites/public/addresses.ts";
import { addOutsidePage, readForm, widgetPage } from "./frame.ts";

const PATH = "/_outside/your-website";

const yourWebsites = table<{ id: string; snippet: string }>();

/** Whatever was pasted runs, so it does that only under a host of its own, where the dashboard has no session. */
export function openYourWebsite(c: Context): Response | Promise<Response> | undefined {
  // The first label of the host is the id: "my-club.localhost" gives "my-club". Without such a row
  // the result is undefined, not a response.
  const [name = ""] = new URL(c.req.url).hostname.split(".");
  const site = yourWebsites(c.var.world).find(name);
  return site && c.html(widgetPage(name, site.snippet));
}

export function addYourWebsite(api: Api): void {
  const { app, world } = api;
  const about = "Try the snippets of embeds and concierges, on a site of any name.";
  addOutsidePage(api, { name: "your-website", title: "Your own website", about }, () => [
    html`<form method="post">
      <label>Name <input name="name" value="my-club" required /></label>
      <label>Snippet <textarea name="snippet" rows="6" required></textarea></label>
      <button>Put it on the website</button>
    </form>`,
    yourWebsites(world)
      .all()
      .map(({ id }) => html`<p class="card"><a href="${originOf(world, id)}">${originOf(world, id)}</a></p>`),
  ]);
  app.post(PATH, async (c) => {
    const { name = "", snippet = "" } = await readForm(c);
    const id = slugOf(name) || "my-club";
    // Removing the old row first lets a second post under the same name replace its snippet.
    yourWebsites(world).remove(id);
    yourWebsites(world).add({ id, snippet });
    return c.redirect(originOf(world, id), 303);
  });
}
