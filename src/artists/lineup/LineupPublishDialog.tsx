/*
 * Takes the user from a review of the waiting changes, through the publish, to an optional email.
 * The review on screen is itself handed to the publish call, and the changes which that call
 * returns switch the dialog to its second step. There they decide whether ticket holders have
 * anything to hear. The email dialog then replaces the result, built from the same changes after
 * the sets of unannounced acts were taken out.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { isEventPast } from "@/kernel/events/event-time";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useLocale } from "@/kernel/format/useLocale";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { EmailComposerModal } from "@/messaging/EmailComposerModal";
import { buildLineupChangeEmail, withoutSecrets } from "./change-email";
import { lineupQuery, reviewQuery, type PublishChanges } from "./lineup";
import { LineupReviewBody } from "./LineupReviewBody";
import { forgetUntold } from "./untold-changes";
import { useLineupMutations, useWarnOfChange } from "./useLineupMutations";

interface DialogProps {
  eventId: string;
  onClose: () => void;
}

/** Shows what a publish would change, publishes exactly that, and then offers to tell the ticket holders. */
export function LineupPublishDialog({ eventId, onClose }: DialogProps) {
  const { t } = useTranslation("eventLineup");
  const review = useQuery(reviewQuery(eventId));
  const entries = useQuery(lineupQuery(eventId)).data?.entries ?? [];
  const { publish } = useLineupMutations(eventId);
  const warnOfChange = useWarnOfChange();
  const mayWrite = useMay("event.messaging");
  const isOver = isEventPast(useOpenEvent());
  // Holds what the publish returned, not what was reviewed. Once it is set, the component renders
  // the result and doesn't go back to the review.
  const [published, setPublished] = useState<PublishChanges>();
  const [isWriting, setWriting] = useState(false);

  async function confirm() {
    if (!review.data) return;
    try {
      setPublished(await publish(review.data));
    } catch (failure) {
      // `published` stays unset after a failure, so the review step remains open. The refetch puts
      // the current state on screen, and `isFetching` keeps the button disabled until it has
      // arrived, so the next press sends what can be read by then.
      warnOfChange(failure);
      await review.refetch();
    }
  }

  if (published) {
    const changes = withoutSecrets(published, entries);
    if (isWriting) return <LineupChangeEmailDialog changes={changes} onClose={onClose} />;
    // One set moved to another stage is news even with a `setTimeChangeCount` of 0. Added sets
    // need at least one time change beside them: two added sets with a count of 0 give false, and
    // no email is offered.
    const { setsMoved, setsAdded, setsRemoved, setTimeChangeCount } = changes;
    // A set that only changes its stage, or is gone, has no new time.
    const isNews = setsMoved.length + setsRemoved.length > 0 || (setTimeChangeCount > 0 && setsAdded.length > 0);
    return (
      <BaseModal
        isOpen
        size="lg"
        title={t("publish.doneTitle")}
        onClose={onClose}
        actions={
          <Button variant="tertiary" onClick={onClose}>
            {t("actions.close")}
          </Button>
        }
      >
        <p>{t("publish.doneBody")}</p>
        {!published.isFirstPublish && isNews && !isOver && (
          <Callout iconName="messaging" className="tw:mt-4">
            <p>{t("publish.tellHoldersHint")}</p>
            {mayWrite && (
              <Button size="sm" onClick={() => setWriting(true)}>
                {t("publish.tellHolders")}
              </Button>
            )}
          </Callout>
        )}
      </BaseModal>
    );
  }

  const { data } = review;
  // A live line-up without changes can't be published again, but one that isn't live can, as after
  // a withdrawal. With 0 acts and 0 sets the button stays disabled even if changes wait.
  const isUseless = !data || (data.isLive && !data.changes.hasChanges) || (!data.performerCount && !data.setCount);
  return (
    <BaseModal
      isOpen
      size="lg"
      title={t("publish.title")}
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" onClick={onClose}>
            {t("actions.cancel")}
          </Button>
          <Button
            data-confirms
            disabled={isUseless || review.isFetching}
            isLoading={publish.isPending}
            onClick={() => void confirm()}
          >
            {t("publish.confirm")}
          </Button>
        </>
      }
    >
      <LoadState of={review}>{(current) => <LineupReviewBody review={current} />}</LoadState>
    </BaseModal>
  );
}

/** The message to the ticket holders about these changes, ready to be edited and sent. */
function LineupChangeEmailDialog({ changes, onClose }: { changes: PublishChanges; onClose: () => void }) {
  const { t } = useTranslation("eventLineup");
  const { t: email } = useTranslation("eventLineup", { keyPrefix: "email" });
  const locale = useLocale();
  const event = useOpenEvent();
  // Built once, by the initializer, so that a later render can't hand the composer other text
  // while somebody is editing. `email` carries the key prefix, which is why the builder asks for
  // plain keys such as `moved`.
  const [initialValues] = useState(() => buildLineupChangeEmail(changes, email, locale, t("row.noSetTime")));
  return (
    <EmailComposerModal
      event={event}
      initialValues={initialValues}
      onSent={() => forgetUntold(event.id)}
      onClose={onClose}
    />
  );
}
