export const nameOf = ({ firstName, lastName }: { firstName: string; lastName: string }): string =>
  `${firstName} ${lastName}`.trim();

export const slugOf = (name: string): string =>
  name
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, "-")
    .replace(/^-|-$/g, "");

/** A key that none of the `others` has. It can be read as far as the name has Latin letters. */
export function freeKey(name: string, others: readonly { key: string }[]): string {
  const base = slugOf(name).replaceAll("-", "_") || "own";
  let key = base;
  for (let number = 2; others.some((other) => other.key === key); number++) key = `${base}_${number}`;
  return key;
}
