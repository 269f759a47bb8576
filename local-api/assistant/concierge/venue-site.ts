// The one website that the crawler reads, whatever address it is given.
import { html } from "hono/html";
import type { Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { addOutsidePage, outsidePage } from "../../outside/frame.ts";
import { toApiDay } from "../../times.ts";
import type { World } from "../../world.ts";

/**
 * Shared by the routes that serve the site and by the sources' links to it, so that both stay in
 * step.
 */
export const SITE_PATH = "/_outside/riverside-hall";

/** A page without a category isn't worth answering from. */
const MAIN_PAGES = [
  ["Questions", "faq", "Doors open an hour before the show. Lost property is kept at the box office for a month."],
  ["Cloakroom", "venue", "The cloakroom is by the main entrance and costs £2 an item."],
  ["Accessibility", "venue", "Every floor has step-free access, and there are twelve wheelchair spaces."],
  ["Getting here", "travel", "The number 12 bus stops outside, and the station is a ten-minute walk away."],
  ["House rules", "policies", "Bags larger than A4 and professional cameras stay outside."],
  ["Box office", "tickets", "The box office opens from noon until six, and takes cards only."],
  ["Our story", "about", "Riverside Hall was a grain store until it opened for music in 1987."],
  ["Contact", "contact", "Write to hello@riverside-hall.example, and we reply within a day."],
  ["Cookies", "", "This site keeps a cookie to remember your basket."],
  ["Gallery", "", ""],
];
/**
 * The reach of any depth beyond the table in `pagesWithin`: depths 0, 1 and 2 give 0, 10 and 60
 * pages, and 3 gives 200.
 */
const PAGE_COUNT = 200;

/**
 * Answers for any index, since whatever lies past the ten main pages becomes a news issue. Index
 * 10 is issue 10 - 10 + 1 = 1, and index 59 is issue 50. News has no category, so it isn't useful
 * unless an operator includes it.
 */
export const sitePage = (index: number) => {
  const news = [`News, issue ${index - MAIN_PAGES.length + 1}`, "", "A look back at last month in the hall."];
  const [title = "", category = "", content = ""] = MAIN_PAGES[index] ?? news;
  // The index in the path is the one that the page route below reads back, so a link leads to the
  // same title and content.
  return { title, category, content, path: `${SITE_PATH}/${index}` };
};

/** How many pages are within so many links of the home page. */
export const pagesWithin = (depth: number) => [0, MAIN_PAGES.length, 60][depth] ?? PAGE_COUNT;

/**
 * The position sets the rest. Dates lie at index * 9 - 4 days from the world's now, so the first
 * act was 4 days ago and the others follow in 5, 14, 23 and 32 days. Prices run from £10 to £22 in
 * steps of £3, and the third act is sold out.
 */
const ACTS = ["Marlow Brass Band", "The Lantern Sessions", "Comedy in the Loft", "Tidal Choir", "Late Night Organ"];
/**
 * Smaller than the number of acts, so a source limited to one page misses the last event.
 */
export const EVENTS_PER_PAGE = 4;

/** The site's listing. Its first event is over. */
export const siteEvents = (world: World) =>
  ACTS.map((title, index) => ({
    id: index + 1,
    title,
    starts_at: `${toApiDay(+world.now() + (index * 9 - 4) * DAY)}T19:30:00`,
    is_active: index > 0,
    sold_out: index === 2,
    price_text: `From £${10 + index * 3}`,
    ticket_types: [{ name: "Standing" }, { name: "Seated" }],
  }));

/**
 * The front page lists the events and links to the main pages. News pages aren't linked from it,
 * but their addresses work. Titles and texts pass through `html`, which escapes them.
 */
export function addVenueSite(api: Api): void {
  const about = "Another venue's website. The concierge's sources are read from here, whatever address was typed.";
  addOutsidePage(api, { name: "riverside-hall", title: "Riverside Hall", about }, () => [
    ...siteEvents(api.world).map(
      ({ title, starts_at, price_text }) =>
        html`<article>
          <h2>${title}</h2>
          <p>${starts_at.slice(0, 10)} · ${price_text}</p>
        </article>`,
    ),
    ...MAIN_PAGES.map((_, index) => html`<p><a href="${sitePage(index).path}">${sitePage(index).title}</a></p>`),
  ]);
  // The pattern admits digits only, so `Number` can't give NaN, and `sitePage` has an answer for
  // each index.
  api.app.get(`${SITE_PATH}/:index{[0-9]+}`, (c) => {
    const { title, content } = sitePage(Number(c.req.param("index")));
    return c.html(outsidePage(title, html`<p>${content}</p>`));
  });
}
