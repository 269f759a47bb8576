/*
 * Lays out two groups of buttons in a wrapping row, built from plain action objects. Each object
 * passes through `group` to `ToolbarButton`, which turns it into a kit `Button` with its icon,
 * tooltip and loading state.
 */
import type { ReactNode } from "react";
import { Button, type ButtonProps } from "../actions/Button";
import { cn } from "../cn";
import { SlotIcon, type IconSlot } from "../icons/SlotIcon";

interface ToolbarAction extends Omit<ButtonProps, "children" | "startIcon" | "isLoading"> {
  label?: ReactNode;
  icon?: IconSlot;
  onClick: () => void;
  loading?: boolean;
  /**
   * Shown as the native title, and the accessible name of a button that has only an icon.
   */
  tooltip?: string;
}

const alignments = {
  "space-between": "tw:justify-between",
  left: "tw:justify-start",
  right: "tw:justify-end",
  center: "tw:justify-center",
};

interface CardToolbarProps {
  primaryActions?: readonly ToolbarAction[];
  secondaryActions?: readonly ToolbarAction[];
  align?: keyof typeof alignments;
  className?: string;
}

export function CardToolbar({
  primaryActions = [],
  secondaryActions = [],
  align = "space-between",
  className,
}: CardToolbarProps) {
  // An empty group renders nothing, so with `space-between` a lone group stands at the start. Keys
  // are positions: when actions are reordered, React keeps each button's state at its place.
  const group = (actions: readonly ToolbarAction[]) =>
    actions.length > 0 && (
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        {actions.map((action, index) => (
          <ToolbarButton key={index} {...action} />
        ))}
      </div>
    );
  return (
    <div className={cn("tw:flex tw:flex-wrap tw:items-center tw:gap-2", alignments[align], className)}>
      {group(primaryActions)}
      {group(secondaryActions)}
    </div>
  );
}

/**
 * Any variant but primary or secondary, or none at all, becomes tertiary.
 */
function ToolbarButton({ label, icon, loading, tooltip, variant, ...rest }: ToolbarAction) {
  return (
    <span title={tooltip} className="tw:inline-flex">
      <Button
        aria-label={label ? undefined : tooltip}
        {...rest}
        variant={variant === "primary" || variant === "secondary" ? variant : "tertiary"}
        isLoading={loading}
        startIcon={icon && <SlotIcon icon={icon} size={16} />}
      >
        {label}
      </Button>
    </span>
  );
}
