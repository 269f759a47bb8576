/*
 * Renders nothing and does its work in effects that follow the signed-in user's id. One effect
 * hands the query client to `keepQuerySnapshot`, another stores the user, and
 * `useOfflineEventList` keeps the event list apart from that snapshot: it writes complete lists
 * and puts the kept one back when a load fails with nothing to show.
 */
import { useQuery, useQueryClient } from "@tanstack/react-query";
import { useEffect } from "react";
import { FETCH_EVENTS_INCREMENTAL } from "../events/event-actions";
import { eventListQuery, type ListedEvents } from "../events/event-list";
import type { EventListItem } from "../events/event-list-item";
import { useAppSelector } from "../store/store";
import { clearCached, isPersistenceOn, readCached, writeCached } from "./cache-store";
import { keepSessionUser } from "./offline-session";
import { patchQuery } from "./patch";
import { OFFLINE_MAX_AGE_MS } from "./query-options";
import { keepQuerySnapshot, type SnapshotStore } from "./query-snapshot";

// The address of a module changes with every build.
const BUILD = import.meta.url;

const snapshots: SnapshotStore = {
  read: () => readCached("queries"),
  write: (snapshot) => writeCached("queries", snapshot),
};

/** Keeps the signed-in user, their list of events and their `keepOffline` queries on this device. */
export function OfflineQueries() {
  const client = useQueryClient();
  const { realUser, updateTime } = useAppSelector((state) => state.auth);
  const owner = realUser?.id;

  // What `keepQuerySnapshot` returns serves as the cleanup, so a change of owner stops the old
  // snapshot before another one starts.
  useEffect(() => {
    if (!owner) return undefined;
    // On a shared computer, what earlier visits left goes too.
    if (!isPersistenceOn()) return void clearCached().catch(() => {});
    return keepQuerySnapshot(client, snapshots, { owner, version: BUILD });
  }, [client, owner]);

  useEffect(() => {
    if (realUser && updateTime) void keepSessionUser(realUser, updateTime);
  }, [realUser, updateTime]);

  useOfflineEventList(owner);
  return null;
}

interface KeptEvents {
  owner: string;
  savedAt: number;
  events: EventListItem[];
}

/** The last complete list stands in when none can be loaded, until the connection is back. */
function useOfflineEventList(owner: string | undefined): void {
  // With `enabled: false` this observer starts no read of its own; it only follows what others
  // load under the same key.
  const { data, isError: hasFailed, isFetching } = useQuery({ ...eventListQuery, enabled: false });
  const complete = data?.fullReady && !isFetching ? data.events : null;
  const isMissing = !data && hasFailed;

  useEffect(() => {
    if (owner && complete)
      void writeCached("events", { owner, savedAt: Date.now(), events: complete } satisfies KeptEvents);
  }, [owner, complete]);

  // Runs only while a read has failed and no data is held, so a loaded list is never replaced.
  useEffect(() => {
    if (!owner || !isMissing) return undefined;
    // The stored copy arrives later; by then the owner may have changed or a list may have loaded,
    // and the cleanup makes the late answer count for nothing.
    let isWanted = true;
    void readCached<KeptEvents>("events").then((kept) => {
      if (!isWanted || kept?.owner !== owner || Date.now() - kept.savedAt >= OFFLINE_MAX_AGE_MS) return;
      // `fullReady: false` keeps this copy from being written back with a new `savedAt`, which
      // would stretch its age limit.
      patchQuery<ListedEvents>(eventListQuery.queryKey, (list) => list ?? { events: kept.events, fullReady: false });
    });
    return () => void (isWanted = false);
  }, [owner, isMissing]);

  // `patchQuery` leaves the query's error in place, so this listener stays on while the kept
  // events are shown, until a read succeeds.
  useEffect(() => {
    if (!hasFailed) return undefined;
    const reload = () => void FETCH_EVENTS_INCREMENTAL();
    window.addEventListener("online", reload);
    return () => window.removeEventListener("online", reload);
  }, [hasFailed]);
}
