// How an act's team is asked for details, and the page on which they answer.
import type { Context } from "hono";
import { html } from "hono/html";
import type { Api } from "../api.ts";
import { DAY } from "../clock.ts";
import { outsidePage, readForm } from "../outside/frame.ts";
import { sendMessage, SILENT_HOST } from "../outside/messages.ts";
import { links, makeDemoLinks, makeLink, openLink, stateOfLink, stopLink, type LinkRow } from "../portals/links.ts";
import { table } from "../table.ts";
import { toApiTime } from "../times.ts";
import type { UserRow, World } from "../world.ts";
import { peopleIn } from "./advance-answers.ts";
import { addPeople, allowancesOf, askForMore, change, needOpen, refusal, saveSection } from "./advance-writes.ts";
import { advances, type AdvanceRow, type Collaborator } from "./advances.ts";
import { Refusal } from "../answers.ts";
import { ADVANCE_FIELDS } from "../../src/artists/advance-fields.ts";

/** What a link opens, by the link. */
const opens = table<{ id: string; collaboratorId: number; sectionIds: number[] }>();

const linksTo = (world: World, row: AdvanceRow, { id }: Collaborator): LinkRow[] =>
  links(world).all(
    (link) => link.kind === "advance" && link.subjectId === row.id && opens(world).find(link.id)?.collaboratorId === id,
  );

/** Somebody's last link, as the team sees it. */
export function linkOf(world: World, row: AdvanceRow, collaborator: Collaborator) {
  const link = linksTo(world, row, collaborator).at(-1);
  if (!link) return null;
  const state = stateOfLink(world, link);
  const end = state === "stopped" ? link.stoppedAt : link.endsAt;
  return {
    id: link.token,
    state: state === "stopped" ? "revoked" : state,
    ends_at: end && toApiTime(end),
    last_opened_at: link.openedAt && toApiTime(link.openedAt),
  };
}

export function stopLinksTo(world: World, row: AdvanceRow, collaborator: Collaborator): void {
  for (const link of linksTo(world, row, collaborator)) stopLink(world, link);
}

export interface Request {
  section_ids: number[];
  subject?: string;
  message?: string;
  expires_in_days?: number;
}

/** Opens these sections to somebody of the act's team, by a link that takes the place of the last one. */
export function askFor(world: World, row: AdvanceRow, to: Collaborator, request: Request, user: UserRow): string {
  needOpen(row);
  const { section_ids: sectionIds = [], subject, message, expires_in_days: days = 14 } = request;
  if (!sectionIds.length) throw refusal("sections_required");
  if (message !== undefined && !to.email) throw refusal("invalid_email");
  if (to.email.endsWith(SILENT_HOST)) throw refusal("send_uncertain", 502);
  stopLinksTo(world, row, to);
  const endsAt = new Date(world.now().getTime() + days * DAY);
  const link = makeLink(world, { kind: "advance", eventId: row.eventId, subjectId: row.id, person: to.name, endsAt });
  opens(world).add({ id: link.id, collaboratorId: to.id, sectionIds });
  const path = `/_outside/${link.id}`;
  if (message !== undefined)
    sendMessage(world, {
      to: to.email,
      subject: subject ?? "",
      text: message.replaceAll("{portal_link}", "the link below"),
      link: { label: "Fill in the details", path },
      act: { eventId: row.eventId, talentBookingId: row.talent_booking_id },
    });
  const asked = row.sections.filter(({ id, status }) => sectionIds.includes(id) && status === "not_started");
  const sections = row.sections.map((section) =>
    asked.includes(section) ? { ...section, status: "requested", version: section.version + 1 } : section,
  );
  const entries = asked.map((section) => ({ kind: "status_changed", section, to: "requested" }));
  change(world, row, user, { sections }, ...entries);
  return path;
}

/** Where the act's team fills in its advance. */
export function addAdvancePage({ app, world }: Api): void {
  makeDemoLinks(world, { kind: "advance", eventId: "101", subjectId: "3", person: "Owen Tasker" });

  function opened(c: Context) {
    const link = openLink(c, "advance");
    const row = advances(world).find(link.subjectId);
    if (!row) throw new Refusal(404, "This advance doesn't exist any more");
    const only = opens(world).find(link.id)?.sectionIds;
    return { link, row, sections: row.sections.filter(({ id, skipped }) => !skipped && (!only || only.includes(id))) };
  }

  app.get("/_outside/advance/:token", (c) => {
    const { row, sections } = opened(c);
    const words = (key: string) => key.replaceAll("_", " ");
    const forms = sections.map(({ id, section_key, label, fields, status }) => {
      const names = ADVANCE_FIELDS[section_key as keyof typeof ADVANCE_FIELDS] ?? ["details"];
      return html`<form method="post">
        <h2>${label || words(section_key)} <small>${words(status)}</small></h2>
        <input type="hidden" name="section" value="${id}" />
        ${names.map((name) => html`<label>${words(name)} <textarea name="field.${name}" rows="2">${fields[name]}</textarea></label>`)}
        <div class="row">
          <button name="choice" value="save" class="quiet">Save</button>
          <button name="choice" value="complete">This is complete</button>
        </div>
      </form>`;
    });
    const { items, requests } = allowancesOf(row);
    const party = html`<form method="post">
      <h2>Travel party</h2>
      <p>${row.party.map(({ name }) => name).join(", ") || "Nobody yet"}</p>
      <label
        >Names, one a line, with role, email, dietary need and room <textarea name="people" rows="4"></textarea>
      </label>
      <button name="choice" value="people">Add people</button>
    </form>`;
    const asks = html`<form method="post">
      <h2>Ask for more</h2>
      ${requests.map((ask) => html`<p>${ask.quantity} ${ask.kind}: ${ask.status} ${ask.decision_reason}</p>`)}
      <select name="kind">
        ${items.map(({ kind, quantity }) => html`<option value="${kind}">${kind} (${quantity ?? "no limit"})</option>`)}
      </select>
      <label>How many more <input name="quantity" type="number" min="1" value="1" /></label>
      <label>Why <input name="reason" /></label>
      <button name="choice" value="ask">Ask</button>
    </form>`;
    const closed = html`<p class="card good">Signed off</p>`;
    return c.html(outsidePage("Advance", row.signed_off_at ? closed : [forms, party, asks]));
  });

  app.post("/_outside/advance/:token", async (c) => {
    const { link, row, sections } = opened(c);
    const { choice, section: id, people = "", kind = "", quantity, reason = "", ...rest } = await readForm(c);
    const section = sections.find((each) => each.id === Number(id));
    if (choice === "people") addPeople(world, row, peopleIn(people), "collaborator");
    else if (choice === "ask") askForMore(world, row, { kind, quantity: Number(quantity), reason }, link.person);
    else if (section) {
      const fields = Object.fromEntries(
        Object.entries(rest).flatMap(([name, sent = ""]) => {
          const key = name.replace("field.", "");
          // Browsers send line breaks in the old manner.
          const text = sent.replaceAll("\r\n", "\n");
          return text.trim() === (section.fields[key] ?? "") ? [] : [[key, text]];
        }),
      );
      const isComplete = choice === "complete";
      const status = isComplete ? "received" : section.status;
      saveSection(world, row, section, { fields, status, contact_complete: isComplete }, "collaborator");
    }
    return c.redirect(c.req.path, 303);
  });
}
