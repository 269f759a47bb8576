import type { ComponentProps, ReactNode } from "react";
import type { AssistantSuggestion } from "../assistant-suggestion";
import { SuggestionCard } from "./SuggestionCard";

interface SuggestionListProps extends Omit<ComponentProps<typeof SuggestionCard>, "suggestion" | "start"> {
  suggestions: readonly AssistantSuggestion[];
  /** What stands before a suggestion's title. */
  startOf?: (suggestion: AssistantSuggestion) => ReactNode;
}

export function SuggestionList({ suggestions, startOf, ...card }: SuggestionListProps) {
  return (
    <ul className="tw:m-0 tw:flex tw:list-none tw:flex-col tw:gap-3 tw:p-0">
      {suggestions.map((suggestion) => (
        <SuggestionCard key={suggestion.id} {...card} suggestion={suggestion} start={startOf?.(suggestion)} />
      ))}
    </ul>
  );
}
