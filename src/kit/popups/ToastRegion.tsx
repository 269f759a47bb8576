/*
 * Draws the shared list of toasts into the document's body, in one stack for each position, and
 * closes them when their time is up. The list comes from the toast store; `ToastRegion` splits it
 * by position, and each `Stack` measures itself against the topmost dialog or a save bar and moves
 * out of the way. `TimedToast` runs the clock and calls `closeToast`, which changes the store and
 * so draws the region again.
 */
import { useEffect, useLayoutEffect, useRef, useState, useSyncExternalStore } from "react";
import { createPortal } from "react-dom";
import { cn } from "../cn";
import { topModal, watchModals } from "../dialogs/modal-stack";
import { closeToast, shownToasts, watchToasts, type Toast, type ToastPosition } from "./toast";
import { ToastMessage } from "./ToastMessage";

// At the foot they leave room for a save bar, so that they stand in one place with or without it.
const PLACES: Record<ToastPosition, string> = {
  "top-left": "tw:top-0 tw:left-0",
  "top-center": "tw:top-0 tw:left-1/2 tw:-translate-x-1/2",
  "top-right": "tw:top-0 tw:right-0",
  "bottom-left": "tw:bottom-18 tw:left-0 tw:flex-col-reverse",
  "bottom-center": "tw:bottom-18 tw:left-1/2 tw:-translate-x-1/2 tw:flex-col-reverse",
  "bottom-right": "tw:right-0 tw:bottom-18 tw:flex-col-reverse",
};

/** Where toasts appear; one for the whole application. */
export function ToastRegion() {
  const toasts = useSyncExternalStore(watchToasts, shownToasts, shownToasts);
  // The default place is there even without toasts, so that its live region is in the page before
  // the first message arrives; screen readers may miss text that comes together with its region.
  // The set drops repeats: two toasts at "top-left" and one at "bottom-center" make two stacks.
  const positions = [...new Set<ToastPosition>(["bottom-center", ...toasts.map((toast) => toast.position)])];
  return createPortal(
    <div data-above-modals>
      {positions.map((position) => (
        <Stack key={position} position={position} toasts={toasts.filter((toast) => toast.position === position)} />
      ))}
    </div>,
    document.body,
  );
}

function Stack({ position, toasts }: { position: ToastPosition; toasts: Toast[] }) {
  const stack = useRef<HTMLDivElement>(null);
  const modal = useSyncExternalStore(watchModals, topModal, topModal);

  // Where they would cover a dialog or a save bar, they stand above it, or at least above the dialog's buttons.
  useLayoutEffect(() => {
    const element = stack.current;
    if (!element || toasts.length === 0) return undefined;
    const { style } = element;
    const place = () => {
      // Measuring has to start from the resting place. A stack that is already lifted would seem
      // to cover nothing and would drop back at the next call.
      style.bottom = "";
      const bar = [...(modal ?? document).querySelectorAll(modal ? "footer" : "[data-save-bar]")].at(-1);
      if (!bar) return;
      const own = element.getBoundingClientRect();
      const dialog = modal && bar.parentElement?.getBoundingClientRect();
      // The whole dialog is cleared if the stack fits above it, otherwise just its footer. A stack
      // 80 high clears a dialog whose top is at 120, but not one at 40. The footer's parent is
      // taken for the dialog's box.
      const kept = dialog && own.height <= dialog.top ? dialog : bar.getBoundingClientRect();
      const isCovering =
        own.left < kept.right && own.right > kept.left && own.top < kept.bottom && own.bottom > kept.top;
      // Counted from the window's lower edge: with a height of 800 and a top of 700, the stack
      // gets `bottom: 100px`, which overrides its class.
      if (isCovering) style.bottom = `${window.innerHeight - kept.top}px`;
    };
    place();
    // A save bar comes, grows and moves while a notice stays.
    const resizes = new ResizeObserver(place);
    resizes.observe(document.body);
    window.addEventListener("scroll", place, { passive: true });
    return () => {
      resizes.disconnect();
      window.removeEventListener("scroll", place);
      style.bottom = "";
    };
  }, [modal, toasts.length]);

  return (
    <div
      ref={stack}
      aria-live="polite"
      className={cn(
        "custom-toast-wrapper tw:pointer-events-none tw:fixed tw:z-(--z-toast) tw:flex tw:w-max tw:max-w-full tw:flex-col tw:items-center tw:gap-2 tw:p-4",
        PLACES[position],
      )}
    >
      {toasts.map((toast) => (
        <TimedToast key={toast.id} toast={toast} />
      ))}
    </div>
  );
}

/** Waits while the pointer or the focus is on it, so that nothing vanishes under the user's hand. */
function TimedToast({ toast }: { toast: Toast }) {
  const [isHeld, setHeld] = useState(false);
  // The progress line takes the same time as the timer. While held it jumps back to full, because
  // the timer, too, starts from the beginning afterwards.
  const { autoClose } = toast;
  // Holding clears the timer and letting go starts the full time, not what was left: a toast of
  // 5000 ms held after 3000 stays another 5000 once released. A repeated toast is a new object in
  // the store, so it restarts the timer as well.
  useEffect(() => {
    if (isHeld || toast.autoClose === false) return;
    const timer = setTimeout(() => closeToast(toast.id), toast.autoClose);
    return () => clearTimeout(timer);
  }, [isHeld, toast]);

  return (
    <div
      onMouseEnter={() => setHeld(true)}
      onMouseLeave={() => setHeld(false)}
      onFocus={() => setHeld(true)}
      onBlur={() => setHeld(false)}
      className="tw:pointer-events-auto tw:relative tw:w-full tw:max-w-[min(460px,100%)] tw:min-w-[min(300px,100%)] tw:transition-[opacity,translate] tw:duration-200 tw:ease-calm tw:starting:translate-y-2 tw:starting:opacity-0"
    >
      <ToastMessage toast={toast} />
      {!toast.hideProgressBar && autoClose !== false && (
        <span
          style={{ transitionDuration: isHeld ? "0s" : `${autoClose}ms` }}
          className={cn(
            "tw:absolute tw:inset-x-3 tw:bottom-0 tw:h-0.5 tw:origin-left tw:rounded-full tw:bg-accent tw:transition-transform tw:ease-linear tw:starting:scale-x-100",
            isHeld ? "tw:scale-x-100" : "tw:scale-x-0",
          )}
        />
      )}
    </div>
  );
}
