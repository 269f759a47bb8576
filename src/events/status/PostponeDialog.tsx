/*
 * Collects the details of a postponement: new dates, whether to show them, how long the banner
 * stays and how refunds are handled. The event supplies the initial values, which are checked as a
 * whole before submitting. Nothing is sent from here: the caller receives the edit and decides
 * what happens to it. The two new dates are a component of their own because they read and change
 * the surrounding form.
 */
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { FormDialog } from "@/kernel/form/FormDialog";
import { FieldRow } from "@/kit/form/Field";
import { DateField, RadioField, TextAreaField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import { Hint } from "@/kit/popups/Hint";
import { chooseStartDate } from "../form/field-rules";
import { useLastDates } from "../form/useLastDate";
import { postponementOf, REFUND_POLICIES, validatePostponement, type PostponementValues } from "./postponement";

/** An end that was announced moves along with its start, and goes with it. */
function NewDates({ event }: { event: Event }) {
  const { t } = useTranslation("events", { keyPrefix: "statusActions" });
  // Takes its values from the form around it, so this component has to be rendered inside the
  // FormDialog.
  const { values, patch } = useForm<PostponementValues>();
  const last = useLastDates({ startDate: values.postponedStart, endDate: values.postponedEnd });
  // Clearing the start passes "", which ends the && chain at once and clears the end too. With a
  // start but no earlier end, the end stays empty. Only when both are there does chooseStartDate
  // work out an end to go with the new start.
  const moveEnd = (start: string) =>
    patch({ postponedEnd: start && last.endDate && chooseStartDate(last, start).endDate });
  return (
    <>
      <FieldRow>
        <DateField
          withTime
          isStart
          name="postponedStart"
          label={t("newStartDate")}
          usualTime={event.startDate}
          onChange={moveEnd}
        />
        <DateField
          withTime
          isEnd
          name="postponedEnd"
          label={t("newEndDate")}
          usualTime={event.endDate}
          usualDay={last.startDate}
        />
      </FieldRow>
    </>
  );
}

interface PostponeDialogProps {
  event: Event;
  /**
   * Gets the values as edited together with those the form began from, so the receiver can tell
   * what was changed.
   */
  onSubmit: (edit: Record<"values" | "saved", PostponementValues>) => Promise<unknown>;
  onClose: () => void;
}

/**
 * An event that is already postponed gets the titles and button of an update, with the same fields
 * and checks.
 */
export function PostponeDialog({ event, onSubmit, onClose }: PostponeDialogProps) {
  const { t } = useTranslation("events");
  // Adds the prefix by hand, since validatePostponement needs the plain t of the whole namespace:
  // text("postponeEvent") looks up "statusActions.postponeEvent".
  const text = (key: string) => t(`statusActions.${key}`);
  return (
    <FormDialog
      title={text(event.flagPostponed ? "updatePostponementTitle" : "postponeTitle")}
      submitLabel={text(event.flagPostponed ? "saveChanges" : "postponeEvent")}
      initialValues={postponementOf(event)}
      validate={(values) => validatePostponement(values, t)}
      onSubmit={(values, { saved }) => onSubmit({ values, saved })}
      onClose={onClose}
    >
      <NewDates event={event} />
      <RadioField
        name="dateVisibility"
        label={text("dateVisibility")}
        options={[
          { value: "show", label: text("showNewDate") },
          { value: "hide", label: text("hideNewDate") },
        ]}
      />
      <DateField withTime isEnd name="postponedUntil" label={text("postponementBannerUntil")} required />
      <RadioField
        name="refundPolicy"
        label={text("refundPolicy")}
        options={REFUND_POLICIES.map(({ value, label, isPromise }) => ({
          value,
          label: text(label),
          component: isPromise && <Hint text={text("refundPromise")} />,
        }))}
      />
      <TextAreaField name="refundPolicyText" label={text("refundPolicyText")} rows={2} autoResize />
    </FormDialog>
  );
}
