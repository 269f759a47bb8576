/*
 * Lets the user write a message to the assistant, attach files, and start or stop the run of one
 * tab. Text, files and the error line belong to the draft passed in, while the store tells whether
 * the tab has a run and keeps the log that the arrow keys walk through. The send button and the
 * submit key share one check before a run starts. Quick prompts skip that check, and so are shown
 * only while the tab is idle and the assistant isn't disabled.
 */
import { Paperclip, Square } from "lucide-react";
import { Suspense, useEffect, useRef, useState, type ClipboardEvent, type KeyboardEvent } from "react";
import { useTranslation } from "react-i18next";
import { Icon } from "@/kit/icons/Icon";
import { Textarea } from "@/kit/inputs/Textarea";
import { lazyPart } from "@/kit/lazy-part";
import type { AgentCapabilities } from "../../conversation/agent-capabilities";
import type { AssistantTabs } from "../../conversation/assistant-tabs";
import { ATTACHMENT_ACCEPT } from "../../conversation/attachments";
import type { AgentAttachment } from "../../protocol/run-records";
import { useTabsState } from "../../conversation/useAssistantTabs";
import { PanelButton } from "../PanelButton";
import { isSubmitKey } from "../submit-key";
import { AttachmentChip, ContextChip, QuickPrompts } from "./chips";
import type { Draft } from "./useDraft";

const ComposerVoice = lazyPart(async () => (await import("../../voice/ComposerVoice")).ComposerVoice);

interface ComposerProps {
  store: AssistantTabs;
  tabId: string;
  draft: Draft;
  capabilities: AgentCapabilities | null;
  takesFocus: boolean;
}

