/*
 * Draws a card with a switch in its title line and a part below that unfolds while the switch is
 * on. The caller holds the state: a press goes through the inner `Toggle` to `onChange`, and the
 * `checked` that comes back moves the switch and the `Fold` together.
 */
import { useId, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Badge } from "../badges/Badge";
import { cn } from "../cn";
import { Fold } from "../layout/Fold";
import type { IconName } from "../icons/Icon";
import { SlotIcon, type IconSlot } from "../icons/SlotIcon";
import { SurfaceCard } from "../layout/SurfaceCard";
import { Toggle } from "./Toggle";

interface ToggleCardProps {
  title: ReactNode;
  checked: boolean;
  /**
   * Gets the new state alone; the event that `Toggle` passes first is dropped.
   */
  onChange: (checked: boolean) => void;
  /** Shown while the card is on. */
  children?: ReactNode;
  icon?: IconSlot;
  /**
   * Wins over `icon` where both are given.
   */
  iconName?: IconName;
  /**
   * Lies in the folding part, above the settings, and so folds away with them.
   */
  subText?: ReactNode;
  /**
   * Stops the switch and greys the title; the settings and the footer are drawn as before.
   */
  disabled?: boolean;
  /**
   * Only puts a badge next to the title; the switch can still be turned off.
   */
  required?: boolean;
  /** Shown whether the card is on or off. */
  footer?: ReactNode;
  className?: string;
  /** Of the switch. */
  id?: string;
  "data-walkthrough"?: string;
}

/** A feature that is switched on and off, with its settings under it. The whole title line works the switch. */
export function ToggleCard({
  title,
  checked,
  onChange,
  children,
  icon,
  iconName,
  subText,
  disabled = false,
  required = false,
  footer,
  className,
  id,
  ...rest
}: ToggleCardProps) {
  const { t } = useTranslation();
  // The title's label finds the switch by its id, so there has to be one even if the caller gives
  // none. It differs from card to card, or a title could work the switch of another card.
  const ownId = useId();
  const switchId = id ?? ownId;
  return (
    <SurfaceCard as="section" className={cn("tw:p-0 tw:md:p-0", className)} {...rest}>
      <div className="tw:relative tw:flex tw:items-center tw:gap-2.5 tw:p-4 tw:md:px-5">
        <Toggle
          id={switchId}
          checked={checked}
          disabled={disabled}
          onChange={(_, next) => onChange(next)}
          className="tw:z-1 tw:shrink-0"
        />
        <SlotIcon icon={iconName ?? icon} className="tw:text-ink-faint" />
        <div className="tw:flex tw:min-w-0 tw:grow tw:flex-wrap tw:items-center tw:gap-x-2 tw:gap-y-1">
          <h2 className={cn("tw:min-w-0 tw:text-lg tw:font-semibold", disabled && "tw:text-ink-faint")}>
            <label htmlFor={switchId} className={cn("tw:stretched tw:wrap-anywhere", !disabled && "tw:cursor-pointer")}>
              {title}
            </label>
          </h2>
          {required && <Badge size="small" text={t("required")} />}
        </div>
      </div>
      {(subText || children) && (
        <Fold isOpen={checked} className="tw:px-4 tw:pb-4 tw:md:px-5 tw:md:pb-5">
          {subText && <div className="tw:text-sm tw:text-ink-soft tw:not-last:mb-4">{subText}</div>}
          {children && <div>{children}</div>}
        </Fold>
      )}
      {footer != null && footer !== false && (
        <div className="tw:border-t tw:border-line tw:px-4 tw:py-3 tw:text-sm tw:md:px-5">{footer}</div>
      )}
    </SurfaceCard>
  );
}
