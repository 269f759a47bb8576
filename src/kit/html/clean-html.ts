/*
 * Turns HTML into markup that holds only the listed tags, attributes and text styles. The purifier
 * does the first pass and hands back a DOM tree; three passes over that tree then redraw or remove
 * frames, cut styles down and make links open in a new tab.
 */
import createPurifier from "dompurify";
import { drawEmbed, readEmbed } from "./embed-frame";

const ALLOWED_TAGS = `a b blockquote br caption code col colgroup del div em figcaption figure h1 h2 h3 h4 h5 h6 hr i
  iframe img li mark ol p pre s small span strong sub sup table tbody td tfoot th thead tr u ul`.split(/\s+/);
// No class and no id: the dashboard's own would apply.
const ALLOWED_ATTR = "alt colspan dir height href lang rowspan src start style title width".split(" ");
const TEXT_STYLES = `color background-color font-family font-size font-style font-weight line-height text-align
  text-decoration`.split(/\s+/);

function keepTextStyles(element: HTMLElement): void {
  // Read before the attribute goes, since removing it empties element.style as well.
  const kept = TEXT_STYLES.map((name) => [name, element.style.getPropertyValue(name)] as const);
  element.removeAttribute("style");
  for (const [name, value] of kept) if (value) element.style.setProperty(name, value);
}

function confine(frame: HTMLElement): void {
  const embed = readEmbed(frame);
  if (embed) frame.replaceWith(drawEmbed(embed));
  else frame.remove();
}

/**
 * Made at the first call and then kept, so that importing this module needs no window.
 */
let purifier: ReturnType<typeof createPurifier> | undefined;

/** HTML from a user or the server as formatted text: nothing in it runs, asks for input or leaves its place. */
export function cleanHtml(html: string | null | undefined): string {
  purifier ??= createPurifier(window);
  const only = { ALLOWED_TAGS, ALLOWED_ATTR, ALLOW_DATA_ATTR: false, ALLOW_ARIA_ATTR: false };
  const body = purifier.sanitize(html ?? "", { ...only, RETURN_DOM: true }) as HTMLElement;
  // Frames come first: their size may stand in a style that the next pass would strip, and a frame
  // that becomes a link still needs the link pass.
  for (const frame of body.querySelectorAll("iframe")) confine(frame);
  for (const element of body.querySelectorAll<HTMLElement>("[style]")) keepTextStyles(element);
  for (const link of body.querySelectorAll("a")) Object.assign(link, { target: "_blank", rel: "noopener noreferrer" });
  return body.innerHTML;
}
