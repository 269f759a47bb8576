// What Orin finds to improve on a website. Every idea follows from the site's own records.
import { collectionTypeOf } from "../../../src/websites/page/collection-types.ts";
import { escapeHtml } from "../../../src/kit/values/escape-html.ts";
import { HOUR } from "../../clock.ts";
import { groupBy, sum } from "../../rows.ts";
import { stockOf } from "../../tickets/inventory.ts";
import { typesForEverybody } from "../../tickets/on-offer.ts";
import type { Collection } from "../../table.ts";
import { toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { itemSlugOf } from "../content/content.ts";
import { eventsOf } from "../events/site-events.ts";
import { blocks, chosen, chosenEvents, collections, items, media, ofSite, pages } from "../records.ts";
import { countdownTo } from "../sites/event-texts.ts";
import { submissions, type BlockRow, type SiteRow } from "../records.ts";

/**
 * Keyed by the names that the user sees, which can differ from those in the record: "meta_title"
 * goes into the title of a page's seo.
 */
type Texts = Record<string, string>;

/** The way back, open for as long as nobody has changed the same again. */
export interface PutBack {
  isOpen: () => boolean;
  go: () => void;
}

/**
 * What was found, as plain data, with a function that carries it out. The kind, the target and the
 * field or question in params tell one finding from another; other params, such as percent_sold,
 * may change while it stays the same idea.
 */
export interface Finding {
  kind: string;
  category: string;
  priority?: "high";
  params?: Record<string, string | number | null>;
  target?: Partial<
    Record<"page_id" | "block_id" | "collection_id" | "item_id" | "shop_product_id" | "media_id", string>
  >;
  /**
   * This is for the preview alone. The way back goes by what the record held when the change was
   * made.
   */
  before?: Texts;
  /**
   * These are the proposed texts, which apply() gets with the user's own in place of those that
   * are editable.
   */
  after?: Texts;
  editable?: string[];
  /** Changes the draft and gives the way back. Without it, the user has to do it. */
  apply?: (texts: Texts) => PutBack;
}

/**
 * Anything but a string counts as blank, and so does a string of spaces.
 */
const textOf = (value: unknown) => (typeof value === "string" ? value.trim() : "");
const isBlank = (value: unknown) => !textOf(value);

/** Changes a record, or a part of it such as its search texts. */
function change<Row extends object>(row: Row, texts: object, part?: keyof Row): PutBack {
  // Read afresh each time, because write() puts a new object in the place of the part.
  const now = (): object => (part ? (row[part] as object) : row);
  // Looks at nothing but the changed names, so an edit elsewhere in the same record leaves the way
  // back open. Values are compared as JSON, which lets objects such as an item's body match by
  // content.
  const inPlace = (names: object) => JSON.stringify(Object.keys(names).map((name) => Reflect.get(now(), name)));
  const before = Object.fromEntries(Object.keys(texts).map((name) => [name, Reflect.get(now(), name)]));
  function write(next: object): void {
    // The other names in the part are kept: a new title in seo leaves the rest of seo alone.
    Object.assign(row, part ? { [part]: { ...now(), ...next } } : next);
    // Both the change and its way back count as an edit of a record that has a version.
    if ("lock_version" in row) Object.assign(row, { lock_version: Number(row.lock_version) + 1 });
  }
  write(texts);
  // Has to come after write(), as it's what the record must still hold for the way back to be
  // open. If a title was set to "Jazz" and somebody makes it "Blues", the way back closes.
  const written = inPlace(texts);
  return { isOpen: () => inPlace(texts) === written, go: () => write(before) };
}

/** For a record that an idea has added. */
const removal = <Row extends { id: string; lock_version?: number }>(
  rows: Collection<Row>,
  { id, lock_version }: Row,
): PutBack => ({
  // The version is the one from when the record was added, so a later edit that raises it closes
  // the way back. For rows without a version, being there is enough.
  isOpen: () => rows.all((row) => row.id === id && row.lock_version === lock_version).length > 0,
  go: () => void rows.remove(id),
});

function addSection(
  world: World,
  site: SiteRow,
  pageId: string,
  of: Pick<BlockRow, "block_type" | "content">,
): PutBack {
  const others = ofSite(blocks, world, site.id).filter((block) => block.pageId === pageId);
  const own = { brandId: site.brandId, siteId: site.id, pageId, is_enabled: true, settings: {}, collection_id: null };
  // The new section goes half a step behind the page's first: between 0 and 1 it gets 0.5, and no
  // other section needs a new number. On an empty page it gets 0.5 as well.
  const block = blocks(world).create({
    ...own,
    ...of,
    sort_order: (others[0]?.sort_order ?? 0) + 0.5,
    lock_version: 1,
  });
  return removal(blocks(world), block);
}

/**
 * Compares what the site lists with what it would list automatically, and looks for events that
 * are close to selling out.
 */
function findInEvents(world: World, site: SiteRow): Finding[] {
  const paramsOf = ({ event }: ReturnType<typeof eventsOf>[number]) => ({
    event_name: event.name,
    starts_at: event.starts_at ?? null,
  });
  const listed = eventsOf(world, site);
  // Without settings, eventsOf() takes its automatic way, whatever the site has chosen.
  const upcoming = eventsOf(world, { ...site, settings: {} });
  const home = ofSite(pages, world, site.id).find(({ page_type }) => page_type === "home");
  const hasCountdown = ofSite(blocks, world, site.id).some(({ block_type }) => block_type === "countdown");
  // Only a site that picks its events by hand can miss one or keep a finished one. A site with an
  // event_id is left out of both.
  const isChosen = site.settings.events_source === "selected" && !site.event_id;

  // Compared by id, because each call of eventsOf() builds new objects.
  const missing = isChosen
    ? upcoming.filter((each) => !listed.some((one) => one.shop_product_id === each.shop_product_id))
    : [];
  const finished = isChosen ? listed.filter(({ event }) => event.availability === "past") : [];
  // The share of tickets sold, in whole percent: 25 left of 200 gives 87. Rounding down keeps 999
  // of 1000 at 99, so that 100 means nothing is left. Without any tickets it is 0, which avoids
  // dividing by zero.
  const soldOf = (eventId: number) => {
    const event = world.events.find(String(eventId))!;
    const types = typesForEverybody(world, event);
    const all = sum(types, ({ maxInventory }) => maxInventory);
    return all ? Math.floor((1 - sum(types, (type) => stockOf(world, type)) / all) * 100) : 0;
  };
  const nearlySoldOut = listed.filter(({ shop_product_id: id }) => soldOf(id) >= 80 && soldOf(id) < 100);
  return [
    ...missing.slice(0, 3).map((each): Finding => {
      const id = String(each.shop_product_id);
      return {
        kind: "event_not_listed",
        category: "events",
        params: paramsOf(each),
        target: { shop_product_id: id },
        apply() {
          const row = chosenEvents(world).create({ ...chosen("", site.id, id, listed.length), brandId: site.brandId });
          return removal(chosenEvents(world), row);
        },
      };
    }),
    ...finished.map((each): Finding => {
      const id = String(each.shop_product_id);
      return {
        kind: "past_event_featured",
        category: "events",
        params: paramsOf(each),
        target: { shop_product_id: id },
        apply() {
          // The row is there, since finished events are looked for only where the list comes from
          // chosen rows. It's held on to here, so that going back restores the same row with its
          // texts and place.
          const row = ofSite(chosenEvents, world, site.id).find((one) => one.shop_product_id === id)!;
          chosenEvents(world).remove(row.id);
          return { isOpen: () => true, go: () => void chosenEvents(world).add(row) };
        },
      };
    }),
    ...nearlySoldOut.slice(0, home && !hasCountdown ? 1 : 0).map((each): Finding => {
      const date = countdownTo(each.event.starts_at);
      const content = { heading: each.event.name, date, timezone: each.event.timezone };
      return {
        kind: "event_nearly_sold_out",
        category: "growth",
        priority: "high",
        params: { ...paramsOf(each), percent_sold: soldOf(each.shop_product_id) },
        target: { shop_product_id: String(each.shop_product_id) },
        // There is a home page whenever this exists, as the list above is cut to nothing without
        // one. Once the countdown is there, hasCountdown ends the suggestion.
        apply: () => addSection(world, site, home!.id, { block_type: "countdown", content }),
      };
    }),
  ];
}

function findInPages(world: World, site: SiteRow): Finding[] {
  // Sections that are switched off don't count, so a page that has nothing else is reported as
  // empty.
  const sections = ofSite(blocks, world, site.id).filter(({ is_enabled }) => is_enabled);
  return ofSite(pages, world, site.id).flatMap((page): Finding[] => {
    const params = { page_title: page.title };
    const own = sections.filter(({ pageId }) => pageId === page.id);
    // An image may stand under any of three names, and one of them is enough. A page gets one such
    // finding, for the first hero without an image.
    const bare = own.find(({ block_type, content }) => {
      const { url, imageUrl, image_url } = content;
      return block_type === "hero" && [url, imageUrl, image_url].every(isBlank);
    });
    const target = { page_id: page.id };
    const found: Finding[] = [];
    if (!own.length) found.push({ kind: "page_empty", category: "content", priority: "high", params, target });
    if (bare)
      found.push({ kind: "hero_missing_image", category: "design", params, target: { ...target, block_id: bare.id } });
    // Either text is enough to leave the page alone. An empty page is skipped too, having its own
    // finding above.
    if (own.length && isBlank(page.seo.title) && isBlank(page.seo.description))
      found.push({
        kind: "page_missing_seo",
        category: "seo",
        params,
        target,
        before: { meta_title: "", meta_description: "" },
        after: {
          meta_title: `${page.title} | ${site.name}`,
          meta_description: `${page.title} at ${site.name}: dates, tickets and everything to know before you come.`,
        },
        editable: ["meta_title", "meta_description"],
        // Turns the names shown to the user into those that seo uses.
        apply: ({ meta_title: title, meta_description: description }) => change(page, { title, description }, "seo"),
      });
    return found;
  });
}

function findInCollections(world: World, site: SiteRow): Finding[] {
  const lists = ofSite(collections, world, site.id);
  const entries = ofSite(items, world, site.id).flatMap((item): Finding[] => {
    const list = lists.find(({ id }) => id === item.collectionId);
    // An item whose collection isn't among the site's own has no name to show, so it's passed
    // over.
    if (!list) return [];
    const params = { item_title: item.title, collection_name: list.name };
    const target = { collection_id: list.id, item_id: item.id };
    const { cover, photos } = item.fields;
    // One photo makes up for a missing cover.
    const isBare = isBlank(cover) && !(Array.isArray(photos) && photos.length);
    const isPerson = ["artists", "speakers", "team"].includes(list.collection_type);
    const found: Finding[] = [];
    if (collectionTypeOf(list.collection_type).hasPhotos && isBare)
      found.push({ kind: "item_missing_image", category: "design", params, target });
    // An excerpt or a body will do as a text about somebody.
    if (isPerson && isBlank(item.excerpt) && isBlank(item.body.html))
      found.push({
        kind: "item_missing_bio",
        category: "content",
        params,
        target,
        before: { bio: "" },
        after: { bio: `${item.title} has been winning over audiences for years, and comes to ${site.name} now.` },
        editable: ["bio"],
        // What the user typed becomes HTML here, so it has to be escaped: "Rock & Roll" is stored
        // with "&amp;amp;".
        apply: ({ bio = "" }) => change(item, { body: { html: `<p>${escapeHtml(bio)}</p>` } }),
      });
    return found;
  });

  const faqs = lists.find(({ collection_type }) => collection_type === "faqs");
  // Every answer in a form that ends in a question mark counts as a question, whichever field it
  // was typed in.
  const asked = submissions(world)
    .all(({ siteId, status }) => siteId === site.id && status !== "spam")
    .flatMap(({ fields }) => fields.map(({ value }) => value.trim()).filter((value) => value.endsWith("?")));
  // Questions count as the same only if they are written the same, apart from spaces around them.
  // Two make a repetition.
  const repeated = [...groupBy(asked, (question) => question)].filter(([, all]) => all.length > 1);
  // Without a list for questions there is nowhere to put an answer, and a question that is already
  // an item's title needs none.
  const answers = repeated.flatMap(([question, all]): Finding[] =>
    !faqs || ofSite(items, world, site.id).some(({ title }) => title === question)
      ? []
      : [
          {
            kind: "faq_from_questions",
            category: "content",
            params: { question, times_asked: all.length },
            target: { collection_id: faqs.id },
            after: { question, answer: "Write to us, and we will tell you before you come." },
            editable: ["question", "answer"],
            // The title is the question as the user left it, and the slug follows from that title.
            // The item starts as a draft.
            apply({ question: title = "", answer = "" }) {
              const own = { brandId: site.brandId, siteId: site.id, collectionId: faqs.id, lock_version: 1 };
              const slug = itemSlugOf(world, { collectionId: faqs.id, title });
              const texts = { title, excerpt: "", slug, body: { html: `<p>${escapeHtml(answer)}</p>` } };
              const state = { status: "draft", publish_at: "", fields: {}, seo: {}, sort_order: 99 };
              const item = items(world).create({ ...own, ...texts, ...state });
              return removal(items(world), item);
            },
          },
        ],
  );
  return [...entries, ...answers];
}

function findAround(world: World, site: SiteRow): Finding[] {
  const pictures = media(world).all(({ siteId, alt_text }) => siteId === site.id && isBlank(alt_text));
  // One filled entry is enough; a missing map is as empty as one with blank texts.
  const isEmpty = (map: unknown) => !Object.values(map ?? {}).some((value) => !isBlank(value));
  const hours = 24;
  const since = toApiTime(world.now().getTime() - hours * HOUR);
  // Both times are text in the API's form, so they can be compared as they are. Three such
  // messages within the last 24 hours make a burst.
  const spam = submissions(world).all(
    ({ siteId, status, created_at }) => siteId === site.id && status === "spam" && created_at > since,
  );
  const found = pictures.map((picture): Finding => {
    // Takes off the last extension and turns dashes and underscores into spaces:
    // "summer-night_2.jpg" becomes "summer night 2".
    const name = picture.file_name.replace(/\.\w+$/, "").replaceAll(/[-_]/g, " ");
    return {
      kind: "media_missing_alt",
      category: "accessibility",
      target: { media_id: picture.id },
      after: { image_url: picture.url, alt_text: `A poster with the word “${name}”` },
      editable: ["alt_text"],
      apply: ({ alt_text = "" }) => change(picture, { alt_text }),
    };
  });
  // These two have no target, so a site has one open idea of each kind at most, and no apply(), so
  // the user has to fill in the details.
  if (isEmpty(site.settings.contact)) found.push({ kind: "missing_contact_details", category: "content" });
  if (isEmpty(site.settings.social)) found.push({ kind: "missing_social_links", category: "growth" });
  if (spam.length >= 3)
    found.push({ kind: "form_spam_burst", category: "inbox", priority: "high", params: { count: spam.length, hours } });
  return found;
}

/**
 * Looking changes nothing on the site; that happens once somebody calls a finding's apply().
 */
export const findIdeas = (world: World, site: SiteRow): Finding[] => [
  ...findInEvents(world, site),
  ...findInPages(world, site),
  ...findInCollections(world, site),
  ...findAround(world, site),
];

/** Orin's words where pages have none. She writes them when she is asked to fill the site. */
export function writeMissingTexts(world: World, site: SiteRow): Finding[] {
  // Unlike in findInPages(), sections that are switched off count here, so a page that has only
  // those doesn't get another intro.
  const sections = ofSite(blocks, world, site.id);
  const intro = `${site.name} opens its doors for music, laughter and good company. Find your night and join us.`;
  return ofSite(pages, world, site.id).flatMap((page): Finding[] => {
    const own = sections.filter(({ pageId }) => pageId === page.id);
    // The field goes into params to keep the heading and the subheading of one hero apart, as both
    // have the same page and block for a target.
    const write = (field: string, key: string, text: string, apply: Finding["apply"], block_id?: string): Finding => ({
      kind: "ai_copy",
      category: "content",
      params: { field, page_title: page.title },
      target: { page_id: page.id, ...(block_id && { block_id }) },
      before: { [key]: "" },
      after: { [key]: text },
      editable: [key],
      apply,
    });
    // Changes one name within the content and leaves the others as they are.
    const put = (block: BlockRow, key: string, text = "") => change(block, { [key]: text }, "content");
    const found = own.flatMap((block): Finding[] => {
      const { block_type: type, content, id } = block;
      // The user edits plain text under "text", while the section keeps it as HTML under "body".
      if (type === "text" && isBlank(content.body))
        return [write("intro", "text", intro, ({ text = "" }) => put(block, "body", `<p>${escapeHtml(text)}</p>`), id)];
      if (type !== "hero") return [];
      const lines = { heading: `See you at ${site.name}`, subheading: "Everything we have planned, in one place." };
      return Object.entries(lines)
        .filter(([key]) => isBlank(content[key]))
        .map(([key, line]) => {
          // A subheading is shown as "text" but stored under its own name, hence the two names in
          // the next line.
          const shown = key === "heading" ? key : "text";
          return write(`hero_${key}`, shown, line, (texts) => put(block, key, texts[shown]), id);
        });
    });
    if (own.length) return found;
    // A page without sections has no block to name yet, so its finding targets the page alone, and
    // carrying it out adds the section.
    const add = ({ text = "" }: Texts) =>
      addSection(world, site, page.id, { block_type: "text", content: { body: `<p>${escapeHtml(text)}</p>` } });
    return [write("intro", "text", intro, add)];
  });
}
