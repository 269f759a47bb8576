/*
 * Lays out a setting as a label with an optional icon and note, a switch, and a details panel
 * below. It keeps no state: `checked` and `expanded` come from the parent, which must answer
 * `onToggleChange` for the switch to move. One generated id ties the label to the switch and the
 * switch to its panel.
 */
import { useId, type ReactNode } from "react";
import { cn } from "../../cn";
import { Icon, type IconName } from "../../icons/Icon";
import { Toggle } from "../../inputs/Toggle";

interface ToggleListRowProps {
  iconName?: IconName;
  title: ReactNode;
  /** What the setting does to protection. */
  securityLabel?: ReactNode;
  /**
   * Colours the note only: "more" gives the positive colour, while "less" or nothing gives the
   * danger colour.
   */
  securityLevel?: "more" | "less";
  checked: boolean;
  /**
   * Independent of `checked`: turning the switch on does not open the panel unless the parent also
   * sets this.
   */
  expanded?: boolean;
  /**
   * Gets the state that the switch should take next, not the present one.
   */
  onToggleChange: (checked: boolean) => void;
  children?: ReactNode;
  disabled?: boolean;
  className?: string;
  "data-walkthrough"?: string;
}

/** One setting of a list, with its switch and, while expanded, its details. */
export function ToggleListRow({
  iconName,
  title,
  securityLabel,
  securityLevel,
  checked,
  expanded = false,
  onToggleChange,
  children,
  disabled = false,
  className,
  ...rest
}: ToggleListRowProps) {
  // Unique for each row, so several rows on a page don't share label targets or panel ids.
  const id = useId();
  // Also decides `aria-controls`, so the switch never names a panel that isn't drawn. Empty
  // children such as null, false or "" give no panel even when expanded.
  const hasPanel = expanded && Boolean(children);
  return (
    <div className={cn("tw:border-line tw:py-3 tw:not-last:border-b", className)} {...rest}>
      <div className="tw:flex tw:items-center tw:gap-3">
        {iconName && <Icon name={iconName} size={22} className="tw:text-ink-faint" />}
        <div className="tw:min-w-0 tw:grow">
          <label htmlFor={id} className={cn("tw:font-medium", !disabled && "tw:cursor-pointer")}>
            {title}
          </label>
          {securityLabel && (
            <p className={cn("tw:text-xs", securityLevel === "more" ? "tw:text-positive" : "tw:text-danger")}>
              {securityLabel}
            </p>
          )}
        </div>
        <Toggle
          id={id}
          checked={checked}
          disabled={disabled}
          aria-controls={hasPanel ? `${id}-panel` : undefined}
          onChange={(_, next) => onToggleChange(next)}
          className="tw:shrink-0"
        />
      </div>
      {hasPanel && (
        <div id={`${id}-panel`} className={cn("tw:mt-3", iconName && "tw:sm:pl-8.5")}>
          {children}
        </div>
      )}
    </div>
  );
}
