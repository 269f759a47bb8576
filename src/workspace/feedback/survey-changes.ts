import { newRequestKey } from "@/kernel/api/request-key";
import type { FeedbackQuestion, SurveyChanges } from "./feedback";

type Keyed = { key: string };

/** The first of "own_1", "own_2" and so on that isn't taken. */
function freeKey(taken: readonly Keyed[]): string {
  for (let number = 1; ; number += 1) if (!taken.some(({ key }) => key === `own_${number}`)) return `own_${number}`;
}

/** A colleague may be adding one at the same moment, so its key is nobody else's. */
export const newQuestion = (): FeedbackQuestion => ({
  key: `own_${newRequestKey().slice(-12)}`,
  standard: null,
  type: "text",
  label: "",
  options: [],
  items: [],
});

/** What was just written gets a key, by which its answers are counted. What was left blank goes. */
const withKeys = (rows: FeedbackQuestion["options"]): FeedbackQuestion["options"] =>
  rows
    .map(({ key, label }) => ({ key, label: label.trim() }))
    .filter(({ label }) => label)
    .reduce<FeedbackQuestion["options"]>(
      (done, { key, label }) => [...done, { key: key || freeKey([...rows, ...done]), label }],
      [],
    );

/** What is sent of the editor's values. Standard questions keep all their options, which have no wording of their own. */
export const toSurveyChanges = ({ title, intro, questions }: SurveyChanges): SurveyChanges => ({
  title: title.trim(),
  intro: intro.trim(),
  questions: questions.map((question) => ({
    ...question,
    label: question.label.trim(),
    options: question.standard ? question.options : withKeys(question.options),
    items: withKeys(question.items),
  })),
});
