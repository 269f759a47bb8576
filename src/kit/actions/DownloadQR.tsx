/* oxlint-disable jsx-a11y/no-static-element-interactions -- the trigger is often a button of its own */
import { isValidElement, useRef, type KeyboardEvent, type ReactNode } from "react";
import { Button } from "./Button";
import { cn } from "../cn";
import { downloadQrCode, type QrLevel } from "./download-canvas";

interface DownloadQRProps {
  value: string;
  /** A function is asked at the moment of the press. */
  fileName?: string | (() => string);
  /** The trigger: a button, or a text or icon. */
  children?: ReactNode;
  canvasId?: string;
  className?: string;
  size?: number;
  includeMargin?: boolean;
  level?: QrLevel;
  triggerOnClick?: boolean;
  onDownloadSuccess?: () => void;
  onDownloadError?: () => void;
}

/** Saves a QR code as an image when its content is pressed. */
export function DownloadQR({
  fileName,
  children,
  className,
  triggerOnClick = true,
  onDownloadSuccess,
  onDownloadError,
  ...code
}: DownloadQRProps) {
  const isRunning = useRef(false);
  if (!triggerOnClick) return children;

  async function download() {
    if (isRunning.current) return;
    let name;
    try {
      name = fileName instanceof Function ? fileName() : fileName;
    } catch {
      return onDownloadError?.();
    }
    isRunning.current = true;
    await downloadQrCode({ ...code, fileName: name, onSuccess: onDownloadSuccess, onError: onDownloadError }).finally(
      () => (isRunning.current = false),
    );
  }

  function downloadByKey(event: KeyboardEvent) {
    if (event.key !== "Enter" && event.key !== " ") return;
    event.preventDefault();
    void download();
  }

  // A button inside is the control already; a second one around it would be a second stop for the keyboard.
  const holdsButton = isValidElement(children) && (children.type === Button || children.type === "button");
  return (
    <span
      {...(!holdsButton && { role: "button", tabIndex: 0 })}
      // The second click of a double click asks for nothing new.
      onClick={(event) => event.detail < 2 && void download()}
      onKeyDown={downloadByKey}
      className={cn("tw:inline-flex tw:items-center tw:gap-1.5 tw:rounded-tag", className)}
    >
      {children}
    </span>
  );
}
