/*
 * Asks how a proposal should be set aside and hands the answer to the caller as a NotNow. The form
 * keeps the choice, the reason and the tick box side by side in one flat set of values, and only
 * submitting folds them into one of the two kinds. A reason typed before switching back to a
 * snooze is therefore dropped.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { CheckboxField, RadioField, TextAreaField } from "@/kit/form/fields";
import type { TodayProposal } from "../proposals";

/**
 * The reason is trimmed before it gets here and can be an empty string, since the dialog sets no
 * rule for it.
 */
type NotNow =
  | { kind: "reject"; reason: string; stopKind: boolean }
  | { kind: "snooze"; when: "tomorrow" | "next_week" };

interface NotNowDialogProps {
  proposal: TodayProposal;
  onClose: () => void;
  onConfirm: (proposal: TodayProposal, notNow: NotNow) => Promise<unknown>;
}

/**
 * The cast keeps choice to its three values instead of a plain string, so that once "reject" is
 * ruled out on submit, what is left fits the snooze's when. stopKind starts as false and stays so
 * for a volunteer_decision, whose tick box isn't drawn.
 */
const FRESH = { choice: "tomorrow" as "tomorrow" | "next_week" | "reject", reason: "", stopKind: false };

/** Puts a proposal off, or takes it off the list. */
export function NotNowDialog({ proposal, onClose, onConfirm }: NotNowDialogProps) {
  const { t } = useTranslation("eventOps", { keyPrefix: "notNow" });
  return (
    <FormDialog
      title={t("title")}
      initialValues={FRESH}
      draftName={false}
      isTrifle={({ reason }) => !reason.trim()}
      submitLabel={({ choice }) => t(choice === "reject" ? "confirmReject" : "confirmSnooze")}
      onSubmit={({ choice, reason, stopKind }) =>
        onConfirm(
          proposal,
          choice === "reject" ? { kind: "reject", reason: reason.trim(), stopKind } : { kind: "snooze", when: choice },
        )
      }
      onClose={onClose}
    >
      <p className="tw:font-medium">{proposal.title}</p>
      <RadioField
        name="choice"
        groupName="em-today-not-now"
        options={[
          { value: "tomorrow", label: t("tomorrow") },
          { value: "next_week", label: t("nextWeek") },
          {
            value: "reject",
            label: t("reject"),
            description: t("rejectDescription"),
            component: (
              <div className="tw:flex tw:flex-col tw:gap-3">
                <TextAreaField name="reason" label={t("reason")} placeholder={t("reasonPlaceholder")} rows={3} />
                {/* What colleagues suggest always arrives. */}
                {proposal.kind !== "volunteer_decision" && (
                  <CheckboxField name="stopKind" label={t("stopKind")} hint={t("stopKindHint")} />
                )}
              </div>
            ),
          },
        ]}
      />
    </FormDialog>
  );
}
