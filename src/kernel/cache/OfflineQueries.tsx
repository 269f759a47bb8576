import { useQueryClient } from "@tanstack/react-query";
import { useEffect } from "react";
import { FETCH_EVENTS_INCREMENTAL } from "../events/event-actions";
import type { EventListItem } from "../events/event-list-item";
import { EVENTS_PAGE_LOADED } from "../events/events-state";
import { useAppDispatch, useAppSelector } from "../store/store";
import { clearCached, isPersistenceOn, readCached, writeCached } from "./cache-store";
import { keepSessionUser } from "./offline-session";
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
  const dispatch = useAppDispatch();
  const complete = useAppSelector(({ events }) => (events.isCache ? null : events.events));
  const hasFailed = useAppSelector(({ events }) => events.failed);
  const isMissing = useAppSelector(({ events }) => events.initial && events.failed);

  useEffect(() => {
    if (owner && complete)
      void writeCached("events", { owner, savedAt: Date.now(), events: complete } satisfies KeptEvents);
  }, [owner, complete]);

  useEffect(() => {
    if (!owner || !isMissing) return undefined;
    let isWanted = true;
    void readCached<KeptEvents>("events").then((kept) => {
      if (!isWanted || kept?.owner !== owner || Date.now() - kept.savedAt >= OFFLINE_MAX_AGE_MS) return;
      dispatch(EVENTS_PAGE_LOADED({ events: kept.events, total: kept.events.length, fullReady: false }));
    });
    return () => void (isWanted = false);
  }, [owner, isMissing, dispatch]);

  useEffect(() => {
    if (!hasFailed) return undefined;
    const reload = () => void dispatch(FETCH_EVENTS_INCREMENTAL());
    window.addEventListener("online", reload);
    return () => window.removeEventListener("online", reload);
  }, [hasFailed, dispatch]);
}
