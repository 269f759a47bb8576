import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FileUploader as FileArea, type FileUploaderProps } from "@/kit/files/FileUploader";
import { Field, splitField, type FieldProps } from "@/kit/form/Field";
import { useField, useForm } from "@/kit/form/useForm";
import { RichTextEditor, type RichTextEditorProps } from "@/kit/rich-text/RichTextEditor";
import { asset } from "../asset";
import { resolveMedia, uploadEditorImage } from "../uploads/editor-media";
import { useUpload } from "../uploads/useUpload";

type RichTextFieldProps = FieldProps<string> & Omit<RichTextEditorProps, keyof FieldProps<string> | "value">;

/** HTML, or "". Pictures go to the storage. It can't be saved while one is on its way. */
export function RichTextField(props: RichTextFieldProps) {
  const [frame, { uploadImage: store = uploadEditorImage, ...editor }] = splitField<string, RichTextFieldProps>(props);
  const { t } = useTranslation();
  const [uploads, setUploads] = useState(0);
  useField(frame.name, () => uploads > 0 && t("form.stillUploading"));
  function uploadImage(file: File): Promise<string> {
    setUploads((running) => running + 1);
    return store(file).finally(() => setUploads((running) => running - 1));
  }
  return (
    <Field {...frame}>
      {({ id, value, set, leave }) => (
        <RichTextEditor
          uploadImage={uploadImage}
          resolveMedia={resolveMedia}
          aria-label={typeof frame.label === "string" ? frame.label : undefined}
          {...editor}
          id={id}
          value={value}
          onChange={set}
          onBlur={leave}
        />
      )}
    </Field>
  );
}

type AreaProps = Pick<FileUploaderProps, "accept" | "filetype" | "title" | "subLabel" | "disabled" | "imgClassName">;
type UploadFieldProps = FieldProps<string> & AreaProps;

/** A file that goes to the storage at once; the form holds its address, or "". It can't be saved halfway. */
export function UploadField(props: UploadFieldProps) {
  const [frame, area] = splitField<string, UploadFieldProps>(props);
  const { t } = useTranslation();
  const form = useForm();
  const upload = useUpload((address) => {
    form.set(frame.name, address);
    frame.onChange?.(address);
  });
  useField(frame.name, () => upload.uploading && t("form.stillUploading"));
  return (
    <Field {...frame}>
      {({ id, value, set }) => (
        <FileArea
          {...area}
          id={id}
          value={asset(value)}
          upload={upload}
          onFileSelect={upload.start}
          onRemove={() => {
            upload.cancel();
            set("");
          }}
        />
      )}
    </Field>
  );
}
