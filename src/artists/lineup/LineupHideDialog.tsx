/*
 * Asks how to hide an entry: with the next publish, or now, which publishes the other waiting
 * changes too. The review supplies those changes, both for the list on screen and for the request,
 * so the person sees what goes along. After a failed publish the dialog stays open and loads the
 * review again.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { otherChanges, reviewQuery, type LineupEntry } from "./lineup";
import { EntryChanges, SetChanges } from "./LineupReviewBody";
import { useLineupMutations, useWarnOfChange } from "./useLineupMutations";

interface HideDialogProps {
  eventId: string;
  entry: LineupEntry;
  onClose: () => void;
}

/** Asked when an entry of a public line-up is switched off: hiding it now publishes all that waits. */
export function LineupHideDialog({ eventId, entry, onClose }: HideDialogProps) {
  const { t } = useTranslation("eventLineup");
  const review = useQuery(reviewQuery(eventId));
  const { updateEntry, hideAndPublish } = useLineupMutations(eventId);
  const warnOfChange = useWarnOfChange();
  const { name } = entry;
  const isPublishing = hideAndPublish.isPending;
  // Undefined until the review is there, which isn't the same as an empty list: undefined blocks
  // publishing, while an empty list means that nothing else goes along.
  const others = review.data && otherChanges(review.data, entry.key);

  async function hideNow() {
    if (!others) return;
    try {
      // Waits for the publish before closing, so that a failure still finds the dialog open.
      await hideAndPublish({ entry, others });
      onClose();
    } catch (failure) {
      // The question stays, with what a publish would take along by now.
      warnOfChange(failure);
      // The button is off while this runs, so nobody can confirm the outdated list in the
      // meantime.
      await review.refetch();
    }
  }

  return (
    <BaseModal
      isOpen
      size="sm"
      title={t("hide.title", { name })}
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" disabled={isPublishing} onClick={onClose}>
            {t("actions.cancel")}
          </Button>
          <Button
            variant="tertiary"
            data-confirms
            disabled={isPublishing}
            onClick={() => {
              // Only marks the entry as hidden and publishes nothing. The dialog closes without
              // waiting for the result.
              updateEntry.start({ entry, input: { isPublic: false } });
              onClose();
            }}
          >
            {t("hide.later")}
          </Button>
          <Button
            data-confirms
            disabled={!others || review.isFetching}
            isLoading={isPublishing}
            onClick={() => void hideNow()}
          >
            {t("hide.now")}
          </Button>
        </>
      }
    >
      <p>{t("hide.body", { name })}</p>
      <LoadState of={review} loading={<span />}>
        {(current) => {
          // The entry itself is left out, since the question is already about it. If nothing else
          // waits, neither the callout nor the list is drawn.
          const alongside = otherChanges(current, entry.key);
          return (
            <div className="tw:mt-4 tw:flex tw:flex-col tw:gap-4 tw:empty:hidden">
              {alongside.length > 0 && (
                <>
                  <Callout>{t("hide.alsoPublishes", { count: alongside.length })}</Callout>
                  <EntryChanges entries={alongside} />
                </>
              )}
              {/* Such as a talk that somebody who isn't shown gives now. */}
              <SetChanges changes={{ ...current.changes, setsMoved: [] }} />
            </div>
          );
        }}
      </LoadState>
    </BaseModal>
  );
}
