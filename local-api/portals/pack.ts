/*
 * Serves one person's document pack by a link: the page, an item's day sheet and the files, each
 * of which opens the link anew before anything is looked up.
 */
import type { Api } from "../api.ts";
import { packFileOf, packPageOf, packSheetOf } from "../artists/packs/pack-page.ts";
import { DAY } from "../clock.ts";
import { sendFile } from "../files.ts";
import { makeDemoLinks, openLink } from "./links.ts";

/** Somebody's own copy of a document pack. */
export function addPackLink({ app, world }: Api): void {
  const endsAt = new Date(+world.startedAt + 30 * DAY);
  makeDemoLinks(world, { kind: "pack", eventId: "101", subjectId: "2", person: "Juniper Vale", endsAt });
  const path = "/api/links/pack/:token";

  app.get(path, (c) => c.json({ data: packPageOf(world, openLink(c, "pack")) }));
  app.get(`${path}/items/:item/day-sheet`, (c) => {
    // A day left out is passed on as an empty text.
    const sheet = packSheetOf(world, openLink(c, "pack"), Number(c.req.param("item")), c.req.query("day") ?? "");
    return c.json({ data: sheet });
  });
  app.get(`${path}/files/:key`, (c) => {
    const file = packFileOf(world, openLink(c, "pack"), c.req.param("key"));
    // A text is an address to send the browser to; anything else is a file that is sent from here.
    return typeof file === "string" ? c.redirect(file) : sendFile(c, file);
  });
}
