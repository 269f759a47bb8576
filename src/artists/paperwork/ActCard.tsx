/*
 * Shows one act as a card: a checklist of expected papers, a row for each paper received, and
 * buttons for what can be done. `paperworkNextStep` picks one step, and `nextAction` turns that
 * step into a button, a link or nothing. Two further buttons appear beside it only when the step
 * does not already offer the same thing. Opening a paper and adding a file are passed up to the
 * parent, while the answer and terms dialogs are opened here through one shared state.
 */
import { useState } from "react";
import { Link } from "react-router";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { statusVariant, StatusBadge, type StatusLooks } from "@/kit/badges/StatusBadge";
import { Card } from "@/kit/layout/Card";
import { PressableCard } from "@/kit/layout/RowCard";
import { sectionAddress } from "@/workspace/sections";
import { openableSections } from "@/workspace/workspace-section";
import { paperworkNextStep } from "./next-step";
import { OfferTermsDialog } from "./OfferTermsDialog";
import { CHECKLIST, type PaperworkAct, type PaperworkPaper } from "./papers";
import { RecordAnswerDialog } from "./RecordAnswerDialog";
import { usePaperworkLabels } from "./usePaperworkLabels";

/** What was found waits for somebody to say what it is. */
const LOOKS: StatusLooks = { found: "pending", confirmed: "orin", applied: "success", waiting: "silver" };

interface ActCardProps {
  eventId: string;
  brandId: string;
  act: PaperworkAct;
  canEdit: boolean;
  onOpenPaper: (paperId: string) => void;
  onAddFile: () => void;
}

/** What has arrived for one act, and the one thing to do next. */
export function ActCard({ eventId, brandId, act, canEdit, onOpenPaper, onAddFile }: ActCardProps) {
  const { t } = usePaperworkLabels();
  // One value for both dialogs, so they can never be open together; undefined means that neither
  // is.
  const [dialog, setDialog] = useState<"answer" | "terms">();
  const next = paperworkNextStep(act);
  const { performerName, papers, checklist, offer, talentBookingId } = act;
  const close = () => setDialog(undefined);

  // The order of these checks matters. A step that names a paper opens that paper whatever the
  // step is called, and only then do the step names count. A step that none of them handles gives
  // null, and so does `wait_for_files` for an act without a booking.
  function nextAction() {
    const { step, paperId } = next;
    const label = t(`paperwork.next.${step}`);
    const button = (onClick: () => void, text = label) => (
      <Button size="sm" variant="tertiary" onClick={onClick}>
        {text}
      </Button>
    );
    if (paperId) return button(() => onOpenPaper(paperId));
    if (step === "record_answer") return button(() => setDialog("answer"));
    if (step === "use_offer_terms") return button(() => setDialog("terms"));
    // While an answer is awaited it can still be recorded, so the button carries the label of
    // `record_answer` and not that of the waiting step.
    if (step === "wait_for_answer") return button(() => setDialog("answer"), t("paperwork.next.record_answer"));
    if (step === "wait_for_files" && talentBookingId) return button(onAddFile, t("paperwork.add.button"));
    if (step !== "check_advance") return null;
    // Needed only when the advancing section cannot be opened: the button then leads to the first
    // paper that still has a pending advance answer. If there is no such paper, no button is
    // shown.
    const rider = papers.find(({ advanceAnswers }) => advanceAnswers.some(({ status }) => status === "pending"));
    if (!openableSections.has("advancing")) return rider && button(() => onOpenPaper(rider.id));
    return (
      <Button size="sm" variant="tertiary" as={Link} to={sectionAddress(eventId, "advancing")}>
        {label}
      </Button>
    );
  }
  // Steps such as `wait_for_files` or `done` match, and `check_advance` does not. An idle step is
  // told in the subtitle, because its button is missing or says something else. Someone who cannot
  // edit gets the subtitle for every step, since no buttons are drawn for them.
  const isIdle = /^(wait_|done)/.test(next.step);
  return (
    <Card
      title={performerName || t("paperwork.unmatched")}
      subtitle={isIdle || !canEdit ? t(`paperwork.next.${next.step}`) : undefined}
      rightAction={
        canEdit && (
          <div className="tw:flex tw:flex-wrap tw:gap-2">
            {talentBookingId && next.step !== "wait_for_files" && (
              <Button size="sm" variant="ghost" onClick={onAddFile}>
                {t("paperwork.add.button")}
              </Button>
            )}
            {act.offerDifferences.length > 0 && next.step !== "use_offer_terms" && (
              <Button size="sm" variant="ghost" onClick={() => setDialog("terms")}>
                {t("paperwork.next.use_offer_terms")}
              </Button>
            )}
            {nextAction()}
          </div>
        )
      }
      contentClassName="tw:flex tw:flex-col tw:gap-3"
    >
      <PaperworkChecklist checklist={checklist} />
      {papers.length > 0 && (
        <ul className="tw:-mx-3 tw:my-0">
          {papers.map((paper) => (
            <li key={paper.id}>
              <PaperRow paper={paper} onOpen={() => onOpenPaper(paper.id)} />
            </li>
          ))}
        </ul>
      )}
      {dialog === "answer" && offer && <RecordAnswerDialog {...{ eventId, brandId, offer }} onClose={close} />}
      {dialog === "terms" && <OfferTermsDialog {...{ eventId, act }} onClose={close} />}
    </Card>
  );
}

