/*
 * Draws a card whose title is a button that folds the body open or shut. The open state lives here
 * and starts from the closed prop. It changes in three ways: a click on the title, a reveal
 * request through the surface's ref, and a change of the prop. The first two go through toggle and
 * tell the parent, while the third is applied during rendering and doesn't.
 */
import { useId, useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Badge } from "../badges/Badge";
import { Caret } from "../icons/Caret";
import { cn } from "../cn";
import { Fold } from "./Fold";
import { onReveal } from "../browser/reveal";
import { holdsUnsavedInput } from "../browser/useHeldTab";
import { SlotIcon, type IconSlot } from "../icons/SlotIcon";
import { ErrorBoundary } from "../status/ErrorBoundary";
import { SurfaceCard } from "./SurfaceCard";

export interface CollapsibleCardProps {
  title: ReactNode;
  icon?: IconSlot;
  /** Stands beside the title, such as whether the card's changes are saved. */
  status?: ReactNode;
  /** Starts shut; the card follows each change of it, but never folds over what somebody types. */
  closed?: boolean;
  required?: boolean;
  rightAction?: ReactNode;
  /**
   * Gets the new state after a click or a reveal. A change of closed isn't reported, as it came
   * from the parent.
   */
  onOpenChange?: (isOpen: boolean) => void;
  children?: ReactNode;
  className?: string;
  contentClassName?: string;
  id?: string;
  "data-walkthrough"?: string;
}

/** A card whose content folds open under its title. */
export function CollapsibleCard({
  title,
  icon,
  status,
  closed = false,
  required = false,
  rightAction,
  onOpenChange,
  children,
  className,
  contentClassName,
  ...rest
}: CollapsibleCardProps) {
  const { t } = useTranslation();
  // Links the title button's aria-controls to the fold, and stays unique when several cards are on
  // the page.
  const bodyId = useId();
  const [isOpen, setOpen] = useState(!closed);
  // Remembers the closed prop last acted on, so that a click isn't undone by the next render with
  // the same prop.
  const [wasClosed, setWasClosed] = useState(closed);
  // Setting state while rendering makes React render again before it shows anything. Storing the
  // new prop first makes the condition false on that second pass, which ends the loop.
  if (wasClosed !== closed) {
    setWasClosed(closed);
    // When closed turns false the card opens. When it turns true, an open card stays open only if
    // holdsUnsavedInput() returns true, and a card that is already shut stays shut.
    setOpen(!closed || (isOpen && holdsUnsavedInput()));
  }

  function toggle() {
    setOpen(!isOpen);
    onOpenChange?.(!isOpen);
  }

  // The reveal callback toggles only when the card is shut, so revealing an open card never folds
  // it.
  return (
    <SurfaceCard
      as="section"
      ref={onReveal(() => isOpen || toggle())}
      className={cn("tw:p-0 tw:md:p-0", className)}
      {...rest}
    >
      <div className="tw:relative tw:flex tw:items-center tw:gap-2.5 tw:p-4 tw:md:px-5">
        <SlotIcon icon={icon} className="tw:text-ink-faint" />
        {/* What stands beside a title goes below it before the title breaks. */}
        <div className="tw:flex tw:min-w-0 tw:grow tw:flex-wrap tw:items-center tw:gap-x-2.5 tw:gap-y-3">
          <div className="tw:flex tw:min-w-0 tw:grow tw:flex-wrap tw:items-center tw:gap-x-2 tw:gap-y-1">
            <h2 className="tw:min-w-0 tw:text-lg tw:font-semibold">
              <button
                type="button"
                aria-expanded={isOpen}
                aria-controls={bodyId}
                onClick={toggle}
                className="tw:stretched tw:max-w-full tw:text-left tw:wrap-anywhere"
              >
                {title}
              </button>
            </h2>
            {required && <Badge size="small" text={t("required")} />}
            {status && <span className="tw:text-xs tw:text-ink-soft">{status}</span>}
          </div>
          {rightAction && <div className="tw:relative tw:-my-1 tw:flex tw:items-center tw:gap-2">{rightAction}</div>}
        </div>
        <Caret isOpen={isOpen} className="tw:pointer-events-none" />
      </div>
      <Fold
        id={bodyId}
        isOpen={isOpen}
        className={cn("tw:px-4 tw:pt-1 tw:pb-4 tw:md:px-5 tw:md:pb-5", contentClassName)}
      >
        <ErrorBoundary>{children}</ErrorBoundary>
      </Fold>
    </SurfaceCard>
  );
}
