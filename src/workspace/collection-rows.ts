// The server's rows, as the query cache holds them.
import { queryOptions } from "@tanstack/react-query";
import type { QueryParams } from "@/kernel/api/address";
import { apiClient } from "@/kernel/api/api-client";
import { parse } from "@/kernel/api/record";
import { readWhole } from "@/kernel/api/whole-list";
import { patchQuery } from "@/kernel/cache/patch";
import { listQuery } from "@/kernel/cache/queries";
import { queryClient } from "@/kernel/cache/query-client";
import { keyOfPath } from "@/kernel/cache/refresh";
import type { Collection, WorkspaceRecord } from "./collection";
import { overviewQuery } from "./frame/overview";
import { isWorkspaceLive } from "./workspace-mode";

export const pathOf = ({ path }: { path: string }, eventId: string) => `event/${eventId}/${path}`;

/** False for the lists that the demonstration fills with examples, and whose changes stay on the page. */
export const isSent = ({ isAlwaysLive }: { isAlwaysLive?: boolean }) => isWorkspaceLive || !!isAlwaysLive;

/** By the path of a list that is being read: what has changed since, which may be missing from the answer. */
const changesWhileReading = new Map<string, ((rows: never[]) => WorkspaceRecord[])[]>();

export function collectionQuery<Row extends WorkspaceRecord>(collection: Collection<Row>, eventId: string) {
  const path = pathOf(collection, eventId);
  const { queryKey } = listQuery({ path, of: collection.of });
  const meta = { collection, follows: collection.follows };
  if (!isSent(collection))
    return queryOptions({
      queryKey,
      meta,
      staleTime: Infinity,
      gcTime: Infinity,
      async queryFn() {
        const [{ demoRecords }, overview] = await Promise.all([
          import("./demo/seeds"),
          queryClient.ensureQueryData(overviewQuery(eventId)).catch(() => undefined),
        ]);
        return demoRecords(collection.kind, overview?.event.verticals ?? []).map((row) => parse(collection.of, row));
      },
    });
  return queryOptions({
    queryKey,
    meta,
    ...(collection.readEvery && { refetchInterval: collection.readEvery }),
    async queryFn({ signal }) {
      const query = queryClient.getQueryCache().find<Row[]>({ queryKey, exact: true });
      const isFirstRead = !query?.state.data;
      // The first part of a long list shows while the others are read.
      const showFirst = (first: Row[]) => isFirstRead && queryClient.setQueryData(queryKey, first);
      const changes: ((rows: never[]) => WorkspaceRecord[])[] = [];
      changesWhileReading.set(path, changes);
      try {
        const { of, pageSize } = collection;
        const ask = (params?: QueryParams) => apiClient.get(path, { params, signal });
        // A sum over a list that should come at once waits for all of it.
        const rows = await readWhole({ of, pageSize, ask, onFirst: pageSize ? showFirst : undefined });
        // A row that a colleague changes meanwhile may come twice.
        const latest = [...new Map(rows.map((row) => [row.id, row])).values()];
        return changes.reduce((result, change) => change(result as never[]) as Row[], latest);
      } catch (failure) {
        // Or a part would pass for the whole.
        if (isFirstRead && !signal.aborted) query?.setState({ data: undefined, status: "pending" });
        throw failure;
      } finally {
        if (changesWhileReading.get(path) === changes) changesWhileReading.delete(path);
      }
    },
  });
}

export function changeRows<Row extends WorkspaceRecord>(
  collection: Collection<Row>,
  eventId: string,
  change: (rows: Row[]) => Row[],
): void {
  changesWhileReading.get(pathOf(collection, eventId))?.push(change);
  patchQuery<Row[]>(collectionQuery(collection, eventId).queryKey, (rows) => rows && change(rows));
}

/** Takes the server's word for one row, unless the held one is as new. What the server leaves out stays. */
export function takeRow<Row extends WorkspaceRecord>(
  collection: Collection<Row>,
  eventId: string,
  row: Row,
  version = row.version,
): void {
  const { keeps = [], isUnversioned } = collection;
  const kept = (held: Row) => Object.fromEntries(keeps.map((name) => [name, held[name]])) as Partial<Row>;
  changeRows(collection, eventId, (rows) =>
    rows.some(({ id }) => id === row.id)
      ? rows.map((held) =>
          held.id === row.id && (isUnversioned || version > held.version) ? { ...held, ...row, ...kept(held) } : held,
        )
      : [...rows, row],
  );
}

/** The lists of an event that a page has read. */
export function loadedCollections(eventId: string): Collection<WorkspaceRecord>[] {
  const queries = queryClient.getQueryCache().findAll({ queryKey: keyOfPath(`event/${eventId}`) });
  return queries.flatMap(({ meta }) => (meta?.collection as Collection<WorkspaceRecord> | undefined) ?? []);
}

/** Drops a deleted record, and what others said of it. */
export function dropRow(eventId: string, kind: string, id: string): void {
  for (const collection of loadedCollections(eventId)) {
    const [reference, ...others] = collection.refersTo?.[kind] ?? [];
    if (collection.kind === kind) changeRows(collection, eventId, (rows) => rows.filter((row) => row.id !== id));
    if (!reference) continue;
    const emptied = Object.fromEntries([reference, ...others].map((name) => [name, null]));
    changeRows(collection, eventId, (rows) =>
      rows.map((row) => (row[reference] === id ? { ...row, ...emptied } : row)),
    );
  }
}
