/*
 * Listens to an event's stream of changes while the page is online and in front, and turns what it
 * hears into patches or new reads of the query cache. `follow` keeps the stream open and reopens
 * it after a break, passing each message to `hear`. Messages missed during a break aren't
 * repeated, so a reopened stream first triggers a refresh. On leaving the event, its followed
 * queries are marked stale.
 */
import type { Query } from "@tanstack/react-query";
import { useEffect, useRef } from "react";
import { failureStatus } from "@/kernel/api/failures";
import { patchQuery } from "@/kernel/cache/patch";
import { queryClient } from "@/kernel/cache/query-client";
import { keyOfPath, refresh } from "@/kernel/cache/refresh";
import { useIsOnline } from "@/kernel/cache/useIsOnline";
import { streamEventManagementEvents, type OpsweaveStreamEvent } from "../live/event-stream";
import { hearOfRun } from "../live/known-runs";
import { applyLiveEntityChange } from "../live/live-changes";
import { overviewQuery } from "./overview";
import type { EmAssignment } from "../live/people-records";
import { assignmentsQuery, presenceQuery, withAssignment } from "../presence";
import { whileInFront } from "../live/while-in-front";
import { isWorkspaceLive } from "../workspace-mode";

const FIRST_PAUSE_MS = 1000;
const LONGEST_PAUSE_MS = 30_000;
const COUNT_AFTER_MS = 3000;

/** Keeps what a page has read of the workspace in step with what anybody changes there. */
export function useLiveWorkspace(eventId: string): void {
  const isOnline = useIsOnline();
  // The event followed last, kept across runs of the effect. On the first opening it differs from
  // `eventId` and no refresh is needed; on a return to the same event it matches, and `follow`
  // catches up.
  const followed = useRef<string>(undefined);
  useEffect(() => {
    if (!isOnline || !isWorkspaceLive) return undefined;
    return whileInFront(() => {
      const following = new AbortController();
      void follow(eventId, followed.current === eventId, following.signal);
      followed.current = eventId;
      return () => following.abort();
    });
  }, [eventId, isOnline]);
  // Kept apart from the effect above so that it depends on the event alone: going offline stops
  // the stream but doesn't count as leaving.
  useEffect(() => () => leave(eventId), [eventId]);
}

/** Whoever comes back in a moment would else take for fresh what has changed meanwhile. */
function leave(eventId: string): void {
  if (!isWorkspaceLive) return;
  const isFollowed = ({ meta }: Query) => !!(meta?.collection ?? meta?.follows);
  const queryKey = keyOfPath(`event/${eventId}`);
  // With `refetchType: "none"` the queries are only marked stale; nothing is requested until one
  // of them is used again.
  void queryClient.invalidateQueries({ queryKey, predicate: isFollowed, refetchType: "none" });
}

async function follow(eventId: string, isAgain: boolean, signal: AbortSignal): Promise<void> {
  let [mayHaveMissed, pause] = [isAgain, FIRST_PAUSE_MS];
  // Whoever comes back has the page read at once, before the stream opens.
  let since: number | undefined = Date.now();
  function listens(): void {
    // What happened while nobody listened isn't told again.
    if (mayHaveMissed) void refresh({ eventId, since });
    pause = FIRST_PAUSE_MS;
  }
  while (!signal.aborted) {
    try {
      // Each message is dealt with before the next is taken, which keeps entity changes in order.
      // An error thrown by `hear` also lands in the catch below and breaks the stream off.
      for await (const event of streamEventManagementEvents(eventId, signal, listens)) await hear(eventId, event);
    } catch (failure) {
      const status = failureStatus(failure);
      // A refusal such as 403 ends the following until the effect starts it anew. A 429, a 503 or
      // a failure without a status is tried again.
      if (status && status < 500 && status !== 429) return;
    }
    mayHaveMissed = true;
    since = undefined;
    await new Promise((done) => setTimeout(done, pause));
    // The pauses run 1, 2, 4, 8, 16 and then 30 seconds, until `listens` sets them back to 1.
    pause = Math.min(pause * 2, LONGEST_PAUSE_MS);
  }
}

const toCount = new Set<string>();

/** What the section list counts follows the changes, but isn't asked for at each one of a busy team. */
function countSoon(eventId: string): void {
  // The first change starts the timer and later ones don't push it back: changes at 0, 1 and 2
  // seconds share one read at 3, and a steady flow can't put the count off forever.
  if (toCount.has(eventId)) return;
  toCount.add(eventId);
  setTimeout(() => {
    toCount.delete(eventId);
    void queryClient.invalidateQueries({ queryKey: overviewQuery(eventId).queryKey, exact: true });
  }, COUNT_AFTER_MS);
}

/**
 * Only an entity change is awaited; the other reads run on their own and don't hold up the stream.
 * The patches leave a list that was not read yet as it is, and an event of another name is
 * ignored.
 */
async function hear(eventId: string, { event, data }: OpsweaveStreamEvent): Promise<void> {
  if (event === "em_entity_change") {
    countSoon(eventId);
    await applyLiveEntityChange(eventId, data);
  } else if (event === "action_run_started") hearOfRun(eventId, String(data.run_id), data.kind);
  else if (event === "action_run_complete")
    void refresh({ path: `event/${eventId}/intelligence/actions/${data.run_id}` });
  else if (event === "em_presence_changed")
    patchQuery<{ viewers: unknown }>(presenceQuery(eventId).queryKey, (held) => held && { ...held, ...data });
  else if (event === "em_assignment_changed")
    patchQuery<EmAssignment[]>(assignmentsQuery(eventId).queryKey, (held) => {
      const record = { kind: data.entityKind, id: String(data.entityId) };
      return held && withAssignment(held, record, data.assignment);
    });
  else if (event === "document_analysed")
    for (const list of ["documents", "extracted-data", "field-conflicts"])
      void refresh({ path: `event/${eventId}/${list}` });
  else if (event === "meeting_analysed") void refresh({ path: `event/${eventId}/meetings` });
}
