import { EVENT_TEMPLATES } from "../templates/catalogue";
import { keywordScore, type BrandKeywords } from "../templates/recommend";
import type { EventTemplate } from "../templates/template";
import { readPriceList } from "./offers";
import { normalise } from "./normalise";
import { mentions, mentionsAny } from "./text";

/** Words that go with many kinds of event say little about one of them. A club has members, and a party any guests. */
const WEIGHTS: Readonly<Partial<Record<string, number>>> = {
  club: 0,
  party: 0,
  "open air": 0.5,
  free: 0.5,
  food: 0.5,
  community: 0.5,
  fair: 0.5,
  sports: 0.5,
  fundraiser: 0.5,
  theatre: 0.5,
  theater: 0.5,
  talk: 0.5,
};

/** What comes with an event doesn't say what it is: "a river cruise with a DJ", "a three-course supper". */
const WHAT_COMES_WITH_IT =
  /\b(?:with|featuring|including|followed by) [^,;.\n]*|\b(?:\d+|two|three|four|five|six|seven)[ -]courses?\b/g;
const CHILDREN = ["child", "children", "kid", "toddler", "teenager", "school", "family"];

/**
 * The template whose keywords say most about what the event is, or none where two say as much. What is for sale counts
 * only where nothing else says it. A community template is picked by its title.
 */
export function pickTemplate(
  text: string,
  brandKeywords: BrandKeywords,
  community: readonly EventTemplate[],
): EventTemplate | undefined {
  const titled = community.find(({ title = "" }) => mentions(text, normalise(title)));
  if (titled) return titled;
  const scoresIn = (words: string) => {
    const said = words.replace(WHAT_COMES_WITH_IT, " ").replaceAll("&", "and");
    const isForChildren = mentionsAny(said, CHILDREN);
    return EVENT_TEMPLATES.filter(({ base }) => !isForChildren || !base.minimumAge)
      .map((template) => {
        const keywords = [...template.recommendKeywords, ...(brandKeywords[template.id] ?? [])];
        const score = keywords
          .filter((keyword) => mentions(said, keyword.toLowerCase()))
          .reduce((sum, keyword) => sum + (WEIGHTS[keyword] ?? keywordScore(keyword)), 0);
        return { template, score };
      })
      .filter(({ score }) => score > 0)
      .toSorted((one, other) => other.score - one.score);
  };
  const inProse = scoresIn(readPriceList(text).prose.join("\n"));
  const [best, next] = inProse.length > 0 ? inProse : scoresIn(text).filter(({ score }) => score >= 1);
  return best?.score === next?.score ? undefined : best?.template;
}
