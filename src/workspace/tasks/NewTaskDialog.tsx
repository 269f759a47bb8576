/*
 * Asks for a new task and creates it, then assigns people to it in a second request. The values
 * start from FRESH, overlaid with what the page passes in about. The order in onSubmit matters:
 * assigning needs the task that add returns.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { notifySuccess } from "@/kernel/store/notices";
import { Field, FieldRow } from "@/kit/form/Field";
import { DateField, MultiSelectField, SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { EM_MODULES, type EmModule } from "../modules";
import { isAbout, type Subject } from "../subject";
import { SubjectPicker } from "../SubjectPicker";
import { useSetAssignees } from "../task-people";
import { PRIORITIES } from "../task-words";
import { tasks as taskList } from "../tasks";
import { useCollection } from "../useCollection";
import { useTeamOptions } from "./useTeamOptions";

/**
 * Starting values for a dialog opened without a context. The empty strings count as "not filled
 * in", and taskUpdatePayload turns them into null. The casts widen the literals, as [] and "other"
 * alone would be typed too narrowly for later input.
 */
const FRESH = {
  title: "",
  description: "",
  assigneeIds: [] as string[],
  dueDate: "",
  priority: "medium",
  module: "other" as EmModule,
  subject: { type: "event" } as Subject,
};

interface NewTaskDialogProps {
  /** What it starts with, where the page tells. */
  about?: { subject: Subject; module?: EmModule };
  onClose: () => void;
}

export function NewTaskDialog({ about, onClose }: NewTaskDialogProps) {
  const { t } = useTranslation("eventManagement");
  const assign = useSetAssignees();
  const { add } = useCollection(taskList);
  const people = useTeamOptions();
  // The module is set again after the spread because about may hold module: undefined, which would
  // overwrite "other". Being state, the object stays the same across renders, even if the page
  // passes a new about.
  const [initialValues] = useState({ ...FRESH, ...about, module: about?.module ?? FRESH.module });

  return (
    <FormDialog
      size="lg"
      title={t("tasks.form.title")}
      submitLabel={t("tasks.form.add")}
      initialValues={initialValues}
      onSubmit={async ({ assigneeIds, ...fields }) => {
        // If this fails, the error leaves onSubmit, and neither the notice nor the assigning
        // happens. The people are split off beforehand and are not part of what is added.
        const task = await add({ ...fields, title: fields.title.trim() });
        // In a list about one thing, the new task is in sight, unless it was made about another.
        if (!about || !isAbout(about)(fields)) notifySuccess(t("tasks.toasts.created"));
        // The task is there in any case: the form must not create it again.
        if (assigneeIds.length) await assign({ task, customerIds: assigneeIds }).catch(() => {});
      }}
      onClose={onClose}
    >
      <TextField name="title" label={t("tasks.form.name")} required={t("tasks.form.nameRequired")} isFirst />
      <TextAreaField name="description" label={t("tasks.form.description")} />
      <FieldRow>
        <MultiSelectField
          isSearchable
          name="assigneeIds"
          label={t("tasks.form.assignee")}
          placeholder={t("tasks.form.assigneePlaceholder")}
          options={people}
        />
        <DateField name="dueDate" label={t("tasks.form.due")} placeholder={t("tasks.form.duePlaceholder")} />
      </FieldRow>
      <FieldRow>
        <SelectField
          name="priority"
          label={t("tasks.form.priority")}
          options={PRIORITIES.map((value) => ({ value, label: t(`tasks.priorities.${value}`) }))}
        />
        <SelectField
          name="module"
          label={t("tasks.form.module")}
          options={EM_MODULES.map((value) => ({ value, label: t(`modules.${value}`) }))}
        />
      </FieldRow>
      <Field<Subject> name="subject" label={t("tasks.form.subject")}>
        {({ id, value, set }) => <SubjectPicker id={id} value={value ?? { type: "event" }} onChange={set} />}
      </Field>
    </FormDialog>
  );
}
