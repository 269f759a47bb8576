/*
 * Asks for a proposed plan of a day, shows its cues for choosing, and writes the chosen ones to
 * the event. The query feeds the proposal dialog, and what the dialog hands back goes through the
 * write, which refreshes the show-day path and then reports the drafted day to the caller.
 */
import { useQuery } from "@tanstack/react-query";
import { useWrite } from "@/kernel/form/useWrite";
import { EmptyState } from "@/kit/status/EmptyState";
import { labelled } from "@/kit/values/labelled";
import { showDayPath } from "../../cues";
import { useShowDayLabels } from "../useShowDayLabels";
import { ProposalDialog } from "../ProposalDialog";
import { applyDraft, describeShowDayFailure, draftRunOfShow, type ProposedCue } from "../run-of-show";

interface DraftDialogProps {
  eventId: string;
  /** The event's first show day, unless given. */
  day?: string;
  changeoverMinutes: number;
  stageName: (stageId: string | null) => string;
  onSaved: (day: string) => void;
  onClose: () => void;
}

/** Orin's first plan of a day. */
export function DraftDialog({ eventId, day, changeoverMinutes, stageName, onSaved, onClose }: DraftDialogProps) {
  const { t, clocks, dayLabel } = useShowDayLabels();
  const draft = useQuery({
    queryKey: ["run-of-show-draft", eventId, day, changeoverMinutes],
    // The changeover is part of the key as well as of the request, so another value brings a new
    // draft instead of the one held for the old value.
    queryFn: () => draftRunOfShow(eventId, day, changeoverMinutes),
    // Each press asks anew, and what is being looked through stays as it is.
    gcTime: 0,
    staleTime: Infinity,
  });
  // Read from the first proposal and not from the day prop, which may be missing. It is "" while
  // loading and when nothing was proposed.
  const drafted = draft.data?.[0]?.dayDate ?? "";
  const save = useWrite({
    write: (cues: ProposedCue[], attempt) => applyDraft(eventId, cues, attempt),
    refreshes: { path: showDayPath(eventId) },
    failure: describeShowDayFailure,
    success: (count) => t("draft.saved", { count }),
    // The caller learns the day first and the dialog closes second, so the page can turn to the
    // plan that was just saved.
    onSuccess() {
      onSaved(drafted);
      onClose();
    },
  });
  return (
    <ProposalDialog
      title={t("draft.title")}
      proposals={draft}
      working={t("draft.working")}
      intro={labelled(dayLabel(drafted), t("draft.intro"))}
      empty={<EmptyState iconName="intelligence" title={t("draft.empty")} />}
      label={(cue) => (
        <>
          <span className="tw:inline-block tw:w-40 tw:tabular-nums">{clocks(cue)}</span>
          {cue.title}
        </>
      )}
      aside={({ stageId }) => stageName(stageId)}
      saveLabel={() => t("draft.save")}
      isSaving={save.isPending}
      onSave={save.start}
      onClose={onClose}
    />
  );
}
