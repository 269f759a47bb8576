import { dehydrate, hydrate, type DehydratedState, type Query, type QueryClient } from "@tanstack/react-query";
import { OFFLINE_MAX_AGE_MS } from "./query-options";

const SAVE_DELAY_MS = 2000;

export interface OfflineQuerySnapshot {
  owner: string;
  /** The build that wrote it: another one may read the same keys as other records. */
  version: string;
  savedAt: number;
  state: DehydratedState;
}

export interface SnapshotStore {
  read: () => Promise<OfflineQuerySnapshot | undefined>;
  /** Resolves with whether the snapshot was kept. */
  write: (snapshot: OfflineQuerySnapshot) => Promise<boolean>;
}

const isMarked = (query: Pick<Query, "meta">): boolean => query.meta?.persist === true;

function markedQueries(client: QueryClient): DehydratedState {
  const { queries } = dehydrate(client, {
    shouldDehydrateQuery: (query) => isMarked(query) && query.state.status === "success",
    shouldDehydrateMutation: () => false,
  });
  const counters = { dataUpdateCount: 0, errorUpdateCount: 0, fetchFailureCount: 0 };
  return { mutations: [], queries: queries.map((query) => ({ ...query, state: { ...query.state, ...counters } })) };
}

/** Restores the user's marked queries and keeps saving them, until the returned function is called. */
export function keepQuerySnapshot(
  client: QueryClient,
  store: SnapshotStore,
  { owner, version }: Pick<OfflineQuerySnapshot, "owner" | "version">,
): () => void {
  let isStopped = false;
  let pending: ReturnType<typeof setTimeout> | undefined;
  let savedFingerprint: string | undefined;

  async function restore(): Promise<void> {
    const snapshot = await store.read();
    if (isStopped || snapshot?.owner !== owner || snapshot.version !== version) return;
    if (Date.now() - snapshot.savedAt >= OFFLINE_MAX_AGE_MS) return;
    hydrate(client, snapshot.state, { defaultOptions: { queries: { gcTime: OFFLINE_MAX_AGE_MS } } });
    // What was changed since the snapshot isn't in it, however young it is.
    const restored = new Map(snapshot.state.queries.map(({ queryHash, state }) => [queryHash, state.dataUpdatedAt]));
    await client.invalidateQueries(
      { predicate: (query) => restored.get(query.queryHash) === query.state.dataUpdatedAt },
      { cancelRefetch: false },
    );
  }

  async function save(): Promise<void> {
    pending = undefined;
    const state = markedQueries(client);
    const fingerprint = JSON.stringify(state.queries.map((query) => [query.queryHash, query.state.data]));
    if (fingerprint === savedFingerprint) return;
    if (await store.write({ owner, version, savedAt: Date.now(), state })) savedFingerprint = fingerprint;
  }

  const scheduleSave = () => (pending ??= setTimeout(() => void save().catch(() => {}), SAVE_DELAY_MS));

  void restore().catch(() => {});
  // This module loads late, so the first page's answers may be there already.
  if (markedQueries(client).queries.length) scheduleSave();
  const stopWatching = client.getQueryCache().subscribe((event) => {
    if (event.type === "updated" && event.action.type === "success" && isMarked(event.query)) scheduleSave();
  });

  return () => {
    isStopped = true;
    clearTimeout(pending);
    stopWatching();
  };
}
