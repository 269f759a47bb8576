/*
 * Keeps the outside sources that a brand's concierge reads, and imitates reading them with timed
 * steps on the world's clock. A reading doesn't store events or pages: it moves the status, the
 * phase and the counts on the row, and `eventsOf` and `pagesOf` derive their lists from those
 * counts at each request. Creating or changing a source starts a reading through `readIfChanged`,
 * while the scrape route starts one directly. An operator's decisions sit on the row and are laid
 * over the derived pages.
 */
import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { SECOND } from "../../clock.ts";
import { addResource } from "../../resource.ts";
import { brandFor } from "../../rights.ts";
import { sum } from "../../rows.ts";
import { table } from "../../table.ts";
import type { World } from "../../world.ts";
import { EVENTS_PER_PAGE, pagesWithin, SITE_PATH, siteEvents, sitePage } from "./venue-site.ts";
import { widgets } from "./widgets.ts";

/**
 * Each crawling step lasts a second and raises the count of found pages by at most this many.
 */
const PAGES_PER_SECOND = 20;

/**
 * These defaults also give `SourceRow` its types, so the casts are needed to let the null fields
 * hold an id later.
 */
const FIELDS = {
  url: "",
  source_kind: "events",
  source_type: "listing",
  label: "",
  platform_name: "",
  widget_id: null as string | null,
  event_id: null as string | null,
  max_pages: 1,
  crawl_depth: 2,
  refresh_interval_minutes: 1440,
  enabled: true,
};

/**
 * A function rather than a constant, so that sources don't share one `decisions` object.
 */
const unread = () => ({
  last_status: "pending",
  last_error: "",
  consecutive_failures: 0,
  last_checked_at: null as string | null,
  cached_content: "",
  crawl_phase: "idle",
  /** Counts the readings, so that a new one ends the one before. */
  reading: 0,
  /** How many of the site's events or pages the last reading found, and the most that any has. */
  found: 0,
  everFound: 0,
  decisions: {} as Record<number, string>,
});

export type SourceRow = typeof FIELDS & ReturnType<typeof unread> & { id: string; brandId: string };

/**
 * Seeded sources count as read from the start, without waiting for the clock.
 */
export const sources = table<SourceRow>((world) =>
  [
    {
      id: "1",
      url: "https://www.riverside-hall.example/whats-on",
      label: "Partner venue",
      platform_name: "Riverside Hall",
    },
    { id: "2", url: "https://www.riverside-hall.example/questions", label: "Venue FAQ", source_kind: "knowledge" },
  ].map((own) => {
    // `own` is spread last so that a seed overrides the defaults, such as `source_kind` for the
    // second one.
    const source = { ...FIELDS, ...unread(), brandId: "10", ...own };
    finishReading(world, source);
    return source;
  }),
);

/** A site whose name starts with "broken." can't be read. */
const isBroken = ({ url }: SourceRow) => new URL(url).hostname.startsWith("broken.");

/**
 * Ends a reading at once. A failure adds to `consecutive_failures` but leaves `found` and
 * `cached_content` as an earlier reading set them; a success resets the count. Both set
 * `last_checked_at`, which `pagesOf` takes as the sign that pages have been judged.
 */
function finishReading(world: World, source: SourceRow): void {
  Object.assign(source, { crawl_phase: "done", last_checked_at: world.now().toISOString() });
  if (isBroken(source)) {
    source.consecutive_failures++;
    return void Object.assign(source, { last_status: "error", last_error: "The page couldn't be reached" });
  }
  Object.assign(source, { last_status: "ok", last_error: "", consecutive_failures: 0 });
  if (source.source_kind === "knowledge") source.cached_content = sitePage(0).content;
  // One page gives 4 events. Two give 8, but the site lists five, so the slice in `eventsOf`
  // returns five.
  if (source.source_kind === "events") source.found = source.max_pages * EVENTS_PER_PAGE;
}

