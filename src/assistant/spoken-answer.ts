import type { UserQuestion, UserQuestionAnswer } from "./protocol/run-records";

const wordsOf = (text: string): string =>
  text
    .toLocaleLowerCase()
    .replaceAll(/[^\p{L}\p{N}]+/gu, " ")
    .trim();

/** Whether the phrase stands in the text as whole words, whatever their case and punctuation. */
const saysPhrase = (text: string, phrase: string): boolean =>
  !!wordsOf(phrase) && ` ${wordsOf(text)} `.includes(` ${wordsOf(phrase)} `);

/** Whether the text is the phrase and nothing else. */
export const isPhrase = (text: string, phrase: string): boolean =>
  !!wordsOf(phrase) && wordsOf(text) === wordsOf(phrase);

/** What somebody's own words answer to a question: the options they name, else the words themselves where allowed. */
export function answerInWords(question: UserQuestion, text: string): UserQuestionAnswer | undefined {
  const named = question.options.filter(({ label }) => saysPhrase(text, label));
  const exact = named.filter(({ label }) => isPhrase(text, label));
  const chosen = (exact.length ? exact : named).slice(0, question.multiSelect ? undefined : 1);
  if (chosen.length)
    return { selected: chosen.map(({ label, value = label }) => ({ label, value })), otherText: null, isOther: false };
  return question.allowOtherTextInput && text.trim()
    ? { selected: [], otherText: text.trim(), isOther: true }
    : undefined;
}
