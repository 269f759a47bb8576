import type { FeedbackQuestion, SurveyChanges } from "./feedback";

type Keyed = { key: string };

/** The first of "own_1", "own_2" and so on that isn't taken. */
function freeKey(prefix: string, taken: readonly Keyed[]): string {
  for (let number = 1; ; number += 1)
    if (!taken.some(({ key }) => key === `${prefix}_${number}`)) return `${prefix}_${number}`;
}

export const newQuestion = (questions: readonly FeedbackQuestion[]): FeedbackQuestion => ({
  key: freeKey("own", questions),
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
      (done, { key, label }) => [...done, { key: key || freeKey("own", [...rows, ...done]), label }],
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
