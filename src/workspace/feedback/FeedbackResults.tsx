/*
 * Shows what a survey has brought in so far: key figures, one result per question, themes, and for
 * managers the single answers and a download. One query feeds the whole page, and its polling
 * speed follows the state of the data and of the survey. The answers dialog is mounted only while
 * it is being read. The download runs in two steps, first fetching the response ids and then
 * opening the export with them.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { looksAgainAfter } from "@/kernel/cache/query-client";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { StatStrip } from "@/kit/display/StatStrip";
import { Icon } from "@/kit/icons/Icon";
import { LoadState } from "@/kit/status/LoadState";
import { feedbackWalkthrough } from "@/kit/walkthrough/definitions/workspace";
import { useWorkspaceExport } from "../list-export";
import { feedbackApi, resultsQuery, stageOf } from "./feedback";
import type { FeedbackOverview, FeedbackResultsSummary, FeedbackSurvey } from "./feedback";
import { FeedbackAnswersModal } from "./FeedbackAnswersModal";
import { FeedbackQuestionResult } from "./FeedbackQuestionResult";
import { FeedbackThemes } from "./FeedbackThemes";
import { useFeedbackLabels } from "./useFeedbackLabels";

/**
 * The pause between fetches, in milliseconds, while the server reports that the results are being
 * updated.
 */
const READING_MS = 3000;
/**
 * The slower pause, one minute, while the survey is open and new answers may still arrive.
 */
const ARRIVING_MS = 60_000;

interface FeedbackResultsProps {
  eventId: string;
  survey: FeedbackSurvey;
  overview: FeedbackOverview;
  canManage: boolean;
}

export function FeedbackResults({ eventId, survey, overview, canManage }: FeedbackResultsProps) {
  const { t, questionLabel, optionLabel } = useFeedbackLabels(overview.event.name);
  const { canExport, openExport } = useWorkspaceExport();
  const [isReading, setReading] = useState(false);
  // Judged in the event's timezone, not the viewer's. It decides whether an idle page keeps
  // polling.
  const isOpen = stageOf(survey, overview.event.timezone) === "open";
  const results = useQuery({
    ...resultsQuery(eventId, survey.id),
    // The order matters. A pause from looksAgainAfter wins; then an update in progress asks again
    // after 3 seconds, even for a closed survey; then an open survey after a minute. For a closed
    // survey with nothing in progress the result is false, which stops the polling.
    refetchInterval: (query) =>
      looksAgainAfter(query) || (query.state.data?.updating ? READING_MS : isOpen ? ARRIVING_MS : false),
  });
  // The export is opened from onSuccess because it needs the ids; if fetching them fails, it isn't
  // opened.
  const download = useWrite({
    write: () => feedbackApi.responseIds(eventId, survey.id),
    onSuccess: (ids) => openExport("feedback_responses", ids, { survey: survey.id }),
  });

  // Without responses, one sentence takes the place of the questions, and the buttons for answers
  // and download are left out even for a manager. The figures and themes are drawn either way.
  return (
    <LoadState of={results} failedTitle={t("states.errorTitle")}>
      {(data) => (
        <div className="tw:flex tw:flex-col tw:gap-6" data-walkthrough={feedbackWalkthrough.anchors.results}>
          <Figures results={data} />
          {data.responses > 0 ? (
            data.questions.map((question) => (
              <FeedbackQuestionResult
                key={question.key}
                question={question}
                label={questionLabel(question)}
                optionLabel={optionLabel}
              />
            ))
          ) : (
            <p>{t("results.noAnswersYet")}</p>
          )}
          <FeedbackThemes {...{ eventId, survey, canManage }} results={data} />
          {canManage && data.responses > 0 && (
            <div className="tw:flex tw:flex-wrap tw:gap-2">
              <Button size="sm" variant="tertiary" onClick={() => setReading(true)}>
                {t("actions.seeAnswers")}
              </Button>
              {canExport && (
                <Button
                  size="sm"
                  variant="tertiary"
                  startIcon={<Icon name="download" size={16} />}
                  isLoading={download.isPending}
                  onClick={() => download.start()}
                >
                  {t("actions.download")}
                </Button>
              )}
            </div>
          )}
          {isReading && <FeedbackAnswersModal eventId={eventId} survey={survey} onClose={() => setReading(false)} />}
        </div>
      )}
    </LoadState>
  );
}

/**
 * The three figures at the top: responses with their rate, the nps score with a comparison, and
 * the time of the last update.
 */
function Figures({ results }: { results: FeedbackResultsSummary }) {
  const { t, format, dateTimeLabel } = useFeedbackLabels();
  const { responses, sent, responseRate, nps, previous, updatedAt, updating } = results;
  // Puts a plus before gains, so 12 reads +12 and -5 stays -5, while 0 gets no sign.
  const signed = (value: number) => format.number(value, { signDisplay: "exceptZero" });

  // Tests whether nps exists, not its score, so a score of 0 still counts as a result. With a
  // score of 42 now and 30 at the previous event, the change reads +12 and the earlier score +30.
  function aboutScore(): string {
    if (!nps) return t("results.npsWaiting");
    if (!previous) return t("results.npsExplained");
    const { nps: score, eventName: event } = previous;
    return t("results.previous", { change: signed(nps.score - score), event, score: signed(score) });
  }
  // The rate is worked out from responses and sent: 30 of 120 gives 25. Checking sent as well as
  // responseRate keeps a zero from being divided by. A dash stands in while there is no score.
  return (
    <StatStrip
      items={[
        {
          key: "responses",
          label: t("results.responses"),
          value: format.number(responses),
          footer:
            responseRate === null || !sent
              ? t("results.noneSentYet")
              : t("results.rate", { rate: format.percent((100 * responses) / sent), sent: format.number(sent) }),
        },
        { key: "nps", label: t("results.nps"), value: nps ? signed(nps.score) : "–", footer: aboutScore() },
        {
          key: "updated",
          label: t("results.updated"),
          value: dateTimeLabel(updatedAt) || t("results.notYet"),
          footer: t(updating ? "results.updating" : "results.updatesEvery"),
        },
      ]}
    />
  );
}
