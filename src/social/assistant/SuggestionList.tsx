/*
 * Renders suggestions as cards and keeps a card in place while it is being edited, even when the
 * incoming list no longer holds it. The `edited` state remembers the suggestion and its position
 * when editing began, and each render merges those entries into the current list. A ref holds the
 * position that last had focus, so that a layout effect can move focus on when a card disappears.
 */
import { useLayoutEffect, useRef, useState, type ComponentProps, type ReactNode } from "react";
import type { AssistantSuggestion } from "./assistant-suggestion";
import { SuggestionCard } from "./SuggestionCard";

interface SuggestionListProps extends Omit<
  ComponentProps<typeof SuggestionCard>,
  "suggestion" | "start" | "isEditing" | "setIsEditing" | "onFocus"
> {
  suggestions: readonly AssistantSuggestion[];
  /** What stands before a suggestion's title. */
  startOf?: (suggestion: AssistantSuggestion) => ReactNode;
  empty?: ReactNode;
  /** A suggestion is about to be changed. */
  onEdit?: (suggestion: AssistantSuggestion) => void;
}

/** Whatever is being changed stays where it is until that is through, also if somebody else has decided on it. */
export function SuggestionList({ suggestions, startOf, empty, onEdit, ...card }: SuggestionListProps) {
  const [edited, setEdited] = useState<{ suggestion: AssistantSuggestion; place: number }[]>([]);
  const isAmong = (rows: readonly AssistantSuggestion[], { id }: AssistantSuggestion) =>
    rows.some((row) => row.id === id);
  // An edited suggestion that has left the list is put back at its old place: with 1 and 3 left
  // and 2 edited at place 1, the result is 1, 2, 3. A place beyond the end appends it.
  const shown = edited.reduce(
    (rows, { suggestion, place }) => (isAmong(rows, suggestion) ? rows : rows.toSpliced(place, 0, suggestion)),
    [...suggestions],
  );

  // Whoever decides by keyboard goes on with the suggestion that takes its place.
  const list = useRef<HTMLUListElement>(null);
  const focused = useRef<number>(undefined);
  useLayoutEffect(() => {
    // Focus falls to the body when the focused card is removed. In any other case something else
    // holds it, and moving it would interrupt the user.
    if (focused.current === undefined || document.activeElement !== document.body) return;
    const cards = [...(list.current?.querySelectorAll<HTMLElement>(":scope > li") ?? [])];
    (cards[focused.current] ?? cards.at(-1))?.focus({ preventScroll: true });
  }, [shown.length, edited]);

  if (!shown.length) return empty;
  return (
    <ul ref={list} className="tw:flex tw:flex-col tw:gap-3">
      {shown.map((suggestion, place) => {
        const isEditing = edited.some((each) => each.suggestion.id === suggestion.id);
        return (
          <SuggestionCard
            key={suggestion.id}
            {...card}
            suggestion={suggestion}
            start={!isEditing && startOf?.(suggestion)}
            isEditing={isEditing}
            onFocus={() => void (focused.current = place)}
            setIsEditing={(isToEdit) => {
              if (isToEdit) onEdit?.(suggestion);
              // Dropping the old entry first keeps one per suggestion.
              setEdited((now) => [
                ...now.filter((each) => each.suggestion.id !== suggestion.id),
                ...(isToEdit ? [{ suggestion, place }] : []),
              ]);
            }}
          />
        );
      })}
    </ul>
  );
}
