/*
 * Keeps the sections of a venue's page, with routes to edit them and a public page that shows the
 * published ones. Each edit of a section names the version it started from, and a stale one is
 * refused with 409. Changes run through `current`, which finds and checks the row, and `change`,
 * which raises the version and writes the history. Removed sections stay in the table, so they can
 * be restored. The public page shows one language at a time.
 */
import type { Context } from "hono";
import { html } from "hono/html";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { SHOP_PATH } from "../../outside/checkout.ts";
import { outsidePage } from "../../outside/frame.ts";
import { pageOf } from "../../paging.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { table } from "../../table.ts";
import { venueFor, venues } from "./venues.ts";

/**
 * `version` goes up with each change and guards against overwriting somebody else's. `sortOrder`
 * counts within a kind for sections added later, so it may have gaps or repeat across kinds.
 */
interface SectionRow {
  id: string;
  venueId: string;
  kind: string;
  heading: string;
  body: string;
  isPublished: boolean;
  sourceLanguage: string;
  version: number;
  sortOrder: number;
  isRemoved?: boolean;
}
type Sent = Partial<SectionRow>;

/**
 * Also the order on the public page: texts come first, then questions.
 */
const KINDS = ["text", "question"];

export const venueSections = table<SectionRow>(() =>
  [
    ["text", "About the hall", "A former lamp works, with room for 600 standing and a balcony of 120 seats."],
    ["text", "Getting here", "Ten minutes on foot from the station. The 8 and the 72 stop at the door."],
    ["question", "Is there a cloakroom?", "Yes, beside the box office. It costs £2 a coat."],
  ].map(([kind = "", heading = "", body = ""], sortOrder) => {
    // Spread into each seeded row below. The index of the list gives both the place, from 0, and
    // the id, from "1".
    const written = { isPublished: true, sourceLanguage: "en", version: 1 };
    return { id: String(sortOrder + 1), venueId: "301", kind, heading, body, sortOrder, ...written };
  }),
);

const history = table<Record<"id" | "venueId" | "action" | "heading" | "actorCustomerId" | "createdAt", string>>();

