// The concierge has no model here: it quotes whichever saved text shares the most words with the question.
import { isOnSale } from "../../outside/shop.ts";
import type { World } from "../../world.ts";
import { eventsOf, pagesOf, sources, type SourceRow } from "./sources.ts";
import type { WidgetRow } from "./widgets.ts";

interface Passage {
  title: string;
  content: string;
}

const FILLERS =
  /^(the|and|are|you|your|can|for|what|how|where|when|there|does|have|any|our|with|about|much|this|that)$/;
const stemsOf = (text: string) =>
  (text.toLowerCase().match(/[\p{L}\d]{3,}/gu) ?? [])
    .filter((word) => !FILLERS.test(word))
    .map((word) => word.slice(0, 4));

function topicsOf({ knowledge_base }: WidgetRow): Passage[] {
  try {
    const topics: { category?: string; content?: string }[] = JSON.parse(knowledge_base);
    return topics.map(({ category = "", content = "" }) => ({ title: category, content }));
  } catch {
    return [{ title: "", content: knowledge_base }];
  }
}

function appliesTo(widget: WidgetRow, source: SourceRow): boolean {
  if (!source.enabled || source.brandId !== widget.brandId) return false;
  if (source.widget_id) return source.widget_id === widget.id;
  if (source.event_id) return source.event_id === widget.event_id;
  return source.source_kind === "events"
    ? widget.include_brandwide_external_sources
    : widget.include_brandwide_external_knowledge;
}

function whatsOn(world: World, widget: WidgetRow, own: SourceRow[]): string {
  const isCovered = ({ id, ownerId }: { id: string; ownerId: string }) =>
    widget.event_id ? id === widget.event_id : !widget.brandId || ownerId === widget.brandId;
  const ours = world.events.all((event) => isCovered(event) && !!isOnSale(world, event)).slice(0, 5);
  const elsewhere = own.flatMap((source) => eventsOf(world, source)).filter(({ is_active }) => is_active);
  const lines = [
    ...ours.map(({ displayName }) => displayName),
    ...elsewhere.map(({ title, platform }) => `${title} (sold by ${platform || "another platform"})`),
  ];
  return lines.length ? ["Coming up:", ...lines].join("\n• ") : "Nothing is on sale just now.";
}

export function answerTo(world: World, widget: WidgetRow, question: string): string | undefined {
  const own = sources(world).all((source) => appliesTo(widget, source));
  const passages: Passage[] = [
    ...topicsOf(widget),
    ...own.map((source) => ({ title: "", content: source.cached_content })),
    ...own.flatMap(pagesOf).map(({ title, cached_content }) => ({ title, content: cached_content ?? "" })),
  ];
  const asked = stemsOf(question);
  const shared = (text: string) => asked.filter((stem) => stemsOf(text).includes(stem)).length;
  const score = ({ title, content }: Passage) => (content ? 2 * shared(title) + shared(content) : 0);
  const [best] = passages.toSorted((a, b) => score(b) - score(a));

  const asksWhatsOn = /coming up|what.?s on|weekend|\bevents\b/i.test(question);
  if (best && score(best) > (asksWhatsOn ? 2 : 0)) return best.content;
  return asksWhatsOn ? whatsOn(world, widget, own) : undefined;
}
