/*
 * Shows the conversation with the feedback agent and takes the user's replies, typed or picked
 * from the options of a pending question. Messages, progress and failure all come from the agent
 * passed in; only the draft text and the notice about an unusable answer are kept here. Typed text
 * and single choices both go through say, which decides whether they start a new message or answer
 * a question. Once feedback is recorded, the input gives way to a closing button.
 */
import { useEffect, useRef, useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { AssistantMark } from "@/kit/icons/AssistantMark";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { FormControl } from "@/kit/form/FormControl";
import { Input } from "@/kit/inputs/Input";
import { FEEDBACK_MAX_LENGTH } from "./feedback";
import { FeedbackRecorded } from "./FeedbackRecorded";
import type { FeedbackAgent } from "./useFeedbackAgent";

/**
 * One line from the agent, also used with isActive as the placeholder while a reply is awaited.
 */
function AgentSays({ isActive, children }: { isActive?: boolean; children: ReactNode }) {
  return (
    <div className="tw:flex tw:gap-2.5 tw:pr-8">
      <AssistantMark isActive={isActive} />
      <p className="tw:min-w-0 tw:pt-0.5 tw:wrap-anywhere tw:whitespace-pre-line">{children}</p>
    </div>
  );
}

export function FeedbackChat({ agent, onClose }: { agent: FeedbackAgent; onClose: () => void }) {
  const { t } = useTranslation();
  const { messages, busy, pendingQuestion, recorded, failed } = agent;
  const [text, setText] = useState("");
  // Set when a typed answer didn't fit the pending question, and cleared by the next words that
  // are accepted.
  const [isUnfit, setIsUnfit] = useState(false);
  const log = useRef<HTMLDivElement>(null);
  const input = useRef<HTMLInputElement>(null);
  // Keeps the newest message in view. void makes the effect return undefined, as React accepts
  // only a cleanup function or nothing.
  useEffect(() => void log.current?.scrollTo({ top: log.current.scrollHeight }), [messages, busy]);
  // Focuses the input on mount and whenever a question appears or goes, so the user can type
  // straight away after clicking an option. The input is absent once feedback is recorded, hence
  // the optional call.
  useEffect(() => input.current?.focus(), [pendingQuestion]);

  // Blank words, or any while the agent is busy, are dropped without touching the draft.
  function say(words: string): void {
    if (busy || !words.trim()) return;
    // With a question pending, the words must count as its answer. If the agent refuses them, the
    // early return keeps the draft for correction and shows the notice.
    if (!pendingQuestion) agent.send(words);
    else if (!agent.answerQuestionByText(words)) return setIsUnfit(true);
    setIsUnfit(false);
    setText("");
  }

  // A single choice is sent at once.
  function choose(label: string): void {
    if (!pendingQuestion?.multiSelect) return say(label);
    // Multiple choices are gathered in the input and sent on submit: picking "Price" and then
    // "Design" gives "Price, Design", which can still be edited.
    setText(text ? `${text}, ${label}` : label);
  }

  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      <div
        ref={log}
        role="log"
        className="tw:flex tw:max-h-[45dvh] tw:min-h-40 tw:flex-col tw:gap-3 tw:overflow-y-auto"
      >
        <AgentSays>{t("dashboardFeedback.chat.greeting")}</AgentSays>
        {messages.map((message, index) =>
          message.role === "agent" ? (
            <AgentSays key={index}>{message.text}</AgentSays>
          ) : (
            <p
              key={index}
              className="tw:ml-10 tw:self-end tw:rounded-card tw:bg-sunken tw:px-3 tw:py-2 tw:wrap-anywhere"
            >
              {message.text}
            </p>
          ),
        )}
        {busy && messages.at(-1)?.role === "user" && <AgentSays isActive>…</AgentSays>}
        {pendingQuestion && (
          <div className="tw:flex tw:flex-wrap tw:gap-2 tw:pb-1 tw:pl-8.5">
            {pendingQuestion.options.map(({ label, description }) => (
              <Button key={label} variant="tertiary" size="sm" title={description} onClick={() => choose(label)}>
                {label}
              </Button>
            ))}
          </div>
        )}
      </div>
      {failed && (
        <Callout iconName="error-circle" role="alert">
          {t("dashboardFeedback.chat.failed")}
          <Button variant="tertiary" size="sm" onClick={agent.retry}>
            {t("tryAgain")}
          </Button>
        </Callout>
      )}
      {recorded ? (
        <>
          <FeedbackRecorded />
          <Button className="tw:self-end" onClick={onClose}>
            {t("dashboardFeedback.chat.done")}
          </Button>
        </>
      ) : (
        <form
          className="tw:flex tw:items-start tw:gap-2"
          onSubmit={(event) => {
            // Without this the browser would submit the form itself and reload the page, losing
            // the conversation.
            event.preventDefault();
            say(text);
          }}
        >
          <FormControl className="tw:grow" error={isUnfit && t("dashboardFeedback.chat.chooseOption")}>
            <Input
              ref={input}
              data-autofocus
              aria-label={t("dashboardFeedback.chat.label")}
              placeholder={t("dashboardFeedback.chat.label")}
              maxLength={FEEDBACK_MAX_LENGTH}
              value={text}
              onChange={(event) => setText(event.target.value)}
            />
          </FormControl>
          <Button type="submit" disabled={busy || !text.trim()}>
            {t("send")}
          </Button>
        </form>
      )}
    </div>
  );
}
