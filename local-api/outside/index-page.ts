/*
 * Serves the index of the outside pages, read from their table on each request, so the order in
 * which areas register doesn't matter to the route.
 */
import { html } from "hono/html";
import type { Api } from "../api.ts";
import { outsidePage, outsidePages } from "./frame.ts";

/** What one looks for first; the rest follows in the order of the areas. */
const FIRST = ["mailbox", "texts", "links", "shop", "door", "clock"].toReversed();
/**
 * FIRST is reversed, so mailbox has index 5 and rank -5, and clock ranks 0. An unlisted page has
 * index -1 and rank 1, which puts it after them.
 */
const rankOf = ({ id }: { id: string }): number => -FIRST.indexOf(id);

export function addIndexPage({ app, world }: Api): void {
  app.get("/_outside", (c) => {
    const entries = outsidePages(world)
      .all()
      .toSorted((one, other) => rankOf(one) - rankOf(other))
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
