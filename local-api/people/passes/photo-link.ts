/*
 * Lets the holder of a pass see a few details about it through a link and upload their photo,
 * without the event team's routes. Both routes open the link from the request first and then find
 * the pass by the link's subjectId. The listener above them stops those links once the pass is no
 * longer that person's.
 */
import { fileIn, keepFile } from "../../artists/document-files.ts";
import type { Api } from "../../api.ts";
import { headerOfLink, links, makeDemoLinks, openLink, stopLink, type LinkRow } from "../../portals/links.ts";
import { toApiTime } from "../../times.ts";
import { whenChanged } from "../../workspace/changes.ts";
import { amend } from "../../workspace/collection.ts";
import { passes, type PassRow } from "../passes.ts";
import { isGivenAway } from "./issuing.ts";

const SMALL_BYTES = 20_000;

/** Whoever had the pass before adds no photo to it any more. One that is declined can come back. */
whenChanged<PassRow>("pass", (world, { before, after }) => {
  // A new pass has no links yet. A deleted, revoked or given-away one loses them, while a change
  // from waiting to declined for the same holder leaves them open.
  if (!before || (after && after.status !== "revoked" && !isGivenAway(before, after))) return;
  const isIts = ({ kind, subjectId }: LinkRow) => kind === "pass-photo" && subjectId === before.id;
  for (const link of links(world).all(isIts)) stopLink(world, link);
});

/** Somebody adds the photo for their own pass, which the link is about. */
export function addPassPhotoLink({ app, world }: Api): void {
  makeDemoLinks(world, { kind: "pass-photo", eventId: "101", subjectId: "22", person: "Duncan Rhee" });
  const path = "/api/links/pass-photo/:token";
  const passOf = ({ subjectId }: LinkRow) => passes(world).find(subjectId)!;

  app.get(path, (c) => {
    const link = openLink(c, "pass-photo");
    const { person_name, photo_url } = passOf(link);
    const { event } = headerOfLink(world, link);
    const expires_at = link.endsAt && toApiTime(link.endsAt);
    const [first_name] = person_name.split(" ");
    return c.json({ data: { first_name, event_name: event?.name, has_photo: !!photo_url, expires_at } });
  });

  app.post(`${path}/photo`, async (c) => {
    const link = openLink(c, "pass-photo");
    const photo = await fileIn(c);
    amend(world, "pass", passOf(link), { photo_url: new URL(keepFile(world, photo), c.req.url).href });
    // The photo is kept either way: 19,999 bytes are answered with "low", 20,000 with "good".
    return c.json({ data: { photo_quality: photo.size < SMALL_BYTES ? "low" : "good" } });
  });
}
