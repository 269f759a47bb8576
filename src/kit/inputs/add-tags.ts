export interface TagRules {
  normalizeTag: (text: string) => string;
  validateTag?: (tag: string) => string | null | undefined;
}

/** The tags followed by the acceptable new ones among the texts, with the others and the first objection to them. */
export function addTags(tags: readonly string[], texts: readonly string[], { normalizeTag, validateTag }: TagRules) {
  const next = [...tags];
  const known = new Set(tags.map((tag) => tag.toLowerCase()));
  const refused: string[] = [];
  let refusal: string | undefined;
  for (const tag of texts.map((text) => normalizeTag(text)).filter(Boolean)) {
    const objection = validateTag?.(tag);
    if (objection) {
      refusal ??= objection;
      refused.push(tag);
    } else if (!known.has(tag.toLowerCase())) {
      known.add(tag.toLowerCase());
      next.push(tag);
    }
  }
  return { tags: next, refused, refusal };
}

/**
 * Marks within figures belong to them: "12,50" is one. So do the blanks that programs write between thousands. Those
 * behind a figure stand between two: "25, 50".
 */
export const splitFigures = (text: string): string[] =>
  text
    .split(/[ ;\t\r\n]/)
    .filter((piece) => /\d/.test(piece))
    .map((piece) => piece.replace(/[,.、،]+$/, ""));

export const splitNames = (text: string): string[] => text.split(/[,;\t\r\n]/).filter((piece) => piece.trim());
