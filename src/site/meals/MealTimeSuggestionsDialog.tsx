/*
 * Lets the user pick from suggested meal times and hands the picked ones to its parent. The list
 * comes from a query, the dialog remembers only what was unticked, and the choice is worked out
 * from both on each render. Saving and closing are left to the parent.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { keyOfSuggestion, suggestionsQuery, type MealTimeSuggestion } from "@/desks/crew-meals";
import { useCrewMealsLabels } from "@/desks/useCrewMealsLabels";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { toggled } from "@/kit/table/toggled";

interface MealTimeSuggestionsDialogProps {
  eventId: string;
  isSaving: boolean;
  /**
   * Gets whole suggestions, not keys. The dialog stays open after the call, and `isSaving` shows
   * the progress on its button.
   */
  onAdd: (chosen: MealTimeSuggestion[]) => void;
  onClose: () => void;
}

/** Meal times that fit the shifts, to choose from. */
export function MealTimeSuggestionsDialog({ eventId, isSaving, onAdd, onClose }: MealTimeSuggestionsDialogProps) {
  const { t, dayLabel, countLabel, timeRange } = useCrewMealsLabels();
  // Overrides any stale time of the shared query, so opening the dialog reads the suggestions
  // again even if they are cached.
  const suggestions = useQuery({ ...suggestionsQuery(eventId), staleTime: 0 });
  // Holding the unticked keys makes each suggestion start ticked, including one that first appears
  // when the list is read again.
  const [unticked, setUnticked] = useState<ReadonlySet<string>>(new Set());
  // With five suggestions and two unticked, three are added. Keys of suggestions that have since
  // gone match nothing, and before the list has loaded the choice is empty, which disables the
  // button.
  const chosen = suggestions.data?.filter((each) => !unticked.has(keyOfSuggestion(each))) ?? [];
  return (
    <BaseModal
      isOpen
      title={t("suggest.title")}
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" onClick={onClose}>
            {t("actions.cancel")}
          </Button>
          <Button disabled={!chosen.length} isLoading={isSaving} onClick={() => onAdd(chosen)} data-confirms>
            {t("suggest.add", { count: chosen.length })}
          </Button>
        </>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        <p>{t("suggest.intro")}</p>
        <LoadState
          of={suggestions}
          failedTitle={t("errors.loadBody")}
          empty={<EmptyState iconName="clock-2" title={t("suggest.noneTitle")} description={t("suggest.noneBody")} />}
        >
          {(rows) => (
            <ul className="tw:flex tw:flex-col tw:gap-3">
              {rows.map((each) => {
                // Must be the same key as in the filter for `chosen`, or a box would show one
                // state and the button would add another.
                const key = keyOfSuggestion(each);
                const { eventDay, name, startsTime, endsTime, people } = each;
                const times = timeRange(startsTime, endsTime);
                return (
                  <li key={key}>
                    <TwCheckbox
                      label={t("suggest.line", { day: dayLabel(eventDay), name, times })}
                      checked={!unticked.has(key)}
                      onChange={() => setUnticked(toggled(unticked, key))}
                    />
                    <p className="tw:ml-7 tw:text-sm tw:text-ink-soft">
                      {t("suggest.people", { count: people, formatted: countLabel(people) })}
                    </p>
                  </li>
                );
              })}
            </ul>
          )}
        </LoadState>
      </div>
    </BaseModal>
  );
}
