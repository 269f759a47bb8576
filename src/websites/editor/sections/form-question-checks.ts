/*
 * Checks a form's own questions against fixed limits and reports at most one problem for each,
 * keyed by its index, beside two verdicts on the whole list. The result is valid only if all three
 * checks find nothing.
 */
import type { FormQuestion } from "../../page/form-questions";

const QUESTION_LIMITS = { questions: 30, label: 200, placeholder: 200, choices: 50, choice: 100 };

type QuestionProblem = "label" | "labelLength" | "placeholderLength" | "choices" | "choiceLength";

/**
 * The order of the checks decides which problem is named: a blank label hides a placeholder that
 * is too long. Limits are inclusive, so a label of 200 characters passes and one of 201 does not.
 */
function problemOf({ label, placeholder, type, choices }: FormQuestion): QuestionProblem | undefined {
  if (!label.trim()) return "label";
  if (label.length > QUESTION_LIMITS.label) return "labelLength";
  if (placeholder.trim().length > QUESTION_LIMITS.placeholder) return "placeholderLength";
  // Choices left over from an earlier select type are not checked once the type has changed.
  if (type !== "select") return undefined;
  if (!choices.length || choices.length > QUESTION_LIMITS.choices) return "choices";
  return choices.some((choice) => choice.length > QUESTION_LIMITS.choice) ? "choiceLength" : undefined;
}

/** What is wrong with a form's own questions: by their places, and as a whole. */
export function validateFormQuestions(blockType: string, questions: readonly FormQuestion[]) {
  const found = questions.flatMap((question, place) => {
    const problem = problemOf(question);
    return problem ? [[place, problem] as const] : [];
  });
  // With a good first question and a select without choices as the second, this is { 1: "choices"
  // }.
  const problems: Record<number, QuestionProblem> = Object.fromEntries(found);
  const tooMany = questions.length > QUESTION_LIMITS.questions;
  // Without an email, nobody could tell who answers.
  const needsEmail =
    blockType === "rsvp_form" &&
    questions.length > 0 &&
    !questions.some(({ type, required }) => type === "email" && required);
  return { problems, tooMany, needsEmail, valid: !found.length && !tooMany && !needsEmail };
}
