import { createContext, useContext, useState } from "react";
import type { QuestionOption } from "../../protocol/run-records";

/** What stands in a card that waits for an answer. */
interface AnswerDraft {
  text: string;
  ticked: QuestionOption[];
}

/** By the cards' tool ids. It outlives the cards, which go with a closed panel or another chat. */
export const AnswerDrafts = createContext(new Map<string, AnswerDraft>());

export function useAnswerDraft(toolId: string) {
  const drafts = useContext(AnswerDrafts);
  const [draft, setDraft] = useState(() => drafts.get(toolId) ?? { text: "", ticked: [] });
  function change({ text = "", ticked = [] }: Partial<AnswerDraft>): void {
    drafts.set(toolId, { text, ticked });
    setDraft({ text, ticked });
  }
  return [draft, change] as const;
}
