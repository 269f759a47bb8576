/*
 * Lets an exhibitor change the words used for rating leads. Edits live in local state until they
 * are saved, and without any the words follow the exhibitor's data. Each draw checks the words,
 * but a problem is shown only after somebody has tried to save. A closed page shows the saved
 * words and takes no changes.
 */
import { useState } from "react";
import { isVersionConflict } from "@/kernel/api/failures";
import { Button } from "@/kit/actions/Button";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { comma } from "@/kit/values/sentences";
import { checkRatings, startingRatings } from "@/site/leads";
import { RatingWordsEditor } from "@/site/RatingWordsEditor";
import { useLeadLabels } from "@/site/useLeadLabels";
import type { LeadsPartProps } from "./LeadsSection";

/** The words with which booth staff rate a lead. */
export function LeadRatingsSection({ data: { exhibitor }, closed, actions: { ratings } }: LeadsPartProps) {
  const { t, defaultRatings } = useLeadLabels();
  const start = startingRatings(exhibitor.ratings, defaultRatings());
  // Undefined means that nothing is being edited, which differs from an empty list.
  const [edited, setEdited] = useState<string[]>();
  const [isTried, setTried] = useState(false);
  // The header's status uses start instead, so it keeps naming the words in force during an edit.
  const shown = closed ? start : (edited ?? start);
  // The checked words are what gets saved, not the raw ones in the editor.
  const { words, problem } = checkRatings(shown);

  // Puts the default words in the editor without saving them, and hides the error until the next
  // try.
  function reset(): void {
    setEdited(defaultRatings());
    setTried(false);
  }
  // On success the edit is dropped only if it is still the very array that was sent. The
  // comparison is by reference, so it relies on the editor handing over a new array for a change.
  // A failure other than a version conflict leaves the edit in place for another try.
  function save(): void {
    setTried(true);
    // What was typed meanwhile stays.
    if (!problem)
      ratings({ exhibitor, ratings: words }).then(
        () => setEdited((now) => (now === edited ? undefined : now)),
        // The newer words show, as the notice says.
        (failure: unknown) => isVersionConflict(failure) && setEdited(undefined),
      );
  }
  return (
    <CollapsibleCard
      closed
      title={t("page.ratings")}
      status={start.join(comma())}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
    >
      <RatingWordsEditor
        idPrefix="page-ratings"
        words={shown}
        error={isTried && problem ? t(`ratings.errors.${problem}`) : undefined}
        onChange={(next) => closed || setEdited(next)}
      />
      {!closed && (
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          <Button size="sm" isLoading={ratings.isPending} onClick={save}>
            {t("actions.save")}
          </Button>
          <Button size="sm" variant="tertiary" onClick={reset}>
            {t("ratings.reset")}
          </Button>
        </div>
      )}
    </CollapsibleCard>
  );
}
