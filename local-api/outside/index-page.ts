import { html } from "hono/html";
import type { Api } from "../api.ts";
import { outsidePage, outsidePages } from "./frame.ts";

export function addIndexPage({ app, world }: Api): void {
  app.get("/_outside", (c) => {
    const entries = outsidePages(world)
      .all()
      .map(
        ({ id, title, about }) =>
          html`<article>
            <h2><a href="/_outside/${id}">${title}</a></h2>
            <p>${about}</p>
          </article>`,
      );
    return c.html(outsidePage("The outside world", entries, { isFramed: true }));
  });
}
