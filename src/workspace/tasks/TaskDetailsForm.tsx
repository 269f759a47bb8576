/*
 * Edits the title, description, assignees and due date of a task and sends what has changed. The
 * same function turns both the given task and later copies of it into form values, so that they
 * can be compared field by field. Saving takes two separate writes in a fixed order: first the
 * task's own fields, then its assignees.
 */
import { useTranslation } from "react-i18next";
import { AskOnLeaving } from "@/kernel/form/CreateBar";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { withEdits } from "@/kernel/form/form-values";
import { FieldRow } from "@/kit/form/Field";
import { DateField, MultiSelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { useSetAssignees } from "../task-people";
import { tasks as taskList, type EmTask } from "../tasks";
import { useCollection } from "../useCollection";
import { useTeamLeavers } from "./useTeamLeavers";
import { useTeamOptions } from "./useTeamOptions";

/**
 * Gaps in the task become empty text or an empty list, so each field starts with a defined value.
 * The version has no field of its own but travels along, because saving reads it back.
 */
const valuesOf = ({ id, version, title, description, taskAssignees = [], dueDate }: EmTask) => ({
  id,
  version,
  title,
  description: description ?? "",
  assigneeIds: taskAssignees.map(({ customerId }) => customerId),
  dueDate: dueDate ?? "",
});

/** What a task is called, who does it and by when. */
export function TaskDetailsForm({ task }: { task: EmTask }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "tasks" });
  const { change, readCopy } = useCollection(taskList);
  const assign = useSetAssignees();
  const team = useTeamOptions();
  // Somebody who has left the team still has the task.
  const left = (task.taskAssignees ?? []).filter(({ customerId }) => !team.some(({ value }) => value === customerId));
  const { nameOf } = useTeamLeavers(left);
  // Those who have left are added to the options, as their ids are still among the form's values
  // and would otherwise match no option.
  const people = [...team, ...left.map((person) => ({ value: person.customerId, label: nameOf(person) }))];

  return (
    <Form
      aria-label={t("details.title")}
      initialValues={valuesOf(task)}
      valuesOf={(copy) => valuesOf(readCopy(copy))}
      onSubmit={async (values, { changes: { assigneeIds, ...fields }, saved }) => {
        // The change is based on the version that the form's saved values carry, which need not be
        // that of the task in the props.
        const seen = { ...task, version: saved.version };
        // A change of assignees alone skips this write. Otherwise the trimmed title goes along
        // even if just the due date was edited. Because it is awaited, a failure here ends the
        // saving before the assignees are touched.
        if (Object.keys(fields).length) await change(seen, { ...fields, title: values.title.trim() });
        // Whoever a colleague has given the task meanwhile keeps it.
        if (assigneeIds) await assign({ task, customerIds: withEdits(valuesOf(task), saved, values).assigneeIds });
      }}
    >
      {({ isDirty, values }) => (
        <>
          <SectionHeader level={3} title={t("details.title")} />
          <TextField name="title" label={t("form.name")} required={t("form.nameRequired")} />
          <TextAreaField name="description" label={t("form.description")} />
          <FieldRow>
            <MultiSelectField
              isSearchable
              name="assigneeIds"
              label={t("form.assignee")}
              placeholder={t("form.assigneePlaceholder")}
              options={people}
            />
            <DateField name="dueDate" label={t("form.due")} placeholder={t("form.duePlaceholder")} />
          </FieldRow>
          <SubmitButton variant="tertiary" disabled={!isDirty || !values.title.trim()}>
            {t("details.save")}
          </SubmitButton>
          <AskOnLeaving recordParams={["task"]} />
        </>
      )}
    </Form>
  );
}
