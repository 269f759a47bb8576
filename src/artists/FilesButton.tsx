import { useRef } from "react";
import { Button, type ButtonProps } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";

interface FilesButtonProps extends Omit<ButtonProps, "onClick"> {
  /** In the order in which they were chosen. */
  onFiles: (files: File[]) => void;
  multiple?: boolean;
  /** What the device's own dialog offers first. */
  accept?: string;
}

/** Chooses files from the device. */
export function FilesButton({ onFiles, multiple = true, accept, ...button }: FilesButtonProps) {
  const input = useRef<HTMLInputElement>(null);
  return (
    <>
      <Button startIcon={<Icon name="plus" />} {...button} onClick={() => input.current?.click()} />
      <input
        ref={input}
        hidden
        {...{ multiple, accept }}
        type="file"
        onChange={({ target }) => {
          onFiles([...(target.files ?? [])]);
          // The same file can be chosen again.
          target.value = "";
        }}
      />
    </>
  );
}
