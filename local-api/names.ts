import { slugify } from "../src/kit/values/slug.ts";
import { searchWords } from "../src/kit/values/typed-search.ts";

export const nameOf = ({ firstName, lastName }: { firstName: string; lastName: string }): string =>
  `${firstName} ${lastName}`.trim();

/** Whether two names have a word in common: one that is put right does, and somebody else's hardly ever. */
export function shareWord(one: string, other: string): boolean {
  const words = searchWords(other);
  return searchWords(one).some((word) => words.includes(word));
}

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
