// Somebody else at work in an event's workspace, so that one can try alone what happens between two.
import { html } from "hono/html";
import type { Api } from "../api.ts";
import { artists } from "../artists/artists.ts";
import { stages } from "../artists/stages.ts";
import { MINUTE } from "../clock.ts";
import { nameOf } from "../names.ts";
import { addOutsidePage, readForm } from "../outside/frame.ts";
import { crew } from "../people/crew.ts";
import { risks } from "../people/risks.ts";
import { may } from "../rights.ts";
import { DEMO } from "../seed.ts";
import type { Table } from "../table.ts";
import type { World } from "../world.ts";
import { assign, eventTeam } from "./assignments.ts";
import { amend, type WorkspaceRow } from "./collection.ts";
import { leave, stay } from "./presence.ts";
import { tasks } from "./tasks.ts";

/**
 * The first on the team, other than the demo account, who may edit the event. It is undefined if
 * there is nobody, and then the page says so and the form does nothing.
 */
const teammateOn = (world: World, eventId: string) =>
  eventTeam(world, eventId).find((user) => user.email !== DEMO.email && may(world, user, "event.edit", eventId));

/**
 * Called first with how a kind of record is named, then with a world and an event. This lets
 * tables with different name fields end up in one list of the same shape.
 */
const openable =
  <Row extends WorkspaceRow>(word: string, kind: string, rows: Table<Row>, nameField: keyof Row) =>
  (world: World, eventId: string) =>
    rows(world)
      .all((row) => row.eventId === eventId)
      .map((row) => ({
        kind,
        id: row.id,
        label: `${word}: ${String(row[nameField])}`,
        // The change is made in the teammate's name through `amend`, like any other change to a
        // record, and not written straight into the row.
        rename: (name: string) =>
          amend(world, kind, row, { [nameField]: name } as Partial<Row>, teammateOn(world, eventId)),
      }));

/**
 * The second word is used throughout: in the value of the option, for `amend`, in the teammate's
 * focus and for `assign`. The order here is the order in the list to choose from.
 */
const kinds = [
  openable("Stage", "stage", stages, "name"),
  openable("Artist", "talent_booking", artists, "display_name"),
  openable("Task", "task", tasks, "title"),
  openable("Crew", "crew", crew, "name"),
  openable("Risk", "risk", risks, "title"),
];

/**
 * Looked up by the `act` that the redirect puts into the address. Without an act, or with one that
 * isn't here, no message appears.
 */
const DONE: Record<string, string | undefined> = {
  rename: "The record has the new name.",
  viewing: "The record is open here.",
  editing: "The record is being edited here.",
  own: "The record is looked after here.",
  leave: "Nobody is in the workspace from here.",
};

export function addTeammatePage(api: Api): void {
  const { app, world } = api;
  // Gathered anew for each request, so new records and names show at once.
  const recordsOf = (eventId: string) => kinds.flatMap((rowsOf) => rowsOf(world, eventId));
  const about = "Let a colleague open, change and take over a record while you are at it.";

  addOutsidePage(api, { name: "teammate", title: "Teammate", about }, (c) => {
    // The address holds the whole state of the page, which is how the chosen record and the
    // message survive the redirect after a post. Without an event it opens 101.
    const { event = "101", record, act = "" } = c.req.query();
    const user = teammateOn(world, event);
    return html`<form>
        <label>Event id <input name="event" value="${event}" required /></label>
        <button class="quiet">Go to this event</button>
      </form>
      ${
        user
          ? html`<form method="post">
              <h2>${nameOf(user)}</h2>
              <input type="hidden" name="event" value="${event}" />
              <label
                >Record
                <select name="record">
                  ${recordsOf(event).map(
                    ({ kind, id, label }) =>
                      html`<option value="${kind}/${id}" ${record === `${kind}/${id}` ? "selected" : ""}>
                        ${label}
                      </option>`,
                  )}
                </select></label
              >
              <label>New name <input name="name" /></label>
              <button name="act" value="rename">Rename</button>
              <div class="row">
                <button name="act" value="viewing">Open</button>
                <button name="act" value="editing">Edit</button>
                <button name="act" value="own">Take over</button>
                <button name="act" value="leave" class="quiet">Leave</button>
              </div>
              <p role="status">${DONE[act]}</p>
            </form>`
          : html`<p>Nobody else runs this event.</p>`
      }`;
  });

  app.post("/_outside/teammate", async (c) => {
    const { event = "", record = "", act = "", name } = await readForm(c);
    const user = teammateOn(world, event);
    // Only records of the given event are looked through, so a record of another event, or one
    // deleted since the page was opened, isn't found and nothing happens to it.
    const found = recordsOf(event).find(({ kind, id }) => record === `${kind}/${id}`);
    // Leaving concerns the whole workspace, so it comes before the case that needs a record.
    if (user && act === "leave") leave(world, event, user);
    else if (user && found) {
      const { kind, id } = found;
      // Renaming and taking over count as viewing; only "editing" shows the teammate as at work on
      // the record.
      const focus = { entity_kind: kind, entity_id: Number(id), mode: act === "editing" ? "editing" : "viewing" };
      // The teammate is placed at the record before anything is done to it, whichever of the other
      // buttons was pressed.
      stay(world, event, user, focus, 10 * MINUTE);
      if (act === "own") assign(world, { eventId: event, kind, id }, user);
      // A name of nothing but spaces is ignored, and spaces around a name are dropped.
      if (act === "rename" && name?.trim()) found.rename(name.trim());
    }
    // With a 303 the browser fetches the page by GET, so loading it again doesn't repeat the
    // action.
    return c.redirect(`${c.req.path}?${new URLSearchParams({ event, record, act })}`, 303);
  });
}
