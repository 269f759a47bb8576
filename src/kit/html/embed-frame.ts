import { toSecureWebAddress } from "../values/web-address";
import { isPlayer } from "./players";

const MOST_PIXELS = 1200;

/** What every embedded player may do, whatever its markup asks for. */
export const EMBED_LIMITS = {
  sandbox: "allow-scripts allow-same-origin allow-presentation allow-popups allow-popups-to-escape-sandbox",
  allow: "autoplay; encrypted-media; fullscreen; picture-in-picture",
};

function toPixels(text: string): string | null {
  const pixels = /^(\d+)(px)?$/.exec(text)?.[1];
  return pixels ? String(Math.min(Number(pixels), MOST_PIXELS)) : null;
}

/**
 * What is kept of an embedded player; null for a frame that may not be one. Only another site's secure page may:
 * anything else could run code as the dashboard, and a style of its own could lay it over the dashboard.
 */
export function readEmbed(frame: HTMLElement) {
  const src = toSecureWebAddress(frame.getAttribute("src")?.replace(/^\/\//, "https://"));
  if (!src || new URL(src).origin === location.origin) return null;
  const sizeOf = (side: "width" | "height") => frame.getAttribute(side) ?? frame.style[side];
  return {
    src,
    title: frame.getAttribute("title"),
    width: sizeOf("width") === "100%" ? "100%" : toPixels(sizeOf("width")),
    height: toPixels(sizeOf("height")),
  };
}

/** A known player as such, and any other site's page as a link to it: a frame of its own could do as it likes. */
export function drawEmbed({ src, ...looks }: { src: string } & Record<string, string | null>): HTMLElement {
  if (!isPlayer(src)) return Object.assign(document.createElement("a"), { href: src, textContent: src });
  const frame = document.createElement("iframe");
  for (const [name, value] of Object.entries({ src, ...looks, ...EMBED_LIMITS }))
    if (value) frame.setAttribute(name, value);
  return frame;
}
