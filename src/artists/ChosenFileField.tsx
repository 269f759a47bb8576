/*
 * Keeps one file as a form value: the uploader's choice goes into the form through `set`, and a
 * refusal shows as the field's own error. A caller's `hint` replaces the usual one, but its
 * `check` would not, because of where `frame` is spread.
 */
import { FileUploader } from "@/kit/files/FileUploader";
import { Field, type FieldProps } from "@/kit/form/Field";
import { useFileRequestLabels } from "@/site/useEquipmentLabels";
import { fileRefusal, PAPERWORK_TYPES } from "./chosen-file";

/** A file that goes with the form. It is made public nowhere. */
export function ChosenFileField(frame: FieldProps<File | null>) {
  const { t } = useFileRequestLabels();
  return (
    <Field
      hint={t("target.fileHint")}
      {...frame}
      check={(file) => !!fileRefusal(file) && t("target.fileRefused", { name: file.name })}
    >
      {({ id, value, set }) => (
        <FileUploader
          id={id}
          accept={PAPERWORK_TYPES}
          title={value?.name}
          placeholderIcon="plus"
          placeholderIconSize={20}
          onFileSelect={set}
        />
      )}
    </Field>
  );
}