export function addVenuePageRoutes({ app, world }: Api): void {
  const sections = venueSections(world);
  // Without a kind, all sections of the venue come back, sorted by place alone.
  const onPage = (venueId: string, kind?: string) =>
    sections
      .all((row) => row.venueId === venueId && !row.isRemoved && (!kind || row.kind === kind))
      .sort((a, b) => a.sortOrder - b.sortOrder);
  // One after the last: texts at 0 and 1 give 2. With no section of that kind, -1 + 1 gives 0.
  const lastPlace = (venueId: string, kind: string) => (onPage(venueId, kind).at(-1)?.sortOrder ?? -1) + 1;

  function note(c: Context, action: string, { venueId, heading }: SectionRow): void {
    // Keeps the date and time to the second, in UTC, without the mark for the zone.
    const createdAt = world.now().toISOString().slice(0, 19);
    history(world).create({ venueId, action, heading, actorCustomerId: userOf(c, world).id, createdAt });
  }

  function change(c: Context, action: string, row: SectionRow, values: Sent) {
    // `Object.assign` returns the row itself, so the history gets the heading as it is after the
    // change. The version stands last, so `values` can't set it.
    note(c, action, Object.assign(row, values, { version: row.version + 1 }));
    return c.json({ data: { section: row } });
  }

  // Gives the row together with what was sent, after checking the right, the row's state and the
  // version in that order. Callers may change the row straight away.
  async function current(c: Context, { isRemoved = false } = {}) {
    const row = sections.find(c.req.param("id"));
    venueFor(c, row?.venueId);
    // Editing and removing want a section that is on the page, restoring wants a removed one. The
    // wrong state reads like a missing row.
    if (!row || !!row.isRemoved !== isRemoved) throw new Refusal(404, "This isn't there any more");
    const sent = await readAttributes<Sent>(c);
    // A missing version becomes NaN, which equals nothing, so it is refused as well. The answer
    // carries the present row, so that a client can show what changed.
    if (Number(sent.version) !== row.version) throw new Refusal(409, "Somebody else has changed this", { data: row });
    return { row, sent };
  }

  function wordsOf({ heading = "", body = "", isPublished = true, sourceLanguage = "" }: Sent, venueId: string) {
    // A heading or a body is enough, but spaces alone aren't.
    refuseFields({
      body: !(heading + body).trim() && "Required",
      sourceLanguage: !venues(world).find(venueId)?.languages.includes(sourceLanguage) && "Not a language of this page",
    });
    return { heading, body, isPublished, sourceLanguage };
  }

  app.get("/api/venues/:venueId/page", (c) => {
    const { id, name, languages } = venueFor(c);
    return c.json({ data: { name, sections: onPage(id), languages } });
  });

  app.get("/api/venues/:venueId/page/removed", (c) => {
    const { id } = venueFor(c);
    return c.json({ data: { sections: sections.all((row) => row.venueId === id && !!row.isRemoved) } });
  });

  app.get("/api/venues/:venueId/page/history", (c) => {
    const { id } = venueFor(c);
    const all = history(world).all(({ venueId }) => venueId === id);
    const { rows, total } = pageOf(all.toReversed(), c.req.query());
    return c.json({ data: { history: rows, total } });
  });

  app.post("/api/venues/:venueId/page", async (c) => {
    const { id: venueId, languages } = venueFor(c);
    const { kind = "", ...sent } = await readAttributes<Sent>(c);
    refuseFields({ kind: !KINDS.includes(kind) && "Required" });
    // The page's first language is the default. It stands before `sent`, so a language in the
    // request wins.
    const words = wordsOf({ sourceLanguage: languages[0], ...sent }, venueId);
    // The section and its entry in the history are made in the same callback, so neither is
    // written without the other.
    const section = oncePerRequestKey(c, world, () => {
      const row = sections.create({ ...words, venueId, kind, version: 1, sortOrder: lastPlace(venueId, kind) });
      note(c, "created", row);
      return row;
    });
    return c.json({ data: { section } }, 201);
  });

  app.put("/api/venues/:venueId/page/order", async (c) => {
    const { id } = venueFor(c);
    const { kind, order = [] } = await readAttributes<{ kind?: string; order?: Sent[] }>(c);
    const rows = onPage(id, kind);
    // Gives -1 for a section that isn't in the list. `order[-1]` is undefined, so the version
    // check below refuses it.
    const placeOf = (row: SectionRow) => order.findIndex((sent) => sent.id === row.id);
    // Equal length, with each row found, means that every section is named exactly once. An id
    // sent twice would leave another out.
    if (order.length !== rows.length || rows.some((row) => Number(order[placeOf(row)]?.version) !== row.version))
      throw new Refusal(409, "Somebody else has changed this page");
    // Compares positions and not `sortOrder`, which may have gaps. Turning A, B, C into B, A, C
    // moves A and B, while C keeps its version. If nothing moved, no history is written.
    const moved = rows.filter((row, place) => placeOf(row) !== place);
    // All rows are numbered afresh from 0, which closes gaps.
    for (const row of rows) row.sortOrder = placeOf(row);
    for (const row of moved) row.version += 1;
    // A new order doesn't say which of two swapped sections was the one moved.
    if (moved[0]) note(c, "reordered", { ...moved[0], heading: "" });
    return c.json({ data: { sections: onPage(id, kind) } });
  });

  app.put("/api/venue-page-sections/:id", async (c) => {
    const { row, sent } = await current(c);
    // What wasn't sent comes from the row, so a request may change a single field.
    const words = wordsOf({ ...row, ...sent }, row.venueId);
    const switched = words.isPublished ? "published" : "unpublished";
    // Switching the publication gives the entry its name, even if the words changed in the same
    // request.
    return change(c, words.isPublished === row.isPublished ? "updated" : switched, row, words);
  });

  app.delete("/api/venue-page-sections/:id", async (c) =>
    change(c, "removed", (await current(c)).row, { isRemoved: true }),
  );

  app.post("/api/venue-page-sections/:id/restore", async (c) => {
    const { row } = await current(c, { isRemoved: true });
    // Goes to the end of its kind, since its old place may be taken by now.
    return change(c, "restored", row, { isRemoved: false, sortOrder: lastPlace(row.venueId, row.kind) });
  });

  app.get(`${SHOP_PATH}/venue/:id`, (c) => {
    const venue = venues(world).find(c.req.param("id"));
    if (!venue) return c.html(outsidePage("This venue doesn't exist", ""), 404);
    const { languages } = venue;
    // An unknown or missing language falls back to the venue's first one.
    const language = languages.find((each) => each === c.req.query("language")) ?? languages[0];
    // Going kind by kind keeps texts and questions apart, each sorted by place. Sections in
    // another language are left out, not shown untranslated.
    const published = KINDS.flatMap((kind) => onPage(venue.id, kind)).filter(
      ({ isPublished, sourceLanguage }) => isPublished && sourceLanguage === language,
    );
    // Gives false in place of the links if there is nothing to switch to.
    const switches = languages.length > 1 && languages.map((each) => html`<a href="?language=${each}">${each}</a> `);
    // The `html` tag escapes the heading and the body, so markup typed into them shows as text.
    // `pre-line` keeps the line breaks of the body.
    const entries = published.map(
      ({ heading, body }) =>
        html`<article lang="${language}">
          <h2>${heading}</h2>
          <p style="white-space: pre-line">${body}</p>
        </article>`,
    );
    return c.html(outsidePage(venue.name, [switches, entries]));
  });
}
