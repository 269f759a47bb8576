// What new websites start from, and the pages that come of it.
import type { World } from "../../world.ts";
import { blocks, ofSite, pages, type SiteRow } from "../records.ts";
import { slugOf } from "../../names.ts";

/**
 * A block's type and what it says at first. Without content the block starts empty, apart from the
 * hero, which gets a heading in `buildPages`.
 */
type Section = [type: string, content?: Record<string, unknown>];

/**
 * `kind` tells whether the template is offered for a brand's website or for that of a single
 * event. The keys of `pages` are the page titles.
 */
interface Template {
  key: string;
  kind: "site" | "event_site";
  name: string;
  /** The first one is the home page. */
  pages: Record<string, Section[]>;
}

/**
 * This section and those below are shared by several templates. `buildPages` spreads their content
 * into a new object for each block, so a change on one website doesn't reach the others.
 */
const whatsOn: Section = ["whats_on", { heading: "What's on" }];
const contact: Section = ["contact_form", { heading: "Write to us", submitLabel: "Send" }];
const news: Section = ["newsletter_signup", { heading: "Be the first to know", submitLabel: "Sign up" }];
const about: Section = ["text", { heading: "About us" }];
const aboutEvent: Section = ["text", { heading: "About the event" }];
const tickets: Section = ["checkout", { heading: "Tickets" }];
const travel: Section = ["getting_there", { heading: "Getting there" }];

/**
 * The order here is the order in which templates are offered, except that a festival gets its own
 * event template first.
 */
export const TEMPLATES: Template[] = [
  {
    key: "venue",
    kind: "site",
    name: "Venue",
    pages: {
      Home: [["hero"], ["event_list_featured", { heading: "Coming up" }], about, news],
      "What's on": [["event_calendar", { heading: "What's on", view: "month" }]],
      Visit: [["venue_info", { heading: "Find us" }], contact],
    },
  },
  {
    key: "festival",
    kind: "site",
    name: "Festival",
    pages: { Home: [["hero"], ["countdown", { heading: "It starts in" }], about, whatsOn, news], Travel: [travel] },
  },
  {
    key: "club_nights",
    kind: "site",
    name: "Club nights",
    pages: { Home: [["hero"], whatsOn, ["gallery", { heading: "Last time" }]], Contact: [contact] },
  },
  {
    key: "conference",
    kind: "site",
    name: "Conference",
    pages: { Home: [["hero"], about, ["stats_counter"], whatsOn], Travel: [travel], Contact: [contact] },
  },
  {
    key: "event_concert",
    kind: "event_site",
    name: "Concert",
    pages: { Home: [["hero"], aboutEvent, ["event_lineup", { heading: "Line-up" }], tickets] },
  },
  {
    key: "event_festival",
    kind: "event_site",
    name: "Festival",
    pages: {
      Home: [["hero"], ["countdown", { heading: "Doors open in" }], aboutEvent, tickets],
      "Line-up": [["event_lineup", { heading: "Who plays", view: "timetable" }]],
      Travel: [travel, ["accommodation", { heading: "Where to stay" }]],
    },
  },
];

/** Gives a website the pages of its template; without one, an empty home page. */
export function buildPages(world: World, site: SiteRow, templateKey: unknown): void {
  // An unknown key is treated like a missing one: the website gets a Home page without blocks, and
  // no error.
  const template = TEMPLATES.find(({ key }) => key === templateKey);
  const own = { brandId: site.brandId, siteId: site.id, lock_version: 1 };
  // The place comes from the order of the keys, and place 0 is the home page. A title that is a
  // whole number would break this, as JavaScript puts such keys first.
  for (const [place, [title, sections]] of Object.entries(template?.pages ?? { Home: [] }).entries()) {
    // The home page has an empty slug. Elsewhere the apostrophe goes first, so "What's on" reaches
    // `slugOf` as "Whats on".
    const page = pages(world).create({
      ...own,
      title,
      nav_label: null,
      slug: place ? slugOf(title.replace("'", "")) : "",
      page_type: place ? "standard" : "home",
      show_in_nav: true,
      status: "published",
      seo: {},
      sort_order: place,
    });
    if (!place) site.home_page_id = page.id;
    // The website's name is spread last into a hero's content and so wins over a heading from the
    // template. For other blocks the spread of `false` adds nothing.
    for (const [at, [block_type, content = {}]] of sections.entries())
      blocks(world).create({
        ...own,
        pageId: page.id,
        block_type,
        is_enabled: true,
        content: { ...content, ...(block_type === "hero" && { heading: site.name }) },
        settings: {},
        collection_id: null,
        sort_order: at,
      });
  }
}

/**
 * A text that is left out or empty is skipped and clears nothing.
 */
interface Texts {
  subheading?: string;
  body: string;
  url?: string;
  address?: string;
}

/**
 * Orin's texts for the first banner and the first text of a website, and for the way there. They stand only where there
 * is nothing yet, or her own `earlier` text still: somebody may have written there meanwhile.
 */
export function writeTexts(world: World, site: SiteRow, texts: Texts, earlier?: string): void {
  // Fills one key of the first block of a type. A website without such a block is left as it is.
  function write(type: string, key: string, text?: string): void {
    const block = ofSite(blocks, world, site.id).find(({ block_type }) => block_type === type);
    // With `earlier` "A", a block that reads "A" is overwritten and one that reads "B" is kept.
    // Without `earlier`, whatever is written there stays.
    if (!block || !text || (block.content[key] && block.content[key] !== earlier)) return;
    // Each text written raises the block's lock version, so a hero that gets both a subheading and
    // a url goes from 1 to 3.
    Object.assign(block, { content: { ...block.content, [key]: text }, lock_version: block.lock_version + 1 });
  }
  write("hero", "subheading", texts.subheading);
  write("hero", "url", texts.url);
  // This needs a template with a `getting_there` block. "event_festival" has one, while
  // "event_concert" has none, and there the address isn't written.
  write("getting_there", "intro", texts.address);
  write("text", "body", texts.body);
}
