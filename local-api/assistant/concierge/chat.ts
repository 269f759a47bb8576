import type { Context } from "hono";
import { cors } from "hono/cors";
import { html, raw } from "hono/html";
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { addOutsidePage, inlineScript, outsidePage } from "../../outside/frame.ts";
import { siteAt } from "../../websites/public/addresses.ts";
import { previewAt } from "../../websites/public/previews.ts";
import { answerTo } from "./answers.ts";
import { handOver, offerHandOver } from "./hand-over.ts";
import { LOADER } from "./loader.ts";
import { CONCIERGE_PATH, previews, scriptTag, widgets } from "./widgets.ts";

const DEFAULT_SUGGESTIONS = ["What's coming up?", "Anything this weekend?"];
/** In the preview the open chat would cover half of it. */
const NO_HEADING = raw("<style>h1, h1 + small { display: none }</style>");

/** The widget that a visitor's request may talk to: by a preview that still runs, or by its key from an allowed site. */
async function admit(c: Context) {
  const { world } = c.var;
  const { key, preview: token, message = "", about = "" } = await c.req.json().catch(() => ({}));
  const preview = previews(world).find(token);
  if (token && !(preview && preview.expiresAt > +world.now())) throw new Refusal(401, "This preview has expired.");
  const [widget] = widgets(world).all((row) => (preview ? row.id === preview.widgetId : row.key === key));
  if (!widget) throw new Refusal(401, "This widget key isn't valid.");
  if (!widget.enabled) throw new Refusal(403, "This widget is disabled.");
  const isHere = (site: string) =>
    site === "*" || (URL.canParse(site) && new URL(site).origin === c.req.header("Origin"));
  const caller = URL.parse(c.req.header("Origin") ?? "")?.hostname ?? "";
  const isOwnSite = (previewAt(world, caller) ?? siteAt(world, caller))?.brandId === widget.brandId;
  if (!preview && !isOwnSite && !widget.allowed_origins.some(isHere))
    throw new Refusal(403, "This site may not load the widget.");
  return { widget, message: String(message), about: String(about) };
}

/** A page that holds the widget, and says why where it is refused. `value` is safe as markup. */
const embedded = (attribute: "key" | "preview", value: string) =>
  html`<p id="refusal" class="card bad" role="alert" hidden></p>
    ${inlineScript(`addEventListener("concierge-refused", ({ detail }) => Object.assign(refusal, { textContent: detail, hidden: false }))`)}
    ${raw(scriptTag("", attribute, value))}`;

export function addChatRoutes(api: Api): void {
  const { app, world } = api;
  app.use(`${CONCIERGE_PATH}/*`, cors());
  app.get(`${CONCIERGE_PATH}/loader.js`, (c) =>
    c.body(LOADER, 200, { "Content-Type": "text/javascript; charset=utf-8" }),
  );

  app.post(`${CONCIERGE_PATH}/start`, async (c) => {
    const { widget } = await admit(c);
    return c.json({
      title: world.brands.find(widget.brandId)?.displayName ?? "Concierge",
      theme: widget.theme_config,
      css: widget.custom_css,
      welcome: widget.welcome_message,
      suggestions: widget.suggested_messages.length ? widget.suggested_messages : DEFAULT_SUGGESTIONS,
      keepsSuggestions: widget.persistent_suggestions,
    });
  });

  app.post(`${CONCIERGE_PATH}/chat`, async (c) => {
    const { widget, message, about } = await admit(c);
    const handedOver = handOver(world, widget, about, message);
    const answer = answerTo(world, widget, message);
    return c.json(handedOver ?? (answer ? { answer } : offerHandOver(widget, message)));
  });

  app.get(`${CONCIERGE_PATH}/preview/:token{[0-9a-f-]+}`, (c) =>
    c.html(outsidePage("Preview", [NO_HEADING, embedded("preview", c.req.param("token"))], { isFramed: true })),
  );

  const about = "An organiser's own website, to try a concierge's snippet on.";
  addOutsidePage(api, { name: "concierge", title: "Your website", about }, (c) => {
    const snippet = c.req.query("snippet") ?? "";
    const key = /data-key="(\w+)"/.exec(snippet)?.[1];
    return html`<form>
        <p>
          This site is <b>${new URL(c.req.url).origin}</b>. A widget loads here once that is one of its allowed sites.
        </p>
        <label>Embed snippet <input name="snippet" value="${snippet}" required /></label>
        <button>Put it on this page</button>
      </form>
      ${snippet && embedded("key", key ?? "none")}`;
  });
}
