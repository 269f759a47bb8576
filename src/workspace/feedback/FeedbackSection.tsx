/*
 * Decides what the feedback section shows for an event. One query brings the overview with up to
 * two surveys, one for those who attended and one for those who missed it. With neither, the start
 * panel is shown; with at least one, each audience gets its card, or an offer to add the survey
 * that is missing.
 */
import { useQuery } from "@tanstack/react-query";
import { useStaying } from "@/kernel/lists/useStaying";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { LoadState } from "@/kit/status/LoadState";
import { feedbackWalkthrough } from "@/kit/walkthrough/definitions/workspace";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useWorkspace } from "../useWorkspace";
import { feedbackQuery, type SurveyAudience } from "./feedback";
import { FeedbackAudienceOffer } from "./FeedbackAudienceOffer";
import { FeedbackStart } from "./FeedbackStart";
import { SurveyCard } from "./SurveyCard";
import { useFeedbackLabels } from "./useFeedbackLabels";

/**
 * Sets the order on the page. Its entries are also the keys of the surveys object below.
 */
const AUDIENCES: SurveyAudience[] = ["attended", "missed"];

/** Asks guests what they thought of the event, and shows what they said. */
export function FeedbackSection() {
  const { t } = useFeedbackLabels();
  const { eventId, canManage } = useWorkspace();
  const overview = useQuery(feedbackQuery(eventId));
  // Waits for the data, as the panels the tour points at aren't drawn before it.
  useWalkthrough(feedbackWalkthrough, { enabled: !!overview.data });
  // The choices below read these values and not data.surveys, so the start panel and the cards
  // always judge by the same source.
  const surveys = {
    attended: useStaying(overview.data?.surveys.attended, eventId),
    missed: useStaying(overview.data?.surveys.missed, eventId),
  };
  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("subtitle")}
      walkthroughId={feedbackWalkthrough.anchors.header}
    >
      <LoadState of={overview} failedTitle={t("states.errorTitle")}>
        {(data) =>
          surveys.attended || surveys.missed ? (
            AUDIENCES.map((audience) => {
              const survey = surveys[audience];
              if (survey) return <SurveyCard key={audience} {...{ eventId, survey, canManage }} overview={data} />;
              // Someone who can't manage the event sees nothing in the place of a missing survey.
              return canManage && <FeedbackAudienceOffer key={audience} eventId={eventId} audience={audience} />;
            })
          ) : (
            <FeedbackStart eventId={eventId} overview={data} canManage={canManage} />
          )
        }
      </LoadState>
    </DashboardSectionShell>
  );
}
