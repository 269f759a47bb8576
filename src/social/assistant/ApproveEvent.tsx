/*
 * Lets a user approve all suggestions of one event in a single go. The button asks the hook for a
 * plan, the dialog shows what that plan would do and leave out, and confirming starts the run.
 * While it runs, a progress bar with a stop button takes the place of both. The phase, plan and
 * counts all live in `useApproveEventPlan`; the components here only draw them and call back.
 */
import { useTranslation } from "react-i18next";
import { UnpublishedNotice } from "@/kernel/events/UnpublishedNotice";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { OverlayTrigger } from "@/kit/popups/OverlayTrigger";
import { Callout } from "@/kit/status/Callout";
import { ProgressBar } from "@/kit/status/ProgressBar";
import {
  APPROVE_EVENT_EXCLUDED_SHOWN,
  APPROVE_EVENT_MAX_SUGGESTIONS,
  type ApproveEventPlan,
  type ApproveEventProgress as Progress,
} from "./approve-event-plan";
import { useApproveEventPlan } from "./useApproveEventPlan";
import { useSendingQuestion } from "./useSendingQuestion";

interface ApproveEventProps {
  /**
   * The types are taken from the hook's own parameters, so a change to its signature shows up here
   * when compiling.
   */
  brandId: string;
  filters: Parameters<typeof useApproveEventPlan>[1];
  accounts: Parameters<typeof useApproveEventPlan>[2];
  waitsForManager: Parameters<typeof useApproveEventPlan>[3];
}

/** The button that approves everything of the chosen event, with all that follows. */
export function ApproveEvent({ brandId, filters, accounts, waitsForManager }: ApproveEventProps) {
  const { t } = useTranslation("socialAssistant");
  const { phase, plan, progress, check, run, stop, cancel } = useApproveEventPlan(
    brandId,
    filters,
    accounts,
    waitsForManager,
  );
  // Without a chosen event the button is disabled and wrapped in a tooltip that says why.
  const eventId = filters.event_id;
  // Returning early removes the button and the dialog, so no second run can be started from here
  // while one is going.
  if (phase === "running") return <ApproveEventProgress progress={progress} onStop={stop} />;
  const button = (
    <Button
      size="sm"
      variant={eventId ? "primary" : "tertiary"}
      disabled={!eventId}
      isLoading={phase === "checking"}
      onClick={() => void check()}
      data-walkthrough="social-assistant-approve-event"
    >
      {t("ready.approveEvent")}
    </Button>
  );
  // The dialog depends on the plan alone: it opens once `check` has produced one, and closing it
  // calls `cancel`.
  return (
    <>
      {eventId ? button : <OverlayTrigger tooltip={t("ready.chooseEvent")}>{button}</OverlayTrigger>}
      {plan && <ApproveEventDialog plan={plan} onConfirm={() => void run()} onClose={cancel} />}
    </>
  );
}

interface ApproveEventDialogProps {
  plan: ApproveEventPlan;
  onConfirm: () => void;
  onClose: () => void;
}

/**
 * Also opens when nothing can be approved. It then says so and lists what was left out with the
 * reasons, but has no button to confirm.
 */
function ApproveEventDialog({ plan, onConfirm, onClose }: ApproveEventDialogProps) {
  const { t } = useTranslation("socialAssistant", { keyPrefix: "approveEvent" });
  // The hook returns a function that is applied to the eligible suggestions; where it has nothing
  // to ask, both the callout and the details are left out.
  const sending = useSendingQuestion()(plan.eligible);
  const { eventName, eligible, excluded, countsByKind, postsGoingOutNow, isCapped } = plan;
  const count = eligible.length;
  // Only the first eligible post is looked at for the notice about an unpublished event.
  const post = eligible.find(({ kind }) => kind === "post");
  // True when a campaign for the same event is among those to be approved. The separate notice for
  // the post is then left out.
  const isToldOf = (eventId: number | null) =>
    eligible.some(({ payload }) => payload.kind === "campaign" && payload.campaign.eventId === eventId);
  // How many exclusions the shortened list leaves out. With three more than the limit this is 3;
  // with fewer than the limit it is negative, which is why the line is drawn only above 0.
  const hidden = excluded.length - APPROVE_EVENT_EXCLUDED_SHOWN;
  return (
    <BaseModal
      isOpen
      size="sm"
      title={eventName ? t("title", { event: eventName }) : t("titleGeneric")}
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" onClick={onClose}>
            {t("keep")}
          </Button>
          {count > 0 && (
            <Button data-confirms onClick={onConfirm}>
              {t("confirm", { count })}
            </Button>
          )}
        </>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-3">
        <p>{count ? t("intro", { count }) : t("nothing")}</p>
        {count > 0 && (
          <ul className="tw:list-disc tw:pl-5">
            {countsByKind.map(({ kind, count: ofKind }) => (
              <li key={kind}>{t(`kinds.${kind === "unknown" ? "other" : kind}`, { count: ofKind })}</li>
            ))}
          </ul>
        )}
        {postsGoingOutNow > 0 && <Callout>{t("postsNow", { count: postsGoingOutNow })}</Callout>}
        {sending && <Callout>{sending.message}</Callout>}
        {sending?.details}
        {post && !isToldOf(post.eventId) && <UnpublishedNotice eventId={post.eventId} />}
        {isCapped && <Callout>{t("capped", { max: APPROVE_EVENT_MAX_SUGGESTIONS })}</Callout>}
        {excluded.length > 0 && (
          <div className="tw:text-sm tw:text-ink-soft">
            <p className="tw:font-medium">{t("excludedTitle", { count: excluded.length })}</p>
            <ul className="tw:list-disc tw:pl-5">
              {excluded.slice(0, APPROVE_EVENT_EXCLUDED_SHOWN).map(({ suggestion, reason }) => (
                <li key={suggestion.id}>{t(`excluded.${reason}`, { title: suggestion.title || t("untitled") })}</li>
              ))}
            </ul>
            {hidden > 0 && <p>{t("excludedMore", { count: hidden })}</p>}
          </div>
        )}
      </div>
    </BaseModal>
  );
}

function ApproveEventProgress({ progress, onStop }: { progress: Progress; onStop: () => void }) {
  const { t } = useTranslation("socialAssistant", { keyPrefix: "approveEvent" });
  // Three of twelve done fills the bar to 25. A total of 0 is caught below, since dividing by it
  // would give NaN. Once a stop is asked for, the button is disabled and the text changes, while
  // the bar stays until the phase does.
  const { done, total, isStopping } = progress;
  return (
    <output className="tw:flex tw:grow tw:flex-wrap tw:items-center tw:gap-3">
      <ProgressBar size="thin" value={total ? (done / total) * 100 : 0} className="tw:min-w-32 tw:flex-1" />
      <span className="tw:text-sm">{t(isStopping ? "stopping" : "progress", { done, total })}</span>
      <Button variant="tertiary" size="sm" disabled={isStopping} onClick={onStop}>
        {t("stop")}
      </Button>
    </output>
  );
}
