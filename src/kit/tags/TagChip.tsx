/*
 * Draws one tag as a list item with a button to remove it, so it belongs inside a list element. A
 * press only calls `onRemove`; the chip stays until the parent stops drawing it.
 */
import { X } from "lucide-react";
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "../Button";
import { cn } from "../cn";

interface TagChipProps {
  tag: string;
  disabled?: boolean;
  onRemove: () => void;
  /** Shown instead of the tag's text. */
  children?: ReactNode;
  /**
   * Stands outside the truncated text, so a long tag doesn't cut it off.
   */
  suffix?: ReactNode;
  className?: string;
}

/**
 * `tag` names the remove button even where `children` replace the visible text. `disabled` reaches
 * only that button.
 */
export function TagChip({ tag, disabled, onRemove, children, suffix, className }: TagChipProps) {
  const { t } = useTranslation();
  return (
    <li
      className={cn(
        "tw:inline-flex tw:h-7 tw:max-w-full tw:items-center tw:gap-1 tw:rounded-full tw:border tw:border-line tw:bg-canvas tw:pr-1 tw:pl-2.5 tw:text-sm tw:text-ink",
        className,
      )}
    >
      <span className="tw:truncate">{children ?? tag}</span>
      {suffix}
      <Button
        variant="ghost"
        size="fit-compact"
        disabled={disabled}
        aria-label={t("removeItem", { item: tag })}
        onClick={onRemove}
        startIcon={<X size={12} />}
        className="tw:size-5 tw:shrink-0 tw:rounded-full tw:p-[3px] tw:text-ink-soft"
      />
    </li>
  );
}
