// The concierge has no model here: it quotes whichever saved text shares the most words with the question.
import { DAY } from "../../clock.ts";
import { announcedStartOf, announcedVenueOf, hasEnded } from "../../events/event-day.ts";
import { isOnSale } from "../../outside/shop.ts";
import { isCancelled, isPublic } from "../../tickets/inventory.ts";
import { toApiDay, whenAndWhere } from "../../times.ts";
import type { EventRow, World } from "../../world.ts";
import { eventsOf, pagesOf, sources, type SourceRow } from "./sources.ts";
import type { WidgetRow } from "./widgets.ts";

interface Passage {
  title: string;
  content: string;
}

/**
 * Words that say nothing about the subject. Shorter ones needn't be listed, as stemsOf takes only
 * words of three characters or more.
 */
const FILLERS =
  /^(the|and|are|you|your|can|for|what|how|where|when|there|does|have|any|our|with|about|much|this|that)$/;
/**
 * Cutting words to four characters lets their forms meet: “parking” and “parked” both become
 * “park”.
 */
const stemsOf = (text: string) =>
  (text.toLowerCase().match(/[\p{L}\d]{3,}/gu) ?? [])
    .filter((word) => !FILLERS.test(word))
    .map((word) => word.slice(0, 4));

/**
 * The knowledge base is either a JSON list of topics or plain text. Whatever can't be read as a
 * list becomes one passage without a title.
 */
function topicsOf({ knowledge_base }: WidgetRow): Passage[] {
  try {
    const topics: { category?: string; content?: string }[] = JSON.parse(knowledge_base);
    return topics.map(({ category = "", content = "" }) => ({ title: category, content }));
  } catch {
    return [{ title: "", content: knowledge_base }];
  }
}

/**
 * The narrowest tie decides: a source bound to a widget ignores its event, and one bound to an
 * event ignores the brand-wide switches. Those count only for sources bound to neither.
 */
function appliesTo(widget: WidgetRow, source: SourceRow): boolean {
  if (!source.enabled || source.brandId !== widget.brandId) return false;
  if (source.widget_id) return source.widget_id === widget.id;
  if (source.event_id) return source.event_id === widget.event_id;
  return source.source_kind === "events"
    ? widget.include_brandwide_external_sources
    : widget.include_brandwide_external_knowledge;
}

interface Coming {
  name: string;
  /** In the venue's clock time; none while the new day of a postponed event is unknown. */
  start?: string | null;
  end?: string;
  place?: string;
  isOnSale: boolean;
  isCancelled?: boolean;
}

function comingUp(world: World, widget: WidgetRow, own: SourceRow[]): Coming[] {
  // A widget for one event covers just that event, public or not. Otherwise the event must be
  // public and, if the widget has a brand, belong to it.
  const isCovered = (event: EventRow) =>
    widget.event_id
      ? event.id === widget.event_id
      : isPublic(event) && (!widget.brandId || event.ownerId === widget.brandId);
  const ours = world.events.all((event) => isCovered(event) && event.status === "published" && !hasEnded(world, event));
  const elsewhere = own.flatMap((source) => eventsOf(world, source)).filter(({ is_active }) => is_active);
  return [
    ...ours.map((event) => ({
      name: event.displayName,
      start: announcedStartOf(event),
      end: event.endDate,
      place: announcedVenueOf(world, event).displayName,
      isOnSale: isOnSale(world, event),
      isCancelled: isCancelled(event),
    })),
    ...elsewhere.map(({ title, starts_at, platform }) => ({
      name: title,
      start: starts_at.replace("T", " "),
      place: `sold by ${platform || "another platform"}`,
      isOnSale: true,
    })),
  ].toSorted((one, other) => (one.start ?? "~").localeCompare(other.start ?? "~"));
}

/**
 * Cancellation is tested first, so a cancelled event is never given with a date.
 */
function describe({ name, start, place, isCancelled: isOff }: Coming): string {
  if (isOff) return `${name} is cancelled.`;
  return `${name}: ${start ? whenAndWhere(start, place) : "postponed, the new date follows"}`;
}

/**
 * At most eight events are listed. The title is joined like a line of its own, which puts a bullet
 * before each event but not before the title.
 */
const listOf = (title: string, events: Coming[]) => [title, ...events.slice(0, 8).map(describe)].join("\n• ");

function whatsOn(world: World, coming: Coming[], question: string): string {
  const events = coming.filter((event) => event.isOnSale);
  if (!events.length) return "Nothing is on sale just now.";
  if (!/weekend/i.test(question)) return listOf("Coming up:", events);
  // The coming Sunday, or today if it is Sunday: Wednesday is day 3, so (7 - 3) % 7 adds four
  // days, while Sunday gives 7 % 7 = 0.
  const sunday = +world.now() + ((7 - world.now().getUTCDay()) % 7) * DAY;
  const [first, last] = [toApiDay(sunday - DAY), toApiDay(sunday)];
  // An event counts if it overlaps the weekend, so one from Friday to Saturday is in. Without an
  // end, its start stands in; without a start, it is left out.
  const then = events.filter(({ start, end }) => start && start.slice(0, 10) <= last && (end || start) >= first);
  return then.length ? listOf("This weekend:", then) : listOf("Nothing is on this weekend. Coming up:", events);
}

/**
 * A named event comes first if the question asks when or where, or if no passage fits. Then comes
 * the best passage, then the list of events. Undefined means that there is no answer, and the
 * caller offers a hand-over.
 */
export function answerTo(world: World, widget: WidgetRow, question: string): string | undefined {
  const own = sources(world).all((source) => appliesTo(widget, source));
  const passages: Passage[] = [
    ...topicsOf(widget),
    ...own.map((source) => ({ title: "", content: source.cached_content })),
    ...own.flatMap(pagesOf).map(({ title, cached_content }) => ({ title, content: cached_content ?? "" })),
  ];
  const asked = stemsOf(question);
  const shared = (text: string) => asked.filter((stem) => stemsOf(text).includes(stem)).length;
  // A word in the title counts twice. A passage without content scores 0, since there would be
  // nothing to quote.
  const score = ({ title, content }: Passage) => (content ? 2 * shared(title) + shared(content) : 0);
  // Sorting keeps the order of equals, so on a tie the widget's own topics win over its sources
  // and their pages.
  const [best] = passages.toSorted((a, b) => score(b) - score(a));

  const events = comingUp(world, widget, own);
  // The part before the colon is enough: “winter lights” finds “Winter Lights: Opening Night”.
  const named = events.find(({ name }) => question.toLowerCase().includes(name.toLowerCase().split(":")[0]!));
  if (named && (/\b(when|where|what (day|date|time))\b/i.test(question) || !best || !score(best)))
    return describe(named);

  const asksWhatsOn = /coming up|what.?s on|weekend|\bevents\b/i.test(question);
  // For a question about what is on, a passage needs more than 2 points. A single word shared with
  // a title gives just 2, so the list of events is preferred.
  if (best && score(best) > (asksWhatsOn ? 2 : 0)) return best.content;
  return asksWhatsOn ? whatsOn(world, events, question) : undefined;
}
