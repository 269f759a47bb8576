import { html } from "hono/html";
import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";

export const OEMBED_PATH = "/_outside/oembed";

const FILLING = "top: 0; left: 0; width: 100%; height: 100%; position: absolute; border: 0;";

/** Plays the oEmbed service. It knows no site's player, so the frame shows the pasted page itself. */
export function addEmbedRoutes({ app }: Api): void {
  app.get(OEMBED_PATH, async (c) => {
    const address = c.req.query("url") ?? "";
    if (!URL.canParse(address) || new URL(address).protocol !== "https:") {
      throw new Refusal(404, "There is no player for this address.");
    }
    const frame = await html`<iframe src="${address}" style="${FILLING}" allowfullscreen></iframe>`;
    return c.json({ version: "1.0", type: "rich", html: `<div><div>${frame}</div></div>` });
  });
}
