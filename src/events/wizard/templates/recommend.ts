import { EVENT_TEMPLATES } from "./catalogue";
import type { EventTemplate } from "./template";

/** Extra keywords per template id that count for one brand. */
export type BrandKeywords = Readonly<Record<string, readonly string[]>>;

interface Recommendation {
  template: EventTemplate;
  score: number;
}

/** A phrase says more about an event than a word. */
export const keywordScore = (keyword: string): number => (keyword.includes(" ") ? 3 : 1);

/** The templates whose keywords occur in a description, best first. */
export function recommendTemplates(
  description: string,
  limit = 3,
  brandKeywords: BrandKeywords = {},
): Recommendation[] {
  const text = description.trim().toLowerCase();
  if (text.length < 2) return [];
  return EVENT_TEMPLATES.map((template) => ({ template, score: scoreOf(template, text, brandKeywords) }))
    .filter(({ score }) => score > 0)
    .toSorted((a, b) => b.score - a.score)
    .slice(0, Math.max(0, limit));
}

function scoreOf(template: EventTemplate, text: string, brandKeywords: BrandKeywords): number {
  return [...template.recommendKeywords, ...(brandKeywords[template.id] ?? [])]
    .filter((keyword) => keyword !== "" && text.includes(keyword.toLowerCase()))
    .reduce((score, keyword) => score + keywordScore(keyword), 0);
}
