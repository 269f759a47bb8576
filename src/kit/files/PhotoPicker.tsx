import { Camera } from "lucide-react";
import { useRef, type ReactNode } from "react";
import type { Accept } from "./accepts-file";
import { Button } from "../actions/Button";

interface PhotoPickerProps {
  label: ReactNode;
  accept?: Accept;
  /** The camera that a phone opens. */
  capture?: "user" | "environment";
  /** Several can be picked at once; each is told by itself. */
  multiple?: boolean;
  busy?: boolean;
  disabled?: boolean;
  onFileSelect: (file: File) => void;
  className?: string;
}

/** A button that takes or picks one photo. */
export function PhotoPicker({
  label,
  accept = "image/*",
  capture,
  multiple,
  busy,
  onFileSelect,
  ...rest
}: PhotoPickerProps) {
  const input = useRef<HTMLInputElement>(null);
  return (
    <>
      <Button
        {...rest}
        variant="tertiary"
        isLoading={busy}
        startIcon={<Camera size={16} />}
        onClick={() => input.current?.click()}
      >
        {label}
      </Button>
      <input
        ref={input}
        hidden
        type="file"
        accept={String(accept)}
        capture={capture}
        multiple={multiple}
        onChange={(event) => {
          for (const file of event.target.files ?? []) onFileSelect(file);
          event.target.value = "";
        }}
      />
    </>
  );
}
