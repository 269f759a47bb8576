/*
 * Offers two ways to speak from the composer: a recording that is sent as one run, and a live
 * call. A recording passes from record() through the recorder to sendRecording(), which starts the
 * run with the page context and files captured at the beginning. While a call is on, the buttons
 * give way to a CallBar drawn into callSlot. Errors of both ways end up in the draft, where the
 * composer's other errors are kept.
 */
import { Mic, Phone, X } from "lucide-react";
import { useEffect, useEffectEvent, useRef } from "react";
import { createPortal } from "react-dom";
import { useTranslation } from "react-i18next";
import { AgentVoiceError } from "../agent-stream";
import type { AssistantTabs, TurnOptions } from "../conversation/assistant-tabs";
import { pageContextOf } from "../conversation/page-context";
import type { Draft } from "../panel/composer/useDraft";
import { PanelButton } from "../panel/PanelButton";
import { CallBar } from "./CallBar";
import { useTabsCall } from "./useTabsCall";
import { useVoiceRecorder } from "./useVoiceRecorder";

interface ComposerVoiceProps {
  store: AssistantTabs;
  draft: Draft;
  isBusy: boolean;
  isDisabled: boolean;
  mayCall: boolean;
  /** Where a call in progress shows. */
  callSlot: HTMLElement | null;
}

/** The composer's buttons for a recorded turn and a live call. Both end with it, so no microphone is on unseen. */
export function ComposerVoice({ store, draft, isBusy, isDisabled, mayCall, callSlot }: ComposerVoiceProps) {
  const { t } = useTranslation("agent");
  const recorder = useVoiceRecorder();
  const call = useTabsCall(store);
  /** The page and the files as they were when the user began to speak. */
  const captured = useRef<Pick<TurnOptions, "context" | "attachments">>({});

  // An effect event reads the current setError without being a dependency, so a failure is written
  // when the message changes and not again on each render.
  const showError = useEffectEvent(draft.setError);
  useEffect(() => void (call.message && showError(call.message)), [call.message]);

  async function record(): Promise<void> {
    draft.setError(null);
    captured.current = { context: pageContextOf(), attachments: draft.attachments };
    if (!(await recorder.start())) draft.setError(t("call.noMicrophone"));
  }

  async function sendRecording(): Promise<void> {
    // These come from the moment of record(), so a change of page or files during the recording
    // doesn't alter what the words refer to.
    const { context, attachments = [] } = captured.current;
    const recording = await recorder.stop();
    // A second click while the first is still stopping gets no recording and leaves the draft as
    // it is.
    if (!recording) return;
    draft.setError(null);
    // Only the captured files leave the draft. With file A captured and B added while speaking, A
    // goes with the run and B stays; if the run fails, A is put back in front of B.
    draft.setAttachments((held) => held.filter((each) => !attachments.includes(each)));
    try {
      await store.startVoiceRun(recording, { context, ...(attachments.length > 0 && { attachments }) });
    } catch (failure) {
      draft.setAttachments((held) => [...attachments, ...held]);
      draft.setError(failure instanceof AgentVoiceError ? failure.message : t("composer.errors.voiceFailed"));
    }
  }

  function startCall(): void {
    draft.setError(null);
    call.start();
  }

  // The hooks above have already run, so the call lives on while the buttons are gone. With no
  // slot to draw into, nothing is shown.
  if (call.isOn) return callSlot && createPortal(<CallBar call={call} />, callSlot);
  const { isRecording, isStarting } = recorder;
  return (
    <>
      <PanelButton
        label={t(isRecording ? "call.stopRecording" : "call.record")}
        variant={isRecording ? "secondary" : "ghost"}
        disabled={!isRecording && (isBusy || isDisabled)}
        onClick={() => void (isRecording ? sendRecording() : isStarting || record())}
      >
        <Mic size={14} aria-hidden className={isRecording ? "tw:animate-pulse" : undefined} />
      </PanelButton>
      {isRecording && (
        <>
          <output className="tw:shrink-0 tw:pl-1 tw:text-xs tw:font-medium tw:text-danger">
            {t("call.recording")}
          </output>
          <PanelButton label={t("call.discardRecording")} onClick={() => void recorder.stop()}>
            <X size={14} aria-hidden />
          </PanelButton>
        </>
      )}
      {mayCall && !isRecording && (
        <PanelButton label={t("call.start")} disabled={isDisabled || isStarting} onClick={startCall}>
          <Phone size={14} aria-hidden />
        </PanelButton>
      )}
    </>
  );
}
