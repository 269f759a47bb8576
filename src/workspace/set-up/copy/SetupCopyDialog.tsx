/*
 * Leads from choosing an event, through a preview of its parts, to a copy run and its result.
 * Which step shows follows from two values: a run id shows the run, otherwise a confirmed choice
 * shows the preview, otherwise the picker stands. The run id is also remembered per event outside
 * the component, so a dialog opened again returns to its run. Going back clears that memory and
 * starts over at the picker.
 */
import { useQuery } from "@tanstack/react-query";
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer } from "@/kernel/api/record";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { useSectionLabels } from "../../useSectionLabels";
import { useWorkspace } from "../../useWorkspace";
import {
  copyPath,
  copyPreviewQuery,
  forgetRun,
  isCopying,
  rememberRun,
  SetupCopyRun,
  startedRun,
  useSetupCopyRun,
} from "./setup-copy";
import { canCopy, SetupCopyPartsList } from "./SetupCopyPartsList";
import { SetupCopyRunResult } from "./SetupCopyRunResult";
import { SetupCopySourcePicker } from "./SetupCopySourcePicker";

interface SetupCopyDialogProps {
  /** The event whose parts show first; without one it is chosen. */
  from?: string;
  onClose: () => void;
}

/** Copies parts of an earlier event's set-up: choose the event, tick the parts, and follow their arrival. */
export function SetupCopyDialog({ from = "", onClose }: SetupCopyDialogProps) {
  const { t } = useTranslation("eventSetupCopy");
  const { eventId } = useWorkspace();
  const { errorMessage } = useSectionLabels("eventOps");
  // A pick in the list changes this alone; `isChosen` turns it into a step, so no preview is
  // fetched for each event clicked. Given `from`, the dialog starts at the preview.
  const [selected, setSelected] = useState(from);
  const [isChosen, setChosen] = useState(!!from);
  // Everything that can be copied, until the user unticks some.
  const [chosenParts, setChosenParts] = useState<string[]>();
  const [runId, setRunId] = useState(() => startedRun(eventId));
  const run = useSetupCopyRun(eventId, runId);
  // Asked for after an event is confirmed and while no run is shown. The zero stale time makes a
  // return to the preview fetch it anew, as the other event may have changed.
  const preview = useQuery({ ...copyPreviewQuery(eventId, selected), enabled: isChosen && !runId, staleTime: 0 });
  const tickable = (preview.data?.parts ?? []).filter(canCopy).map(({ key }) => key);
  // Undefined means untouched and ticks all that can be copied; an empty list means that the user
  // unticked everything and stays empty. Keys that a newer preview no longer offers fall out:
  // chosen b and c, with a and b on offer, leaves b.
  const ticked = chosenParts?.filter((key) => tickable.includes(key)) ?? tickable;

  const start = useWrite({
    write: async (parts: string[], attempt) =>
      readAnswer(
        SetupCopyRun,
        await apiClient.post(`${copyPath(eventId)}/runs`, { from_event_id: Number(selected), parts }, attempt),
      ),
    // Remembering the run lets a later opening find it; setting the id switches this dialog to the
    // result and turns the preview query off.
    onSuccess({ id }) {
      rememberRun(eventId, id);
      setRunId(id);
    },
    failure: errorMessage,
  });

  // The remembered run must go too, or the next opening would show it again. The ticks are dropped
  // because they belong to one event's parts, while `selected` stays, so the picker still marks
  // the last event.
  function choose(): void {
    forgetRun(eventId);
    setRunId(null);
    setChosen(false);
    setChosenParts(undefined);
  }
  // Locked while the start is being sent: its success sets the run id and would pull the user away
  // from the picker.
  const back = (
    <Button variant="tertiary" disabled={start.isPending} onClick={choose}>
      {t("preview.back")}
    </Button>
  );

  let content: ReactNode;
  let actions: ReactNode;
  if (runId) {
    // Going back is offered once the run has ended or couldn't be read. While it is still copying,
    // the dialog can just be closed, and the run stays remembered.
    const isOver = run.isError || (run.data && !isCopying(run.data));
    content = (
      <LoadState of={run}>{(data) => <SetupCopyRunResult run={data} stoppedAsking={run.hasTimedOut} />}</LoadState>
    );
    actions = (
      <>
        {isOver && back}
        <Button onClick={onClose}>{t("common:close")}</Button>
      </>
    );
  } else if (isChosen) {
    content = (
      <LoadState
        of={preview}
        loading={<LoadingPanel rows={4} title={t("preview.loading")} />}
        failedTitle={t("preview.failed")}
      >
        {({ name, shiftDays, parts }) => (
          <>
            <h3 className="tw:text-base tw:font-medium">{t("preview.heading", { name })}</h3>
            {parts.some(({ copy, unavailable }) => copy || unavailable) ? (
              <>
                <p className="tw:text-ink-soft">{shiftText(shiftDays)}</p>
                <SetupCopyPartsList
                  parts={parts}
                  ticked={ticked}
                  onChange={setChosenParts}
                  disabled={start.isPending}
                />
                <p className="tw:text-sm tw:text-ink-soft">{t("preview.neverCopied")}</p>
              </>
            ) : (
              <EmptyState title={t("preview.nothingTitle")} description={t("preview.nothingBody", { name })} />
            )}
          </>
        )}
      </LoadState>
    );
    // An event with nothing to copy leaves the way back as the one button. With all parts unticked
    // the copy button stays in sight but disabled.
    actions = (
      <>
        {back}
        {tickable.length > 0 && (
          <Button
            disabled={!ticked.length}
            data-confirms
            isLoading={start.isPending}
            onClick={() => start.start(ticked)}
          >
            {t("preview.copy", { count: ticked.length })}
          </Button>
        )}
      </>
    );
  } else {
    content = (
      <>
        <p className="tw:text-ink-soft">{t("intro")}</p>
        <SetupCopySourcePicker eventId={eventId} selected={selected} onSelect={setSelected} />
      </>
    );
    actions = (
      <Button disabled={!selected} onClick={() => setChosen(true)}>
        {t("choose.next")}
      </Button>
    );
  }

  // Null means that there are no dates to move, and zero that they stay the same. The sign picks
  // the wording and the count is given without it: -3 reads as earlier, with a count of 3.
  function shiftText(days: number | null): string {
    if (days === null) return t("dates.none");
    return days ? t(days > 0 ? "dates.later" : "dates.earlier", { count: Math.abs(days) }) : t("dates.same");
  }

  return (
    <BaseModal isOpen destroyOnClose title={t("title")} onClose={onClose} actions={actions}>
      <div className="tw:flex tw:flex-col tw:gap-4">{content}</div>
    </BaseModal>
  );
}
