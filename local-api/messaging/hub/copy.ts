import { escapeHtml } from "../../../src/kit/values/escape-html.ts";
import { createBlock, flattenBlocks, readDesignDocument } from "../../../src/messaging/design-document.ts";
import { documentOf } from "../designs/designs.ts";

/** A heading and a paragraph, with the event's card for people who may still buy tickets. */
export const letterOf = (heading: string, text: string, isOffer = true) =>
  documentOf([
    createBlock("heading", { heading }),
    createBlock("text", { text }),
    ...(isOffer ? [createBlock("event_card", { eventCardCta: "Get tickets" })] : []),
  ]);

/** A document's words and links, for the plain editors. */
export function plainBodyOf(document: unknown): string {
  const link = (href: string, text: string) => `<p><a href="${escapeHtml(href)}">${escapeHtml(text)}</a></p>`;
  const parts = flattenBlocks(readDesignDocument(document)?.blocks ?? []).map(({ type, data }) => {
    if (type === "heading") return `<h2>${escapeHtml(data.text)}</h2>`;
    if (type === "button") return link(data.href, data.text);
    if (type === "ticket_cta") return link(data.href, data.buttonText);
    if (type === "event_card") return link(data.ctaHref, data.name);
    return type === "text" ? data.html : "";
  });
  return parts.join("");
}
