/*
 * Puts a question of the assistant to the user and, once it is settled, shows the answer that was
 * given. Ticks and typed words live in a draft outside the card, and nothing reaches onAnswer
 * until the user sends, presses a single choice or skips. The card doesn't settle itself: the
 * options vanish when the entry comes back with another status.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { comma } from "@/kit/values/sentences";
import type { EntryOf } from "../../conversation/log-entry";
import type { QuestionOption, UserQuestionAnswer } from "../../protocol/run-records";
import { useAnswerDraft } from "./answer-drafts";
import { AnswerBox } from "./input-cards";
import { CardActions, WaitingCard } from "./WaitingCard";

interface QuestionCardProps {
  entry: EntryOf<"question">;
  /** Null dismisses the question. */
  onAnswer: (answer: UserQuestionAnswer | null) => void;
}

/** Where one option is wanted, a press on it answers. Options and own words exclude each other. */
export function QuestionCard({ entry, onAnswer }: QuestionCardProps) {
  const { t } = useTranslation("agent");
  const { status, header, question, options, multiSelect, allowOtherTextInput, answer } = entry;
  // The draft is looked up by the question's toolId. Each call of setDraft below hands over only
  // the part that has changed, either the text or the ticks.
  const [{ text, ticked }, setDraft] = useAnswerDraft(entry.toolId);

  // An option without a value answers with its label, so { label: "Yes" } is sent as label "Yes"
  // and value "Yes".
  const choose = (chosen: QuestionOption[]) =>
    onAnswer({
      selected: chosen.map(({ label, value = label }) => ({ label, value })),
      otherText: null,
      isOther: false,
    });

  function press(pressed: QuestionOption) {
    // A single choice is sent at once and never enters the draft.
    if (!multiSelect) return choose([pressed]);
    // Flips the pressed option and keeps the others, in the order of the options. With A, B, C and
    // C ticked, a press on A keeps A (false, true) and C (true, false) but not B (false, false).
    // Options are compared by identity, so ticked must hold the very objects that are in options.
    setDraft({ ticked: options.filter((option) => ticked.includes(option) !== (option === pressed)) });
  }

  // Serves both the send button and AnswerBox. The button is disabled when there is nothing to
  // send, but the box has no such check here, so an empty draft has to do nothing.
  function send() {
    // Ticks come first; typed words are sent only when nothing is ticked, and then without the
    // spaces around them.
    if (ticked.length) choose(ticked);
    else if (text.trim()) onAnswer({ selected: [], otherText: text.trim(), isOther: true });
  }

  // The user's own words, or else the labels of the chosen options and not their values. Undefined
  // as long as there is no answer.
  const given = answer?.isOther ? answer.otherText : answer?.selected.map(({ label }) => label).join(comma());
  // The header is the banner only while the question is open; after that none is passed. Sending
  // needs a button only where a press on an option doesn't already answer or where words can be
  // typed, but skipping is offered on every open question.
  return (
    <WaitingCard status={status} banner={status === "pending" ? header : undefined} title={question} answer={given}>
      {status === "pending" && (
        <>
          {options.map((option, index) => (
            <button
              key={index}
              type="button"
              aria-pressed={multiSelect ? ticked.includes(option) : undefined}
              onClick={() => press(option)}
              className="tw:flex tw:items-center tw:gap-2 tw:rounded-control tw:border tw:border-line-strong tw:px-3 tw:py-2 tw:text-left tw:hover:bg-hover tw:aria-pressed:border-accent tw:aria-pressed:bg-accent-soft"
            >
              <span className="tw:grow">
                <span className="tw:block tw:font-medium">{option.label}</span>
                <span className="tw:block tw:text-sm tw:text-ink-soft">{option.description}</span>
              </span>
              {ticked.includes(option) && <Icon name="check" size={14} className="tw:text-accent" />}
            </button>
          ))}
          {allowOtherTextInput && (
            <AnswerBox
              label={t("log.question.other")}
              placeholder={t("log.question.other")}
              text={text}
              onChange={(words) => setDraft({ text: words })}
              onSend={send}
            />
          )}
          <CardActions>
            {(multiSelect || allowOtherTextInput) && (
              <Button size="sm" disabled={!ticked.length && !text.trim()} onClick={send}>
                {t("composer.send")}
              </Button>
            )}
            <Button size="sm" variant="tertiary" onClick={() => onAnswer(null)}>
              {t("log.userInput.skip")}
            </Button>
          </CardActions>
        </>
      )}
    </WaitingCard>
  );
}
