import { browserStorage, tabStorage } from "@/kit/browser/stored";
import { readRecord, readText } from "./loose-values";

/**
 * Writes without an outcome, by digests. Reloads and other tabs know them, since there people look whether one went
 * through. A tab that has looked keeps its copy: what another tab hears later, this one's user hasn't seen. They are
 * kept for as long as the server may be at work on them.
 */
export function unsettledWrites(name: string, lifetimeMs = 10 * 60_000) {
  const places = [tabStorage, browserStorage];
  const keptIn = (place: typeof tabStorage) =>
    Object.entries(readRecord(place.readJson(name))).filter(
      ([, kept]) => Date.now() - Number(readRecord(kept).keptAt) < lifetimeMs,
    );
  const store = (place: typeof tabStorage, kept: [string, unknown][]) =>
    place.write(name, JSON.stringify(Object.fromEntries(kept)));

  function look(): Record<string, unknown> {
    const known = places.flatMap(keptIn);
    if (known.length) store(tabStorage, known);
    return Object.fromEntries(known);
  }
  /** The request key that a write went out under. */
  const keyOf = (id: string): string | undefined => readText(readRecord(look()[id]).key);
  const forgetAll = (): void => places.forEach((place) => place.remove(name));
  function forget(id: string): void {
    for (const place of places)
      store(
        place,
        keptIn(place).filter(([other]) => other !== id),
      );
  }
  function keep(id: string, write: object): void {
    for (const place of places) store(place, [...keptIn(place), [id, { ...write, keptAt: Date.now() }]]);
  }
  return { look, keyOf, keep, forget, forgetAll };
}