/** A page is read in a moment; a website goes through crawling and selecting. */
function scheduleReading(world: World, source: SourceRow): void {
  // Steps already on the clock can't be called back, so each compares this number with the row's
  // and does nothing once a newer reading has begun.
  const reading = ++source.reading;
  let seconds = 1;
  // `seconds` rises as steps are queued, not as they run, so the first fires after one second, the
  // second after two, and so on.
  const next = (step: () => unknown) =>
    world.clock.after(seconds++ * SECOND, () => source.reading === reading && step());
  source.last_status = "pending";
  if (source.source_kind === "website" && !isBroken(source)) {
    // With a depth of 2 and `max_pages` of 45, total is min(60, 45) = 45. The count reaches 20, 40
    // and 45 at seconds 1, 2 and 3, selecting starts at 4 and the reading ends at 8. While
    // crawling, `found` doesn't fall below `everFound`; it drops to the new total when selecting
    // starts, and pages beyond it become inactive.
    const total = Math.min(pagesWithin(source.crawl_depth), source.max_pages);
    source.crawl_phase = "crawling";
    for (let read = 0; read < total; read += PAGES_PER_SECOND)
      next(
        () => (source.found = source.everFound = Math.max(source.everFound, Math.min(read + PAGES_PER_SECOND, total))),
      );
    next(() => Object.assign(source, { crawl_phase: "selecting", found: total }));
    // Lengthens the selecting phase: the last step comes four seconds after it starts instead of
    // one.
    seconds += 3;
  }
  next(() => finishReading(world, source));
}

const isCrawling = ({ crawl_phase }: SourceRow) => ["crawling", "selecting"].includes(crawl_phase);

/**
 * Lists nothing until a reading has set `found`. A source of type "event" stands for a single
 * event, so it gets the first active one: the site's first is over, and the second is chosen once
 * `found` is at least 2.
 */
export function eventsOf(world: World, source: SourceRow) {
  const listed = source.source_kind === "events" ? siteEvents(world).slice(0, source.found) : [];
  const events = source.source_type === "event" ? listed.filter(({ is_active }) => is_active).slice(0, 1) : listed;
  return events.map((event) => ({ ...event, platform: source.platform_name }));
}

/**
 * Covers every page that any reading has found, so that those missing from the last one still
 * appear, as inactive. The index counts from 0, while the `id` shown counts from 1.
 */
export const pagesOf = (source: SourceRow) =>
  Array.from({ length: source.everFound }, (_, id) => {
    const { title, category, content, path } = sitePage(id);
    // A new reading doesn't clear `last_checked_at`, so pages keep their judgement while a site is
    // crawled again.
    const isJudged = !!source.last_checked_at;
    const decision = source.decisions[id] ?? "auto";
    // An operator's decision outweighs the category, but not absence from the last reading. The
    // cookie page (index 8) has no category, so "auto" leaves it out and "include" brings it in.
    // The gallery (index 9) can be included too, yet `has_content` stays false because its text is
    // empty.
    const isUseful = id < source.found && (decision === "auto" ? isJudged && !!category : decision === "include");
    const reason = category ? "Answers what visitors often ask." : "Nothing here helps a visitor plan their night.";
    return {
      id: id + 1,
      path,
      title,
      ai_category: isJudged ? category || "other" : null,
      ai_reason: isJudged ? reason : null,
      effective_useful: isUseful,
      has_content: isUseful && !!content,
      cached_content: isUseful ? content : null,
      status: content ? "ok" : "empty",
      is_active: id < source.found,
      operator_decision: decision,
    };
  });

