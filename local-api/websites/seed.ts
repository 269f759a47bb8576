// The websites of Lantern Hall: a published one, a draft, and that of an event.
import { slugOf } from "../names.ts";
import type { BlockRow, CollectionRow, ItemRow, PageRow, SiteRow } from "./records.ts";

type Values = Record<string, unknown>;
/**
 * The third part is a key of the sketch's collections. It is turned into an id later, and a name
 * that matches none quietly becomes null.
 */
type Section = [type: string, content: Values, collection?: string];

/**
 * What is left out gets a default in seedContent: empty texts and fields, and the status
 * "published".
 */
interface Entry {
  title: string;
  excerpt?: string;
  fields?: Values;
  html?: string;
  status?: string;
}

interface Sketch {
  site: Partial<SiteRow> & Pick<SiteRow, "id" | "name">;
  /** The first one is the home page. */
  pages: Record<string, Section[]>;
  /**
   * The key serves as the collection's name and as the source of its slug and route prefix, so
   * renaming one moves the addresses of its entries.
   */
  collections?: Record<string, { type: string; hasPages?: boolean; entries: Entry[] }>;
}

const picture = (eventId: number) => `/api/posters/${eventId}.svg`;

/**
 * Other seeds count on this site's order. The replies name blocks 105 and 110, the visits name
 * pages by number, and the versions take the first two, three or four pages. Add new pages and
 * sections at the end to keep those right.
 */
const lanternHall: Sketch = {
  site: {
    id: "1",
    name: "Lantern Hall",
    status: "published",
    published_snapshot_id: "3",
    settings: {
      events_source: "auto",
      footer_text: "Lantern Hall, Quay Street, Bristol BS1 4DA",
      notify_email: "help@lanternhall.example",
      contact: { email: "help@lanternhall.example", phone: "0117 496 0101", address: "Quay Street, Bristol BS1 4DA" },
      social: { instagram: "https://social.example/lanternhall" },
      redirects: [{ from: "/gigs", to: "/whats-on" }],
      autopilot: { list_new_events: true },
    },
    tokens: {
      palette: { background: "#fffaf2", surface: "#f6ead7", text: "#22160e", primary: "#a63d1f", accent: "#e0a12b" },
      typography: { heading: "Fraunces", body: "Work Sans" },
      radii: { button: 24, card: 16 },
      buttons: { style: "solid" },
    },
  },
  pages: {
    Home: [
      [
        "hero",
        {
          heading: "Nights that glow",
          subheading: "Music, comedy and supper on Bristol's old quay.",
          url: picture(101),
          ctaLabel: "See what's on",
          ctaUrl: "/whats-on",
        },
      ],
      ["event_list_featured", { heading: "Coming up", limit: "3" }],
      ["blog_list", { heading: "News from the hall" }, "News"],
      [
        "stats_counter",
        {
          stats: [
            { value: "1896", label: "built" },
            { value: "640", label: "standing" },
          ],
        },
      ],
      ["newsletter_signup", { heading: "First to know", description: "One letter a month.", submitLabel: "Sign up" }],
    ],
    "What's on": [
      ["whats_on", { heading: "What's on" }],
      ["event_calendar", { heading: "The season at a glance", view: "month" }],
    ],
    Visit: [
      [
        "venue_info",
        {
          heading: "Find us",
          address: "Quay Street\nBristol BS1 4DA",
          opening_hours: [{ label: "Box office", hours: "Tuesday to Saturday, 12:00 to 18:00" }],
        },
      ],
      ["faq", { heading: "Before you come" }, "Questions"],
      ["contact_form", { heading: "Write to us", submitLabel: "Send" }],
    ],
    "Private hire": [
      [
        "pricing_table",
        {
          heading: "Hire the hall",
          tiers: [
            { name: "Evening", price: "£900", period: "until midnight", features: "The hall\nSound and lights" },
            {
              name: "Whole day",
              price: "£1,600",
              period: "from 9:00",
              features: "The hall\nThe cellar",
              highlighted: true,
            },
          ],
        },
      ],
      ["contact_form", { heading: "Ask for a date", mode: "private_hire", submitLabel: "Ask" }],
    ],
  },
  collections: {
    News: {
      type: "blog_posts",
      hasPages: true,
      entries: [
        {
          title: "The lanterns are back",
          excerpt: "Forty of them, all repaired by hand.",
          fields: { cover: picture(101), author: "Mara Lindqvist", category: "The hall" },
          html: "<p>They hung here until 1931. On opening night they glow again.</p>",
        },
        {
          title: "A new stage for the cellar",
          excerpt: "More room for small bands.",
          fields: { cover: picture(102), author: "Callum Reid", category: "Building" },
          html: "<p>Two metres wider, and finally with a curtain.</p>",
        },
      ],
    },
    Questions: {
      type: "faqs",
      entries: [
        { title: "Is there a cloakroom?", html: "<p>Yes, beside the stairs. It costs nothing.</p>" },
        { title: "Can I get in with a wheelchair?", html: "<p>Yes, through the door on the quay.</p>" },
      ],
    },
  },
};

