/* oxlint-disable jsx-a11y/no-static-element-interactions, jsx-a11y/click-events-have-key-events -- only holds a press back */
import type { ReactNode } from "react";
import { Clipboard } from "../actions/Clipboard";
import { iconNameOf } from "../icons/SlotIcon";
import { textOf } from "../table/cell-content";

interface CustomClipboardButtonProps {
  id?: string;
  /** A text, or an element whose text is copied. */
  clipboardText?: ReactNode;
  tooltipBeforeCopyText?: string;
  tooltipAfterCopyText?: string;
  icon?: string;
  label?: ReactNode;
}

/** A copy control for the inside of something pressable, such as a table's row. */
export function CustomClipboardButton({
  id,
  clipboardText,
  tooltipBeforeCopyText,
  tooltipAfterCopyText,
  icon = "",
  label,
}: CustomClipboardButtonProps) {
  return (
    <span id={id} onClick={(event) => event.stopPropagation()}>
      <Clipboard
        text={textOf(clipboardText)}
        tooltipText={tooltipBeforeCopyText}
        copiedTooltipText={tooltipAfterCopyText}
        iconName={iconNameOf(icon)}
        iconSize={16}
        label={label}
      />
    </span>
  );
}
