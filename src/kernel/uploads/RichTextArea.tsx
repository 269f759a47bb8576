/*
 * Wraps the rich-text editor in a labelled form control and gives it the upload and media
 * functions. While a picture uploads, its file stands in the `PendingUploads` of the context, if
 * there is one.
 */
import { useContext, type ReactNode } from "react";
import { FormControl } from "@/kit/form/FormControl";
import { RichTextEditor, type RichTextEditorProps } from "@/kit/rich-text/RichTextEditor";
import { resolveMedia, uploadEditorImage } from "./editor-media";
import { PendingUploads } from "./useUpload";

export interface RichTextAreaProps extends RichTextEditorProps {
  label?: ReactNode;
  required?: boolean;
  touched?: boolean;
}

/** The rich-text field with pictures that go to the storage and embedded players. */
export function RichTextArea({ label, required, error, touched = true, className, ...rest }: RichTextAreaProps) {
  const pending = useContext(PendingUploads);
  async function uploadImage(file: File): Promise<string> {
    pending?.add(file);
    // The file leaves on failure too, or it would count as pending for good; the rejection still
    // reaches the editor.
    return uploadEditorImage(file).finally(() => pending?.delete(file));
  }
  // `rest` is spread last, so a caller's own `uploadImage`, `resolveMedia` or `aria-label` wins.
  return (
    <FormControl label={label} required={required} htmlFor={rest.id} error={touched && error} className={className}>
      <RichTextEditor
        uploadImage={uploadImage}
        resolveMedia={resolveMedia}
        aria-label={typeof label === "string" ? label : undefined}
        {...rest}
      />
    </FormControl>
  );
}
