/*
 * Sends the requests for an event's experiments and wraps the reads as queries for the cache.
 * Answers with an experiment, the results included, are parsed by Experiment before a caller sees
 * them. Changes, removals and transitions carry the revision the caller last saw, which lets the
 * server refuse an outdated one.
 */
import { queryOptions } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { readPage } from "@/kernel/api/page";
import { readAnswer, type Version } from "@/kernel/api/record";
import { keyOfPath } from "@/kernel/cache/refresh";
import type { Attempt } from "@/kernel/form/useWrite";
import { Experiment, type ExperimentAction } from "./experiment";

/**
 * Each segment is encoded by itself, so a slash within an id can't add a segment to the path.
 */
const pathOf = (eventId: string, ...more: string[]) =>
  ["events", eventId, "experiments", ...more].map(encodeURIComponent).join("/");
const read = async (answer: Promise<{ data: unknown }>) => readAnswer(Experiment, await answer);

export const EventExperimentsService = {
  list: async (eventId: string) => readPage(Experiment, (await apiClient.get(pathOf(eventId))).data).rows,
  show: (eventId: string, id: string) => read(apiClient.get(pathOf(eventId, id))),
  create: (eventId: string, body: object, attempt?: Attempt) => read(apiClient.post(pathOf(eventId), body, attempt)),
  update: (eventId: string, id: string, revision: Version, changes: object) =>
    read(apiClient.patch(pathOf(eventId, id), { revision, ...changes })),
  remove: (eventId: string, id: string, revision: Version) =>
    apiClient.delete(pathOf(eventId, id), { data: { revision } }),
  // An empty reason is left out of the body instead of being sent as an empty text.
  transition: (eventId: string, id: string, action: ExperimentAction, revision: Version, reason?: string) =>
    read(apiClient.post(pathOf(eventId, id, "transition"), { action, revision, ...(reason && { reason }) })),
  results: (eventId: string, id: string) => read(apiClient.get(pathOf(eventId, id, "results"))),
};

/**
 * The list, the details and the results all start with this key, so it reaches all of them for the
 * event.
 */
export const experimentsKey = (eventId: string) => keyOfPath(pathOf(eventId));

export const experimentsQuery = (eventId: string) =>
  queryOptions({
    queryKey: [...experimentsKey(eventId), "list"],
    queryFn: () => EventExperimentsService.list(eventId),
  });

export const experimentQuery = (eventId: string, id: string) =>
  queryOptions({
    queryKey: [...experimentsKey(eventId), "detail", id],
    queryFn: () => EventExperimentsService.show(eventId, id),
  });

/**
 * Cached results count as stale at once, whatever the client's default is.
 */
export const resultsQuery = (eventId: string, id: string) =>
  queryOptions({
    queryKey: [...experimentsKey(eventId), "results", id],
    queryFn: () => EventExperimentsService.results(eventId, id),
    staleTime: 0,
  });
