import type { ReactNode } from "react";
import { FormControl } from "@/kit/form/FormControl";
import { RichTextEditor, type RichTextEditorProps } from "@/kit/rich-text/RichTextEditor";
import { resolveMedia, uploadEditorImage } from "./editor-media";

export interface RichTextAreaProps extends RichTextEditorProps {
  label?: ReactNode;
  required?: boolean;
  touched?: boolean;
}

/** The rich-text field with pictures that go to the storage and embedded players. */
export function RichTextArea({ label, required, error, touched = true, className, ...rest }: RichTextAreaProps) {
  return (
    <FormControl label={label} required={required} htmlFor={rest.id} error={touched && error} className={className}>
      <RichTextEditor
        uploadImage={uploadEditorImage}
        resolveMedia={resolveMedia}
        aria-label={typeof label === "string" ? label : undefined}
        {...rest}
      />
    </FormControl>
  );
}
