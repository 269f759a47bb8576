import { useCallback, useMemo } from "react";
import { useTranslation } from "react-i18next";
import { queryClient } from "@/kernel/cache/query-client";
import { useFormat } from "@/kernel/format/useFormat";
import { collectionQuery } from "@/workspace/collection-rows";
import { useCollection } from "@/workspace/useCollection";
import { artists as artistList } from "../artists";
import { eventDays as eventDayList } from "../event-days";
import { programmingItems, timeSlotsOf, type TimeSlotRecord } from "../programming-items";
import { scheduleDaysOf } from "./schedule-days";
import { dayWithNightOf, findSlotConflicts } from "../set-times";
import { stages as stageList } from "../stages";

export const prefetchSchedule = (eventId: string): Promise<unknown> =>
  Promise.all([
    queryClient.prefetchQuery(collectionQuery(programmingItems, eventId)),
    queryClient.prefetchQuery(collectionQuery(eventDayList, eventId)),
    queryClient.prefetchQuery(collectionQuery(stageList, eventId)),
    queryClient.prefetchQuery(collectionQuery(artistList, eventId)),
  ]);

/**
 * The sets on the event's stages: who plays where, on which event day, and what overlaps. With `appearancesOf` also the
 * talks and all else that has its people.
 */
export function useSchedule(slotsOf = timeSlotsOf) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule" });
  const format = useFormat();
  const items = useCollection(programmingItems);
  const eventDays = useCollection(eventDayList);
  const stages = useCollection(stageList);
  const artists = useCollection(artistList);

  const slots = useMemo(() => slotsOf(items.data ?? []), [items.data, slotsOf]);
  const days = useMemo(() => scheduleDaysOf(eventDays.data ?? [], slots), [eventDays.data, slots]);
  const conflicts = useMemo(
    () => new Map(findSlotConflicts(slots).map(({ slotId, conflictsWith }) => [slotId, conflictsWith])),
    [slots],
  );
  const names = useMemo(() => new Map(artists.data?.map(({ id, name }) => [id, name])), [artists.data]);

  const artistName = useCallback((id: string) => names.get(id) || t("unknownArtist"), [names, t]);
  /** What a set is called: its own name, else those who play it. */
  const performerLabel = useCallback(
    ({ label, participants }: TimeSlotRecord) =>
      label || format.and(participants.map(({ artistId }) => artistName(artistId))) || t("unknownArtist"),
    [artistName, format, t],
  );

  /** The day that a time belongs to, with its night. */
  const dayOf = (time: string) =>
    dayWithNightOf(
      eventDays.rows.filter(({ dayKind }) => dayKind === "show"),
      time,
    );

  const lists = [items, eventDays, stages, artists];
  return {
    /** For `LoadState`. */
    reading: lists.find(({ data }) => !data) ?? items,
    slots,
    days,
    dayOf,
    stages: stages.rows,
    artists: artists.rows,
    /** By the id of a set, those that it overlaps. */
    conflicts,
    artistName,
    performerLabel,
  };
}
