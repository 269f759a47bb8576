/*
 * Answers requests for website texts from fixed templates, filled with the brand's name and what
 * the caller sent. The kind in the path picks the template, and a rewrite picks its style from
 * REWRITES in turn.
 */
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { brandFor } from "../../rights.ts";

/** What Orin makes of a text that is there, by the style that was asked for. */
const REWRITES: Record<string, (text: string) => string> = {
  // Keeps the first sentence, cut to twelve words. A text without a sentence end counts as one
  // sentence.
  shorter: (text) =>
    text
      .split(/(?<=[.!?])\s+/)[0]!
      .split(/\s+/)
      .slice(0, 12)
      .join(" "),
  longer: (text) => `${text} Come early, stay late, and bring a friend.`,
  friendlier: (text) => `We can’t wait to see you. ${text}`,
  // Turns commas into full stops and then raises the small letters that now start a sentence:
  // "doors open, music starts" becomes "Doors open. Music starts".
  clearer: (text) => text.replaceAll(/,\s+/g, ". ").replaceAll(/(^|\. )(\p{Ll})/gu, (found) => found.toUpperCase()),
};

/** Orin's help with the texts of a website. */
export function addWritingRoutes({ app }: Api): void {
  app.post("/api/brands/:brandId/site-writing/:kind", async (c) => {
    const { displayName } = brandFor(c, "brand.manage");
    const asked = await readAttributes<Record<string, string>>(c);
    // Finds which text the brief is for: Write the "Button" text gives "button", and the section
    // gets a short line. Any other wording gives an empty string and so the long text.
    const quoted = /Write the "([^"]+)" text/.exec(asked.brief ?? "")?.[1]?.toLowerCase() ?? "";
    const texts: Record<string, () => object> = {
      section: () => ({
        text: /heading|button/.test(quoted)
          ? `See you at ${displayName}`
          : `${displayName} opens its doors for music, laughter and good company. Find your night and join us.`,
      }),
      seo: () => ({
        meta_title: `${asked.about} | Tickets and events`,
        meta_description: `${asked.about}: dates, tickets and everything to know before you come.`,
      }),
      bio: () => ({
        text: `${asked.subject} has been winning over audiences for years, and comes to ${displayName} now.`,
      }),
      "alt-text": () => ({ text: asked.description || `A picture of ${displayName}` }),
      // A style that REWRITES lacks falls back to the text with the instruction in brackets. An
      // empty result of a known style stays empty, as ?? steps in only for null or undefined.
      rewrite: () => ({
        text: REWRITES[asked.style ?? ""]?.(asked.text ?? "") ?? `${asked.text} (${asked.instruction})`,
      }),
    };
    // The entries are functions, so only the text that was asked for is put together.
    const write = texts[c.req.param("kind")];
    if (!write) throw new Refusal(404, "Orin doesn't write this");
    return c.json({ data: write() });
  });
}
