/**
 * Sorts a text into one of five moods by patterns of words, and gives each mood a weight for
 * averages. Signs of lost patience are tested first, so they win over praise and complaint.
 */
export type Sentiment = "positive" | "neutral" | "negative" | "frustrated" | "mixed";

const GOOD = /love|great|best|amazing|brilliant|can't wait|thank|beautiful|perfect|❤|🔥/i;
const BAD = /bad|worst|disappoint|too expensive|awful|rude|cold|sold out|shame|refund|broken/i;
const TIRED = /still (no|waiting|nothing)|third time|again and again|nobody (answers|replies)|ridiculous/i;

/** How a fan's words sound. */
export function sentimentOf(text: string): Sentiment {
  if (TIRED.test(text)) return "frustrated";
  // Praise beside a complaint, as in "great, but sold out", is mixed.
  if (GOOD.test(text)) return BAD.test(text) ? "mixed" : "positive";
  return BAD.test(text) ? "negative" : "neutral";
}

/** What each counts in an average from −100 to 100. */
export const SENTIMENT_WEIGHTS: Record<Sentiment, number> = {
  positive: 100,
  neutral: 0,
  mixed: 0,
  negative: -60,
  frustrated: -100,
};
