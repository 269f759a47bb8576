/*
 * Keeps the concierge widgets and offers the same routes over them twice, once under a brand and
 * once for staff. Both families share one `plan`, which checks, stamps and shows the rows, and add
 * their own path and right. A widget's key reaches the embedding page through the script tag that
 * `scriptTag` builds. A preview instead gets a short-lived row in `previews` that points at the
 * widget, so it needs no key.
 */
import { randomUUID } from "node:crypto";
import type { Api } from "../../api.ts";
import { MINUTE, SECOND } from "../../clock.ts";
import { addResource, type Asked, type ResourcePlan } from "../../resource.ts";
import { table } from "../../table.ts";

/**
 * The loader's address and the preview pages are both built on this path.
 */
export const CONCIERGE_PATH = "/_outside/concierge";
/**
 * Used twice: added to the clock's time for the expiry, and divided by `SECOND` for the answer,
 * which gives 900.
 */
const PREVIEW_LIFETIME = 15 * MINUTE;

/**
 * Also the source of `WidgetRow`'s types, hence the casts on the empty and null defaults.
 */
const FIELDS = {
  scope: "brand",
  event_id: null as string | null,
  name: "",
  allowed_origins: [] as string[],
  welcome_message: "",
  suggested_messages: [] as string[],
  persistent_suggestions: false,
  tone_of_voice: "",
  knowledge_base: "",
  theme_config: {} as Record<string, unknown>,
  custom_css: "",
  escalation_route: "brand",
  enabled: true,
  accept_manual_table_enquiries: false,
  include_brandwide_external_sources: true,
  include_brandwide_external_knowledge: true,
};

/** The platform's own widgets have no brand. */
export type WidgetRow = typeof FIELDS & { id: string; brandId?: string; key: string; updated_at: string };

/**
 * A UUID without its four dashes leaves 32 hexadecimal characters after the prefix.
 */
const newKey = () => `cw_${randomUUID().replaceAll("-", "")}`;

export const widgets = table<WidgetRow>((world) => {
  // The defaults hold arrays and an object, so they are cloned; otherwise a change in place to one
  // seeded widget would show in the other. `own` comes last to override them.
  const seeded = (own: Partial<WidgetRow> & { id: string }): WidgetRow => ({
    ...structuredClone(FIELDS),
    key: newKey(),
    updated_at: world.now().toISOString(),
    welcome_message: "Hi! How can I help you find an event?",
    tone_of_voice: "Friendly, helpful, and concise.",
    ...own,
  });
  // `knowledge_base` is a text field, so the topics go into it as JSON.
  const topics = [{ category: "Door policy", content: "Our nights are for over-18s. Bring photo ID." }];
  return [
    seeded({
      id: "1",
      brandId: "10",
      name: "Website concierge",
      allowed_origins: ["https://www.example.com"],
      knowledge_base: JSON.stringify(topics),
    }),
    seeded({ id: "2", scope: "platform", name: "Public site concierge", escalation_route: "ksr_support" }),
  ];
});

/**
 * `expiresAt` is in milliseconds of the world's clock, not the machine's, so it has to be compared
 * with `world.now()`.
 */
export const previews = table<{ id: string; widgetId: string; expiresAt: number }>();

/**
 * The attribute becomes `data-key` or `data-preview`, the two names that the loader reads from its
 * tag's dataset.
 */
export const scriptTag = (origin: string, attribute: "key" | "preview", value: string) =>
  `<script src="${origin}${CONCIERGE_PATH}/loader.js" data-${attribute}="${value}" async></script>`;

/**
 * Returns the fields to set rather than changing the row, so that callers can add a new key beside
 * them.
 */
const touched = (_: WidgetRow, { world }: Asked) => ({ updated_at: world.now().toISOString() });

const plan: Omit<ResourcePlan<WidgetRow>, "path" | "may"> = {
  table: widgets,
  only: ["list", "read", "create", "change"],
  fields: FIELDS,
  // `before` is absent on creation. Then a brand may choose "brand" or "event" and the platform
  // just "platform", and an event widget needs an event of that brand. Afterwards scope and event
  // are fixed: any different value is refused. The wildcard is questioned only when
  // `allowed_origins` is in the request, so saving another field doesn't ask for the confirmation
  // again.
  check: ({ scope, brandId, event_id, name, allowed_origins }, { world, before, sent }) => ({
    scope:
      (before ? before.scope !== scope : !(brandId ? ["brand", "event"] : ["platform"]).includes(scope)) &&
      "This widget can't have that scope",
    event_id:
      (before
        ? before.event_id !== event_id
        : scope === "event" && world.events.find(event_id ?? "")?.ownerId !== brandId) &&
      "This widget can't be pinned to that event",
    name: !name.trim() && "Required",
    allowed_origins:
      "allowed_origins" in sent &&
      allowed_origins.includes("*") &&
      !sent.confirm_wildcard_origin &&
      "Confirm that any site may load it",
  }),
  // The key is made here and left alone by `onChange`, so embedded snippets outlast edits. The
  // `rotate-key` action replaces it.
  onCreate: (row, asked) => ({ ...touched(row, asked), key: newKey() }),
  onChange: touched,
  search: ({ name }) => [name],
  // The key isn't a field of its own in the answer; it appears within `embed_snippet`. `brandId`
  // goes out as `manufacturer_id`, null for the platform's widgets.
  show: ({ key, brandId, ...widget }, { origin }) => ({
    ...widget,
    manufacturer_id: brandId ?? null,
    loader_url: `${origin}${CONCIERGE_PATH}/loader.js`,
    embed_snippet: scriptTag(origin, "key", key),
  }),
};

export function addWidgetRoutes(api: Api): void {
  const { app, world } = api;
  // The staff family lists just the widgets without a brand, in reverse order.
  const families: Pick<ResourcePlan<WidgetRow>, "path" | "may" | "arrange">[] = [
    { path: "brands/:brandId/concierge-widgets", may: "brand.manage" },
    { path: "concierge-widgets", may: "staff", arrange: (rows) => rows.filter(({ brandId }) => !brandId).toReversed() },
  ];
  for (const family of families) {
    const resource = addResource(api, { ...plan, ...family });
    resource.addAction("rotate-key", (row, asked) => ({ ...touched(row, asked), key: newKey() }));
    app.post(`/api/${family.path}/:id/preview`, async (c) => {
      // The row is resolved first, so that no preview is stored when the widget can't be had.
      const { id: widgetId } = await resource.rowFor(c);
      const { id } = previews(world).add({ id: randomUUID(), widgetId, expiresAt: +world.now() + PREVIEW_LIFETIME });
      const preview_url = new URL(`${CONCIERGE_PATH}/preview/${id}`, c.req.url).href;
      return c.json({ data: { preview_url, expires_in_seconds: PREVIEW_LIFETIME / SECOND } });
    });
  }
}
