/*
 * Shows an organisation's contact a page on which to name people for its passes, and takes in the
 * names. Both routes start with opened, which turns the link's token into the organisation and its
 * groups of passes, so no signed-in user is needed. The GET draws one form a group; the POST
 * checks the group again, enters a pass for each name that fits, records one step in the history
 * and redirects to the page.
 */
import type { Context } from "hono";
import { html } from "hono/html";
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { peopleIn } from "../../artists/advance-answers.ts";
import { outsidePage, readForm } from "../../outside/frame.ts";
import { makeDemoLinks, openLink } from "../../portals/links.ts";
import { fromApiTime } from "../../times.ts";
import { organisations } from "../organisations.ts";
import { namedIn } from "../passes.ts";
import { enterPass } from "../passes/approving.ts";
import { remember } from "./history.ts";
import { groupsOf } from "./routes.ts";

/** Where an organisation names its people. */
export function addOrganisationPage({ app, world }: Api): void {
  makeDemoLinks(world, { kind: "organisation", eventId: "101", subjectId: "1", person: "Laila Prosser" });

  function opened(c: Context) {
    const link = openLink(c, "organisation");
    const organisation = organisations(world).find(link.subjectId);
    if (!organisation) throw new Refusal(404, "This organisation doesn't exist any more");
    return { link, organisation, groups: groupsOf(world, organisation) };
  }

  // A group without a cutoff never closes. At the very moment of the cutoff it is still open.
  const isClosed = (cutoff: string | null) => !!cutoff && fromApiTime(cutoff) < +world.now();

  app.get("/_outside/organisation/:token", (c) => {
    const { organisation, groups } = opened(c);
    const forms = groups.map(({ id, name, quota, cutoff_at }) => {
      const named = namedIn(world, id);
      // No quota means never full, while a quota of 0 is full from the start.
      const isFull = quota !== null && named.length >= quota;
      return html`<form method="post">
        <h2>${name} <small>${named.length} of ${quota ?? "any number"} named</small></h2>
        <p>${named.map(({ person_name }) => person_name).join(", ") || "Nobody yet"}</p>
        <input type="hidden" name="group" value="${id}" />
        ${
          isClosed(cutoff_at) || isFull
            ? html`<p>${isFull ? "Every pass has a name." : "It is too late to name more people."}</p>`
            : html`<label>Names, one a line, with role and email <textarea name="people" rows="4"></textarea></label>
                <button>Add people</button>`
        }
      </form>`;
    });
    return c.html(outsidePage(organisation.name, forms.length ? forms : html`<p class="card">No passes yet</p>`));
  });

  app.post("/_outside/organisation/:token", async (c) => {
    const { link, organisation, groups } = opened(c);
    const { group: id, people = "" } = await readForm(c);
    // Searched among this organisation's own groups, since the id comes from a form field that can
    // hold anything. The cutoff is checked again because the page may have been opened before it.
    const group = groups.find((each) => each.id === id);
    if (!group || isClosed(group.cutoff_at)) throw new Refusal(409, "It is too late to name more people");
    // With a quota of 10 and 8 named, 2 are left, so of five lines the first two are entered and
    // the rest dropped.
    const left = group.quota === null ? Infinity : group.quota - namedIn(world, group.id).length;
    // A quota may be lower than the number already named. With 3 and 5 the difference is -2, and
    // slice would then take all but the last two names instead of none.
    const added = peopleIn(people).slice(0, Math.max(0, left));
    for (const { name, role, email } of added) {
      const values = {
        eventId: link.eventId,
        person_name: name,
        role: role || null,
        email: email || null,
        organisation: organisation.name,
        group_id: Number(group.id),
        credential_id: group.credential_id,
      };
      // No user of the team acts here, so that argument is undefined and the link's person is
      // given by name.
      enterPass(world, values, undefined, link.person);
    }
    // One step for the whole form with the number of people, and none when nobody was added.
    if (added.length) remember(world, organisation.id, "people_named", link.person, added.length);
    // With 303 the browser fetches the page by GET, so reloading it doesn't post the names again.
    return c.redirect(c.req.path, 303);
  });
}
