/*
 * Turns an idea's kind, params and target into a translated title and body, and into the section
 * of the builder where the same thing can be done by hand. The wording and the destination both
 * have fallbacks, so an unlisted kind still gets a text and a place to open. Params pass a type
 * check before they reach a translation.
 */
import { useTranslation } from "react-i18next";
import { getFormat } from "@/kernel/format/useFormat";
import { useLocale } from "@/kernel/format/useLocale";
import type { BuilderPlace, BuilderSection } from "../editor/panels";
import type { SiteSuggestion } from "../sites/site-records";

const TEXTS = ["event_name", "page_title", "item_title", "collection_name", "caption", "question"];
const NUMBERS = ["percent_sold", "times_asked", "count", "hours"];

/** What the texts of an idea name. */
export function ideaTextValues({ params }: Pick<SiteSuggestion, "params">, locale: string) {
  // A param of the wrong type counts as absent: `percent_sold: "80"` is a string, so 0 takes its
  // place.
  const read = (names: string[], type: string, fallback: string | number) =>
    Object.fromEntries(names.map((name) => [name, typeof params[name] === type ? params[name] : fallback]));
  const startsAt = typeof params.starts_at === "string" ? params.starts_at : null;
  return {
    ...read(TEXTS, "string", ""),
    ...read(NUMBERS, "number", 0),
    date: getFormat(locale).venueDay(startsAt, { fallback: "" }),
  };
}

/** Gives the title and the explanation of an idea. */
export function useIdeaTexts() {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "ideas.kinds" });
  const locale = useLocale();
  return (idea: Pick<SiteSuggestion, "kind" | "params">) => {
    const { kind, params } = idea;
    // Of the texts that Orin writes, each kind of field has a title of its own.
    const titled = kind === "ai_copy" ? `${kind}.${String(params.field)}` : kind;
    // Inside `replace`, a param such as `count` only fills its placeholder. It doesn't choose a
    // plural form.
    const replace = ideaTextValues(idea, locale);
    return {
      title: t([`${titled}.title`, "unknown.title"], { replace }),
      body: t([`${kind}.body`, "unknown.body"], { replace }),
    };
  };
}

const CONTACT_KINDS = ["missing_contact_details", "missing_social_links"];

/** Where an idea can be followed by hand. */
export function ideaDestination({ kind, target }: Pick<SiteSuggestion, "kind" | "target">): {
  section: BuilderSection;
  place?: BuilderPlace;
} {
  const { pageId, blockId, collectionId, itemId, mediaId, shopProductId } = target;
  if (CONTACT_KINDS.includes(kind)) return { section: "settings" };
  if (kind === "form_spam_burst") return { section: "forms" };
  // The order of these checks decides. An item's target may name its page too: page 1, item 2 and
  // collection 3 open the content section, because the page is asked about later.
  if (collectionId || itemId)
    return { section: "content", place: { collectionId: collectionId ?? undefined, itemId: itemId ?? undefined } };
  if (mediaId) return { section: "media" };
  if (pageId) return { section: "pages", place: { pageId, blockId: blockId ?? undefined } };
  return { section: shopProductId ? "events" : "pages" };
}
