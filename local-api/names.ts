import { slugify } from "../src/kit/values/slug.ts";

export const nameOf = ({ firstName, lastName }: { firstName: string; lastName: string }): string =>
  `${firstName} ${lastName}`.trim();

export const slugOf = (name: string): string => slugify(name);

/** The slug that somebody has typed, else that of the name or, where nothing is left of it, `standIn`; numbered while taken. */
export function freeSlugOf(name: string, standIn: string, isTaken: (slug: string) => boolean, typed = ""): string {
  const base = typed || slugOf(name) || standIn;
  let slug = base;
  for (let number = 2; isTaken(slug); number++) slug = `${base}-${number}`;
  return slug;
}

/** A key that none of the `others` has, with underscores. It can be read as far as the name can be spelt in Latin. */
export function freeKey(name: string, others: readonly { key: string }[]): string {
  const toKey = (slug: string) => slug.replaceAll("-", "_");
  return toKey(freeSlugOf(name, "own", (slug) => others.some(({ key }) => key === toKey(slug))));
}
