/*
 * Shows a Q&A board's polls with each option's share of the votes, and lets whoever may manage
 * them add, edit, start and end polls. The list remembers in local state which poll the form is
 * open for, and hands the form that poll as looked up in the board's present list. Starting and
 * ending go straight from a row's button to the board's actions, while the form sends its trimmed
 * texts to create or update. The results part only displays, and gets by with a single poll as
 * input.
 */
import { useState } from "react";
import { parse } from "@/kernel/api/record";
import { FormDialog } from "@/kernel/form/FormDialog";
import { currentOf } from "@/kernel/lists/current-of";
import { Button } from "@/kit/actions/Button";
import { useIsResting } from "@/kit/actions/useIsResting";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { Icon } from "@/kit/icons/Icon";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { labelled } from "@/kit/values/labelled";
import { useNetworkingLabels } from "../useNetworkingLabels";
import { QaPoll, type QaBoard } from "./networking";
import { useQaBoardActions } from "./useNetworkingActions";

interface QaPollsProps {
  eventId: string;
  /**
   * False hides adding, editing, starting and ending; the questions, badges and results stay
   * visible.
   */
  canManage: boolean;
  board: QaBoard;
}

/**
 * Starts from 0, so a poll without options counts as having no votes. The sum decides whether a
 * poll may still be edited and is what the shares are divided by.
 */
const votesIn = ({ options }: QaPoll): number => options.reduce((sum, { votes }) => sum + votes, 0);

/** A board's polls, with how the audience has voted. */
export function QaPolls({ eventId, canManage, board }: QaPollsProps) {
  const { t } = useNetworkingLabels();
  // The pending input names the poll being moved, so the loading sign appears on that poll's
  // button alone.
  const { movePoll } = useQaBoardActions(eventId);
  // Undefined keeps the form closed, "new" opens it blank, and a poll opens it for that poll.
  // Closing sets it back to undefined, which unmounts the form.
  const [edited, setEdited] = useState<QaPoll | "new">();
  // The statuses are joined into one string, such as "open,closed", because a mapped array would
  // be a new value on each render even when nothing changed. The result disables the start and end
  // buttons of all polls together, not just the one that was moved.
  const isResting = useIsResting(board.polls.map(({ status }) => status).join());
  return (
    <section className="tw:flex tw:flex-col tw:gap-4">
      <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
        <h3 className="tw:text-base tw:font-semibold">{t("polls.title")}</h3>
        {canManage && (
          <Button size="sm" variant="tertiary" startIcon={<Icon name="plus" />} onClick={() => setEdited("new")}>
            {t("polls.add")}
          </Button>
        )}
      </div>
      {board.polls.length === 0 && <p className="tw:text-ink-soft">{t("polls.empty")}</p>}
      {board.polls.map((poll) => {
        const { id, status, question } = poll;
        // Anything but "open" can be started. "closed" differs from the rest merely in its button
        // text, which speaks of restarting; the move sent is still "start".
        const isOpen = status === "open";
        return (
          <div key={id} className="tw:flex tw:flex-col tw:gap-3">
            <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
              <span className="tw:min-w-0 tw:font-medium tw:wrap-anywhere">{question}</span>
              <StatusBadge
                size="small"
                status={status}
                texts="eventNetworking:polls.status"
                exceptions={{ open: "success" }}
              />
              <span className="tw:grow" />
              {canManage && votesIn(poll) === 0 && (
                <Button size="sm" variant="ghost" onClick={() => setEdited(poll)}>
                  {t("actions.edit")}
                </Button>
              )}
              {canManage && (
                <Button
                  size="sm"
                  variant="tertiary"
                  data-confirms
                  aria-label={labelled(t(isOpen ? "polls.end" : "polls.start"), question)}
                  isLoading={movePoll.pendingInput?.poll.id === id}
                  disabled={isResting}
                  onClick={() => movePoll.start({ boardId: board.id, poll, move: isOpen ? "end" : "start" })}
                >
                  {t(isOpen ? "polls.end" : status === "closed" ? "polls.restart" : "polls.start")}
                </Button>
              )}
            </div>
            <PollResults poll={poll} />
          </div>
        );
      })}
      {edited && (
        <PollForm
          eventId={eventId}
          boardId={board.id}
          poll={currentOf(board.polls, edited)}
          onClose={() => setEdited(undefined)}
        />
      )}
    </section>
  );
}

