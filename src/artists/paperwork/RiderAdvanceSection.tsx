/*
 * Lists the answers that were taken from a rider, each with its status, under one sentence that
 * sums them up. Users who can edit also get a button that sends the paper to the advance, provided
 * that the paper allows "prepare_changes"; it stays disabled until the file has been read. The
 * section keeps no state of its own and follows the paper it is given.
 */
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Part } from "@/kit/layout/Part";
import type { PaperworkPaper } from "./papers";
import { usePaperworkActions } from "./usePaperworkActions";
import { usePaperworkLabels } from "./usePaperworkLabels";

interface RiderAdvanceSectionProps {
  eventId: string;
  paper: PaperworkPaper;
  canEdit: boolean;
}

/** What a rider says for the act's advance. */
export function RiderAdvanceSection({ eventId, paper, canEdit }: RiderAdvanceSectionProps) {
  const { t } = usePaperworkLabels();
  const { sendToAdvance } = usePaperworkActions(eventId);
  const { id: paperId, version, status, advanceAnswers: answers } = paper;
  // Only undecided answers count here; the list below shows the decided ones too.
  const count = answers.filter((answer) => answer.status === "pending").length;
  // The first text that applies wins. A paper that isn't applied gets the intro even when it has
  // answers. Once applied, no answers gives "nothing new", three answers with two pending give the
  // waiting text with a count of 2, and three with none pending give "all decided".
  const summary =
    (status !== "applied" && t("paperwork.rider.intro")) ||
    (!answers.length && t("paperwork.rider.nothingNew")) ||
    (count ? t("paperwork.rider.waiting", { count }) : t("paperwork.rider.allDecided"));
  return (
    <Part title={t("paperwork.rider.title")} data-walkthrough="em-paperwork-rider">
      <p>{summary}</p>
      {answers.length > 0 && (
        <ul className="tw:flex tw:flex-col tw:gap-3">
          {answers.map((answer) => (
            <li key={answer.id}>
              <div className="tw:flex tw:items-center tw:gap-2">
                <span className="tw:font-medium">
                  {t(`paperwork.rider.fields.${answer.fieldKey}`, { defaultValue: answer.fieldKey })}
                </span>
                <StatusBadge
                  size="small"
                  status={answer.status}
                  texts="eventContracts:paperwork.rider.answerStatus"
                  exceptions={{ rejected: "silver" }}
                />
              </div>
              <div className="tw:text-sm tw:whitespace-pre-line tw:text-ink-soft">{answer.value}</div>
            </li>
          ))}
        </ul>
      )}
      {canEdit && paper.allowedActions.includes("prepare_changes") && (
        <Button
          fitContent
          data-confirms
          disabled={paper.factsState !== "read"}
          isLoading={sendToAdvance.isPending}
          onClick={() => sendToAdvance.start({ paperId, version })}
        >
          {t("paperwork.rider.send")}
        </Button>
      )}
    </Part>
  );
}
