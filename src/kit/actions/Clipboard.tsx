/*
 * Renders a pressable icon, label or custom content that copies a text and then confirms it for a
 * moment. ClipboardText does the copying and calls `confirm` once the write has succeeded, or
 * straight away when there is no text. `confirm` sets `isCopied` and starts the timer that clears
 * it; that one flag switches the tooltip, the default icon and the words for screen readers. When
 * the write fails, the flag stays as it was and ClipboardText shows a toast.
 */
import type { Placement } from "@floating-ui/react";
import { useEffect, useRef, useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { ClipboardText } from "./ClipboardText";
import { cn } from "../cn";
import { Icon, type IconName } from "../icons/Icon";
import { OverlayTrigger } from "../popups/OverlayTrigger";

const COPIED_MS = 1000;

export interface ClipboardProps {
  /** Without it only `onCopy` runs, for screens that copy by themselves. */
  text?: string;
  label?: ReactNode;
  /** Replaces the icon. A control of its own in here takes the focus, unless `ariaLabel` is given. */
  children?: ReactNode;
  tooltipText?: string;
  copiedTooltipText?: string;
  hideTooltip?: boolean;
  onCopy?: () => unknown;
  variant?: "default" | "glass-button";
  iconName?: IconName;
  iconSize?: number;
  placement?: Placement;
  container?: Element | null;
  ariaLabel?: string;
  className?: string;
}

/** A copy control that confirms in its tooltip. */
export function Clipboard({
  text,
  label,
  children,
  tooltipText,
  copiedTooltipText,
  hideTooltip,
  onCopy,
  variant = "default",
  iconName = "document-copy",
  iconSize = variant === "default" ? 18 : 16,
  placement = "right",
  container,
  ariaLabel,
  className,
}: ClipboardProps) {
  const { t } = useTranslation();
  const [isCopied, setCopied] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Without this, a timer still pending at unmount would go on to set state for a control that is
  // gone.
  useEffect(() => () => clearTimeout(timer.current), []);

  // ClipboardText awaits this inside its try block, so an `onCopy` that rejects skips the
  // confirmation and ends in the failure toast. A new press replaces the running timer: after
  // presses at 0 and 600 ms the tick stays until about 1600 ms, not 1000.
  async function confirm() {
    await onCopy?.();
    setCopied(true);
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setCopied(false), COPIED_MS);
  }

  const before = tooltipText ?? t("copy");
  const after = copiedTooltipText ?? t("copied");
  // Decides the role, the tab stop and the hidden output together. Clicks on custom children still
  // bubble to the wrapper and copy, even when this is false.
  const isButton = ariaLabel !== undefined || !children;
  return (
    <>
      <OverlayTrigger
        tooltip={isCopied ? after : before}
        placement={placement}
        offsetValue={6}
        container={container}
        hideTooltip={hideTooltip}
      >
        <ClipboardText
          text={text}
          onCopySuccess={confirm}
          {...(isButton && { role: "button", tabIndex: 0, "aria-label": ariaLabel ?? (label ? undefined : before) })}
          className={cn(
            "tw:inline-flex tw:max-w-full tw:cursor-pointer tw:items-center tw:gap-1.5 tw:rounded-tag tw:align-middle tw:text-ink-soft tw:transition-colors tw:hover:text-ink",
            variant === "glass-button" &&
              "tw:h-7 tw:min-w-24 tw:justify-center tw:rounded-full tw:border tw:border-line-strong tw:bg-surface tw:px-3 tw:text-xs tw:font-medium tw:hover:bg-hover",
            className,
          )}
        >
          {children ?? <Icon name={isCopied ? "check" : iconName} size={iconSize} />}
          {label && <span className="tw:truncate">{label}</span>}
        </ClipboardText>
      </OverlayTrigger>
      {isButton && <output className="tw:sr-only">{isCopied && after}</output>}
    </>
  );
}
