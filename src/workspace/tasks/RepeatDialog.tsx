/*
 * Edits how a task repeats, as a form over the text of a recurrence rule. The rule is parsed into
 * flat form values, and toRule builds a rule from them again, both for the preview sentence and
 * for saving. Saving null ends the repetition.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { FieldRow } from "@/kit/form/Field";
import { CheckboxGroupField, DateField, NumberField, RadioField, SelectField } from "@/kit/form/fields";
import { Quiet } from "./TaskPart";
import {
  buildRecurrenceRule,
  FREQUENCIES,
  parseRecurrenceRule,
  WEEKDAYS,
  type TaskRecurrence,
  weekdayOf,
} from "./recurrence";
import { describeRecurrenceRule, weekdayName } from "./recurrence-words";

interface RepeatDialogProps {
  rule: string | null;
  /** A new weekly repetition starts with its weekday. */
  dueDate: string | null;
  /** Null to stop repeating. */
  onSave: (rule: string | null) => Promise<unknown>;
  onClose: () => void;
}

/**
 * The form needs flat fields, so the nested end is split into its kind, a date and a count. Date
 * and count exist side by side, and toRule uses the one that fits the chosen kind.
 */
interface Values extends Omit<TaskRecurrence, "end"> {
  end: TaskRecurrence["end"]["kind"];
  date: string;
  count: number | null;
}

/**
 * The preview calls this while the user is still typing, so half-filled values must work too: an
 * emptied interval counts as 1 and an empty count as 0. With end "count", count 5 and a leftover
 * date, the end becomes { kind: "count", count: 5 } and the date is dropped.
 */
const toRule = ({ end, date, count, ...rest }: Values): string =>
  buildRecurrenceRule({
    ...rest,
    interval: rest.interval || 1,
    end: end === "until" ? { kind: end, date } : end === "count" ? { kind: end, count: count ?? 0 } : { kind: end },
  });

export function RepeatDialog({ rule, dueDate, onSave, onClose }: RepeatDialogProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "tasks.repeat" });
  const format = useFormat();
  const { end, ...known } = parseRecurrenceRule(rule);
  // Only a new repetition takes its weekday from the due day; an existing rule keeps the days it
  // has. A task due on a Saturday and not yet repeating starts with Saturday ticked. Later changes
  // to the props do not reset what the user has entered.
  const [initialValues] = useState<Values>({
    ...known,
    byDay: rule || !dueDate ? known.byDay : [weekdayOf(dueDate)],
    end: end.kind,
    date: end.kind === "until" ? end.date : "",
    count: end.kind === "count" ? end.count : null,
  });
  // The stop button appears only if there is a rule to end. It closes the dialog once null is
  // saved, and on a failure the empty handler leaves the dialog open.
  return (
    <FormDialog
      size="md"
      title={t("title")}
      initialValues={initialValues}
      onSubmit={(values) => onSave(toRule(values))}
      onClose={onClose}
      actions={
        rule && (
          <Button variant="ghost" data-confirms onClick={() => void onSave(null).then(onClose, () => {})}>
            {t("stop")}
          </Button>
        )
      }
    >
      {({ values }) => (
        <>
          <FieldRow>
            <SelectField
              name="frequency"
              label={t("frequency")}
              options={FREQUENCIES.map((value) => ({ value, label: t(`frequencies.${value}`) }))}
            />
            <NumberField
              name="interval"
              label={t("interval")}
              hint={t(`intervalUnit.${values.frequency}`)}
              min={1}
              max={99}
              required
            />
          </FieldRow>
          {values.frequency === "weekly" && (
            <CheckboxGroupField
              isInline
              name="byDay"
              label={t("days")}
              required={t("daysRequired")}
              options={WEEKDAYS.map((value) => ({ value, label: weekdayName(value, format) }))}
            />
          )}
          <RadioField
            name="end"
            label={t("end")}
            options={[
              { value: "never", label: t("never") },
              {
                value: "until",
                label: t("untilDate"),
                component: <DateField name="date" label={t("date")} required={t("dateRequired")} />,
              },
              {
                value: "count",
                label: t("count"),
                component: <NumberField name="count" label={t("times")} min={1} max={999} required />,
              },
            ]}
          />
          <Quiet>{describeRecurrenceRule(toRule(values), format)}</Quiet>
          <Quiet>{t("hint")}</Quiet>
        </>
      )}
    </FormDialog>
  );
}
