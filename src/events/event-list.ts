import type { EventListItem } from "@/kernel/events/event-list-item";
import { compareByStartDate } from "@/kernel/events/event-switcher";
import { isEventOver, isEventPast, isEventUpcoming } from "@/kernel/events/event-time";
import type { IconName } from "@/kit/icons/Icon";
import { compareNames } from "@/kit/values/compare-names";
import { plain, searchable, searchWords } from "@/kit/values/typed-search";

export const isPinned = (event: EventListItem): boolean => !!(event.pinned || event.defaultPinned);

export const EVENT_LIST_TABS = [
  { name: "All", icon: "all", filter: () => true },
  { name: "Active", icon: "active", filter: (event) => event.status === "published" },
  { name: "Upcoming", icon: "upcoming", filter: isEventUpcoming },
  { name: "Past", icon: "event-past", filter: isEventPast },
  { name: "Archived", icon: "archived", filter: (event) => event.status !== "published" },
  { name: "Pinned", icon: "pinned", filter: isPinned },
] as const satisfies { name: string; icon: IconName; filter: (event: EventListItem) => boolean }[];

export type EventTab = (typeof EVENT_LIST_TABS)[number];
export type EventTabName = EventTab["name"];

/** "Pinned" is a tab only while something is pinned. */
export const tabsFor = (events: readonly EventListItem[]): EventTab[] =>
  EVENT_LIST_TABS.filter(({ name }) => name !== "Pinned" || events.some(isPinned));

export interface EventFilters {
  tab?: EventTabName;
  search?: string;
  /** None stands for all. */
  brandIds?: readonly string[];
}

export function getFilteredRows(
  events: readonly EventListItem[],
  { tab = "All", search = "", brandIds = [] }: EventFilters,
): EventListItem[] {
  const { filter } = EVENT_LIST_TABS.find(({ name }) => name === tab) ?? EVENT_LIST_TABS[0];
  // As one text, not word by word: "show 499" isn't "Show 1499".
  const phraseOf = (text: string) => searchWords(text).join(" ");
  const wanted = phraseOf(search);
  // The phrase of "Salt and Pepper" lacks what is typed on the way there, such as "Salt an".
  const typed = plain(search).trim();
  const matches = ({ displayName, venue, owner }: EventListItem) =>
    [displayName, venue?.displayName, venue?.city, owner.displayName]
      .map((text) => searchable(text ?? ""))
      .some((text) => text.includes(typed) || phraseOf(text).includes(wanted));
  return events.filter(
    (event) => (!brandIds.length || brandIds.includes(event.owner.id)) && matches(event) && filter(event),
  );
}

/** Pinned events first; in both groups those still to come from the next one on, then those that are over from the last. */
export function inGridOrder(events: readonly EventListItem[]): EventListItem[] {
  return events
    .map((event) => ({
      event,
      isOver: isEventOver(event),
      isFirst: !!(event.defaultPinned || (event.pinned && !event.skipSort)),
    }))
    .sort(
      (a, b) =>
        Number(b.isFirst) - Number(a.isFirst) ||
        Number(a.isOver) - Number(b.isOver) ||
        compareByStartDate(a.event, b.event) * (a.isOver ? -1 : 1),
    )
    .map(({ event }) => event);
}

export interface BrandOption {
  value: string;
  label: string;
}

export const brandOptionsOf = (events: readonly EventListItem[]): BrandOption[] =>
  [...new Map(events.map(({ owner }) => [owner.id, owner.displayName]))]
    .map(([value, label]) => ({ value, label }))
    .sort((a, b) => compareNames(a.label, b.label));
