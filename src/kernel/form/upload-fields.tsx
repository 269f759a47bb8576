/*
 * Two form fields whose files are uploaded while the form is still being filled in. Each splits
 * its props into those of the surrounding `Field` and those of the control inside it, which reads
 * and writes the form's value through the function that `Field` calls. Both report a running
 * upload under the field's name to `useAwaitedUpload`, which holds up the form until it ends.
 */
import { useState } from "react";
import { FileUploader as FileArea, type FileUploaderProps } from "@/kit/files/FileUploader";
import { Field, splitField, type FieldProps } from "@/kit/form/Field";
import { useForm } from "@/kit/form/useForm";
import { RichTextEditor, type RichTextEditorProps } from "@/kit/rich-text/RichTextEditor";
import { asset } from "../asset";
import { resolveMedia, uploadEditorImage } from "../uploads/editor-media";
import { useUpload } from "../uploads/useUpload";
import { useAwaitedUpload } from "./useAwaitedUpload";

type RichTextFieldProps = FieldProps<string> & Omit<RichTextEditorProps, keyof FieldProps<string> | "value">;

/** HTML, or "". Pictures go to the storage. It can't be saved while one is on its way. */
export function RichTextField(props: RichTextFieldProps) {
  // The caller's `uploadImage` is taken out here as `store`: left in `editor`, it would replace
  // the counting one below, as that spread comes later.
  const [frame, { uploadImage: store = uploadEditorImage, ...editor }] = splitField<string, RichTextFieldProps>(props);
  // A count, not a flag: with two pictures under way, the first to finish leaves 1, and the form
  // still waits.
  const [uploads, setUploads] = useState(0);
  useAwaitedUpload(frame.name, uploads > 0);
  function uploadImage(file: File): Promise<string> {
    setUploads((running) => running + 1);
    // Also after a failure, or the form would wait forever; the editor still gets the rejection.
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
  const form = useForm();
  // The address comes outside the function that is given `set`, so it is stored by the field's
  // name.
  const upload = useUpload((address) => {
    form.set(frame.name, address);
    frame.onChange?.(address);
  });
  useAwaitedUpload(frame.name, upload.uploading);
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
            // First, as an upload that finished later would fill the emptied field again.
            upload.cancel();
            set("");
          }}
        />
      )}
    </Field>
  );
}
