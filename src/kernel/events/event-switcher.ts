import { isEventPast } from "./event-time";

interface Listed {
  id: string | number;
  displayName?: string;
  startDate?: string;
  endDate?: string;
  timezone?: string;
}

let openSwitchers = 0;

function countSwitchers(change: number): void {
  openSwitchers = Math.max(0, openSwitchers + change);
  document.body.classList.toggle("event-switcher-open", openSwitchers > 0);
}

/** While a switcher is open, the buttons that float over the page make way for it. */
export const markEventSwitcherOpen = (): void => countSwitchers(1);
export const markEventSwitcherClosed = (): void => countSwitchers(-1);

export function compareByStartDate(a: Pick<Listed, "startDate">, b: Pick<Listed, "startDate">): number {
  const [first, second] = [a.startDate ?? "", b.startDate ?? ""];
  return Number(first > second) - Number(first < second);
}

let latest: { given: readonly Listed[]; sorted: readonly Listed[] } | undefined;

/** Coming events, the next one first, then past events, the latest first. The same list gets the same answer. */
export function sortEventsForSwitcher<Event extends Listed>(events: readonly Event[]): readonly Event[];
export function sortEventsForSwitcher(given: readonly Listed[]): readonly Listed[] {
  if (latest?.given === given) return latest.sorted;
  const coming: Listed[] = [];
  const past: Listed[] = [];
  for (const event of given) (isEventPast(event) ? past : coming).push(event);
  latest = { given, sorted: [...coming.sort(compareByStartDate), ...past.sort((a, b) => compareByStartDate(b, a))] };
  return latest.sorted;
}

/** The accepted candidates, as their full records where those are known, followed by the rest of the list. */
export function mergeEventsFirst<Event extends Listed>(
  list: readonly Event[],
  known: readonly Event[],
  candidates: readonly Event[],
  isAccepted: (event: Event) => boolean,
): readonly Event[] {
  if (candidates.length === 0) return list;
  const taken = new Map<number, Event>();
  for (const candidate of candidates) {
    const id = Number(candidate.id);
    if (!id || taken.has(id)) continue;
    const canStandAlone = candidate.displayName && !Number.isNaN(Date.parse(candidate.startDate ?? ""));
    const event = known.find((each) => Number(each.id) === id) ?? (canStandAlone ? candidate : undefined);
    if (event && isAccepted(event)) taken.set(id, event);
  }
  return [...taken.values(), ...list.filter(({ id }) => !taken.has(Number(id)))];
}
