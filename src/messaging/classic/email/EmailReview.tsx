import type { ReactNode } from "react";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { EmailFrame } from "../EmailFrame";

interface EmailReviewProps {
  question?: string;
  /** Who gets it, its subject and its time, by their labels. */
  facts: [label: string, value: ReactNode][];
  body: string;
}

/** The last look at an e-mail before it goes. */
export function EmailReview({ question, facts, body }: EmailReviewProps) {
  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      {question && <p>{question}</p>}
      <DefinitionList layout="rows">
        {facts.map(([label, value]) => (
          <DefinitionItem key={label} label={label}>
            {value}
          </DefinitionItem>
        ))}
      </DefinitionList>
      <EmailFrame html={body} height={220} />
    </div>
  );
}
