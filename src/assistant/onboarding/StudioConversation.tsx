/*
 * Shows the conversation's log, or an opening line while it is empty, above a box for writing. The
 * store holds the conversation and only the text being typed is kept here. Sending hands that text
 * to the store, and the log then replaces the opening line.
 */
import { useState, type FormEvent } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { AssistantMark } from "@/kit/icons/AssistantMark";
import { Input } from "@/kit/inputs/Input";
import type { AssistantTabs } from "../conversation/assistant-tabs";
import { RunLog } from "../panel/log/RunLog";
import { useTabsState } from "../conversation/useAssistantTabs";

/** What has been said, and a box for those who would rather write. `opening` stands there until then. */
export function StudioConversation({ store, opening }: { store: AssistantTabs; opening: string }) {
  const { t } = useTranslation("agent");
  const tabId = useTabsState(store, (state) => state.activeTabId);
  // Picks a boolean rather than the log, so that streamed text does not redraw this component. It
  // turns false again if the active tab's log is empty, and the opening line returns.
  const hasBegun = useTabsState(store, () => !!store.tab()?.log.length);
  const isBusy = useTabsState(store, () => !!store.tab()?.runId);
  const [text, setText] = useState("");
  const canSend = !isBusy && !!text.trim();

  function send(event: FormEvent): void {
    event.preventDefault();
    // Keeps the rule for any submit event, not just a click on the button, which is disabled in
    // the same cases.
    if (!canSend) return;
    // Sent as typed: trimming serves only to refuse a blank text. The box is cleared at once,
    // without waiting for the run.
    store.ask(text);
    setText("");
  }

  return (
    <>
      <div className="tw:flex tw:min-h-64 tw:grow tw:basis-0 tw:flex-col tw:rounded-card tw:border tw:border-line">
        {hasBegun ? (
          <RunLog store={store} tabId={tabId} />
        ) : (
          <div className="tw:m-auto tw:flex tw:flex-col tw:items-center tw:gap-3 tw:p-4">
            <AssistantMark size={48} />
            <p className="tw:text-center tw:text-lg tw:text-balance">{opening}</p>
          </div>
        )}
      </div>
      <form className="tw:flex tw:gap-2" onSubmit={send}>
        <Input
          aria-label={t("onboarding.message")}
          placeholder={t("onboarding.placeholder")}
          autoComplete="off"
          value={text}
          onChange={({ target }) => setText(target.value)}
          className="tw:min-w-0 tw:grow"
        />
        <Button type="submit" variant="tertiary" disabled={!canSend}>
          {t("composer.send")}
        </Button>
      </form>
    </>
  );
}
