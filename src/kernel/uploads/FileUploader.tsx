import { useId } from "react";
import { FileUploader as FileArea, type FileUploaderProps as FileAreaProps } from "@/kit/files/FileUploader";
import { FormControl } from "@/kit/form/FormControl";
import { asset } from "../asset";
import { useUpload } from "./useUpload";

export interface FileUploaderProps extends Omit<FileAreaProps, "upload" | "onRemove"> {
  required?: boolean;
  /** Receives the stored file's address, and "" when the user removes it. */
  onChange?: (address: string) => void;
  onUploadSuccess?: (address: string, file: File) => void;
  onUploadFailed?: (failure: unknown) => void;
}

/** A labelled file field that stores what it is given; with `onFileSelect` the screen takes the file instead. */
export function FileUploader({
  label,
  required,
  className,
  onChange,
  onUploadSuccess,
  onUploadFailed,
  onFileSelect,
  id: givenId,
  ...rest
}: FileUploaderProps) {
  const ownId = useId();
  const id = givenId ?? (label ? ownId : undefined);
  const upload = useUpload((address, file) => {
    onChange?.(address);
    onUploadSuccess?.(address, file);
  }, onUploadFailed);

  function remove(): void {
    upload.cancel();
    onChange?.("");
  }

  return (
    <FormControl label={label} required={required} htmlFor={id} className={className}>
      <FileArea
        {...rest}
        id={id}
        value={asset(rest.value)}
        upload={upload}
        onFileSelect={onFileSelect ?? upload.start}
        onRemove={onChange && remove}
      />
    </FormControl>
  );
}
