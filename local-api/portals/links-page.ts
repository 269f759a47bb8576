/*
 * Adds an outside page that lists the links held in the world, gathered under the person each was
 * given to. Every link is shown with the event, its state from stateOfLink, and when it ends and
 * was last opened. The list is built inside the callback handed to addOutsidePage, from the rows
 * as they stand when that runs.
 */
import { html } from "hono/html";
import type { Api } from "../api.ts";
import { addOutsidePage } from "../outside/frame.ts";
import { groupBy } from "../rows.ts";
import { toApiTime } from "../times.ts";
import { links, stateOfLink, type LinkRow } from "./links.ts";

export function addLinksPage(api: Api): void {
  const { world } = api;
  const about = "The pages that people without an account open by a link, by person.";

  // A missing event or ending gives undefined or null here, which the filter drops before joining,
  // so no stray dot is left between the facts.
  function entry(link: LinkRow) {
    const { id, kind, eventId, endsAt, openedAt } = link;
    const facts = [
      world.events.find(eventId)?.displayName,
      stateOfLink(world, link),
      endsAt && `ends ${toApiTime(endsAt)}`,
      openedAt ? `opened ${toApiTime(openedAt)}` : "never opened",
    ];
    // The id already is the page's path without its first slash, so it serves as the address
    // whole, while the token is cut to 12 characters for reading only.
    return html`<p>
      <a href="/${id}">${kind}</a> <small>${link.token.slice(0, 12)}</small><br />
      <small>${facts.filter(Boolean).join(" · ")}</small>
    </p>`;
  }

  addOutsidePage(api, { name: "links", title: "Links", about }, () => {
    const people = groupBy(links(world).all(), ({ person }) => person);
    return [...people].map(
      ([person, own]) =>
        html`<article>
          <h2>${person}</h2>
          ${own.map(entry)}
        </article>`,
    );
  });
}
