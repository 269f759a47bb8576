const MOMENT = /^(\d{4}-\d\d-\d\d)([T ]\d\d:\d\d(?::\d\d)?)$/;

const partsOf = (value: unknown) => (typeof value === "string" ? MOMENT.exec(value)?.slice(1) : undefined);

/** Whoever changes only the time leaves it on the day to which somebody else has moved it, and the other way round. */
export function mergeMoments(newer: unknown, before: unknown, after: unknown): unknown {
  const [theirs, known, own] = [newer, before, after].map(partsOf);
  if (!theirs || !known || !own) return after;
  return own.map((part, place) => (part === known[place] ? theirs[place] : part)).join("");
}
