import type { UserQuestion, UserQuestionAnswer } from "./protocol/run-records";

const wordsOf = (text: string): string =>
  text
    .toLocaleLowerCase()
    .replaceAll(/[^\p{L}\p{N}]+/gu, " ")
    .trim();

/** Whether the text is the phrase and nothing else. */
export const isPhrase = (text: string, phrase: string): boolean =>
  !!wordsOf(phrase) && wordsOf(text) === wordsOf(phrase);

/** The options that stand in the text as whole words. "Saturday night" names no "Saturday". */
function optionsIn(text: string, options: UserQuestion["options"]): UserQuestion["options"] {
  let left = ` ${wordsOf(text)} `;
  const named = new Set<string>();
  const phrases = options.map(({ label }) => wordsOf(label)).filter(Boolean);
  for (const phrase of phrases.toSorted((one, other) => other.length - one.length)) {
    if (!left.includes(` ${phrase} `)) continue;
    named.add(phrase);
    left = left.replaceAll(new RegExp(`(?<= )${phrase}(?= )`, "gu"), "|");
  }
  return options.filter(({ label }) => named.has(wordsOf(label)));
}

/** What somebody's own words answer to a question: the options they name, else the words themselves where allowed. */
export function answerInWords(question: UserQuestion, text: string): UserQuestionAnswer | undefined {
  const chosen = optionsIn(text, question.options).slice(0, question.multiSelect ? undefined : 1);
  if (chosen.length)
    return { selected: chosen.map(({ label, value = label }) => ({ label, value })), otherText: null, isOther: false };
  return question.allowOtherTextInput && text.trim()
    ? { selected: [], otherText: text.trim(), isOther: true }
    : undefined;
}
