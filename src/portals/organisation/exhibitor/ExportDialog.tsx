/*
 * Asks, before an exhibitor's leads are downloaded, whether contact details go along, which is
 * ticked from the start.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { CheckboxField } from "@/kit/form/fields";
import { useLeadLabels } from "@/site/useLeadLabels";

interface ExportDialogProps {
  isOpen: boolean;
  /** The exhibitor's. */
  name: string;
  /**
   * Gets the form's values as they are, so the checkbox's name has to stay the same as the key in
   * this type.
   */
  onExport: (choice: { withContact: boolean }) => Promise<unknown>;
  onClose: () => void;
}

export function ExportDialog({ name, onExport, onClose }: ExportDialogProps) {
  const { t } = useLeadLabels();
  return (
    <FormDialog
      size="sm"
      title={t("export.title", { name })}
      submitLabel={t("export.download")}
      draftName={false}
      initialValues={{ withContact: true }}
      onSubmit={onExport}
      onClose={onClose}
    >
      <CheckboxField name="withContact" label={t("export.withContact")} />
    </FormDialog>
  );
}