/**
 * Without a status, settings or tokens here, this site takes those of newSite and so starts as a
 * draft.
 */
const season: Sketch = {
  site: { id: "2", name: "A Season of Lights" },
  pages: {
    Home: [["hero", { heading: "Six evenings, from Bristol to Kyoto" }]],
    "Line-up": [["lineup", { heading: "Who plays" }, "Artists"]],
  },
  collections: {
    Artists: {
      type: "artists",
      entries: [
        { title: "The Velvet Foxes", fields: { billing: "headliner" } },
        { title: "Ondine Marsh", fields: { billing: "featured" } },
        { title: "Paper Kites Club", fields: { billing: "support" } },
      ],
    },
  },
};

/**
 * Its settings replace the default "auto", and the event it selects is the row in chosenEvents for
 * site 3, which names event 102 as well.
 */
const velvetFoxes: Sketch = {
  site: { id: "3", name: "The Velvet Foxes", event_id: "102", settings: { events_source: "selected" } },
  pages: {
    Home: [
      ["hero", { heading: "The Velvet Foxes", subheading: "One night at Lantern Hall.", url: picture(102) }],
      ["countdown", { heading: "Doors open in" }],
      ["checkout", { heading: "Tickets" }],
    ],
  },
};

const sketches = [lanternHall, season, velvetFoxes];

/**
 * The first page of a site gets the number 01 in seedContent, so site 2 has "201" as its home
 * page. The two ways of making that id must stay in step. The copy keeps the sketches unchanged
 * when a row is edited.
 */
export const seedSites = () => structuredClone(sketches.map(({ site }) => ({ ...site, home_page_id: `${site.id}01` })));

/** The records below the sites. Those of site 1 have the numbers from 101, and so on. */
export function seedContent() {
  const pages: PageRow[] = [];
  const blocks: BlockRow[] = [];
  const collections: CollectionRow[] = [];
  const items: ItemRow[] = [];
  for (const { site, pages: sitePages, collections: siteCollections = {} } of sketches) {
    // Counts the rows that the site already has in that one list: with none, site 2 gets 2 * 100 +
    // 0 + 1 = 201. So a row must be pushed before the next is numbered, and a page and a block can
    // share an id. From its 101st row in a list, site 1 would run into the numbers of site 2.
    const numbered = (rows: { siteId: string }[], place: number) => ({
      id: String(Number(site.id) * 100 + rows.filter(({ siteId }) => siteId === site.id).length + 1),
      brandId: "10",
      siteId: site.id,
      sort_order: place,
      lock_version: 1,
    });
    // Collections go first, because the blocks below look up their ids.
    for (const [place, [name, { type, hasPages = false, entries }]] of Object.entries(siteCollections).entries()) {
      // A collection has no lock_version, so it is taken out.
      const { lock_version: _, ...row } = numbered(collections, place);
      const slug = slugOf(name);
      collections.push({
        ...row,
        name,
        collection_type: type,
        slug,
        route_prefix: `/${slug}`,
        has_detail_pages: hasPages,
      });
      // The place starts at 0 in each collection while the ids run on: the first question of site
      // 1 is item 103 with sort_order 0.
      for (const [at, { title, excerpt = "", fields = {}, html, status = "published" }] of entries.entries())
        items.push({
          ...numbered(items, at),
          collectionId: row.id,
          title,
          excerpt,
          slug: slugOf(title),
          status,
          publish_at: "",
          fields,
          body: html ? { html } : {},
          seo: {},
        });
    }
    // The order of the keys decides which page is the home page. JavaScript puts keys that are
    // whole numbers first, so a page titled "2025" would move ahead of "Home".
    for (const [place, [title, sections]] of Object.entries(sitePages).entries()) {
      // The first page has an empty slug, as it opens at "/". For the others the apostrophe goes
      // before the slug is made, so that "What's on" is treated as "Whats on"; only the first one
      // in a title is removed.
      const page = {
        ...numbered(pages, place),
        title,
        nav_label: null,
        slug: place ? slugOf(title.replace("'", "")) : "",
        page_type: place ? "standard" : "home",
        show_in_nav: true,
        status: "published",
        seo: {},
      };
      pages.push(page);
      // Ids run on across the pages here too. Five blocks on the home page and two on the next
      // make the third on "Visit" number 110. A collection is sought within the same site only, so
      // two sites may use the same name.
      for (const [at, [type, content, collection]] of sections.entries())
        blocks.push({
          ...numbered(blocks, at),
          pageId: page.id,
          block_type: type,
          is_enabled: true,
          content,
          settings: {},
          collection_id: collections.find((each) => each.siteId === site.id && each.name === collection)?.id ?? null,
        });
    }
  }
  // The rows still hold the content and fields objects of the sketches. Copying them gives each
  // caller its own, so an edit in one table can't reach the next seed.
  return structuredClone({ pages, blocks, collections, items });
}