export function addSourceRoutes(api: Api): void {
  const { app, world } = api;
  const path = "brands/:brandId/concierge-external-sources";

  // Leaves the bookkeeping fields out of the answer and works out the counts afresh, so they
  // follow the reading's progress.
  function show(source: SourceRow) {
    const { brandId: _brand, reading: _reading, found, everFound: _ever, decisions: _decisions, ...shown } = source;
    return {
      ...shown,
      crawl_in_progress: isCrawling(source),
      active_event_count: eventsOf(world, source).filter(({ is_active }) => is_active).length,
      page_count: source.source_kind === "website" ? found : 0,
      useful_page_count: pagesOf(source).filter((page) => page.effective_useful).length,
    };
  }

  // Takes rows as `show` returns them, since `active_event_count` exists only there. Just enabled
  // event sources count: one failing of two is "degraded", two of two is "failing", and none at
  // all is "ok".
  function summaryOf(rows: ReturnType<typeof show>[]) {
    const active = rows.filter(({ enabled, source_kind }) => enabled && source_kind === "events");
    const failing = active.filter(({ last_status }) => last_status === "error").length;
    return {
      health: failing ? (failing < active.length ? "degraded" : "failing") : "ok",
      active_sources: active.length,
      failing_sources: failing,
      active_events: sum(active, (source) => source.active_event_count),
    };
  }

  // The fields whose change calls for a new reading. A new label, for one, leaves this text the
  // same.
  const whatIsRead = (source: SourceRow) => [source.url, source.max_pages, source.crawl_depth].join();
  // Keyed by the row itself. A seeded source has no entry before its first change, so that change
  // starts a reading if the source is enabled, even when only the label differs.
  const lastAsked = new WeakMap<SourceRow, string>();
  function readIfChanged(source: SourceRow) {
    if (source.enabled && lastAsked.get(source) !== whatIsRead(source)) scheduleReading(world, source);
    lastAsked.set(source, whatIsRead(source));
  }

  const resource = addResource(api, {
    path,
    table: sources,
    may: "brand.manage",
    only: ["list", "read", "create", "change"],
    fields: FIELDS,
    // Each entry is either a falsy value, meaning no objection, or the message to show. The
    // pattern is needed beside `canParse`, which accepts other schemes too, and `isBroken` relies
    // on the address being parseable. An unknown widget or event fails like another brand's,
    // because its owner is undefined.
    check: ({ url, brandId, widget_id, event_id }) => ({
      url: !(/^https?:\/\//i.test(url) && URL.canParse(url)) && "Use a full web address",
      widget_id: widget_id && widgets(world).find(widget_id)?.brandId !== brandId && "This brand has no such widget",
      event_id: event_id && world.events.find(event_id)?.ownerId !== brandId && "This brand has no such event",
    }),
    // The bookkeeping must be in place before the reading is scheduled. Without it
    // `++source.reading` would give NaN, which equals nothing, and no step would ever run.
    onCreate: (source) => readIfChanged(Object.assign(source, unread())),
    onChange: readIfChanged,
    show,
    list: ({ rows }) => ({
      data: rows,
      meta: { reference_full_text_enabled: true, summary: summaryOf(rows as ReturnType<typeof show>[]) },
    }),
  });
  const one = `/api/${path}/:id`;
  // Inactive rows are left out unless the query has `include_inactive=1` exactly.
  const listed = <Row extends { is_active: boolean }>(c: Context, rows: Row[]) =>
    rows.filter(({ is_active }) => is_active || c.req.query("include_inactive") === "1");

  // Deleting switches the source off and keeps the row, with its decisions and counts, so a later
  // change can enable it again.
  app.delete(one, async (c) => c.json({ data: show(Object.assign(await resource.rowFor(c), { enabled: false })) }));

  app.post(`${one}/scrape`, async (c) => {
    const source = await resource.rowFor(c);
    if (!source.enabled) throw new Refusal(422, "This source is disabled");
    scheduleReading(world, source);
    // Answers 202 because the reading is still on the clock; the row shown here is "pending".
    return c.json({ data: show(source) }, 202);
  });

  app.get(`${one}/events`, async (c) => {
    // Every event links to the site's front page, resolved against the request's address so that
    // the link keeps the host that was called.
    const url = new URL(SITE_PATH, c.req.url).href;
    const events = listed(c, eventsOf(world, await resource.rowFor(c)));
    return c.json({
      data: events.map((event) => ({ ...event, url, ticket_url: url })),
      meta: { count: events.length },
    });
  });

  app.get(`${one}/pages`, async (c) => {
    const source = await resource.rowFor(c);
    const pages = listed(c, pagesOf(source)).map(({ path: at, ...page }) => ({
      ...page,
      url: new URL(at, c.req.url).href,
    }));
    const meta = {
      crawl_phase: source.crawl_phase,
      crawl_in_progress: source.crawl_phase === "crawling",
      count: pages.length,
      useful_count: pages.filter((page) => page.effective_useful).length,
    };
    return c.json({ data: pages, meta });
  });

  app.put(`${one}/pages/:pageId`, async (c) => {
    const brand = brandFor(c, "brand.manage");
    const source = sources(world).find(c.req.param("id"));
    const index = Number(c.req.param("pageId")) - 1;
    const { decision } = await readAttributes<{ decision: string }>(c);
    // A missing source has no brand, so it fails the first test and `pagesOf` isn't reached. A
    // `pageId` of "0", "x" or one past the end yields no page, and all of these get the same 404.
    if (source?.brandId !== brand.id || !pagesOf(source)[index])
      throw new Refusal(404, "This page doesn't exist any more");
    refuseFields({ decision: !["include", "exclude", "auto"].includes(decision) && "Not a decision" });
    // Stored under the index from 0, as `pagesOf` looks it up. Readings don't touch decisions, so
    // they outlast a new crawl; "auto" has the same effect as having none.
    source.decisions[index] = decision;
    return c.json({ data: pagesOf(source)[index] });
  });
}
