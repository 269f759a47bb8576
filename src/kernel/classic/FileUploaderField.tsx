/*
 * Binds the file uploader to a form field: the field gives it id, value and error, and a new
 * address goes back into the form.
 */
import { shownError, unchanged, type FieldBinding } from "@/kit/classic/fields/field-binding";
import { FileUploader, type FileUploaderProps } from "../uploads/FileUploader";

export interface FileUploaderFieldProps extends FieldBinding<string | null | undefined>, FileUploaderProps {
  normalizer?: (address: string) => unknown;
}

export function FileUploaderField({ field, form, normalizer = unchanged, onChange, ...rest }: FileUploaderFieldProps) {
  return (
    <FileUploader
      id={field.name}
      value={field.value}
      error={shownError({ field, form })}
      {...rest}
      onChange={(address) => {
        form.setFieldValue(field.name, normalizer(address));
        // Validating again would judge the value from before the write above.
        form.setFieldTouched(field.name, true, false);
        // The caller receives the address as the uploader gave it, while the form holds what
        // `normalizer` made of it.
        onChange?.(address);
      }}
    />
  );
}
