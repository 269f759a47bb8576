/*
 * Writes changes to a website's chosen events and keeps the cached lists in step. Adding and
 * removing name one event and leave the lists to the refresh, while a reorder sends the whole
 * order with a version and a move sends one event with its new place. The latter two also write
 * the cache through `changeLists`, which knows the list in two shapes: a plain array of the first
 * events, and pages. The version for the next reorder is read back from the meta of those pages.
 */
import type { InfiniteData } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { toFiniteNumber } from "@/kernel/api/loose-values";
import type { Page } from "@/kernel/api/page";
import { list, number, optional, record } from "@/kernel/api/record";
import { queryClient } from "@/kernel/cache/query-client";
import { keyOfPath, refresh } from "@/kernel/cache/refresh";
import { useConflictChoice } from "../saving/ConflictChoiceProvider";
import { useSiteWrite } from "../saving/useSiteWrite";
import { versionedWrite } from "../saving/versioned-write";
import { firstSiteEventsQuery, siteEventsPath, siteEventsQuery } from "../sites/site-queries";
import { SiteEvent } from "../sites/site-records";
import { WebsiteBuilderService } from "../sites/website-builder-service";

/** The whole list as the server has it. */
const EventOrder = record({ items: list(SiteEvent), lockVersion: optional(number) });

/** What changes the events that were chosen for a website. It stands in the editor, which asks after a conflict. */
export function useSiteEventMutations(brandId: string, siteId: string) {
  const { t } = useTranslation("websiteBuilder");
  const { askChoice } = useConflictChoice();
  const path = siteEventsPath(brandId, siteId);
  const shared = { brandId, siteId, kind: "events", refreshes: { path } };
  const ordering = { ...shared, scope: "events" };

  const attachEvent = useSiteWrite({
    ...shared,
    write: (payload: { shop_product_id: number }, attempt) =>
      WebsiteBuilderService.attachEvent(brandId, siteId, payload, attempt),
    success: t("events.toasts.added"),
    failure: t("events.errors.addFailed"),
  });
  /** Of a link to tickets sold elsewhere nothing is added yet: its answer says "external". */
  const addEventFromLink = useSiteWrite({
    ...shared,
    write: (link: string, attempt) => WebsiteBuilderService.addEventFromLink(brandId, siteId, link, attempt),
    success: ({ kind }) => (kind === "attached" ? t("events.toasts.added") : undefined),
    failure: t("events.link.failed"),
  });
  const detachEvent = useSiteWrite({
    ...shared,
    write: (eventId: string, attempt) => WebsiteBuilderService.detachEvent(brandId, siteId, eventId, attempt),
    success: t("events.toasts.removed"),
    failure: t("events.errors.removeFailed"),
  });

  /** Takes the ids of the whole list. While parts of it aren't loaded, `moveEvent` is the way. */
  const reorderEvents = useSiteWrite({
    ...ordering,
    write: (ids: string[], attempt) =>
      versionedWrite({
        subject: "events",
        of: EventOrder,
        readCachedVersion: () => cachedVersion(brandId, siteId),
        async write(version, copy) {
          // With a copy of the server's record at hand, the ids are fitted to it. Without one they
          // go out as given, so `ids` has to be complete.
          const order = copy ? fitOrder(ids, copy.items) : ids;
          const saved = await WebsiteBuilderService.reorderSiteEvents(brandId, siteId, order, version ?? null, attempt);
          // The answer brings the whole list and its new version. Storing both lets the next
          // reorder send that version and not the one just used up.
          changeLists(brandId, siteId, () => saved.items, saved.lockVersion);
        },
        applyServerRecord: ({ items, lockVersion }) => changeLists(brandId, siteId, () => items, lockVersion),
        askChoice,
      }),
    failure: t("editor.errors.reorderFailed"),
  });
  const moveEvent = useSiteWrite({
    ...ordering,
    async write({ eventId, position }: { eventId: string; position: number }, attempt) {
      // A read still under way could land after the change below and put the old order back on
      // screen, so it is cancelled first.
      await queryClient.cancelQueries({ queryKey: keyOfPath(path) });
      // The null drops the cached version: a move changes the list on the server, but its answer
      // is used only as a position, so the old number can't be relied on for a later reorder.
      changeLists(brandId, siteId, (events) => moveTo(events, eventId, position), null);
      try {
        return await WebsiteBuilderService.moveSiteEvent(brandId, siteId, eventId, position, attempt);
      } catch (failure) {
        // The cache already shows the move, and no earlier copy was kept, so reading the list
        // again is what undoes it. The error is thrown on without waiting for that read.
        void refresh({ path });
        throw failure;
      }
    },
    // Positions count from 0 in the code and from 1 for the user: position 0 is announced as 1.
    success: (position) => t("events.toasts.moved", { position: position + 1 }),
    failure: t("events.errors.moveFailed"),
  });
  return { attachEvent, addEventFromLink, detachEvent, reorderEvents, moveEvent };
}

/** The user's order of what the server's list holds now; what was added meanwhile comes last. */
function fitOrder(ids: string[], events: SiteEvent[]): string[] {
  // With ids 107, 102, 101 and a server list of 101, 107, 108, the first filter keeps 107, 101 and
  // the second adds 108.
  const current = events.map(({ shopProductId }) => shopProductId);
  return [...ids.filter((id) => current.includes(id)), ...current.filter((id) => !ids.includes(id))];
}

/**
 * `position` counts in the list without the moved event: 107 moved to 0 in 101, 102, 107 gives
 * 107, 101, 102, and a position past the end puts it last. An id that isn't in the list leaves the
 * order as it is. The events are copied with their index as `sortOrder`, so cached objects stay
 * unchanged.
 */
function moveTo(events: SiteEvent[], eventId: string, position: number): SiteEvent[] {
  const moved = events.find(({ shopProductId }) => shopProductId === eventId);
  const rest = events.filter((event) => event !== moved);
  const next = moved ? rest.toSpliced(position, 0, moved) : rest;
  return next.map((event, sortOrder) => ({ ...event, sortOrder }));
}

type Pages = InfiniteData<Page<SiteEvent>>;

/**
 * Looks at the first page of each cached paged list and takes the first version that is a number.
 * If there is none the result is undefined, which the reorder sends as null.
 */
const cachedVersion = (brandId: string, siteId: string) =>
  queryClient
    .getQueriesData<Pages>({ queryKey: siteEventsQuery(brandId, siteId).key })
    .map(([, data]) => toFiniteNumber(data?.pages[0]?.meta.lock_version))
    .find((version) => version !== null);

/** Changes the chosen events wherever they are cached. Without a version, the next order is sent without one. */
function changeLists(
  brandId: string,
  siteId: string,
  change: (events: SiteEvent[]) => SiteEvent[],
  version: number | null,
): void {
  const { queryKey } = firstSiteEventsQuery(brandId, siteId);
  queryClient.setQueryData(queryKey, (events) => events && change(events));
  queryClient.setQueriesData<Pages>({ queryKey: siteEventsQuery(brandId, siteId).key }, (data) => {
    if (!data) return data;
    // The pages are joined before the change, so that an event can move across a page border.
    const rows = change(data.pages.flatMap((page) => page.rows));
    // The whole result goes into the first page and the others are emptied: pages of 2 and 1 rows
    // become 3 and 0. Joined again, they give each event once and in the new order.
    const pages = data.pages.map((page, at) => ({
      ...page,
      rows: at ? [] : rows,
      meta: { ...page.meta, lock_version: version },
    }));
    return { ...data, pages };
  });
}
