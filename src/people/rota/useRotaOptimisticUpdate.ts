import type { QueryKey } from "@tanstack/react-query";
import { isObject } from "@/kernel/api/loose-values";
import { patchQuery } from "@/kernel/cache/patch";
import { queryClient } from "@/kernel/cache/query-client";
import { rotaKeys, type ShiftPlace } from "../shifts";

/** What the rota's queries held, and what they show instead since. */
type Snapshot = { queryKey: QueryKey; data: unknown; shown?: unknown }[];
type Change = (place: ShiftPlace) => ShiftPlace;

/** Shifts and lists of places come alone, in lists and in pages; whatever doesn't hold the place stays the same object. */
function withPlace(data: unknown, id: string, change: Change): unknown {
  if (Array.isArray(data)) {
    const changed = data.map((each: unknown) => withPlace(each, id, change));
    return changed.some((each, at) => each !== data[at]) ? changed : data;
  }
  if (!isObject(data)) return data;
  if (data.assignmentId === id) return change(data as unknown as ShiftPlace);
  const held = ["assignments", "shifts", "notHere"].flatMap((name) => {
    const changed = withPlace(data[name], id, change);
    return changed === data[name] ? [] : [[name, changed]];
  });
  return held.length ? { ...data, ...Object.fromEntries(held) } : data;
}

/** The steps by which a change of one place shows in every list of the rota while it is on its way. */
export function useRotaOptimisticUpdate(eventId: string) {
  const queryKey = rotaKeys.rota(eventId);
  return {
    async snapshot(): Promise<Snapshot> {
      // A list that shows nothing yet goes on loading.
      await queryClient.cancelQueries({ queryKey, predicate: ({ state }) => state.data !== undefined });
      return queryClient.getQueriesData({ queryKey }).map(([key, data]) => ({ queryKey: key, data }));
    },
    apply(snapshot: Snapshot, assignmentId: string, change: Change): void {
      for (const entry of snapshot)
        patchQuery(entry.queryKey, () => (entry.shown = withPlace(entry.data, assignmentId, change)));
    },
    /** For a change that was refused. What has come from the server meanwhile stays. */
    restore(snapshot: Snapshot | undefined): void {
      for (const { queryKey: key, data, shown } of snapshot ?? [])
        patchQuery(key, (held) => (held === shown ? data : held));
    },
  };
}
