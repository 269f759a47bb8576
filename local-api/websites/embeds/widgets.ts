/*
 * Keeps the embed widgets of a brand and the routes by which its team manages them. A widget is
 * known to other websites by its key, which snippetOf writes into the script tag that organisers
 * paste. Rights are settled in two steps: a first handler lets in whoever manages one of the
 * brand's events, and the manages function then narrows each widget to those who may touch it.
 * Previews are short-lived rows that point to a widget and stand in for its key.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { MINUTE, SECOND } from "../../clock.ts";
import { addResource } from "../../resource.ts";
import { may, userFor } from "../../rights.ts";
import { table } from "../../table.ts";
import type { UserRow, World } from "../../world.ts";

export const LOADER_PATH = "/resources/js/event-embed.js";
export const EMBEDS_PATH = "/_outside/embeds";
const PREVIEW_LIFETIME = 15 * MINUTE;
/**
 * The views that get a ready snippet and can be previewed; the first is also what a preview falls
 * back to.
 */
const VIEWS = ["button", "inline", "listing"];

/**
 * Serves three ends: the shape of EmbedRow, the defaults of the seeded rows, and the fields of the
 * resource. The key isn't among them, as the server makes it.
 */
const FIELDS = {
  name: "",
  event_id: null as string | null,
  /** None lets any site show it. */
  allowed_origins: [] as string[],
  success_mode: "message",
  success_redirect_url: "",
  success_message: "",
  listing_per_page: 6,
  theme_config: {} as Record<string, unknown>,
  custom_css: "",
  enabled: true,
};
export type EmbedRow = typeof FIELDS & { id: string; brandId: string; key: string };

/**
 * A UUID without its hyphens, so "ew_" and 32 hexadecimal digits.
 */
const newKey = () => `ew_${randomUUID().replaceAll("-", "")}`;

/**
 * The defaults are cloned for each row, or the rows would share one allowed_origins list and one
 * theme_config. A row's own values come last and win.
 */
export const embeds = table<EmbedRow>(() =>
  [
    { id: "1", name: "Website checkout", success_message: "See you there! Your tickets are in your inbox." },
    { id: "2", name: "Winter Lights microsite", event_id: "101", allowed_origins: ["https://winterlights.example"] },
    { id: "3", name: "Old blog", enabled: false },
  ].map((own) => ({ ...structuredClone(FIELDS), brandId: "10", key: newKey(), ...own })),
);

/**
 * Holds the widget's id and not a copy, with the end of the preview in milliseconds.
 */
const previews = table<{ id: string; widgetId: string; until: number }>();

/** The widget of a preview that still runs. */
export function previewedEmbed(world: World, token: string): EmbedRow | undefined {
  // An unknown token and one that has run out both give undefined. At the very moment of until,
  // the preview is already over.
  const preview = previews(world).find(token);
  return preview && preview.until > +world.now() ? embeds(world).find(preview.widgetId) : undefined;
}

/** An event's traders as other websites show them. */
export const tradersPagePath = (eventId: string): string => `${EMBEDS_PATH}/traders/${eventId}`;

/** What an organiser pastes into another website. `about` names what it sells: a widget's key, or an event. */
export const snippetOf = (world: World, about: Record<string, string>): string =>
  `<script async src="${world.origin}${LOADER_PATH}"${Object.entries(about)
    .map(([name, value]) => ` data-${name}="${value}"`)
    .join("")}></script>`;

/** A brand's team manages all its embeds; who manages only an event, those that sell only that event. */
const manages = (world: World, user: UserRow, { brandId, event_id }: Pick<EmbedRow, "brandId" | "event_id">) =>
  may(world, user, "brand.manage", brandId) || (!!event_id && may(world, user, "event.manage", event_id));

export function addEmbedWidgetRoutes(api: Api): void {
  const { app, world } = api;
  const path = "brands/:brandId/embed-widgets";

  // Someone who manages any event of the brand is granted "brand.manage" for these routes. That is
  // wider than their role, so the handler below, check and arrange all have to apply manages to
  // the single widget.
  app.use(`/api/${path}/*`, async (c, next) => {
    const brandId = c.req.param("brandId");
    const user = userFor(c, "signedIn");
    const isAtEvent = world.events.all(
      (event) => event.ownerId === brandId && may(world, user, "event.manage", event.id),
    );
    if (isAtEvent.length) c.set("granted", "brand.manage");
    await next();
  });
  app.use(`/api/${path}/:id/*`, async (c, next) => {
    // A widget that doesn't exist passes on to the resource; only an existing one that the user
    // doesn't manage is refused here.
    const widget = embeds(world).find(c.req.param("id"));
    if (widget && !manages(world, userFor(c, "signedIn"), widget))
      throw new Refusal(403, "Your role doesn't allow this");
    await next();
  });

  const resource = addResource(api, {
    path,
    table: embeds,
    may: "brand.manage",
    only: ["list", "read", "create", "change"],
    fields: FIELDS,
    // The event must belong to the widget's brand. Someone with rights to a single event also gets
    // this message when they leave the event empty, because a widget for the whole brand needs
    // "brand.manage".
    check: (row, { user }) => ({
      name: !row.name.trim() && "Required",
      event_id:
        ((row.event_id && world.events.find(row.event_id)?.ownerId !== row.brandId) || !manages(world, user, row)) &&
        "Choose one of your events",
      success_redirect_url:
        row.success_mode === "redirect" &&
        !/^https:\/\/\S+$/.test(row.success_redirect_url) &&
        "Enter a secure address",
    }),
    // Leaves out the widgets that the user may not manage, which the wider grant above would
    // otherwise list.
    arrange: (rows, { user }) => rows.filter((row) => manages(world, user, row)).toReversed(),
    onCreate: () => ({ key: newKey() }),
    // The key isn't a field of its own in the answer; it appears only inside the snippets, one for
    // each view.
    show: ({ key, brandId: _, ...widget }) => ({
      ...widget,
      embed_snippets: Object.fromEntries(VIEWS.map((view) => [view, snippetOf(world, { key, view })])),
    }),
  });
  resource.addAction("disable", () => ({ enabled: false }));
  // Snippets pasted with the former key stop working at once, as widgets are looked up by their
  // present key.
  resource.addAction("rotate-key", () => ({ key: newKey() }));
  app.post(`/api/${path}/:id/preview`, async (c: Context) => {
    const { id: widgetId } = await resource.rowFor(c);
    // A missing or unreadable body counts as empty, and a mode outside VIEWS becomes "button", so
    // a preview can be asked for without any body.
    const { mode } = await c.req.json().catch(() => ({}));
    // Runs for 15 minutes from now, which the answer gives as 900 seconds.
    const { id } = previews(world).add({ id: randomUUID(), widgetId, until: +world.now() + PREVIEW_LIFETIME });
    const preview_url = new URL(`${EMBEDS_PATH}/preview/${id}/${VIEWS.includes(mode) ? mode : "button"}`, c.req.url)
      .href;
    return c.json({ data: { preview_url, expires_in_seconds: PREVIEW_LIFETIME / SECOND } });
  });
}
