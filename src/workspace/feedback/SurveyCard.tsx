/*
 * Draws one survey as a card whose contents follow from its stage. `stageOf` gives the stage, and
 * from it come the badge, the subtitle, the actions and the choice between the question list and
 * the results. Steps without further input go straight to `useFeedbackMutations`, while editing,
 * scheduling and reopening first open a dialog kept in local state. Without `canManage` the card
 * has no actions and no `RecordPeople`.
 */
import { useState } from "react";
import { SecondaryActions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Card } from "@/kit/layout/Card";
import { feedbackWalkthrough } from "@/kit/walkthrough/definitions/workspace";
import { RecordPeople } from "../RecordPeople";
import { stageOf, type FeedbackOverview, type FeedbackSurvey } from "./feedback";
import { FeedbackReopenModal } from "./FeedbackReopenModal";
import { FeedbackResults } from "./FeedbackResults";
import { FeedbackScheduleModal } from "./FeedbackScheduleModal";
import { FeedbackSurveyEditor } from "./FeedbackSurveyEditor";
import { useFeedbackLabels } from "./useFeedbackLabels";
import { useFeedbackMutations } from "./useFeedbackMutations";

interface SurveyCardProps {
  eventId: string;
  survey: FeedbackSurvey;
  overview: FeedbackOverview;
  canManage: boolean;
}

/**
 * The dialogs that this card opens itself. The questions before closing and deleting aren't among
 * them: they come from the `confirm` of the mutations.
 */
type Dialog = "edit" | "schedule" | "reopen";

/** One survey: where it stands, what can be done with it now, and its questions or its results. */
export function SurveyCard({ eventId, survey, overview, canManage }: SurveyCardProps) {
  // The event's name is passed in because the standard wording of a question can mention it.
  const { t, dateTimeLabel, eventTimeLabel, questionLabel } = useFeedbackLabels(overview.event.name);
  // Closing and deleting wait for a confirmation, which appears through `take.dialog` and
  // `remove.dialog` at the end of the card. Without those two elements there would be nothing to
  // confirm in.
  const { take, remove } = useFeedbackMutations(eventId);
  // One value for three dialogs, so no two can be open together. Each is mounted only while its
  // name is set, and therefore starts with fresh state at every opening.
  const [dialog, setDialog] = useState<Dialog>();
  const close = () => setDialog(undefined);
  const { audience, questions, sendAtLocal, closesAt } = survey;
  // For a status that `stageOf` doesn't know, this depends on the clock at the time of rendering.
  // A card left on screen past the send time keeps its old stage until it renders again.
  const status = stageOf(survey, overview.event.timezone);
  const title = t(`audience.${audience}.title`);
  // Separates the two halves of a survey's life: before sending, its questions can be edited and
  // scheduled; afterwards the results take the place of the question list.
  const isSent = status === "open" || status === "closed";

  // Ends up false or empty for a draft, a closed survey and an open one without a closing time.
  // `filter(Boolean)` then drops it, so a draft with 8 questions shows just the count, with no
  // stray separator.
  const when =
    (status === "scheduled" && t("card.sendsAt", { when: eventTimeLabel(sendAtLocal) })) ||
    (status === "open" && closesAt && t("card.closesAt", { when: dateTimeLabel(closesAt) }));
  return (
    <Card
      title={title}
      addition={<StatusBadge status={status} texts="eventFeedback:status" exceptions={{ open: "success" }} />}
      subtitle={[when, t("card.questions", { count: questions.length })].filter(Boolean).join(" · ")}
      contentClassName="tw:flex tw:flex-col tw:gap-5"
      rightAction={
        canManage && (
          <div className="tw:flex tw:flex-wrap tw:gap-2" data-walkthrough={feedbackWalkthrough.anchors.actions}>
            <SecondaryActions
              size="sm"
              actions={[
                !isSent && { label: t("actions.edit"), onClick: () => setDialog("edit") },
                status === "scheduled" && {
                  label: t("actions.unschedule"),
                  isLoading: take.isPending,
                  // Runs at once, without a confirmation, unlike closing.
                  onClick: () => take.start({ survey, step: "unschedule" }),
                },
                status === "open" && {
                  label: t("actions.close"),
                  isLoading: take.isPending,
                  // Opens a confirmation first, because `take` has one for this step. The request
                  // goes out once that is accepted.
                  onClick: () => take.start({ survey, step: "close" }),
                },
                status === "closed" && { label: t("actions.reopen"), onClick: () => setDialog("reopen") },
                { label: t("common:delete"), variant: "danger", onClick: () => remove.start(survey) },
              ]}
            />
            {!isSent && (
              <Button size="sm" onClick={() => setDialog("schedule")}>
                {t(status === "scheduled" ? "actions.reschedule" : "actions.schedule")}
              </Button>
            )}
          </div>
        )
      }
    >
      {isSent ? (
        <FeedbackResults {...{ eventId, survey, overview, canManage }} />
      ) : (
        <ol className="tw:list-decimal tw:space-y-2 tw:pl-5">
          {questions.map((question) => (
            <li key={question.key}>
              {questionLabel(question)}
              <span className="tw:block tw:text-sm tw:text-ink-soft">{t(`questionTypes.${question.type}`)}</span>
            </li>
          ))}
        </ol>
      )}
      {canManage && <RecordPeople kind="feedback_survey" id={survey.id} label={title} version={survey.version} />}
      {dialog === "edit" && <FeedbackSurveyEditor eventId={eventId} survey={survey} onClose={close} />}
      {dialog === "schedule" && <FeedbackScheduleModal {...{ eventId, survey, overview }} onClose={close} />}
      {dialog === "reopen" && <FeedbackReopenModal eventId={eventId} survey={survey} onClose={close} />}
      {take.dialog}
      {remove.dialog}
    </Card>
  );
}
