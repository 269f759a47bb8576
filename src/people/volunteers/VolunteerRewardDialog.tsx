/*
 * Shows who has earned a reward and, until the event is over, lets it be issued to them. The
 * earners are loaded for the rule's key, and the same key is all that issuing sends. The list
 * therefore informs the person confirming; it isn't a selection that is passed on.
 */
import { useQuery } from "@tanstack/react-query";
import { isEventPast } from "@/kernel/events/event-time";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { useVolunteeringLabels } from "../useVolunteeringLabels";
import { useVolunteerProgrammeActions } from "./useVolunteerProgrammeActions";
import { rewardEarnersQuery, type RewardRule } from "./volunteering";

interface VolunteerRewardDialogProps {
  eventId: string;
  rule: RewardRule;
  /** Only owners and admins may. */
  canGive: boolean;
  /**
   * Called by the cancel button and also after a successful issue. If issuing is rejected it isn't
   * called, so the dialog stays open for another try.
   */
  onClose: () => void;
}

/** Gives a free ticket to everybody who earned it, doesn't have it yet and can be written to. */
export function VolunteerRewardDialog({ eventId, rule, canGive, onClose }: VolunteerRewardDialogProps) {
  const { t } = useVolunteeringLabels();
  const { issueRewards } = useVolunteerProgrammeActions(eventId);
  // Once the event is past, the confirm button and the explanation disappear, cancel becomes
  // close, and the list stays readable. The notice that the event is over shows only if somebody
  // has earned the reward.
  const isOver = isEventPast(useOpenEvent());
  const earners = useQuery(rewardEarnersQuery(eventId, rule.key));
  // Counts only earners with an email, for the button's label and to disable it at 0. Of 6 earners
  // with 2 lacking an email, the button says 4 while the list still names all 6 and marks those 2.
  // Until the query has data the count is 0, so nothing can be issued before the list is there.
  const count = earners.data?.filter(({ hasEmail }) => hasEmail).length ?? 0;
  return (
    <BaseModal
      isOpen
      title={t("rewards.title", { label: rule.label })}
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" onClick={onClose}>
            {t(isOver ? "actions.close" : "actions.cancel")}
          </Button>
          {!isOver && (
            <Button
              data-confirms
              disabled={!canGive || !count}
              isLoading={issueRewards.isPending}
              onClick={() => void issueRewards(rule.key).then(onClose, () => {})}
            >
              {t("rewards.confirm", { count })}
            </Button>
          )}
        </>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-3">
        <p className="tw:font-medium">{t("rewards.rule", { count: rule.shiftsNeeded })}</p>
        {!isOver && <p className="tw:text-ink-soft">{t("rewards.body")}</p>}
        {!isOver && !canGive && <Callout>{t("rewards.ownersOnly")}</Callout>}
        {isOver && !!earners.data?.length && <Callout>{t("errors.event_over")}</Callout>}
        <LoadState
          of={earners}
          loading={<LoadingPanel title={t("rewards.loading")} />}
          failedTitle={t("errors.loadTitle")}
          empty={<p>{t("rewards.empty")}</p>}
        >
          {(people) => (
            <RecordList>
              {people.map(({ volunteerId, fullName, hasEmail, shiftsWorked }) => (
                <RecordRow key={volunteerId} title={fullName}>
                  {hasEmail ? t("rewards.worked", { count: shiftsWorked }) : t("rewards.noEmail")}
                </RecordRow>
              ))}
            </RecordList>
          )}
        </LoadState>
      </div>
    </BaseModal>
  );
}
