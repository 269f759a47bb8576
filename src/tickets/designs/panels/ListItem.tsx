/*
 * Draws one row of an ordered list, with buttons to move, copy and remove it and room below for
 * its editor. It keeps no state: the parent gives the position and the count, and handles what the
 * buttons report.
 */
import { ArrowDown, ArrowUp, Copy, Trash2, type LucideIcon } from "lucide-react";
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";

interface Props {
  /** What its buttons call it. */
  name: string;
  /**
   * Replaces the plain name, and also decides whether the row has a place for the copy button at
   * all.
   */
  head?: ReactNode;
  index: number;
  count: number;
  isSelected?: boolean;
  isFull?: boolean;
  /**
   * Changes only the button's tooltip; the accessible name still comes from `removeNamed` with the
   * row's name.
   */
  removeLabel?: string;
  onMove: (step: -1 | 1) => void;
  onCopy?: () => void;
  onRemove?: () => void;
  children?: ReactNode;
}

/** A block, a layer or a logo in its list, with the buttons that arrange it. */
export function ListItem({
  name,
  head,
  index,
  count,
  isSelected,
  isFull,
  removeLabel,
  onMove,
  onCopy,
  onRemove,
  children,
}: Props) {
  const { t } = useTranslation("ticketDesigner", { keyPrefix: "blocks" });
  // Without a handler it leaves a blank space instead of a button, so that the buttons of
  // neighbouring rows stay in line.
  const button = (action: string, Sign: LucideIcon, onClick?: () => void, disabled?: boolean, title = t(action)) =>
    onClick ? (
      <Button
        variant="ghost"
        size="icon-compact"
        title={title}
        aria-label={t(`${action}Named`, { block: name })}
        disabled={disabled}
        onClick={onClick}
      >
        <Sign size={16} aria-hidden />
      </Button>
    ) : (
      <span className="tw:w-7" />
    );
  // At index 0 "up" is disabled, and at `count - 1` "down" is, so a lone row has both disabled and
  // no step leads out of the list.
  return (
    <li
      aria-label={name}
      className={cn("tw:rounded-control tw:border", isSelected ? "tw:border-accent" : "tw:border-line")}
    >
      <div className="tw:flex tw:items-center tw:pr-1.5">
        {head ?? <span className="tw:min-w-0 tw:grow tw:truncate tw:p-3 tw:font-medium">{name}</span>}
        <div className="tw:flex tw:shrink-0">
          {button("moveUp", ArrowUp, () => onMove(-1), index === 0)}
          {button("moveDown", ArrowDown, () => onMove(1), index === count - 1)}
          {head && button("copy", Copy, onCopy, isFull)}
          {button("remove", Trash2, onRemove, false, removeLabel)}
        </div>
      </div>
      {children && <div className="tw:border-t tw:border-line tw:p-3">{children}</div>}
    </li>
  );
}
