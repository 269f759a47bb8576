/*
 * Draws a rounded chip whose label, suffix and remove button stand side by side. With a press
 * handler the label becomes a toggle button, and without one it is plain text. The remove button
 * stands beside the press button and not inside it, because a button may not hold another. The
 * chip keeps no state: the caller says through props whether it is selected, and takes it away
 * itself after a removal.
 */
import { X } from "lucide-react";
import type { CSSProperties, ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { cn } from "../cn";

interface ChipProps {
  /**
   * Names the chip in the remove button's label even when `children` replaces it on screen, so it
   * must make sense read alone.
   */
  text: string;
  /** Shown instead of the text. */
  children?: ReactNode;
  suffix?: ReactNode;
  isSelected?: boolean;
  size?: "default" | "sm";
  disabled?: boolean;
  onPress?: () => void;
  /**
   * Its button is left out, not just switched off, while the chip is disabled.
   */
  onRemove?: () => void;
  style?: CSSProperties;
}

/** One value among several, such as a tag or a chosen option; it may be pressed and removed. */
export function Chip({
  text,
  children = text,
  suffix,
  isSelected = false,
  size,
  disabled,
  onPress,
  onRemove,
  style,
}: ChipProps) {
  const { t } = useTranslation();
  return (
    <span
      style={style}
      className={cn(
        "tw:relative tw:inline-flex tw:max-w-full tw:items-center tw:gap-1 tw:rounded-full tw:border tw:px-2.5 tw:text-sm tw:transition-colors",
        size === "sm" ? "tw:h-6" : "tw:h-7",
        isSelected
          ? "tw:border-accent-line tw:bg-accent-soft tw:text-accent-strong"
          : "tw:border-line tw:bg-canvas tw:text-ink",
        onPress && !isSelected && "tw:hover:bg-sunken",
        disabled && "tw:text-ink-faint",
      )}
    >
      {onPress ? (
        <button
          type="button"
          aria-pressed={isSelected}
          disabled={disabled}
          onClick={onPress}
          className="tw:stretched tw:truncate"
        >
          {children}
        </button>
      ) : (
        <span className="tw:truncate">{children}</span>
      )}
      {suffix}
      {onRemove && !disabled && (
        <button
          type="button"
          aria-label={t("removeItem", { item: text })}
          onClick={(event) => {
            // Removing is not a press on the field or row around the chip.
            event.stopPropagation();
            onRemove();
          }}
          className="tw:relative tw:-mr-2 tw:grid tw:size-5 tw:shrink-0 tw:place-items-center tw:rounded-full tw:text-ink-soft tw:hover:bg-ink/10 tw:pointer-coarse:before:absolute tw:pointer-coarse:before:-inset-2"
        >
          <X aria-hidden size={12} />
        </button>
      )}
    </span>
  );
}
