/*
 * Gathers what the sections of an edited page show besides their own content: collections with
 * their entries, events, the site's event, its lineup and its sponsors. The blocks decide which
 * collections, entries, lineup and sponsors are queried. Query results pass through toLoaded,
 * which turns them into a value, "failed" or undefined for still loading; the site's own event is
 * simply undefined until it is there.
 */
import { useQueries, useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { eventSponsorsQuery } from "@/events/event-sponsors";
import { parse } from "@/kernel/api/record";
import { useListedEvents } from "@/kernel/events/event-list";
import { useEvent } from "@/kernel/events/event-query";
import { useEventLineupPublicView } from "../event-lineup";
import { sectionTypeOf } from "../page/section-types";
import { isShown } from "../page/shown-entries";
import type { Loaded, SiteData } from "../page/view";
import { collectionsQuery, itemsQuery } from "../sites/site-queries";
import { SiteEvent, type Site, type SiteBlock } from "../sites/site-records";
import { mayBeListed, useSiteEvents } from "../events/useSiteEvents";

/**
 * Data wins over an error, so a reload that fails keeps showing what was loaded before.
 */
const toLoaded = <Data, Value>(
  { data, isError }: { data: Data | undefined; isError: boolean },
  read: (data: Data) => Value,
): Loaded<Value> => (data === undefined ? (isError ? "failed" : undefined) : read(data));

/** What the sections of a page in the editor show beside their own content; only what they need is asked for. */
export function useSiteData(brandId: string, site: Site, blocks: SiteBlock[]): SiteData {
  const has = (...types: string[]) => blocks.some(({ blockType }) => types.includes(blockType));
  // Blocks without a collection add nothing, and repeated ones count once: "a", null, "b", "a"
  // gives ["a", "b"]. The positions matter, since items holds its queries in this same order.
  const collectionIds = [...new Set(blocks.flatMap(({ collectionId }) => collectionId ?? []))];
  const collections = useQuery({ ...collectionsQuery(brandId, site.id), enabled: collectionIds.length > 0 });
  const items = useQueries({ queries: collectionIds.map((id) => itemsQuery(brandId, site.id, id)) });
  // The entries of a collection are dated where the events are.
  const listsEvents =
    collectionIds.length > 0 || blocks.some(({ blockType }) => sectionTypeOf(blockType)?.group === "events");
  const events = useSiteEvents(brandId, site.id, listsEvents);
  // A section can be about an event that isn't among the first of many.
  const chosen = new Set<unknown>(blocks.map(({ content }) => content.event_slug));
  // What the site's own list already covers is struck out, so no event appears twice once the
  // further ones are appended. An empty slug falls back to the event's own.
  for (const { slug, event } of events.data ?? []) chosen.delete(slug || event.slug);
  // The slug is checked first because chosen can hold undefined, from blocks that name no event.
  const further = useListedEvents()
    .events.filter((event) => event.slug && chosen.has(event.slug) && mayBeListed(event, events))
    .map(({ id, displayName: name, slug, startDate: starts_at, timezone, imageURL: image_url }) =>
      parse(SiteEvent, { shop_product_id: id, event: { name, slug, starts_at, timezone, image_url } }),
    );

  const eventId = site.eventId ?? undefined;
  const { data: event } = useEvent(eventId);
  const lineup = useEventLineupPublicView(has("event_lineup") ? eventId : undefined);
  // The empty id only completes the query's key; enabled keeps it from being asked for.
  const sponsors = useQuery({ ...eventSponsorsQuery(eventId ?? ""), enabled: !!eventId && has("event_sponsors") });

  // Taken once when the component mounts, so entries don't come and go between renders.
  const [now] = useState(Date.now);
  const entriesOf = (id: string, place: number) =>
    toLoaded(items[place]!, (entries) => {
      // Entries can arrive before the list of collections. Until the matching collection is found
      // the result is undefined, which reads as loading.
      const collection = collections.data?.find((each) => each.id === id);
      return collection && { collection, items: entries.filter((entry) => isShown(entry, now)) };
    });
  return {
    collections: Object.fromEntries(collectionIds.map((id, place) => [id, entriesOf(id, place)])),
    events: toLoaded(events, (listed) => [...listed, ...further]),
    event: event && {
      id: event.id,
      slug: event.slug ?? "",
      startsAt: event.startDate ?? "",
      endsAt: event.endDate ?? "",
      timezone: event.timezone ?? "",
    },
    lineup: toLoaded(lineup, ({ view }) => view),
    sponsors: toLoaded(sponsors, (showcase) =>
      showcase.sponsors
        .filter(({ hidden, showOnEventPage }) => !hidden && showOnEventPage)
        .map(({ id, name, displayLogoUrl, websiteUrl }) => ({
          id,
          sponsorName: name,
          logoUrl: displayLogoUrl ?? "",
          websiteUrl,
        })),
    ),
  };
}
