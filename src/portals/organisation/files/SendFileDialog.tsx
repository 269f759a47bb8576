/*
 * Collects one file and an expiry day in a form dialog and hands both to the caller's onSend,
 * which does the sending. The form starts with no file, so the required message on the file field
 * is what keeps an empty form from reaching the non-null assertion in the submit handler.
 */
import { ChosenFileField } from "@/artists/ChosenFileField";
import { FormDialog } from "@/kernel/form/FormDialog";
import { DateField } from "@/kit/form/fields";
import { useFileRequestLabels } from "@/site/useEquipmentLabels";

interface SendFileDialogProps {
  isOpen: boolean;
  /** What is asked for. */
  title: string;
  /**
   * An expiry day that is left untouched arrives as an empty string, not as null.
   */
  onSend: (sent: { file: File; expiresOn: string }) => Promise<unknown>;
  onClose: () => void;
}

export function SendFileDialog({ title, onSend, onClose }: SendFileDialogProps) {
  const { t } = useFileRequestLabels();
  return (
    <FormDialog
      title={title}
      submitLabel={t("page.send")}
      draftName={false}
      initialValues={{ file: null as File | null, expiresOn: "" }}
      onSubmit={({ file, expiresOn }) => onSend({ file: file!, expiresOn })}
      onClose={onClose}
    >
      <ChosenFileField name="file" label={t("target.file")} required={t("target.fileRequired")} />
      <DateField name="expiresOn" label={t("target.expiresOn")} hint={t("target.expiresHint")} />
    </FormDialog>
  );
}
