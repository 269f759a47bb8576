// What other websites get of the embeds: the scripts, and what these may show and sell.
import type { Context } from "hono";
import { cors } from "hono/cors";
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { announcedStartOf, announcedVenueOf } from "../../events/event-day.ts";
import { joinCheckout, SHOP_PATH, shopPathOf } from "../../outside/checkout.ts";
import { widgetPage } from "../../outside/frame.ts";
import { isOnSale } from "../../outside/shop.ts";
import { isFromSite } from "../../outside/visiting-site.ts";
import { tradeSettingsOf } from "../../site/traders/trade-settings.ts";
import { listedTraders } from "../../site/trader-directory.ts";
import { whenAndWhere } from "../../times.ts";
import type { EventRow, World } from "../../world.ts";
import { upcomingOf } from "../events/site-events.ts";
import { publicLineupOf } from "../lineup.ts";
import { embedLoader, OLDER_LOADER } from "./loader.ts";
import {
  embeds,
  EMBEDS_PATH,
  LOADER_PATH,
  previewedEmbed,
  snippetOf,
  tradersPagePath,
  type EmbedRow,
} from "./widgets.ts";

/**
 * What the loader posts, taken from the data attributes of its script tag. An event, a preview or
 * a key says what is to be shown; they are tried in that order.
 */
interface Asked {
  view: string;
  key?: string;
  preview?: string;
  event?: string;
}

/**
 * Tells an unknown key (401) from an embed that is switched off (403). The start route and the
 * checkout both use it, so switching off or changing a key takes effect in both.
 */
function widgetOf(world: World, key: string): EmbedRow {
  const [widget] = embeds(world).all((row) => row.key === key);
  if (!widget) throw new Refusal(401, "This embed's key isn't valid.");
  if (!widget.enabled) throw new Refusal(403, "This embed is switched off.");
  return widget;
}

/** The widget that a page may show: by a preview that still runs, or by its key from an allowed site. */
function admit(c: Context, { key = "", preview }: Asked): EmbedRow {
  const { world } = c.var;
  // A preview wins over a key and skips the checks on enabled and allowed_origins, so an organiser
  // can look at an embed that is switched off.
  if (preview) {
    const widget = previewedEmbed(world, preview);
    if (!widget) throw new Refusal(401, "This preview has expired.");
    return widget;
  }
  const widget = widgetOf(world, key);
  // An empty list allows any site, so the origin is checked only when the list has entries.
  if (widget.allowed_origins.length && !isFromSite(c, widget.allowed_origins, widget.brandId))
    throw new Refusal(403, "This embed may not be shown on this site.");
  return widget;
}

/**
 * A widget tied to an event sells that one, or nothing if the event is gone; one without sells the
 * brand's upcoming events.
 */
const soldBy = (world: World, { event_id, brandId }: EmbedRow) =>
  event_id ? world.events.all(({ id }) => id === event_id) : upcomingOf(world, brandId);

/**
 * Brings traders, performers and sets into the one row shape that the loader draws: name, about,
 * and at times note or picture. A view other than "traders" or "lineup" gets the sets.
 */
function rowsOf(world: World, { id }: EventRow, view: string) {
  if (view === "traders")
    return listedTraders(world, id).map(({ name, description, pitch }) => ({ name, note: pitch, about: description }));
  // An event without a public line-up gives empty lists, and so no rows, instead of an error.
  const { sets = [], performers = [] } = publicLineupOf(world, id) ?? {};
  if (view === "lineup")
    return performers.map(({ name, image_url, bio }) => ({ name, picture: image_url, about: bio ?? "" }));
  return sets.map(({ title, starts_at, stage_name }) => ({
    name: title,
    about: whenAndWhere(starts_at, stage_name),
  }));
}

function headOfTraders(world: World, { id }: EventRow) {
  const { directory_intro: intro, directory_default_view: layout } = tradeSettingsOf(world, id);
  return { intro, layout };
}

export function addPublicEmbedRoutes({ app, world }: Api): void {
  // Makes a route handler for a fixed script. The code is built once, when the routes are added,
  // and not for each request.
  const script = (code: string) => (c: Context) =>
    c.body(code, 200, { "Content-Type": "text/javascript; charset=utf-8" });
  // Only the path goes into the script; the browser resolves it against the address that the
  // script was loaded from.
  app.get(LOADER_PATH, script(embedLoader(`${EMBEDS_PATH}/start`)));
  app.get(`${SHOP_PATH}/resources/js/widget.js`, script(OLDER_LOADER));

  // Pages on other origins have to read the answer, so this must come before the routes under
  // EMBEDS_PATH, as Hono runs handlers in the order they were added.
  app.use(`${EMBEDS_PATH}/*`, cors());
  app.post(`${EMBEDS_PATH}/start`, async (c) => {
    // The loader sends its JSON as a plain string without a content type of its own, so the body
    // is parsed whatever the header says.
    const asked: Asked = await c.req.json();
    // The ready-made snippets name an event, and need no widget.
    const [named] = world.events.all(
      ({ id, slug, status }) => status === "published" && [id, slug].includes(asked.event),
    );
    // An event that was asked for but isn't published ends here, rather than falling through to
    // the check of a key.
    if (asked.event && !named) throw new Refusal(404, "There is no such event.");
    const widget = named ? undefined : admit(c, asked);
    // Exactly one source applies: the widget's events, or the named one. What isn't on sale drops
    // out, and with an empty list the loader says that no events are on sale.
    const events = (widget ? soldBy(world, widget) : [named!]).filter((event) => isOnSale(world, event));
    const source = {
      utm_medium: "embed",
      utm_source: URL.parse(c.req.header("Origin") ?? "")?.hostname ?? "preview",
      ...(widget && { embed: widget.key }),
    };
    // For a named event there is no widget, so theme and css are empty and the undefined fields
    // are left out of the JSON. Rows go out only for a named event.
    return c.json({
      events: events.map((event) => ({
        name: event.displayName,
        about: whenAndWhere(announcedStartOf(event), announcedVenueOf(world, event).displayName),
        checkout: new URL(shopPathOf(event, source), c.req.url),
      })),
      rows: named && rowsOf(world, named, asked.view),
      ...(named && asked.view === "traders" && headOfTraders(world, named)),
      perPage: widget?.listing_per_page,
      theme: widget?.theme_config ?? {},
      css: widget?.custom_css ?? "",
      success: { mode: widget?.success_mode, url: widget?.success_redirect_url, message: widget?.success_message },
    });
  });

  // The page is built around the same snippet that other websites paste, so it shows what they
  // would show. The route comes from tradersPagePath as well, which keeps links and route in step.
  app.get(`${tradersPagePath(":event")}`, (c) =>
    c.html(widgetPage("Traders", snippetOf(world, { event: c.req.param("event") ?? "", view: "traders" }))),
  );
  // The patterns limit both parts to characters that fit into the snippet's attributes, which
  // snippetOf fills in as they are.
  app.get(`${EMBEDS_PATH}/preview/:token{[0-9a-f-]+}/:view{\\w+}`, (c) => {
    const { token: preview, view } = c.req.param();
    return c.html(widgetPage("Preview", snippetOf(world, { preview, view })));
  });

  // A page that was open before its embed was switched off sells nothing either.
  joinCheckout(world, {
    show({ params }) {
      // A checkout that was opened with a key since replaced is refused too, because the lookup no
      // longer finds it. One without an embed parameter passes.
      if (params.embed) widgetOf(world, params.embed);
    },
  });
}
