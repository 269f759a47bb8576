/*
 * Lets a user write one message and send it as a nudge to the people close to winning a prize.
 * FormDialog holds the draft and hands it to the write, which posts it below the prize's path. A
 * failed post goes through explain, which sorts it three ways: thrown again for a retry, thrown as
 * an error on the message field, or reported in a toast and treated as finished. A refusal for
 * sending too soon also passes its time up to the parent, so that the hold outlives the dialog.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import {
  failureCode,
  failureDetails,
  failureMessage,
  fieldErrorsOf,
  isPassingFailure,
  ShownFailure,
} from "@/kernel/api/failures";
import { readRecord } from "@/kernel/api/loose-values";
import { moment, parse, readAnswer, record, text } from "@/kernel/api/record";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { TextAreaField } from "@/kit/form/fields";
import { showToast } from "@/kit/popups/toast";
import { Callout } from "@/kit/status/Callout";
import { rewardsPath, type PrizeScope } from "../prize-scope";
import { PrizeNudge, type Prize, type PrizeNudgeAudience } from "../prize-service";
import { NUDGE, stampLabel, type Stamp } from "./nudge-rules";

/**
 * The parts of a refusal that explain reads: which field is at fault, and from when a nudge is
 * allowed again, in both clocks.
 */
const NudgeProblem = record({ field: text, nextAllowedAt: moment, nextAllowedAtLocal: moment });

/**
 * Maps refusal codes to toast keys. A code that isn't here falls back to "sendFailed", so a new
 * one still gets a message.
 */
const REFUSALS: Record<string, string> = {
  nudge_too_soon: "tooSoon",
  nudge_send_in_progress: "sendInProgress",
  nudge_audience_empty: "nobodyClose",
  nudge_prize_has_no_target: "noTarget",
};
/**
 * Refusals that a change of wording can cure. They land on the message field and leave the draft
 * open, unlike those in REFUSALS.
 */
const MESSAGE_REFUSALS: Record<string, string> = {
  nudge_message_too_long: "messageTooLong",
  nudge_message_markup: "messageMarkup",
};

interface NudgeDialogProps {
  scope: PrizeScope;
  prize: Prize;
  audience: PrizeNudgeAudience | undefined;
  /**
   * Called only for nudge_too_soon, and only when the refusal carries a UTC time.
   */
  onTooSoon: (nextAllowedAt: Stamp) => void;
  onClose: () => void;
}

export function NudgeDialog({ scope, prize: { id, name }, audience, onTooSoon, onClose }: NudgeDialogProps) {
  const { t } = useTranslation("prizes", { keyPrefix: "nudges" });
  const format = useFormat();
  const max = NUDGE.longestMessage;
  // An audience that hasn't loaded counts as 0, which keeps the submit button disabled.
  const count = audience?.count ?? 0;
  const names = audience?.sample.map(({ publicName }) => publicName).filter(Boolean) ?? [];

  /** What is worth another try keeps the dialog open; any other refusal is the end of it. */
  function explain(failure: unknown): undefined {
    // This comes first because useWrite and the form need the original failure, untouched, to
    // offer another try or mark the field.
    if (isPassingFailure(failure) || fieldErrorsOf(failure)?.message) throw failure;
    const code = failureCode(failure) ?? "";
    const details = failureDetails(failure);
    // The same keys may sit on the details or inside their data; where both have one, data wins
    // because it is spread last.
    const problem = parse(NudgeProblem, { ...details, ...readRecord(details.data) });
    const known = MESSAGE_REFUSALS[code];
    if (known || problem.field === "message") {
      const words = known ? t(`errors.${known}`, { max }) : failureMessage(failure, t("toast.sendFailed"));
      throw new ShownFailure(words, { field: "message" });
    }
    // Without a time the parent isn't told, and the label falls back to a dash.
    const next = { utc: problem.nextAllowedAt, local: problem.nextAllowedAtLocal };
    if (code === "nudge_too_soon" && next.utc) onTooSoon(next);
    showToast(t(`toast.${REFUSALS[code] ?? "sendFailed"}`, { when: stampLabel(scope, next, format) }), "error");
  }

  // explain is the second argument of then, so it sees a failed post but not an error from reading
  // a good answer.
  const send = useWrite({
    write: (body: { message: string }, attempt) =>
      apiClient
        .post(rewardsPath(scope, "prizes", id, "nudges"), body, attempt)
        .then((answer) => readAnswer(PrizeNudge, answer), explain),
    refreshes: { path: rewardsPath(scope) },
    // A refusal that explain has dealt with resolves to undefined; the check on nudge keeps it
    // from also showing the toast for a sent one.
    success: (nudge) => nudge && t("toast.sent", { count: nudge.deliveredCount }),
    failure: t("toast.sendFailed"),
  });

  return (
    <FormDialog
      title={t("dialog.title", { name })}
      submitLabel={t("dialog.send")}
      draftName={false}
      initialValues={{ message: "" }}
      isSubmitDisabled={({ message }) => !count || message.length > max}
      onSubmit={send}
      onClose={() => !send.isPending && onClose()}
    >
      {({ values: { message } }) => (
        <>
          <p>
            {t("dialog.who", { count, name })}
            {names.length > 0 && ` ${t("dialog.forExample", { names: format.and(names).replace(/\.$/, "") })}`}
          </p>
          <p className="tw:text-sm tw:text-ink-soft">{t("dialog.rules", { days: NUDGE.cooldownDays })}</p>
          {count >= NUDGE.audienceCap && (
            <Callout iconName="info">{t("dialog.capped", { max: NUDGE.audienceCap })}</Callout>
          )}
          <div className="tw:flex tw:flex-col tw:gap-1">
            <TextAreaField
              name="message"
              label={t("dialog.messageLabel")}
              hint={t("dialog.messageHint")}
              placeholder={t("dialog.messagePlaceholder")}
              autoResize
              autoResizeMaxRows={8}
              isFirst
            />
            <p className="tw:text-xs tw:text-ink-soft">{t("dialog.messageCount", { count: message.length, max })}</p>
          </div>
          {message.length > max && (
            <p role="alert" className="tw:text-sm tw:text-danger">
              {t("errors.messageTooLong", { max })}
            </p>
          )}
        </>
      )}
    </FormDialog>
  );
}
