/*
 * Draws a text box for describing the event, with the last message and its reply above it. It
 * holds no state: the text comes from `start.message`, and each change goes up through onType. The
 * button and the Enter key both end in `send`, which calls onSend. Until a template is chosen it
 * shows the opening texts and the example buttons, afterwards the follow-up texts.
 */
import type { FormEvent, KeyboardEvent, ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { isComposingKey } from "@/kit/browser/composing";
import { AssistantMark } from "@/kit/icons/AssistantMark";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { Textarea } from "@/kit/inputs/Textarea";
import type { Start } from "./conversation";

interface Props {
  start: Start;
  /**
   * Gets the whole new text, not the last key: an example button replaces whatever was typed.
   */
  onType: (message: string) => void;
  /**
   * Carries no text, because the parent already holds the message from onType. It is not called
   * for a blank one.
   */
  onSend: () => void;
  /** What the last reply offers. */
  offer?: ReactNode;
}

/**
 * Each id names two translations: the button's label and the text that it puts into the box.
 */
const EXAMPLES = ["clubNight", "workshop", "conference"];
/**
 * The browser applies this to typing and pasting only, so a text set through `value` is not cut to
 * it.
 */
const LONGEST_MESSAGE = 2000;

/** Where the organiser describes the event, and later what should change, in their own words. */
export function DescriptionBox({ start: { choice, message, turn }, onType, onSend, offer }: Props) {
  const { t } = useTranslation("events");
  const texts = choice.templateId === null ? "wizard.assistant.first" : "wizard.assistant.followUp";
  const isEmpty = message.trim() === "";

  // Without preventDefault the browser would submit the form itself and load the page anew. The
  // check for a blank message is needed besides the disabled button, because sendOnEnter comes
  // here without the button.
  function send(event: FormEvent) {
    event.preventDefault();
    if (!isEmpty) onSend();
  }
  // Shift+Enter still starts a new line, and an Enter that only confirms a character being
  // composed does not send. Otherwise preventDefault in `send` also keeps the line break out of
  // the text.
  function sendOnEnter(event: KeyboardEvent) {
    if (event.key === "Enter" && !event.shiftKey && !isComposingKey(event)) send(event);
  }

  return (
    <SurfaceCard
      as="section"
      data-walkthrough="wizard-template-assistant"
      className="tw:border-accent-line tw:bg-linear-to-b tw:from-accent-soft tw:to-surface"
    >
      <label htmlFor="event-description" className="tw:flex tw:items-center tw:gap-2 tw:text-lg tw:font-semibold">
        <AssistantMark size={28} className="tw:bg-surface" />
        {t(`${texts}.title`)}
      </label>
      <div aria-live="polite">
        {turn && (
          <div className="tw:mt-3 tw:flex tw:flex-col tw:items-start tw:gap-2 tw:wrap-anywhere">
            <p className="tw:max-w-[85%] tw:self-end tw:rounded-card tw:rounded-br-tag tw:bg-accent tw:px-3 tw:py-2 tw:whitespace-pre-line tw:text-on-accent">
              {turn.message}
            </p>
            <div className="tw:flex tw:max-w-[92%] tw:flex-col tw:items-start tw:gap-2 tw:rounded-card tw:rounded-bl-tag tw:border tw:border-line tw:bg-surface tw:px-3 tw:py-2">
              <p>{turn.reply}</p>
              {turn.caveats.map((caveat) => (
                <p key={caveat} className="tw:flex tw:gap-1.5 tw:text-caution">
                  <Icon name="info" className="tw:mt-0.5" />
                  {caveat}
                </p>
              ))}
              {offer}
            </div>
          </div>
        )}
      </div>
      <form onSubmit={send} className="tw:mt-3 tw:grid tw:gap-2 tw:sm:grid-cols-[minmax(0,1fr)_auto] tw:sm:items-end">
        <Textarea
          id="event-description"
          rows={2}
          autoResize
          autoResizeMaxRows={8}
          maxLength={LONGEST_MESSAGE}
          placeholder={t(`${texts}.placeholder`)}
          value={message}
          onChange={(event) => onType(event.target.value)}
          onKeyDown={sendOnEnter}
        />
        <Button type="submit" disabled={isEmpty} endIcon={<Icon name="arrow" />}>
          {t(`${texts}.send`)}
        </Button>
      </form>
      {choice.templateId === null && (
        <div className="tw:mt-3 tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:text-sm tw:text-ink-soft">
          {t("wizard.assistant.tryExample")}
          {EXAMPLES.map((id) => (
            <Button
              key={id}
              variant="tertiary"
              size="xs"
              onClick={() => onType(t(`wizard.assistant.examples.${id}.text`))}
            >
              {t(`wizard.assistant.examples.${id}.label`)}
            </Button>
          ))}
        </div>
      )}
    </SurfaceCard>
  );
}
