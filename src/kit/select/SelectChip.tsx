/*
 * Draws one label with a remove button, which is left out while the chip is disabled. A label too
 * long for its room is cut off, while the button's spoken name is built from the full label.
 */
import { X } from "lucide-react";
import { useTranslation } from "react-i18next";

interface SelectChipProps {
  label: string;
  disabled: boolean;
  onRemove: () => void;
}

/** One chosen entry of a multiple select. */
export function SelectChip({ label, disabled, onRemove }: SelectChipProps) {
  const { t } = useTranslation();
  return (
    <span className="tw:inline-flex tw:h-6 tw:max-w-full tw:items-center tw:gap-1 tw:rounded-tag tw:bg-sunken tw:pr-1 tw:pl-2 tw:text-sm">
      <span className="tw:truncate">{label}</span>
      {!disabled && (
        <button
          type="button"
          aria-label={t("removeItem", { item: label })}
          onClick={(event) => {
            // Removing the chip is all this click should do: without this, React would also run
            // the click handlers of the elements around the chip.
            event.stopPropagation();
            onRemove();
          }}
          className="tw:relative tw:inline-flex tw:shrink-0 tw:rounded-tag tw:text-ink-faint tw:pointer-coarse:before:absolute tw:pointer-coarse:before:-inset-2 tw:hover:text-ink"
        >
          <X aria-hidden size={14} />
        </button>
      )}
    </span>
  );
}
