/*
 * Builds an edge panel on a ModalLayer, which brings the focus handling, Escape, the press beside
 * the panel and the closing phase. Added here are the panel's place, its slide and up to three
 * stacked parts: header, scrolling body and footer. The slide needs no state: `starting:` gives
 * the place it comes in from, and `in-data-closing:` answers the mark that the layer sets on
 * itself while it leaves.
 */
import { useId, type ReactNode } from "react";
import { cn } from "../cn";
import { DialogHeader } from "./DialogHeader";
import { ModalLayer } from "./ModalLayer";

/**
 * The panel's `max-w-full` caps this width: in a window 390px wide the drawer is 390px, not 440px.
 */
const upright = "tw:inset-y-0 tw:w-[440px]";
/**
 * Grows with its content up to 85% of the window's height; from there the body scrolls.
 */
const flat = "tw:inset-x-0 tw:max-h-[85dvh]";
/**
 * Each side enters from and leaves to the same place, one full panel size beyond its edge.
 */
const sides = {
  right: `${upright} tw:right-0 tw:starting:translate-x-full tw:in-data-closing:translate-x-full`,
  left: `${upright} tw:left-0 tw:starting:-translate-x-full tw:in-data-closing:-translate-x-full`,
  top: `${flat} tw:top-0 tw:rounded-b-panel tw:starting:-translate-y-full tw:in-data-closing:-translate-y-full`,
  bottom: `${flat} tw:bottom-0 tw:rounded-t-panel tw:starting:translate-y-full tw:in-data-closing:translate-y-full`,
};

interface DrawerProps {
  open: boolean;
  onClose: () => void;
  /** Without it the drawer has no header. */
  title?: ReactNode;
  /**
   * Reaches the header only, as `headerActions` does, so without a title neither is shown.
   */
  closeLabel?: string;
  side?: keyof typeof sides;
  children?: ReactNode;
  footer?: ReactNode;
  headerActions?: ReactNode;
  headerClassName?: string;
  /** Of the scrolling body. */
  className?: string;
  /** For a body that may be long and hold no control, which the keyboard couldn't scroll otherwise. */
  isBodyTabStop?: boolean;
  footerClassName?: string;
  /** Sets the width, for one: "tw:w-[640px]". */
  panelClassName?: string;
  /**
   * Wins over the title as the dialog's name: where it is set, `aria-labelledby` is left out.
   */
  ariaLabel?: string;
  /**
   * Set on the whole layer, overlay included; left undefined, the layer's own class decides.
   */
  zIndex?: number | string;
  "data-walkthrough"?: string;
}

/** A panel that slides in over the page from one of the window's edges. */
export function Drawer({
  open,
  onClose,
  title,
  closeLabel,
  side = "right",
  children,
  footer,
  headerActions,
  headerClassName,
  className,
  isBodyTabStop,
  footerClassName,
  panelClassName,
  ariaLabel,
  zIndex,
  ...rest
}: DrawerProps) {
  // Ties the layer's `aria-labelledby` to the header's title, and stays unique where several
  // drawers share a page.
  const titleId = useId();
  return (
    <ModalLayer
      isOpen={open}
      onClose={onClose}
      aria-label={ariaLabel}
      aria-labelledby={!ariaLabel && title ? titleId : undefined}
      style={{ zIndex }}
      className="tw:overflow-clip"
    >
      <div
        className={cn(
          "tw:absolute tw:flex tw:max-w-full tw:flex-col tw:bg-surface tw:shadow-modal tw:transition-[translate] tw:duration-200 tw:ease-calm",
          sides[side],
          panelClassName,
        )}
        {...rest}
      >
        {title !== undefined && (
          <DialogHeader
            titleId={titleId}
            title={title}
            actions={headerActions}
            closeLabel={closeLabel}
            onClose={onClose}
            className={cn("tw:items-center tw:border-b tw:border-line tw:py-4", headerClassName)}
          />
        )}
        <div
          // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex -- what scrolls must be reached by the keyboard
          tabIndex={isBodyTabStop ? 0 : undefined}
          className={cn(
            "tw:min-h-0 tw:grow tw:overflow-y-auto tw:overscroll-contain tw:p-5 tw:-outline-offset-2 tw:*:shrink-0",
            className,
          )}
        >
          {children}
        </div>
        {footer && (
          <footer
            data-drawer-footer=""
            className={cn(
              "tw:flex tw:flex-wrap tw:items-center tw:justify-end tw:gap-2 tw:border-t tw:border-line tw:px-5 tw:py-3",
              footerClassName,
            )}
          >
            {footer}
          </footer>
        )}
      </div>
    </ModalLayer>
  );
}
