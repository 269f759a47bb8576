/*
 * Turns the builder's form values into label-and-sentence rows, each with a button that sends the
 * user back to the step where that value is set. The values pass through shownValues first, and
 * the rows about the reply read that copy instead of the raw props. The wording of trigger, action
 * and options comes from flow-describe, which the table uses for triggers and actions too. Nothing
 * is edited or saved here: the component only reports a step number through onEditStep.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useEvent } from "@/kernel/events/event-query";
import { Button } from "@/kit/actions/Button";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { labelled } from "@/kit/values/labelled";
import {
  describeAction,
  describeOptions,
  describeTrigger,
  fillMessageVariables,
  useMessageExample,
} from "./flow-describe";
import { socialAccountOptionLabel, type NamedAccount } from "../accounts/social-accounts";
import { messagesOf, shownValues, type WorkflowFormValues } from "./workflow-form";

interface WorkflowReviewProps {
  values: WorkflowFormValues;
  isEditing: boolean;
  selectedAccount: NamedAccount | undefined;
  /** Steps count from 1. */
  onEditStep: (step: number) => void;
  isSaving?: boolean;
}

/** The builder's last step: the auto-reply in plain sentences. */
export function WorkflowReview(props: WorkflowReviewProps) {
  const { isEditing, selectedAccount, onEditStep, isSaving = false } = props;
  const { t } = useTranslation("socialWorkflows");
  // socialAccountOptionLabel takes its words from the social catalogue, so it needs a translator
  // of its own.
  const { t: social } = useTranslation("social");
  const values = shownValues(props.values);
  const { name, triggerType, triggerWords: words, actionType, eventId } = values;
  // Undefined until the event has loaded; the action row then names the event with the table's
  // fallback text.
  const eventName = useEvent(eventId).data?.displayName;
  // Only the first message in use is previewed. The default gives the lookup below a valid key
  // when messagesOf returns an empty list.
  const [firstMessage = "messageTemplate"] = messagesOf(values);
  const written = values[firstMessage].trim();
  // A message of nothing but spaces counts as unwritten. For send_event_info the standard handoff
  // text then takes its place; for other actions the message stays empty and the row ends in a
  // dash.
  const message = written || (actionType === "send_event_info" ? t("builder.review.standardHandoff") : "");
  // The form keeps the event id as text. Number("") is 0, which the fallback turns into null, so
  // no event is looked up under id 0.
  const example = useMessageExample(eventName, words, { eventId: Number(eventId) || null, message });
  const action = describeAction(t, actionType);

  // A plain function called during render, so the rows add no component of their own. The button's
  // accessible name joins the row's label to the word for changing, since the visible text is the
  // same in each row.
  const row = (step: number, label: string, value: ReactNode) => (
    <div className="tw:flex tw:items-start tw:justify-between tw:gap-4 tw:py-3">
      <div className="tw:min-w-0">
        <dt className="tw:text-sm tw:text-ink-soft">{label}</dt>
        <dd className="tw:wrap-anywhere tw:whitespace-pre-line">{value}</dd>
      </div>
      <Button
        variant="ghost"
        size="sm"
        className="tw:shrink-0"
        aria-label={labelled(t("builder.review.change"), label)}
        disabled={isSaving}
        onClick={() => onEditStep(step)}
      >
        {t("builder.review.change")}
      </Button>
    </div>
  );
  return (
    <section>
      <SectionHeader
        title={t("builder.review.title")}
        subtitle={t(isEditing ? "builder.review.editSubtitle" : "builder.review.subtitle")}
      />
      <dl className="tw:mt-2 tw:divide-y tw:divide-line">
        {row(1, t("builder.review.name"), name.trim() || "—")}
        {row(
          1,
          t("builder.review.account"),
          (selectedAccount && socialAccountOptionLabel(selectedAccount, social)) || "—",
        )}
        {row(1, t("builder.review.when"), describeTrigger(t, triggerType, words))}
        {row(
          2,
          t("builder.review.what"),
          eventId ? t("builder.review.whatForEvent", { action, event: eventName ?? t("table.eventFallback") }) : action,
        )}
        {row(
          2,
          message ? t("builder.review.messageExample", { name: example.first_name }) : t("builder.review.message"),
          fillMessageVariables(message, example) || "—",
        )}
        {row(3, t("builder.review.options"), describeOptions(t, values))}
      </dl>
      {!isEditing && <p className="tw:mt-3 tw:text-sm tw:text-ink-soft">{t("builder.review.turnOnNote")}</p>}
    </section>
  );
}
