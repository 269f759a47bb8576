import type { ComponentPropsWithRef, KeyboardEvent, MouseEvent } from "react";
import { toastCopyFailure, writeClipboard } from "./copy-text";

type CopyEvent = MouseEvent<HTMLSpanElement> | KeyboardEvent<HTMLSpanElement>;

interface ClipboardTextProps extends Omit<ComponentPropsWithRef<"span">, "onClick"> {
  text?: string;
  /** Awaited once the text is on the clipboard; without a text, all that a press does. */
  onCopySuccess?: (event: CopyEvent) => unknown;
}

/** Copies a text when its content is pressed; with the role "button" also by Enter and Space. */
export function ClipboardText({ text, onCopySuccess, onKeyDown, ...rest }: ClipboardTextProps) {
  async function copy(event: CopyEvent) {
    try {
      if (text) await writeClipboard(text);
      await onCopySuccess?.(event);
    } catch (error) {
      console.error("Failed to copy:", error);
      toastCopyFailure(error);
    }
  }
  return (
    // oxlint-disable-next-line jsx-a11y/no-static-element-interactions -- the content may hold a button of its own
    <span
      {...rest}
      onClick={copy}
      onKeyDown={(event) => {
        onKeyDown?.(event);
        if (rest.role !== "button" || (event.key !== "Enter" && event.key !== " ")) return;
        event.preventDefault();
        void copy(event);
      }}
    />
  );
}
