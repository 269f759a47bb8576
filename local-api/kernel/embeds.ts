import { html } from "hono/html";
import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";

export const OEMBED_PATH = "/_outside/oembed";

const FILLING = "top: 0; left: 0; width: 100%; height: 100%; position: absolute; border: 0;";

/** Where the usual video sites play what a page of theirs shows; the pages themselves refuse to be framed. */
const PLAYERS: [page: RegExp, player: string][] = [
  [
    /^(?:(?:www\.|m\.)?youtube\.com\/(?:watch\?(?:.*&)?v=|shorts\/|live\/)|youtu\.be\/)([\w-]+).*/,
    "www.youtube.com/embed/$1",
  ],
  [/^(?:www\.)?vimeo\.com\/(\d+).*/, "player.vimeo.com/video/$1"],
  [/^(?:www\.)?dailymotion\.com\/video\/(\w+).*/, "www.dailymotion.com/embed/video/$1"],
];

const playerOf = (address: string) =>
  `https://${PLAYERS.reduce((found, [page, player]) => found.replace(page, player), address.slice("https://".length))}`;

/** Plays the oEmbed service. Of a site that it doesn't know, the frame shows the pasted page itself. */
export function addEmbedRoutes({ app }: Api): void {
  app.get(OEMBED_PATH, async (c) => {
    const address = c.req.query("url") ?? "";
    if (!URL.canParse(address) || new URL(address).protocol !== "https:") {
      throw new Refusal(404, "There is no player for this address.");
    }
    const frame = await html`<iframe src="${playerOf(address)}" style="${FILLING}" allowfullscreen></iframe>`;
    return c.json({ version: "1.0", type: "rich", html: `<div><div>${frame}</div></div>` });
  });
}
