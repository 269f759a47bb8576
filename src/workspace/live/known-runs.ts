import { browserStorage } from "@/kit/browser/stored";
import { sharedValue } from "@/kit/browser/shared-value";

/** A research run that this browser has started or heard of. The server gives each by its id, and has no list of them. */
interface KnownRun {
  id: string;
  kind: string;
  /** What it is for, as `subjectToKey` writes it. */
  subject: string;
  /** Of a hotel: the nights that were asked for, and those that stood there first. */
  dates?: { checkInDate: string; checkOutDate: string };
  usualDates?: KnownRun["dates"];
}

type RunsByEvent = Readonly<Record<string, readonly KnownRun[]>>;

const KEY = "workspace-research";
const KEPT = 12;

export const knownRuns = sharedValue((browserStorage.readJson(KEY) ?? {}) as RunsByEvent);

export function rememberRun(eventId: string, run: KnownRun): void {
  const all = knownRuns.get();
  const others = (all[eventId] ?? []).filter(({ id }) => id !== run.id);
  knownRuns.set({ ...all, [eventId]: [run, ...others].slice(0, KEPT) });
  browserStorage.write(KEY, JSON.stringify(knownRuns.get()));
}

/** For one that a colleague has started, or that this page has started just now. */
export function hearOfRun(eventId: string, id: string, kind: string): void {
  const isKnown = knownRuns.get()[eventId]?.some((run) => run.id === id);
  if (!isKnown) rememberRun(eventId, { id, kind, subject: "event" });
}
