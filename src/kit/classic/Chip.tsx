import type { CSSProperties } from "react";
import { useTranslation } from "react-i18next";
import { cn } from "../cn";
import { Icon } from "../Icon";

export interface ChipProps {
  value: string;
  isSelected?: boolean;
  disableClear?: boolean;
  style?: CSSProperties;
  onSelectChip?: (value: string) => void;
  handleRemove?: (value: string) => void;
}

/** A value that can be chosen and removed. */
export function Chip({
  value,
  isSelected = false,
  disableClear = false,
  style,
  onSelectChip,
  handleRemove,
}: ChipProps) {
  const { t } = useTranslation();
  const text = cn("tw:min-w-0 tw:truncate tw:rounded-full tw:py-1 tw:pl-3", disableClear ? "tw:pr-3" : "tw:pr-1");
  return (
    <span
      style={style}
      className={cn(
        "tw:inline-flex tw:max-w-full tw:items-center tw:rounded-full tw:border tw:text-sm tw:transition-colors",
        isSelected ? "tw:border-accent tw:bg-accent-soft tw:text-accent-strong" : "tw:border-line tw:bg-hover",
      )}
    >
      {onSelectChip ? (
        <button type="button" aria-pressed={isSelected} onClick={() => onSelectChip(value)} className={text}>
          {value}
        </button>
      ) : (
        <span className={text}>{value}</span>
      )}
      {!disableClear && (
        <button
          type="button"
          aria-label={t("removeItem", { item: value })}
          onClick={() => handleRemove?.(value)}
          className="tw:mr-0.5 tw:grid tw:size-6 tw:shrink-0 tw:place-items-center tw:rounded-full tw:text-ink-soft tw:hover:bg-ink/10"
        >
          <Icon name="cross" size={12} />
        </button>
      )}
    </span>
  );
}
