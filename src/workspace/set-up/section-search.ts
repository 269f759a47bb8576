const MOST = 8;

/** Without accents, case and punctuation. */
const normalised = (text: string): string =>
  text
    .normalize("NFKD")
    .replaceAll(/\p{M}/gu, "")
    .toLocaleLowerCase()
    .replaceAll(/[^\p{L}\p{N}]+/gu, " ")
    .trim();

/** The sections that a typed text means, the likeliest first, by their names and by other words for them. */
export function sectionSearch<Choice extends { label: string }>(
  choices: readonly Choice[],
  typed: string,
  otherNames: (choice: Choice) => readonly string[],
): Choice[] {
  const wanted = normalised(typed);
  if (wanted.length < 2) return [];
  function rank(choice: Choice): number {
    const label = normalised(choice.label);
    const others = otherNames(choice).map(normalised);
    if (label.startsWith(wanted)) return 0;
    if (label.includes(wanted) || others.some((name) => name.startsWith(wanted))) return 1;
    return others.some((name) => name.includes(wanted)) ? 2 : Infinity;
  }
  return choices
    .map((choice) => ({ choice, rank: rank(choice) }))
    .filter((found) => found.rank < Infinity)
    .toSorted((a, b) => a.rank - b.rank)
    .slice(0, MOST)
    .map(({ choice }) => choice);
}
