import { appConfig } from "@/kernel/config";
import { escapeHtml } from "@/kit/values/escape-html";

/** The script that embeds load, on the platform's public web host. */
export const DEFAULT_EMBED_LOADER_URL = new URL("/resources/js/event-embed.js", appConfig.API_CONSUMER).href;

/** The first of these addresses that is secure and of the base's own origin. */
export function pickLoaderUrl(candidates: string[], base: string): string {
  const found = candidates
    .filter(Boolean)
    .map((candidate) => URL.parse(candidate, base))
    .find((address) => address?.protocol === "https:" && address.origin === new URL(base).origin);
  return found?.href ?? DEFAULT_EMBED_LOADER_URL;
}

/** The script's address in a ready-to-paste snippet. */
export const loaderOf = (snippet: string): string => /\ssrc="([^"]+)"/.exec(snippet)?.[1] ?? "";

/** Sells one event's tickets without a widget. */
export const zeroConfigSnippet = (loaderUrl: string, eventSlug: string): string =>
  `<script async src="${escapeHtml(loaderUrl)}" data-event="${escapeHtml(eventSlug)}"></script>`;
