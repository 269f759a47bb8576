/*
 * Checks which options of a question are picked from an answer given in free words. One table of
 * sentences runs through a single test against the same five options, and free text is switched
 * off, so naming none gives undefined.
 */
import { expect, test } from "vitest";
import { answerInWords } from "./spoken-answer";

// Labels come back in the order of the options, not of the sentence, so "Sunday or Friday" chooses
// Friday where one is allowed.
test.each([
  ["Saturday night, please", false, ["Saturday night"]],
  ["Saturday", false, ["Saturday"]],
  ["Sunday or Friday", false, ["Friday"]],
  ["Saturday night", true, ["Saturday night"]],
  ["Sunday, Saturday night and all of Saturday", true, ["Saturday", "Saturday night", "Sunday"]],
  ["Saturdays", false, undefined],
])("%j, where several may be chosen: %j, chooses %j", (text, multiSelect, labels) => {
  // "…" has no letter or digit and so can't be named by any sentence.
  const options = ["Friday", "Saturday", "Saturday night", "Sunday", "…"].map((label) => ({ label }));
  const question = { header: "", question: "", options, multiSelect, allowOtherTextInput: false };
  expect(answerInWords(question, text)?.selected.map(({ label }) => label)).toEqual(labels);
});
