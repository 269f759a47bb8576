import type { ComponentPropsWithRef, KeyboardEvent, MouseEvent } from "react";
import { useTranslation } from "react-i18next";
import { showToast } from "./toast";

type CopyEvent = MouseEvent<HTMLSpanElement> | KeyboardEvent<HTMLSpanElement>;

export interface ClipboardTextProps extends Omit<ComponentPropsWithRef<"span">, "onClick"> {
  text?: string;
  /** Awaited once the text is on the clipboard; without a text, all that a press does. */
  onCopySuccess?: (event: CopyEvent) => unknown;
}

/** Copies a text when its content is pressed; with the role "button" also by Enter and Space. */
export function ClipboardText({ text, onCopySuccess, onKeyDown, ...rest }: ClipboardTextProps) {
  const { t } = useTranslation();
  async function copy(event: CopyEvent) {
    try {
      if (text) await navigator.clipboard.writeText(text);
      await onCopySuccess?.(event);
    } catch (error) {
      console.error("Failed to copy:", error);
      const isRefused = error instanceof DOMException && error.name === "NotAllowedError";
      showToast(t(isRefused ? "clipboardPermissionError" : "clipboardCopyFailed"), "error");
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
