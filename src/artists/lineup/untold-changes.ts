import { tabStorage } from "@/kit/browser/stored";
import type { LineupEntry, LineupSet, PublishChanges } from "./lineup";

/** A set that has moved, or is new, or is gone. */
interface SetChange {
  title: string;
  from?: LineupSet;
  to?: LineupSet;
}

/** A set that was deleted and entered again has moved, or is as it was. */
function changesOf({ setsMoved, setsAdded, setsRemoved }: PublishChanges): SetChange[] {
  const removed = without(setsRemoved, setsAdded);
  const added = without(setsAdded, setsRemoved).map((to) => {
    const place = removed.findIndex(({ title }) => title === to.title);
    return { title: to.title, to, from: place < 0 ? undefined : removed.splice(place, 1)[0] };
  });
  return [...setsMoved, ...added, ...removed.map((from) => ({ title: from.title, from }))];
}

export const isSameSlot = (one?: LineupSet, other?: LineupSet): boolean =>
  one?.startsAt === other?.startsAt && one?.stageName === other?.stageName;

const without = (sets: readonly LineupSet[], others: readonly LineupSet[]): LineupSet[] =>
  sets.filter((set) => !others.some((other) => other.title === set.title && isSameSlot(other, set)));

/** Both publications as one change, without what a colleague has published otherwise since the earlier one. */
export function joinChanges(
  earlier: PublishChanges | null,
  later: PublishChanges,
  entries: readonly Pick<LineupEntry, "name" | "isPublic" | "sets">[],
): PublishChanges {
  const isPlayed = (title: string, set?: LineupSet) =>
    entries.some(
      ({ name, isPublic, sets }) =>
        isPublic && title.includes(name) && (!set?.startsAt || sets.some((each) => isSameSlot(each, set))),
    );
  const before = earlier ? changesOf(earlier) : [];
  const joined = changesOf(later).map((change) => {
    const place = before.findIndex(({ title, to }) => title === change.title && isSameSlot(to, change.from));
    return place < 0 ? change : { ...change, from: before.splice(place, 1)[0]!.from };
  });
  const stillTrue = before.filter(({ title, from, to }) => (to ? isPlayed(title, to) : !isPlayed(title, from)));
  const all = [...stillTrue, ...joined].filter(({ from, to }) => !isSameSlot(from, to));
  return {
    ...later,
    setTimeChangeCount: (earlier?.setTimeChangeCount ?? 0) + later.setTimeChangeCount,
    setsMoved: all.flatMap(({ title, from, to }) => (from && to ? [{ title, from, to }] : [])),
    setsAdded: all.flatMap(({ title, from, to }) => (to && !from ? [{ ...to, title }] : [])),
    setsRemoved: all.flatMap(({ title, from, to }) => (from && !to ? [{ ...from, title }] : [])),
  };
}

const placeOf = (eventId: string) => `ksr_untold_set_times:${eventId}`;

/** What ticket holders should hear after this publication: also what was published before and no email has told them. */
export function withUntold(eventId: string, changes: PublishChanges, entries: readonly LineupEntry[]): PublishChanges {
  if (changes.isFirstPublish) return changes;
  const earlier = tabStorage.readJson(placeOf(eventId)) as PublishChanges | null;
  const all = joinChanges(earlier, changes, entries);
  tabStorage.write(placeOf(eventId), JSON.stringify(all));
  return all;
}

export const forgetUntold = (eventId: string): void => tabStorage.remove(placeOf(eventId));