/**
 * Walks through `CHECKLIST` and not through the act's own keys, so the order is fixed and a kind
 * that has not arrived still gets a badge.
 */
function PaperworkChecklist({ checklist }: Pick<PaperworkAct, "checklist">) {
  const { t, kindLabel } = usePaperworkLabels();
  return (
    <ul aria-label={t("paperwork.checklistLabel")} className="tw:flex tw:flex-wrap tw:gap-2">
      {CHECKLIST.map((kind) => {
        // A kind with no state counts as waiting, which has its own entry in `LOOKS`.
        const state = checklist[kind] || "waiting";
        const text = t("paperwork.checklist", {
          kind: kindLabel(kind),
          state: t(`paperwork.checklistState.${state}`),
        });
        return (
          <li key={kind}>
            <Badge size="small" variant={statusVariant(state, LOOKS)} text={text} />
          </li>
        );
      })}
    </ul>
  );
}

function PaperRow({ paper, onOpen }: { paper: PaperworkPaper; onOpen: () => void }) {
  const { t, date, kindLabel } = usePaperworkLabels();
  const { kind, suggestedKind, revisionNo, source, receivedAt } = paper;
  // The first entry falls back from the settled kind to the suggested one, and then to the text
  // for an unknown kind. The version is told from revision 2 on: at revision 1 the entry is false,
  // and `filter(Boolean)` drops it before the join, so no stray separator appears.
  const notes = [
    (kind && kindLabel(kind)) ||
      (suggestedKind && t("paperwork.orinThinks", { kind: kindLabel(suggestedKind) })) ||
      t("paperwork.kindUnknown"),
    revisionNo > 1 && t("paperwork.version", { number: revisionNo }),
    t(source === "email" ? "paperwork.fromEmail" : "paperwork.addedByHand", { date: date(receivedAt) }),
  ];
  return (
    <PressableCard variant="row" onClick={onOpen}>
      <span className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:wrap-anywhere">
        <span className="tw:font-medium">{paper.filename || t("paperwork.untitled")}</span>
        <PaperStatusBadge status={paper.status} />
      </span>
      <span className="tw:block tw:text-sm tw:text-ink-soft">{notes.filter(Boolean).join(" · ")}</span>
    </PressableCard>
  );
}

/**
 * Exported because the paper drawer shows the same badge, with the same exceptions to the usual
 * looks.
 */
export const PaperStatusBadge = ({ status }: Pick<PaperworkPaper, "status">) => (
  <StatusBadge size="small" status={status} texts="eventContracts:paperwork.status" exceptions={LOOKS} />
);