export function Composer({ store, tabId, draft, capabilities, takesFocus }: ComposerProps) {
  const { t } = useTranslation("agent", { keyPrefix: "composer" });
  // A tab that the store doesn't know counts as idle.
  const isBusy = useTabsState(store, () => !!store.tab(tabId)?.runId);
  // Index into the tab's earlier prompts, oldest first, or null while the user isn't walking
  // through them.
  const [cursor, setCursor] = useState<number | null>(null);
  // State and not a ref: setting it renders again, so ComposerVoice gets the element as soon as it
  // is mounted.
  const [callSlot, setCallSlot] = useState<HTMLElement | null>(null);
  const box = useRef<HTMLTextAreaElement>(null);
  const picker = useRef<HTMLInputElement>(null);
  // Compared with false, so the box stays usable while the capabilities are still null.
  const isDisabled = capabilities?.enabled === false;
  const canSend = !isBusy && !isDisabled && (!!draft.text.trim() || draft.attachments.length > 0);

  // `tabId` is listed so that changing tabs focuses the box again even when `takesFocus` stays
  // true.
  useEffect(() => {
    if (takesFocus) box.current?.focus();
  }, [takesFocus, tabId]);

  function start(prompt: string, attachments: AgentAttachment[]) {
    draft.setError(null);
    // This replaces the draft's list and leaves the `attachments` array as it is, so the run below
    // still gets its files. A quick prompt without the flyer mark passes an empty list, and the
    // files in the draft then stay for the next message.
    if (attachments.length) draft.setAttachments([]);
    // A start that is refused stands in the log, from where it can be tried again.
    store.startAgentRun(prompt, { tabId, ...(attachments.length > 0 && { attachments }) }).catch(() => {});
  }

  function send() {
    // The submit key gets here even when the send button is disabled or has given way to the stop
    // button.
    if (!canSend) return;
    // Files without words go out with a fixed sentence as their prompt. Trimming only decides
    // whether there are words; the text itself is sent as typed.
    start(draft.text.trim() ? draft.text : t("attachmentsOnly"), draft.attachments);
    draft.setText("");
    setCursor(null);
  }

  function handleKey(event: KeyboardEvent) {
    if (isSubmitKey(event)) {
      event.preventDefault();
      return send();
    }
    // Arrow up enters the history only from an empty box, since in a written text it has to move
    // the caret. Once inside, both arrows walk the history.
    const isOlder = event.key === "ArrowUp" && (cursor !== null || !draft.text);
    if (!isOlder && !(event.key === "ArrowDown" && cursor !== null)) return;
    const history = store.tab(tabId)?.log.flatMap((entry) => (entry.kind === "user_prompt" ? [entry.text] : [])) ?? [];
    if (!history.length) return;
    event.preventDefault();
    // With 3 prompts and no cursor, arrow up gives min(Infinity, 3) - 1 = 2, the newest. Arrow
    // down from 2 gives 3, which is past the end: the cursor returns to null and the box is
    // emptied. Arrow up at 0 stays at 0.
    const next = Math.max(0, Math.min(cursor ?? Infinity, history.length) + (isOlder ? -1 : 1));
    setCursor(next < history.length ? next : null);
    draft.setText(history[next] ?? "");
  }

  function attachPasted(event: ClipboardEvent) {
    const { files, types } = event.clipboardData;
    // A clipboard that holds plain text beside its files is left to the browser, which pastes the
    // text.
    if (!files.length || types.includes("text/plain")) return;
    event.preventDefault();
    void draft.addFiles([...files]);
  }

  return (
    <div className="tw:shrink-0 tw:border-t tw:border-line tw:p-3">
      <div className="tw:mx-auto tw:flex tw:max-w-205 tw:flex-col tw:gap-2">
        {!isBusy && !isDisabled && (
          <QuickPrompts
            mayWrite={!!capabilities?.writesEligible}
            onPick={(prompt, { flyer }) => start(prompt, flyer ? draft.attachments : [])}
          />
        )}
        <div ref={setCallSlot} className="tw:empty:hidden" />
        {draft.attachments.length > 0 && (
          <ul className="tw:flex tw:flex-wrap tw:gap-1.5">
            {draft.attachments.map((attachment, index) => (
              <AttachmentChip
                key={index}
                attachment={attachment}
                disabled={isDisabled}
                onRemove={() => draft.removeAttachment(index)}
              />
            ))}
          </ul>
        )}
        {draft.error && (
          <p role="alert" className="tw:text-sm tw:wrap-anywhere tw:text-danger">
            {draft.error}
          </p>
        )}
        <Textarea
          ref={box}
          autoResize
          rows={2}
          autoResizeMaxRows={8}
          aria-label={t("label")}
          placeholder={t(isDisabled ? "unavailable" : "placeholder")}
          disabled={isDisabled}
          value={draft.text}
          onChange={({ target }) => {
            draft.setText(target.value);
            // An edited prompt is the user's own text again, so the arrows go back to moving the
            // caret.
            setCursor(null);
          }}
          onKeyDown={handleKey}
          onPaste={attachPasted}
        />
        <div className="tw:flex tw:items-center tw:gap-1">
          <PanelButton label={t("attach")} disabled={isDisabled} onClick={() => picker.current?.click()}>
            <Paperclip size={14} aria-hidden />
          </PanelButton>
          <input
            ref={picker}
            type="file"
            hidden
            multiple
            accept={ATTACHMENT_ACCEPT}
            onChange={({ target }) => {
              void draft.addFiles([...(target.files ?? [])]);
              // Browsers report no change when the same file is picked again, so the value is
              // emptied to let a removed file be chosen once more. The line above has already
              // copied the files into an array.
              target.value = "";
            }}
          />
          <Suspense>
            <ComposerVoice {...{ store, draft, isBusy, isDisabled, callSlot }} mayCall={!!capabilities?.liveVoice} />
          </Suspense>
          <ContextChip />
          {isBusy ? (
            <PanelButton label={t("stop")} variant="tertiary" onClick={() => store.cancel(tabId)}>
              <Square size={12} fill="currentColor" aria-hidden />
            </PanelButton>
          ) : (
            <PanelButton label={t("send")} variant="primary" disabled={!canSend} onClick={send}>
              <Icon name="arrow-up" size={16} />
            </PanelButton>
          )}
        </div>
      </div>
    </div>
  );
}
