import { parse } from "@/kernel/api/record";
import { keyOfPath, readAgain, refresh } from "@/kernel/cache/refresh";
import { dropRow, loadedCollections, takeRow } from "../collection-rows";
import { ownCreations } from "../collection-writes";

export interface EmEntityChange {
  changeId: number;
  entityKind: string;
  entityId: number;
  operation: "create" | "update" | "delete";
  version: number;
  actorCustomerId: number | null;
  /** The record after the change, as the server writes it. */
  payload: Record<string, unknown> | null;
}

/** The kinds that have changed since what follows them was last asked for, by the event. */
const kindsToFollow = new Map<string, Set<string>>();

/** One reading after the other: the changes of a busy team would break off each before it is answered. */
async function readFollowers(eventId: string, kind: string): Promise<void> {
  const waiting = kindsToFollow.get(eventId);
  if (waiting) return void waiting.add(kind);
  const changed = new Set([kind]);
  kindsToFollow.set(eventId, changed);
  while (changed.size) {
    const kinds = [...changed];
    changed.clear();
    await readAgain({
      queryKey: keyOfPath(`event/${eventId}`),
      predicate: ({ meta }) => !!(meta?.follows as string[] | undefined)?.some((each) => kinds.includes(each)),
    });
  }
  kindsToFollow.delete(eventId);
}

/**
 * Brings what anybody has changed into the lists that are loaded. Other queries of the event are read again where their
 * `meta.follows` names the record's kind.
 */
export async function applyLiveEntityChange(eventId: string, change: EmEntityChange): Promise<void> {
  const { entityKind, entityId, operation, payload, version } = change;
  // A record that is being made on this page may be announced before its maker gets the answer.
  if (operation === "create") await ownCreations();
  void readFollowers(eventId, entityKind);
  if (operation === "delete") return dropRow(eventId, entityKind, String(entityId));
  // Its comments, files and the like, which are lists of their own.
  if (entityKind === "task") void refresh({ path: `event/${eventId}/tasks/${entityId}` });
  if (!payload) return undefined;
  for (const collection of loadedCollections(eventId))
    // One that follows its own kind is read again: the stream doesn't tell all that it holds.
    if (collection.kind === entityKind && !collection.follows?.includes(entityKind))
      takeRow(collection, eventId, parse(collection.of, payload), version);
  return undefined;
}
