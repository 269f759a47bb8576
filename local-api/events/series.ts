/*
 * Groups a brand's events into series and serves their management, suggestions for new ones and a
 * public page. Which series an event is in is worked out on each read by seriesOfEvent, from the
 * ids that a series names, its rule and its exclusions; lists, counts and suggestions all go
 * through it. Saving a series or placing an event by hand first releases the events from the
 * brand's other series, so that no two name the same one.
 */
import { html } from "hono/html";
import { readAttributes, Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { automations } from "../messaging/automations/records.ts";
import { slugOf } from "../names.ts";
import { outsidePage } from "../outside/frame.ts";
import { SHOP_PATH } from "../outside/checkout.ts";
import { pageOf, searchIn } from "../paging.ts";
import { addResource } from "../resource.ts";
import { brandFor } from "../rights.ts";
import { table } from "../table.ts";
import { isCancelled, isPublic } from "../tickets/inventory.ts";
import type { EventRow, World } from "../world.ts";
import { announcedStartOf } from "./event-day.ts";
import { eventResource } from "./events.ts";

interface SeriesRow {
  id: string;
  brandId: string;
  name: string;
  description: string;
  /**
   * Either condition is enough, and a rule with neither takes in nothing.
   */
  match_rule: { name_contains?: string; name_starts_with?: string };
  event_ids: string[];
  /** Taken out by hand, whatever the rule says. */
  excludedIds?: string[];
  is_public: boolean;
  slug: string;
  /**
   * While this is set, saving a public series makes its slug from the name; otherwise the slug
   * stays as it was sent.
   */
  slug_auto: boolean;
  lock_version: number;
}

const BLANK = { name: "", description: "", match_rule: {}, is_public: false, slug: "", slug_auto: true };

export const eventSeries = table<SeriesRow>(() =>
  [
    {
      id: "1",
      brandId: "11",
      name: "Northlight Festival",
      event_ids: ["105", "108"],
      match_rule: { name_starts_with: "Northlight Festival" },
    },
    { id: "2", brandId: "10", name: "Lantern Hall nights", event_ids: ["101", "102", "106"] },
  ].map(({ match_rule = {}, ...row }) => ({ ...BLANK, ...row, match_rule, lock_version: 1 })),
);

/**
 * Compares without regard to case, and an exclusion beats both conditions. The checks for an empty
 * text matter, as every name includes and starts with "".
 */
function takesIn({ match_rule: rule, excludedIds }: SeriesRow, { id, displayName }: EventRow): boolean {
  const name = displayName.toLowerCase();
  const [part, start] = [rule.name_contains?.toLowerCase(), rule.name_starts_with?.toLowerCase()];
  return !excludedIds?.includes(id) && ((!!part && name.includes(part)) || (!!start && name.startsWith(start)));
}

/** An event is in one series: the one that names it, else the oldest whose rule takes it in. */
export function seriesOfEvent(world: World, event: EventRow): SeriesRow | undefined {
  // Only the present owner's series count, so an event that moves to another brand drops out of
  // its series even while its id is still named there. All named ids are tried before any rule.
  const all = eventSeries(world).all(({ brandId }) => brandId === event.ownerId);
  return all.find(({ event_ids }) => event_ids.includes(event.id)) ?? all.find((series) => takesIn(series, event));
}

/**
 * Sorts by the dates as text, with events that have no start first.
 */
export const eventsOfSeries = (world: World, seriesId: string): EventRow[] =>
  world.events
    .all((event) => seriesOfEvent(world, event)?.id === seriesId)
    .toSorted((one, other) => (one.startDate ?? "").localeCompare(other.startDate ?? ""));

/** An event's name without what counts its editions. */
const stemOf = ({ displayName }: EventRow) =>
  displayName.replace(/[\s:,–-]*(\b(vol\.?|volume|part|edition)\s*)?#?\d+$/i, "").trim();

export function addSeriesRoutes(api: Api): void {
  const { app, world } = api;
  const base = "brand/:brandId/event-series";
  const ofBrand = (id: string) => eventSeries(world).all(({ brandId }) => brandId === id);
  const slugFor = (row: SeriesRow) => {
    const taken = (slug: string) => ofBrand(row.brandId).some((one) => one.id !== row.id && one.slug === slug);
    const stem = slugOf(row.name);
    // If another series of the brand has "summer", series 7 gets "summer-7"; a name that leaves no
    // slug at all gives "series-7".
    return row.slug_auto ? (taken(stem) || !stem ? `${stem || "series"}-${row.id}` : stem) : row.slug;
  };
  // The keeper is recognised as an object and not by its id, so a copy of its row would not be
  // spared.
  const release = (brandId: string, eventIds: string[], keeper?: SeriesRow) => {
    for (const other of ofBrand(brandId).filter((one) => one !== keeper))
      other.event_ids = other.event_ids.filter((id) => !eventIds.includes(id));
  };
  // Runs on creation and on change. Ids are made strings because events are looked up by string
  // ids, while these routes hand out some ids as numbers. A series that isn't public keeps its
  // slug untouched.
  function settle(row: SeriesRow) {
    release(row.brandId, row.event_ids.map(String), row);
    return { slug: row.is_public ? slugFor(row) : row.slug, event_ids: row.event_ids.map(String) };
  }

  app.get(`/api/${base}/picker-options`, (c) => {
    const query = c.req.query();
    const all = ofBrand(brandFor(c, "brand.view").id).map(({ id, name }) => ({ id: Number(id), name }));
    const found = searchIn(all, query, ({ name }) => [name]).toSorted((a, b) => a.name.localeCompare(b.name));
    const { rows, page, perPage, hasMore } = pageOf(found, query, 25);
    // Looked up among all the series and not in the page found, so the chosen one is answered even
    // when the search leaves it out. Without selected_id the number is NaN, which equals nothing,
    // and the answer is null.
    const selected = all.find(({ id }) => id === Number(query.selected_id)) ?? null;
    return c.json({ data: rows, selected, meta: { page, per_page: perPage, has_more: hasMore } });
  });

  app.get(`/api/${base}/suggestions`, (c) => {
    const brand = brandFor(c, "brand.manage");
    const loose = world.events.all((event) => event.ownerId === brand.id && !seriesOfEvent(world, event));
    // Events are grouped by name without the edition: "Lantern Night Vol. 3" and "Lantern Night
    // #4" both give "Lantern Night". Groups of one are dropped, and so are names that were only a
    // number.
    const data = [...new Set(loose.map(stemOf))].flatMap((name) => {
      const events = loose.filter((event) => stemOf(event) === name).map(({ id }) => ({ event_id: Number(id) }));
      const suggestion = { name, suggested_rule: { name_starts_with: name }, events, event_count: events.length };
      return name && events.length > 1 ? [suggestion] : [];
    });
    return c.json({ data });
  });

  const resource = addResource(api, {
    path: base,
    table: eventSeries,
    may: { read: "brand.view", write: "brand.manage" },
    fields: { ...BLANK, event_ids: [] },
    // A slug is checked only if it is public and written by hand, since slugFor makes the others
    // unique. Events that the series named before are let through even if they belong to another
    // brand by now; otherwise such a series could not be saved again.
    check: ({ name, slug, slug_auto, is_public, event_ids, brandId }, { others, before }) => ({
      name: !name.trim() && "Required",
      slug:
        is_public &&
        !slug_auto &&
        (/^[\w-]+$/.test(slug)
          ? others.some((one) => one.slug === slug) && "Another series has this link"
          : "A link needs letters, digits, underscores or hyphens"),
      event_ids:
        event_ids.some(
          (id) => !before?.event_ids.includes(String(id)) && (world.events.find(id)?.ownerId ?? brandId) !== brandId,
        ) && "Not an event of this brand",
    }),
    onCreate: settle,
    onChange: settle,
    // Active automatic messages stop the removal with a 409 that tells how many there are. When
    // the request asks to pause them, they are paused and not deleted, and the removal goes on.
    onRemove({ id }, { query }) {
      const inUse = automations(world).all(({ series_id, status }) => series_id === id && status === "active");
      if (inUse.length && !query.pause_automatic_messages)
        throw new Refusal(409, "Automatic messages are sent for this series.", {
          code: "series_has_automatic_messages",
          beside: { count: inUse.length },
        });
      for (const row of inUse) Object.assign(row, { status: "paused", version: row.version + 1 });
    },
    version: "lock_version",
    show: (row) => ({
      ...row,
      event_count: eventsOfSeries(world, row.id).length,
      public_path: row.is_public ? `/series/${row.brandId}/${row.slug}` : null,
    }),
    arrange: (rows) => rows.toSorted((one, other) => one.name.localeCompare(other.name)),
  });

  app.get(`/api/${base}/:id/events`, async (c) => {
    const events = eventsOfSeries(world, (await resource.rowFor(c)).id);
    return c.json({ data: events.map((event) => eventResource(world, event, userOf(c, world))) });
  });

  app.put("/api/brand/:brandId/events/:eventId/event-series", async (c) => {
    const brand = brandFor(c, "brand.manage");
    const event = world.events.find(c.req.param("eventId"));
    const { series_id } = await readAttributes<{ series_id?: string | null }>(c);
    const series = ofBrand(brand.id).find(({ id }) => id === String(series_id));
    // Refuses before anything is released, so a wrong series leaves the event where it was. An
    // empty series_id is no error: it takes the event out.
    if (event?.ownerId !== brand.id || (series_id && !series)) throw new Refusal(404, "This doesn't exist any more");
    // No keeper here: the chosen series lets go of the event too, so the push below can't name it
    // twice.
    release(brand.id, [event.id]);
    // Taking an event out excludes it from every series of the brand, or a rule would take it back
    // at once. Adding it by hand later needs no clearing of that, because named ids are looked at
    // before rules and exclusions.
    if (series) series.event_ids.push(event.id);
    else for (const one of ofBrand(brand.id)) one.excludedIds = [...(one.excludedIds ?? []), event.id];
    return c.json({ data: { series_id: series?.id ?? null } });
  });

  app.get(`${SHOP_PATH}/series/:brandId/:slug`, (c) => {
    // A series that isn't public gets the same answer as one that doesn't exist.
    const series = ofBrand(c.req.param("brandId")).find((one) => one.is_public && one.slug === c.req.param("slug"));
    if (!series) return c.notFound();
    const events = eventsOfSeries(world, series.id).filter(
      (each) => each.status === "published" && !isCancelled(each) && isPublic(each),
    );
    const lines = events.map((each) => html`<p>${announcedStartOf(each)?.slice(0, 10)} ${each.displayName}</p>`);
    return c.html(
      outsidePage(
        series.name,
        html`<p>${series.description}</p>
          ${lines}`,
      ),
    );
  });
}
