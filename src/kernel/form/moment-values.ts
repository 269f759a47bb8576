/** A venue's clock, as date fields write it. A moment in UTC has no "T", and may be on another day there. */
const CLOCK = /^\d{4}-\d\d-\d\dT\d\d:\d\d(:\d\d)?$/;

const partsOf = (value: unknown) =>
  typeof value === "string" && value.length > 15 ? [value.slice(0, 10), value.slice(11, 16)] : undefined;

/** To compare moments of one clock, whichever that is. */
export const timeOf = (value: unknown): number =>
  typeof value === "string" && value.length > 15 ? Date.parse(`${value.slice(0, 10)}T${value.slice(11, 16)}Z`) : NaN;

export function withTime(like: unknown, time: number): string {
  const text = new Date(time).toISOString();
  return `${text.slice(0, 10)}${String(like)[10]}${text.slice(11, String(like).length)}`;
}

/** Whoever changes only the time leaves it on the day to which somebody else has moved it, and the other way round. */
export function mergeMoments(newer: unknown, before: unknown, after: unknown): unknown {
  const [theirs, known, own] = [newer, before, after].map(partsOf);
  if (!theirs || !known || !own || !CLOCK.test(String(after))) return after;
  return own.map((part, place) => (part === known[place] ? theirs[place] : part)).join("T") + String(after).slice(16);
}
