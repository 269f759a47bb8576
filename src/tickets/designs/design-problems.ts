/*
 * Finds what is wrong with a design. One pass over the blocks gathers image sources, links, texts
 * and colour pairs, and each problem is then a yes or no over those lists. The result keeps the
 * order in which the problems are written below.
 */
import { isHardToRead } from "@/kit/values/contrast";
import { isImageAddress, isWebAddress, plainTextOf, type TicketDesignDocument } from "./design-document";

/** These keep a design from being saved; the others are warnings. */
export const BLOCKING_PROBLEMS = ["missingTicket", "badAddress"];

/** The keys of the messages, below `problems`. */
export function designProblems({ settings, blocks, layers }: TicketDesignDocument): string[] {
  const { backgroundColor: page, textColor: ink, mutedColor } = settings;
  // An empty source here is a missing image, whereas those in `optional` may be empty. Both are
  // checked for bad addresses.
  const needed = layers.map(({ src }) => src);
  const optional: string[] = [];
  const links: string[] = [];
  const texts: string[] = [];
  const pairs: string[][] = [];
  for (const { type, data } of blocks) {
    if (type === "heading" || type === "text") {
      texts.push(type === "text" ? plainTextOf(data.html) : data.text.trim());
      // An empty colour means the page's, so the pair holds the colours that are really seen
      // together.
      pairs.push([data.color || ink, page]);
    } else if (type === "header") {
      optional.push(data.logo);
      pairs.push([data.textColor || ink, data.backgroundColor || page]);
    } else if (type === "ticket") {
      optional.push(data.stubImage);
      pairs.push([ink, data.cardColor], [mutedColor, data.cardColor], [ink, data.stubColor]);
    } else if (type === "image" || (type === "sponsors" && data.source === "custom")) {
      // A sponsors block gets here only with its own logos; with the source "event" they are
      // ignored.
      const images = type === "image" ? [data] : data.logos;
      needed.push(...images.map(({ src }) => src));
      links.push(...images.map(({ linkUrl }) => linkUrl));
    }
  }
  const found = {
    missingTicket: !blocks.some(({ type }) => type === "ticket"),
    badAddress:
      [...needed, ...optional].some((src) => src && !isImageAddress(src)) ||
      links.some((link) => link && !isWebAddress(link)),
    missingImage: needed.includes(""),
    emptyText: texts.includes(""),
    lowContrast: pairs.some(isHardToRead),
  };
  return Object.entries(found).flatMap(([name, holds]) => (holds ? [name] : []));
}
