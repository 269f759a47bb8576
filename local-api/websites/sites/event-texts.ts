// What an event's website says and shows of the event. It follows the event for as long as nobody changes it there.
import { formatAddress } from "../../../src/kit/values/Address.tsx";
import { escapeHtml } from "../../../src/kit/values/escape-html.ts";
import { announcedStartOf, announcedVenueOf, daysInWords } from "../../events/event-day.ts";
import { isCancelled, isDayUnknown } from "../../tickets/inventory.ts";
import type { EventRow, World } from "../../world.ts";
import { translate } from "../public/words.ts";
import { embeds } from "../embeds/widgets.ts";
import { languages, texts } from "../languages/languages.ts";
import {
  blocks,
  collections,
  domains,
  items,
  ofSite,
  pages,
  sites,
  submissions,
  versions,
  visits,
  type SiteRow,
} from "../records.ts";

/**
 * An empty text stays empty instead of becoming an empty paragraph, and followEvent passes over
 * empty texts.
 */
const paragraph = (text: string) => text && `<p>${escapeHtml(text)}</p>`;

/** What a countdown to the event runs to. */
export const countdownTo = (start = "") => start.replace(" ", "T").slice(0, 16);

/**
 * followEvent calls this for the event before and after a change and pairs the results by key, so
 * what is written here is also what it later looks for on the site.
 */
export function textsAbout(world: World, event: EventRow) {
  const { displayName: name, endDate, descriptions } = event;
  // The first description there is, whatever its language. In about, a text that starts with < is
  // taken as it stands; any other goes into one paragraph, line breaks included, thanks to the s
  // flag.
  const description = Object.values(descriptions ?? {})[0]?.trim();
  const start = announcedStartOf(event);
  const venue = announcedVenueOf(world, event);
  const days = daysInWords({ startDate: start, endDate });
  const news = isCancelled(event) ? "Cancelled" : isDayUnknown(event) && "Postponed";
  const where = event.isOnlineEvent ? "takes place online" : `is coming to ${venue.displayName || "town"}`;
  const line = [news, days, venue.displayName, venue.city].filter(Boolean).join(" · ");
  return {
    name,
    countdown: countdownTo(isCancelled(event) ? "" : start),
    line,
    about: description ? description.replace(/^[^<].*$/s, "<p>$&</p>") : paragraph(line),
    address: paragraph(formatAddress(venue, "full") || (event.venue?.displayName ? "We'll tell you where." : "")),
    invitation: paragraph(
      isCancelled(event) ? `${name} is cancelled.` : `${name} ${where}. Come early, and bring a friend.`,
    ),
  };
}

/** An event that goes to another brand takes its website along. */
function handOver(world: World, site: SiteRow, brandId: string): void {
  const below = [pages, blocks, collections, items, domains, versions, submissions, visits, languages, texts];
  const isBelow = ({ siteId }: { siteId: string }) => siteId === site.id;
  // A snapshot has rows of its own, apart from the tables. Flattening turns its site and its lists
  // of rows into one list, so that a published version changes brand too.
  const published = versions(world)
    .all(isBelow)
    .flatMap(({ snapshot }) => Object.values(snapshot).flat());
  for (const row of [site, ...published]) row.brandId = brandId;
  for (const table of below) for (const row of table(world).all(isBelow)) row.brandId = brandId;
}

/** After a change of the event: visitors read its new day, place and name at once, without another publishing. */
export function followEvent(world: World, event: EventRow, before: EventRow): void {
  const now: Record<string, string> = textsAbout(world, event);
  // Leads from each old text to its new one. Texts that are empty or unchanged are left out: an
  // empty one would stand for any field that is blank. What somebody has rewritten on the site is
  // no key here.
  const changes = Object.fromEntries(
    Object.entries(textsAbout(world, before)).flatMap(([key, text]) =>
      text && text !== now[key] ? [[text, now[key]!]] : [],
    ),
  );
  for (const embed of embeds(world).all(({ event_id }) => event_id === event.id)) embed.brandId = event.ownerId;
  // Sites are looked up by the brand before the change, because the event's own site still belongs
  // to it until handOver has run.
  for (const site of sites(world).all(({ brandId }) => brandId === before.ownerId)) {
    const isOwn = site.event_id === event.id;
    if (isOwn && event.ownerId !== before.ownerId) handOver(world, site, event.ownerId);
    const published = versions(world).all(({ siteId }) => siteId === site.id);
    for (const each of isOwn ? [site, ...published.map(({ snapshot }) => snapshot.site)] : [])
      each.name = translate(each.name, changes);
    // Draft and published blocks are changed alike; with the draft alone, visitors would read the
    // old day until the next publishing.
    for (const block of [...ofSite(blocks, world, site.id), ...published.flatMap(({ snapshot }) => snapshot.blocks)]) {
      const { heading, event_slug: slug, url } = block.content;
      // The brand's other websites may count down to the event, or show it alone.
      const isAbout = isOwn || (block.block_type === "countdown" && heading === before.displayName);
      // Later lines win over the translated content. Slug and picture are replaced only where they
      // still equal the event's old ones, so a picture that somebody has chosen stays.
      const content = {
        ...(isAbout ? translate(block.content, changes) : block.content),
        ...(!!slug && slug === before.slug && { event_slug: event.slug }),
        ...(isOwn && !!url && url === before.imageURL && { url: event.imageURL }),
      };
      // A block that comes out the same keeps its version. Otherwise 2 becomes 3, and an editor
      // who still expects 2 is refused instead of writing the old text back.
      if (JSON.stringify(content) !== JSON.stringify(block.content))
        Object.assign(block, { content, lock_version: block.lock_version + 1 });
    }
  }
}
