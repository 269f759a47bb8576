/*
 * A dialog for adding a department or changing its name, colour and description. The collection
 * supplies the form's values and its submit, and this wraps both to show built-in names in the
 * viewer's language. For an existing department the members are listed below the fields, and as
 * they are saved on their own, the record can change while the form is open.
 */
import { layOver } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { notifySuccess } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { ColorField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useCollection } from "@/workspace/useCollection";
import { departments as departmentList, type Department } from "../../departments";
import { useShowDayLabels } from "../useShowDayLabels";
import { DepartmentMembers } from "./DepartmentMembers";

interface DepartmentFormProps {
  /** None for a new one. */
  department?: Department;
  onDelete: () => void;
  onClose: () => void;
}

export function DepartmentForm({ department: opened, onDelete, onClose }: DepartmentFormProps) {
  const { t, departmentName } = useShowDayLabels();
  const departments = useCollection(departmentList);
  const form = departments.formOf(opened);
  const current = form.initialValues;
  // A built-in name is shown in the viewer's language. It is saved only once somebody has changed it.
  const shown = (department: Department) => ({ ...department, name: departmentName(department) });
  // The first values and those read from a copy both go through shown, so a translated name isn't
  // taken for something the user has typed.
  return (
    <FormDialog
      title={t(opened ? "departments.editTitle" : "departments.addTitle")}
      submitLabel={t(opened ? "actions.save" : "departments.add")}
      cancelLabel={t("actions.close")}
      initialValues={opened ? shown(current) : current}
      valuesOf={(copy) => shown(form.valuesOf(copy))}
      onSubmit={async (values, submission) => {
        // Its people may have changed since, which is no conflict.
        if (opened) layOver(shown(current), submission.saved, values);
        // The version is that of the current record, not of the one the form was opened with, so a
        // member added in the meantime doesn't get in the way. Since this sends the newer version,
        // layOver has to come first, with the same record.
        await form.onSubmit({ ...values, version: current.version }, submission);
        // Reached only if the submit went through, as a rejected one leaves the function at the
        // await.
        notifySuccess(t("toasts.departmentSaved"));
      }}
      onClose={onClose}
      actions={
        opened && (
          <Button variant="secondary" onClick={onDelete}>
            {t("actions.remove")}
          </Button>
        )
      }
    >
      <TextField name="name" label={t("departments.name")} required={t("departments.nameError")} isFirst={!opened} />
      <ColorField name="colour" label={t("departments.colour")} />
      <TextAreaField name="description" label={t("departments.description")} rows={2} />
      {opened && <DepartmentMembers department={current} />}
    </FormDialog>
  );
}
