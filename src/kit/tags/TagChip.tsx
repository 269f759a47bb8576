import { X } from "lucide-react";
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "../Button";

interface TagChipProps {
  tag: string;
  disabled?: boolean;
  onRemove: () => void;
  /** Shown instead of the tag's text. */
  children?: ReactNode;
  suffix?: ReactNode;
}

export function TagChip({ tag, disabled, onRemove, children, suffix }: TagChipProps) {
  const { t } = useTranslation();
  return (
    <li className="tw:inline-flex tw:h-7 tw:max-w-full tw:items-center tw:gap-1 tw:rounded-full tw:border tw:border-line tw:bg-canvas tw:pr-1 tw:pl-2.5 tw:text-sm tw:text-ink">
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
