import { useQuery } from "@tanstack/react-query";
import { useEffect, useState } from "react";
import { useTranslation } from "react-i18next";
import { useBrand } from "@/kernel/brands/brand-service";
import { FETCH_TOUR } from "@/kernel/brands/brand-actions";
import { BRAND_SELECTED } from "@/kernel/brands/brands-state";
import { FETCH_EVENT } from "@/kernel/events/event-actions";
import { eventKeys, fetchEvent } from "@/kernel/events/event-service";
import { EVENT_READ } from "@/kernel/events/events-state";
import type { Section } from "@/kernel/frame/navigation/navigation";
import { sectionOfPath } from "@/kernel/frame/navigation/page-info";
import { useAppDispatch, useAppSelector, type AppDispatch, type RootState } from "@/kernel/store/store";

type Load = (id: string) => (dispatch: AppDispatch, getState: () => RootState) => Promise<unknown>;

/** Runs the action that selects a record whenever the id changes. */
function useSelecting(load: Load, id: string | undefined) {
  const dispatch = useAppDispatch();
  const [attempt, setAttempt] = useState(0);
  const [failure, setFailure] = useState<unknown>();
  useEffect(() => {
    if (!id) return undefined;
    let isCurrent = true;
    dispatch(load(id)).catch((error: unknown) => isCurrent && setFailure(error));
    return () => {
      isCurrent = false;
      setFailure(undefined);
    };
  }, [load, id, attempt, dispatch]);
  return { failure, retry: () => setAttempt(attempt + 1) };
}

/** Once it is loaded, the open event follows its query, so that a refresh reaches the pages and the menus. */
function useFollowedEvent(id = "") {
  const dispatch = useAppDispatch();
  const isOpen = useAppSelector(({ events }) => events.selected?.id === id);
  const { data } = useQuery({
    queryKey: eventKeys.detail(id),
    queryFn: () => fetchEvent(id),
    enabled: isOpen,
    staleTime: Infinity,
  });
  useEffect(() => {
    if (isOpen && data) dispatch(EVENT_READ(data));
  }, [isOpen, data, dispatch]);
}

/** Loads the event, brand or tour that the path names, and makes it the selected one of the store. */
export function useSection(path: string) {
  const { t } = useTranslation("nav");
  const dispatch = useAppDispatch();
  const { kind, itemId: id = "" } = sectionOfPath(path) ?? {};
  const idIf = (wanted: Section["kind"]) => (kind === wanted ? id : undefined);

  const eventLoad = useSelecting(FETCH_EVENT, idIf("event"));
  useFollowedEvent(idIf("event"));
  // The list's copy of the event gives the menus at once.
  const event = useAppSelector(({ events }) =>
    kind === "event" ? [events.selected, ...events.events].find((each) => each?.id === id) : undefined,
  );
  const tourLoad = useSelecting(FETCH_TOUR, idIf("tour"));
  const tour = useAppSelector(({ tours }) => (tours.selected?.id === id ? tours.selected : undefined));
  const { data: brand, error, refetch } = useBrand(idIf("brand"));
  useEffect(() => {
    if (brand) dispatch(BRAND_SELECTED(brand));
  }, [brand, dispatch]);

  const list = (name: string) => ({ label: t(`titles.${name}`), path: `/${name}` });
  const details = {
    event: { name: event?.displayName, imageURL: event?.imageURL, parents: [list("events")], ...eventLoad },
    brand: {
      name: brand?.displayName,
      imageURL: brand?.imageURL,
      parents: [list("brands")],
      failure: error ?? undefined,
      retry: () => void refetch(),
    },
    tour: { name: tour?.displayName, parents: [list("tours")], ...tourLoad },
  };
  const section: Section | null = kind ? { kind, id, ...details[kind] } : null;
  return { section, event, brand, tour };
}
