/*
 * Resolves a path to its event, brand or tour, reads that from the query cache and describes it
 * for the frame: name, picture, parent list, failure and a way to retry. The kind and id taken
 * from the path decide which read is active. `prefetchSection` can warm the cache before a page
 * opens, and the hook calls it too whenever the path changes.
 */
import { useQuery, type UseQueryResult } from "@tanstack/react-query";
import { useEffect } from "react";
import { useTranslation } from "react-i18next";
import { brandQuery, tourQuery, useBrand } from "@/kernel/brands/brand-service";
import { queryClient } from "@/kernel/cache/query-client";
import { useListedEvents } from "@/kernel/events/event-list";
import { eventQuery } from "@/kernel/events/event-query";
import { useNamesakeDay } from "@/kernel/events/namesakes";
import type { Section } from "@/kernel/frame/navigation/navigation";
import { sectionOfPath } from "@/kernel/frame/navigation/page-info";

/** Colleagues change these too, so each visit reads them anew. */
const ON_EACH_VISIT = {
  staleTime: 0,
  // What `prefetchSection` has just brought is this visit's reading.
  refetchOnMount: ({ state }: { state: { dataUpdatedAt: number } }) => Date.now() - state.dataUpdatedAt > 5000,
};

/**
 * Query errors are null when there are none; here they become undefined, so `failure` is set only
 * after a failed read.
 */
const loadOf = ({ error, refetch }: UseQueryResult) => ({ failure: error ?? undefined, retry: () => void refetch() });

export function prefetchSection(path: string): void {
  // A path outside any section leaves `kind` undefined, and then nothing is fetched.
  const { kind, itemId = "" } = sectionOfPath(path) ?? {};
  if (kind === "event") void queryClient.prefetchQuery(eventQuery(itemId));
  if (kind === "brand") void queryClient.prefetchQuery(brandQuery(itemId));
  if (kind === "tour") void queryClient.prefetchQuery(tourQuery(itemId));
}

/** Loads the event, brand or tour that the path names, and keeps it current from page to page. */
export function useSection(path: string) {
  const { t } = useTranslation("nav");
  const { kind, itemId: id = "" } = sectionOfPath(path) ?? {};
  // Moving between two pages of one event doesn't mount the reads below again, so the change of
  // path has to ask.
  useEffect(() => prefetchSection(path), [path]);
  // For event 101 this gives "101" to the event read and an empty id to the other two.
  const idIf = (wanted: Section["kind"]) => (kind === wanted ? id : "");

  // Hooks must run in the same order on every render, so the reads are switched by `enabled` and
  // not called conditionally.
  const eventRead = useQuery({ ...eventQuery(idIf("event")), ...ON_EACH_VISIT, enabled: !!idIf("event") });
  const tourRead = useQuery({ ...tourQuery(idIf("tour")), ...ON_EACH_VISIT, enabled: !!idIf("tour") });
  const brandRead = useBrand(idIf("brand"));
  const { events } = useListedEvents();
  // The list's copy of the event gives the menus at once.
  const event = kind === "event" ? (eventRead.data ?? events.find((each) => each.id === id)) : undefined;
  const day = useNamesakeDay(event);
  const { data: brand } = brandRead;
  const { data: tour } = tourRead;

  const list = (name: string) => ({ label: t(`titles.${name}`), path: `/${name}` });
  const details = {
    event: {
      name: event?.displayName,
      day,
      imageURL: event?.imageURL,
      parents: [list("events")],
      ...loadOf(eventRead),
    },
    brand: { name: brand?.displayName, imageURL: brand?.imageURL, parents: [list("brands")], ...loadOf(brandRead) },
    tour: { name: tour?.displayName, imageURL: tour?.bannerURL, parents: [list("tours")], ...loadOf(tourRead) },
  };
  // The section exists as soon as the path names one; its name and picture may still be undefined
  // while the read is under way.
  const section: Section | null = kind ? { kind, id, ...details[kind] } : null;
  return { section, event, brand, tour };
}
