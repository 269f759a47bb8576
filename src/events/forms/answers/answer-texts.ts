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

/** Each time that a repeat section was filled in, as its labels with their answers. */
export const parseRepeatAnswers = (stored: string, subQuestions: FormQuestion[], yes: string) =>
  rowsIn(stored)
    .map((row) =>
      subQuestions
        .map((sub) => ({
          label: sub.label || sub.name,
          answer: formatAnswer(sub, toAnswerText(readRecord(row)[sub.name]), yes),
        }))
        .filter(({ answer }) => answer.trim()),
    )
    .filter((row) => row.length);
