/**
 * Weighs a found item against a lost report by the words of their descriptions, their categories
 * and their places, and answers with the grounds or undefined.
 */
interface Described {
  description: string;
  category: string | null;
}

const SMALL_WORDS = new Set("with from near left right this that have been some were they when".split(" "));
/**
 * Shorter runs of letters than four are dropped, so "key" and "red" never count.
 */
const wordsIn = (text: string) =>
  new Set((text.toLowerCase().match(/\p{L}{4,}/gu) ?? []).filter((word) => !SMALL_WORDS.has(word)));

const shared = (one: string, other: string) => [...wordsIn(one)].filter((word) => wordsIn(other).has(word));

/** Why a found thing may be the one that somebody misses; nothing where it hardly is. */
export function reasonsToMatch(
  found: Described & { found_where: string | null },
  report: Described & { lost_where: string | null },
) {
  const shared_words = shared(found.description, report.description);
  const same_category = !!found.category && found.category === report.category;
  const isSamePlace = shared(found.found_where ?? "", report.lost_where ?? "").length > 0;
  if (!same_category && !shared_words.length) return undefined;
  // A shared place lowers the bar from two grounds to one: "wallet" alone is enough if both say
  // "loading".
  if (!isSamePlace && shared_words.length + Number(same_category) < 2) return undefined;
  return { shared_words, same_category, same_place: isSamePlace ? found.found_where : null };
}
