/*
 * Serves the concierge to the pages that embed it. A loader script is handed out, start returns
 * the widget's look and texts, and chat answers one message at a time. Both calls pass through
 * admit first, which finds the widget or refuses. Nothing about the talk is kept between messages:
 * the client sends an open question back as about.
 */
import type { Context } from "hono";
import { cors } from "hono/cors";
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { widgetPage } from "../../outside/frame.ts";
import { isFromSite } from "../../outside/visiting-site.ts";
import { answerTo } from "./answers.ts";
import { handOver, offerHandOver } from "./hand-over.ts";
import { LOADER } from "./loader.ts";
import { CONCIERGE_PATH, previews, scriptTag, widgets } from "./widgets.ts";

const DEFAULT_SUGGESTIONS = ["What's coming up?", "Anything this weekend?"];

/** The widget that a visitor's request may talk to: by a preview that still runs, or by its key from an allowed site. */
async function admit(c: Context) {
  const { world } = c.var;
  // A body that isn't JSON counts as an empty one, so it meets the refusals below rather than a
  // parse error.
  const { key, preview: token, message = "", about = "" } = await c.req.json().catch(() => ({}));
  const preview = previews(world).find(token);
  // A token that is unknown or has run out is refused at once, even if the request also has a key.
  if (token && !(preview && preview.expiresAt > +world.now())) throw new Refusal(401, "This preview has expired.");
  const [widget] = widgets(world).all((row) => (preview ? row.id === preview.widgetId : row.key === key));
  if (!widget) throw new Refusal(401, "This widget key isn't valid.");
  if (!widget.enabled) throw new Refusal(403, "This widget is disabled.");
  if (!preview && !isFromSite(c, widget.allowed_origins, widget.brandId))
    throw new Refusal(403, "This site may not load the widget.");
  return { widget, message: String(message), about: String(about) };
}

export function addChatRoutes(api: Api): void {
  const { app, world } = api;
  // Hono runs handlers in the order of registration, so this must stay above the routes that need
  // its headers.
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
    // The hand-over goes first, because a message with an email address may reply to an open
    // question. It returns undefined when there is none, and then the answer counts.
    const handedOver = handOver(world, widget, about, message);
    const answer = answerTo(world, widget, message);
    return c.json(handedOver ?? (answer ? { answer } : offerHandOver(widget, message)));
  });

  app.get(`${CONCIERGE_PATH}/preview/:token{[0-9a-f-]+}`, (c) =>
    c.html(widgetPage("Preview", scriptTag("", "preview", c.req.param("token")))),
  );
}