export function PollResults({ poll }: { poll: QaPoll }) {
  const { t, format, countLabel } = useNetworkingLabels();
  const total = votesIn(poll);
  return (
    <ul className="tw:flex tw:flex-col tw:gap-2">
      {poll.options.map(({ id, text, votes }) => {
        // On a scale of 0 to 100: 3 of 4 votes give 75. Without votes the division would be 0 / 0,
        // which is NaN, so the share is set to 0. The text rounds each share by itself, so three
        // options with one vote each read 33% and add up to 99%; the bar gets the unrounded
        // number.
        const share = total ? (votes / total) * 100 : 0;
        return (
          <li key={id} className="tw:flex tw:flex-col tw:gap-1">
            <span className="tw:flex tw:justify-between tw:gap-3">
              <span className="tw:min-w-0 tw:wrap-anywhere">{text}</span>
              <span className="tw:shrink-0 tw:text-ink-soft tw:tabular-nums">
                {format.percent(share, { maximumFractionDigits: 0 })} ·{" "}
                {t("polls.votes", { count: votes, formatted: countLabel(votes) })}
              </span>
            </span>
            <ProgressBar value={share} hasDotAtZero={false} ariaLabel={text} />
          </li>
        );
      })}
    </ul>
  );
}

interface PollFormProps {
  eventId: string;
  boardId: string;
  /**
   * Left out for a poll that is yet to be created; this decides the title, the button text, the
   * first values and which action is called.
   */
  poll?: QaPoll;
  onClose: () => void;
}

function PollForm({ eventId, boardId, poll, onClose }: PollFormProps) {
  const { t } = useNetworkingLabels();
  const { createPoll, updatePoll } = useQaBoardActions(eventId);
  // Trims and drops blank rows. Validation and submitting both use it, so what is counted is what
  // is sent: "Yes ", "" and "No" become two options and pass, while "Yes" and " " leave one and
  // are refused.
  const textsOf = (options: { text: string }[]) => options.map(({ text }) => text.trim()).filter(Boolean);
  // Picks what the form works with and leaves out option ids and votes. The version travels along
  // although no field shows it, so that saving can say which state of the poll the values came
  // from.
  const valuesOf = ({ question, options, version }: QaPoll) => ({
    question,
    options: options.map(({ text }) => ({ text })),
    version,
  });
  // A new poll starts with two empty rows, the fewest that the rows field allows. A draft place is
  // named by the poll's id, so a new poll has none.
  return (
    <FormDialog
      size="sm"
      title={t(poll ? "polls.edit" : "polls.add")}
      submitLabel={poll ? t("actions.save") : t("polls.add")}
      draftPlace={poll && `qa-poll/${poll.id}`}
      initialValues={poll ? valuesOf(poll) : { question: "", options: [{ text: "" }, { text: "" }], version: 0 }}
      valuesOf={(copy) => valuesOf(parse(QaPoll, copy))}
      undivided={[["question", "options"]]}
      validate={({ options }) => (textsOf(options).length < 2 ? { options: t("polls.twoOptions") } : undefined)}
      onSubmit={({ question, options, version }) => {
        // The options go out as plain texts without ids. For an update, the version from the
        // form's values replaces the one on the poll, which may have been refreshed while the form
        // was open; the 0 of a new poll is not sent.
        const input = { question: question.trim(), options: textsOf(options) };
        return poll ? updatePoll({ boardId, poll: { ...poll, version }, input }) : createPoll({ boardId, input });
      }}
      onClose={onClose}
    >
      <TextField name="question" label={t("polls.question")} maxLength={200} required isFirst />
      <RowsField name="options" newRow={{ text: "" }} addLabel={t("polls.addOption")} min={2} max={8}>
        {(at, _, index) => (
          <TextField name={`${at}.text`} label={t("polls.option", { number: index + 1 })} maxLength={120} />
        )}
      </RowsField>
    </FormDialog>
  );
}
