import { readList, readRecord } from "@/kernel/api/loose-values";
import { comma } from "@/kit/values/sentences";
import { isChoice, type FormQuestion } from "../questions";
import { toAnswerText } from "./submissions";

/** A stored answer as people read it. `yes` is the word for an agreement. */
export function formatAnswer(question: FormQuestion, answer: string, yes: string): string {
  if (question.type === "fee_acknowledgement") return answer && yes;
  if (!isChoice(question)) return answer;
  const values = question.type === "select_multi" ? answer.split(",") : [answer];
  return values.map((value) => question.options?.find((option) => option.value === value)?.name ?? value).join(comma());
}

function rowsIn(stored: string): unknown[] {
  try {
    return readList(JSON.parse(stored));
  } catch {
    return [];
  }
}

/**
 * Each time that a repeat section was filled in, as its labels with their answers. `removed` is the label of a question
 * that the section has no more.
 */
export const parseRepeatAnswers = (stored: string, subQuestions: FormQuestion[], yes: string, removed: string) =>
  rowsIn(stored)
    .map((row) => {
      const answers = readRecord(row);
      const gone = Object.keys(answers).filter((name) => !subQuestions.some((sub) => sub.name === name));
      return [
        ...subQuestions.map((sub) => ({
          label: sub.label || sub.name,
          answer: formatAnswer(sub, toAnswerText(answers[sub.name]), yes),
        })),
        ...gone.map((name) => ({ label: removed, answer: toAnswerText(answers[name]) })),
      ].filter(({ answer }) => answer.trim());
    })
    .filter((row) => row.length);
