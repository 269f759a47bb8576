/*
 * Puts the assignee field into a small form dialog. The current assignee fills the form under the
 * key `assignee`, the name the field binds to, and submitting passes that value to `onAssign`.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { AssigneeField } from "./AssigneeField";
import type { WorkItemAssignee } from "./work-assignees";

interface AssigneePickerModalProps {
  brandId: string;
  /**
   * Who has the work when the dialog opens, or null where nobody does.
   */
  assignee: WorkItemAssignee | null;
  /** Null for nobody. */
  onAssign: (person: WorkItemAssignee | null) => unknown;
  onClose: () => void;
}

/** Gives work to somebody of the brand's team. Its texts stand in the `socialWork` catalogue. */
export function AssigneePickerModal({ brandId, assignee, onAssign, onClose }: AssigneePickerModalProps) {
  const { t } = useTranslation("socialWork", { keyPrefix: "assignment" });
  return (
    <FormDialog
      size="sm"
      title={t("title")}
      submitLabel={t("save")}
      cancelLabel={t("cancel")}
      initialValues={{ assignee }}
      draftName={false}
      onSubmit={(values) => onAssign(values.assignee)}
      onClose={onClose}
    >
      <AssigneeField brandId={brandId} label={t("search")} />
    </FormDialog>
  );
}
