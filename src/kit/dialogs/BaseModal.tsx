import { useEffect, useId, useRef, type ReactNode } from "react";
import { cn, cva } from "../cn";
import { DialogHeader } from "./DialogHeader";
import { ModalLayer } from "./ModalLayer";
import { modalAround, topModal } from "./modal-stack";

const panel = cva(
  "tw:flex tw:max-w-full tw:min-w-0 tw:flex-col tw:overflow-hidden tw:bg-surface tw:text-ink tw:shadow-modal tw:transition-[translate,scale] tw:duration-150 tw:ease-calm tw:starting:translate-y-2 tw:starting:scale-[0.985]",
  {
    variants: {
      size: {
        sm: "tw:w-[min(95vw,500px)]",
        md: "tw:w-[min(95vw,580px)]",
        lg: "tw:w-[min(95vw,700px)]",
        xl: "tw:w-[min(95vw,1200px)]",
        full: "tw:h-[calc(100dvh-var(--ks-mobile-topbar-height,0px))] tw:max-h-[calc(100dvh-var(--ks-mobile-topbar-height,0px))] tw:w-full",
      },
    },
  },
);

export interface BaseModalProps {
  isOpen: boolean;
  onClose: () => void;
  title?: ReactNode;
  children?: ReactNode;
  /** The footer's buttons. While one with `data-confirms` is busy, the dialog stays: closing it would call nothing off. */
  actions?: ReactNode;
  headerActions?: ReactNode;
  /** A dialog opened from this one. */
  additionalContent?: ReactNode;
  size?: "sm" | "md" | "lg" | "xl" | "full";
  destroyOnClose?: boolean;
  /** The accessible name, where the title isn't one. */
  contentLabel?: string;
  containerClassName?: string;
  /** Id of the scrolling body. */
  containerId?: string;
  /** A screen reader says the body as well as the title, since what is asked stands there. */
  isQuestion?: boolean;
  shouldCloseOnEsc?: boolean;
  shouldCloseOnOverlayClick?: boolean;
  "data-walkthrough"?: string;
}

/**
 * Where the next step takes the place of what had the focus, the dialog takes it, so that a screen reader says its title
 * and the step is read from its top.
 */
function useStepStart() {
  const body = useRef<HTMLDivElement>(null);
  const firstControl = useRef<Element>(null);
  useEffect(() => {
    const box = body.current;
    const modal = modalAround(box);
    // What a submit takes from its form, such as refunded tickets, is no next step: the dialog is about to close.
    if (modal?.querySelector("[type=submit][aria-busy]")) return;
    const first = box?.querySelector("input, button, textarea, a") ?? null;
    const isReplaced = first !== firstControl.current;
    firstControl.current = first;
    if (!box || !isReplaced) return;
    // A dialog whose submit has just ended closes first, and isn't read out once more.
    queueMicrotask(() => {
      if (document.activeElement !== document.body || modal !== topModal()) return;
      modal?.focus({ preventScroll: true });
      box.scrollTop = 0;
    });
  });
  return body;
}

export function BaseModal({
  isOpen,
  onClose,
  title,
  children,
  actions,
  headerActions,
  additionalContent,
  size = "md",
  destroyOnClose = false,
  contentLabel,
  containerClassName,
  containerId,
  isQuestion = false,
  shouldCloseOnEsc,
  shouldCloseOnOverlayClick,
  ...rest
}: BaseModalProps) {
  const titleId = useId();
  const ownBodyId = useId();
  const bodyId = containerId ?? ownBodyId;
  const isFull = size === "full";
  const footer = useRef<HTMLElement>(null);
  const body = useStepStart();
  const mustStay = () => !!footer.current?.querySelector("[data-confirms][aria-busy]");
  const close = () => !mustStay() && onClose();
  return (
    <>
      <ModalLayer
        isOpen={isOpen}
        onClose={close}
        keepMounted={!destroyOnClose}
        shouldCloseOnEsc={shouldCloseOnEsc}
        shouldCloseOnOverlayClick={shouldCloseOnOverlayClick}
        aria-label={contentLabel}
        aria-labelledby={contentLabel ? undefined : titleId}
        aria-describedby={isQuestion ? bodyId : undefined}
        className={cn(
          "tw:flex tw:flex-col tw:items-center",
          isFull ? "tw:justify-end" : "tw:justify-end tw:py-4 tw:md:justify-center tw:md:py-8",
        )}
      >
        <div className={cn(panel({ size }), !isFull && "tw:max-h-full tw:rounded-panel", containerClassName)} {...rest}>
          <DialogHeader
            titleId={titleId}
            title={title}
            actions={headerActions}
            onClose={close}
            className="tw:pt-4 tw:pb-3 tw:md:px-6 tw:md:pt-5"
          />
          <div
            ref={body}
            id={bodyId}
            className="tw:min-h-0 tw:flex-1 tw:overflow-y-auto tw:overscroll-contain tw:px-5 tw:pt-1 tw:pb-5 tw:wrap-break-word tw:md:px-6 tw:md:pb-6"
          >
            {children}
          </div>
          {actions && (
            <footer
              ref={footer}
              onClickCapture={(event) => {
                if (!mustStay()) return;
                event.preventDefault();
                event.stopPropagation();
              }}
              className="tw:flex tw:flex-wrap tw:items-center tw:justify-end tw:gap-2 tw:border-t tw:border-line tw:px-5 tw:py-3 tw:md:px-6 tw:has-[[data-confirms][aria-busy]]:[&_button:not([aria-busy])]:opacity-50"
            >
              {actions}
            </footer>
          )}
        </div>
      </ModalLayer>
      {additionalContent}
    </>
  );
}
