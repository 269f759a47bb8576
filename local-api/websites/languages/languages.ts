/*
 * Keeps a website's translations into further languages and serves the routes by which a brand
 * orders, edits, accepts and publishes them. Each text row is a working copy that ties one text of
 * the site to one language, and followSite brings these rows in line with the site before
 * languages are listed or translated. Pending rows are worked off in steps by a job on the world's
 * clock. Publishing copies the finished translations into the language's `live` table, and
 * translateSite draws on that table, so edits reach visitors with the next publish.
 */
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { SECOND } from "../../clock.ts";
import { addResource } from "../../resource.ts";
import { brandFor } from "../../rights.ts";
import { table } from "../../table.ts";
import { toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { translate } from "../public/words.ts";
import { sites, snapshotOf, type SiteSnapshot } from "../records.ts";
import { liveVersionOf, SITE_PATH } from "../sites.ts";
import { textsOf, type SiteText } from "./site-texts.ts";

/** What stands in place of each text, under the record that the text belongs to: "page:101". */
type Translations = Record<string, Record<string, string>>;

/**
 * The match stops at the first character that is no letter, digit or underscore after the id. So
 * "page:101:title" gives "page:101", and "block:7.2:name" gives "block:7": rows, questions and
 * captions all count towards their block.
 */
const recordOf = ({ key }: SiteText) => /^\w+:\w+/.exec(key)![0];

/** What visitors of a language see of a website. */
export function translateSite(snapshot: SiteSnapshot, live: Translations): SiteSnapshot {
  const inWords = <Row extends { id: string }>(place: SiteText["place"], row: Row): Row =>
    translate(row, live[`${place}:${row.id}`] ?? {});
  return {
    site: inWords("site", snapshot.site),
    pages: snapshot.pages.map((row) => inWords("page", row)),
    blocks: snapshot.blocks.map((row) => {
      const block = inWords("block", row);
      // A calendar's category is compared with those of the events, which have no translation.
      if (row.block_type === "event_calendar") block.content.category = row.content.category;
      return block;
    }),
    collections: snapshot.collections.map((row) => inWords("collection", row)),
    items: snapshot.items.map((row) => inWords("item", row)),
  };
}

/** A further language of a website. */
interface LanguageRow {
  id: string;
  brandId: string;
  siteId: string;
  locale: string;
  /** Its own name for itself, by which visitors find it. */
  name: string;
  /** What visitors read for as long as the language is live. */
  live: Translations | null;
  /**
   * Set by each publish and left in place by unpublish, so `live` alone tells whether visitors
   * have the language.
   */
  published_at?: string;
  /**
   * Absent until the first job, which `show` reports as idle.
   */
  job_status?: "idle" | "queued" | "running";
}

interface TextRow extends SiteText {
  id: string;
  brandId: string;
  siteId: string;
  locale: string;
  translation: string | null;
  /** The original of that translation. */
  translated: string;
  /**
   * The job takes up "pending" rows only and leaves them as "needs_review" or "failed". "accepted"
   * and "edited" come from people.
   */
  status: "needs_review" | "accepted" | "edited" | "pending" | "failed";
  /**
   * Tries by the job so far. The staged failure below depends on its being 0 the first time.
   */
  attempts: number;
  lock_version: number;
}

export const languages = table<LanguageRow>();
export const texts = table<TextRow>();

export const liveLanguagesOf = (world: World, siteId: string) =>
  languages(world).all((language) => language.siteId === siteId && !!language.live);

type Of = Pick<LanguageRow, "siteId" | "locale">;
const textRows = (world: World, { siteId, locale }: Of) =>
  texts(world).all((text) => text.siteId === siteId && text.locale === locale);

/**
 * With `translated` "Hello" and `source` now "Hi there", the translation is stale. A row without a
 * translation isn't, although its `translated` differs from the source too.
 */
const isStale = ({ translation, translated, source }: TextRow) => translation !== null && translated !== source;

/** There is no translator here: the original stands in for its translation, with the language's name. */
const asTranslated = (source: string, { name }: LanguageRow) => source.replace(/(<\/\w+>)?$/, ` (${name})$1`);

/** Whether visitors read a translation. They do as long as the published website has its original. */
function isRead(world: World, text: TextRow): boolean {
  const { siteId, key, translated, translation } = text;
  // The live table must hold exactly this translation under the original it was made from, and the
  // published snapshot must still have that original under the same key. After an edit the answer
  // is therefore no until the language is published again.
  const language = liveLanguagesOf(world, siteId).find(({ locale }) => locale === text.locale);
  const published = liveVersionOf(world, sites(world).find(siteId)!);
  return (
    !!translation &&
    language?.live?.[recordOf(text)]?.[translated] === translation &&
    !!published &&
    textsOf(published.snapshot).some((each) => each.key === key && each.source === translated)
  );
}

/**
 * Texts per step of one second. Thirty waiting texts take three steps: 12, 12 and 6.
 */
const PER_STEP = 12;

/** Orin's work on the waiting texts. The longest one is too much for her at first. */
function startJob(world: World, language: LanguageRow): void {
  // One job per language is enough, since each step reads the waiting rows again and so picks up
  // those added meanwhile.
  if (language.job_status === "queued" || language.job_status === "running") return;
  language.job_status = "queued";
  world.clock.after(SECOND, function step() {
    language.job_status = "running";
    const all = textRows(world, language);
    // Measured over all rows, not just the waiting ones, so that a short text doesn't become the
    // longest once the others are done.
    const longest = Math.max(...all.map(({ source }) => source.length));
    const waiting = all.filter(({ status }) => status === "pending");
    for (const text of waiting.slice(0, PER_STEP)) {
      // The old count is tested before it goes up: at 0 the longest text fails, and when it is
      // ordered again the count is 1 and it succeeds. Texts that share the greatest length all
      // fail the first time.
      const hasFailed = !text.attempts++ && text.source.length === longest;
      const done = {
        status: "needs_review",
        translation: asTranslated(text.source, language),
        translated: text.source,
      };
      // A failure changes the status and version alone, so an earlier translation and its original
      // stay on the row.
      Object.assign(text, hasFailed ? { status: "failed" } : done, { lock_version: text.lock_version + 1 });
    }
    // `waiting` was counted before this step's work, so more than 12 means that some are left.
    if (waiting.length > PER_STEP) world.clock.after(SECOND, step);
    else language.job_status = "idle";
  });
}

/** Follows the site's own texts. New ones are translated without being asked for. */
function followSite(world: World, language: LanguageRow): void {
  const { siteId, brandId, locale } = language;
  // Starts with every row of the language. Each text found on the site is taken out, and what
  // remains at the end has left the site.
  const known = new Map(textRows(world, language).map((text) => [text.key, text]));
  for (const text of textsOf(snapshotOf(world, sites(world).find(siteId)!))) {
    const held = known.get(text.key);
    known.delete(text.key);
    // Only the source moves on. The translation and its `translated` stay, which is how isStale
    // notices the change.
    if (held) held.source = text.source;
    else {
      const blank = { translation: null, translated: "", status: "pending", attempts: 0, lock_version: 1 } as const;
      texts(world).create({ ...text, ...blank, brandId, siteId, locale });
      // Called for each new text, but only the first call queues a job. It begins a second later,
      // when the rest of the rows are there as well.
      startJob(world, language);
    }
  }
  for (const { id } of known.values()) texts(world).remove(id);
}

const languageOf = (locale: string) => locale.split("-")[0]!;

/** What a language calls itself. */
export function ownNameOf(locale: string): string {
  // The region is dropped first, so "pt-BR" is named as "pt" is. "fr" gives "français", which
  // becomes "Français".
  const name = new Intl.DisplayNames(locale, { type: "language" }).of(languageOf(locale)) ?? locale;
  return name.charAt(0).toUpperCase() + name.slice(1);
}

const englishNames = new Intl.DisplayNames("en", { type: "language" });

function show(world: World, language: LanguageRow) {
  const { locale, live, published_at, job_status = "idle" } = language;
  const all = textRows(world, language);
  // Each row has one status, so these five counts add up to the total. `stale` cuts across them.
  const countOf = (status: TextRow["status"]) => all.filter((text) => text.status === status).length;
  return {
    locale,
    name: englishNames.of(locale),
    job_status,
    job_error: null,
    is_published: !!live,
    published_at: published_at ?? null,
    counts: {
      needs_review: countOf("needs_review"),
      accepted: countOf("accepted"),
      edited: countOf("edited"),
      pending: countOf("pending"),
      failed: countOf("failed"),
      total: all.length,
      stale: all.filter(isStale).length,
    },
  };
}

export function addLanguageRoutes(api: Api): void {
  const { app, world } = api;
  const path = `${SITE_PATH}/languages`;
  const languagesOf = (siteId: string) => languages(world).all((language) => language.siteId === siteId);

  app.get(`/api/${path}`, (c) => {
    brandFor(c, "brand.manage");
    const found = languagesOf(c.req.param("siteId"));
    // Reading the list also writes: rows are added, updated or removed, and new texts start a job,
    // so that the counts below fit the site as it is now.
    for (const language of found) followSite(world, language);
    return c.json({ data: found.map((language) => show(world, language)) });
  });

  app.post(`/api/${path}/translate`, async (c) => {
    const { id: brandId } = brandFor(c, "brand.manage");
    const siteId = c.req.param("siteId");
    const { locales = [] } = await readAttributes<{ locales?: string[] }>(c);
    // For a site in "en-GB" this is "en", and choosing "en" is then refused.
    const own = languageOf(sites(world).find(siteId)!.locale);
    refuseFields({
      locales:
        (!locales.length && "Choose a language") ||
        (locales.includes(own) && `Your website is in ${englishNames.of(own)} already`),
    });
    for (const locale of locales) {
      // A language ordered before keeps its row and its reviewed texts. A locale named twice in
      // one request finds the row that its first turn created.
      const known = languagesOf(siteId).find((language) => language.locale === locale);
      const language =
        known ?? languages(world).create({ brandId, siteId, locale, name: ownNameOf(locale), live: null });
      // Has to come before the loop below, because isStale needs the current sources.
      followSite(world, language);
      // What people have reviewed stays as it is, and their own words do even when the original has changed.
      for (const text of textRows(world, language))
        if (["needs_review", "failed"].includes(text.status) || (text.status === "accepted" && isStale(text)))
          text.status = "pending";
      // followSite starts a job for new texts only, so the rows just set back to pending need this
      // call.
      startJob(world, language);
    }
    return c.json({ data: languagesOf(siteId).map((language) => show(world, language)) }, 202);
  });

  // What an action returns is the answer. One that returns nothing is answered with the language
  // as `show` gives it.
  const actions: Record<string, (language: LanguageRow) => object | void> = {
    "accept-all"(language) {
      const open = textRows(world, language).filter(({ status }) => status === "needs_review");
      for (const text of open) Object.assign(text, { status: "accepted", lock_version: text.lock_version + 1 });
      return { accepted: open.length };
    },
    publish(language) {
      // Status plays no part: a translation that still awaits review goes live too.
      const translated = textRows(world, language).filter(({ translation }) => translation !== null);
      if (!translated.length)
        throw new Refusal(409, "Orin hasn't translated any texts yet", { code: "not_translated" });
      // Built anew each time, so translations of texts that have left the site don't linger.
      language.live = {};
      // Filed by record and then by original, as in "page:101", "Welcome", "Welcome (Français)".
      // The key is the original that was translated, not the current source. Equal originals
      // within one record share an entry, and the last one wins.
      for (const text of translated) (language.live[recordOf(text)] ??= {})[text.translated] = text.translation!;
      language.published_at = toApiTime(world.now());
    },
    unpublish: (language) => void (language.live = null),
  };
  for (const [name, act] of Object.entries(actions))
    app.post(`/api/${path}/:locale/${name}`, (c) => {
      brandFor(c, "brand.manage");
      const language = languagesOf(c.req.param("siteId")).find(({ locale }) => locale === c.req.param("locale"));
      if (!language) throw new Refusal(404, "This language isn't on the website any more");
      return c.json({ data: act(language) ?? show(world, language) });
    });

  addResource(api, {
    path: `${path}/:locale/texts`,
    table: texts,
    may: "brand.manage",
    only: ["list", "change"],
    version: "lock_version",
    fields: { translation: "", status: "needs_review" },
    check: ({ translation }, { sent }) => ({
      translation: "translation" in sent && !translation?.trim() && "Enter the translation",
    }),
    perPage: 20,
    arrange: (rows, { query: { status = "all" } }) =>
      rows.filter((text) => status === "all" || (status === "stale" ? isStale(text) : text.status === status)),
    onChange(text, { sent }) {
      const language = languagesOf(text.siteId).find(({ locale }) => locale === text.locale)!;
      // Sending a translation makes the text "edited", whatever status comes with it.
      const status = "translation" in sent ? "edited" : text.status;
      // Going back to pending queues the job and leaves `translated` alone. Any other change ties
      // the translation to the current source, so accepting a stale one ends its staleness.
      if (status === "pending") startJob(world, language);
      else return { translated: text.source, status };
    },
    show: (text) => ({
      id: Number(text.id),
      place: text.place,
      status: text.status,
      source: text.source,
      translation: text.translation,
      is_stale: isStale(text),
      is_live: isRead(world, text),
      lock_version: text.lock_version,
    }),
  });
}
