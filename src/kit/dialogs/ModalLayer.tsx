/* oxlint-disable jsx-a11y/click-events-have-key-events, jsx-a11y/no-noninteractive-element-interactions --
   the browser's own dialog would cover toasts and what payment and map providers add to the page; Escape closes too */
import {
  Activity,
  createContext,
  memo,
  useContext,
  useEffect,
  useInsertionEffect,
  useLayoutEffect,
  useRef,
  useState,
  type ComponentPropsWithoutRef,
  type ReactNode,
} from "react";
import { createPortal } from "react-dom";
import { cn } from "../cn";
import { keepTabInside } from "./focus-trap";
import { keepPlace, rememberPlace } from "./kept-place";
import { enterModal, topModal } from "./modal-stack";
import { lockPageScroll } from "./scroll-lock";
import { useEscape } from "../browser/useEscape";
import { RowNameId } from "../actions/row-name";
import { OnCardContext } from "../layout/on-card";

const CLOSING_MS = 150;
const TYPED_IN_PANEL = "[data-docked-panel=docked] :is(input, textarea):not(:placeholder-shown)";

type Phase = "never" | "opening" | "open" | "closing" | "closed";

/** A child's effects run before its parent's, so a modal that opens together with the one around it waits its turn. */
const IsOuterOpening = createContext(false);

interface ModalLayerProps extends ComponentPropsWithoutRef<"div"> {
  isOpen: boolean;
  onClose?: () => void;
  /** Keeps what is inside, with its state, while the modal is closed. */
  keepMounted?: boolean;
  shouldCloseOnEsc?: boolean;
  shouldCloseOnOverlayClick?: boolean;
}

/**
 * The ground of everything modal: a dimmed layer over the page that holds the focus, gives it back, closes on Escape
 * and on a press beside its content, and keeps the page still. The content is placed with `className` and fades in by
 * itself; `data-closing` on the layer tells it to leave. The element marked `data-autofocus` has the focus first.
 * Docked panels stay usable beside it, and who is typing in one goes on there.
 */
export function ModalLayer({
  isOpen: isWanted,
  onClose,
  keepMounted = false,
  shouldCloseOnEsc = true,
  shouldCloseOnOverlayClick = true,
  className,
  children,
  ...rest
}: ModalLayerProps) {
  const layer = useRef<HTMLDivElement>(null);
  const opener = useRef<Element>(null);
  const isPressOnOverlay = useRef(false);
  const isOpen = !useContext(IsOuterOpening) && isWanted;
  const [phase, setPhase] = useState<Phase>(isOpen ? "opening" : "never");
  if (isOpen !== (phase === "opening" || phase === "open")) setPhase(isOpen ? "opening" : "closing");

  useEffect(() => {
    if (phase !== "closing") return;
    const timer = setTimeout(() => setPhase("closed"), CLOSING_MS);
    return () => clearTimeout(timer);
  }, [phase]);

  // Runs before an `autoFocus` inside moves the focus.
  useInsertionEffect(() => {
    if (isOpen) opener.current = document.activeElement;
  }, [isOpen]);

  useLayoutEffect(() => {
    const element = layer.current;
    if (!isOpen || !element) return;
    // It measures the page, which is quick only before all of it becomes inert.
    const unlock = lockPageScroll();
    rememberPlace(opener.current);
    const leave = enterModal(element);
    setPhase("open");
    if (!element.contains(document.activeElement) && !document.activeElement?.matches(TYPED_IN_PANEL)) {
      const first = element.querySelector<HTMLElement>("[data-autofocus]:not(:disabled)") ?? element;
      first.focus({ preventScroll: true });
    }
    return () => {
      const hadFocus = document.activeElement === document.body || element.contains(document.activeElement);
      unlock();
      leave();
      // A row that holds its own dialog goes with it, but is still there now.
      queueMicrotask(keepPlace);
      // What opened it may have gone, like "Refund" on an order that is refunded.
      const back = opener.current?.isConnected ? opener.current : topModal();
      if (hadFocus && back instanceof HTMLElement) back.focus({ preventScroll: true });
    };
  }, [isOpen]);

  useEscape(isOpen, () => shouldCloseOnEsc && onClose?.());

  if (phase === "never" || (phase === "closed" && !keepMounted)) return null;

  return createPortal(
    <Activity mode={phase === "closed" ? "hidden" : "visible"}>
      <div
        role="dialog"
        aria-modal
        {...rest}
        ref={layer}
        tabIndex={-1}
        inert={!isOpen}
        data-closing={isOpen ? undefined : ""}
        // What happens in here is not a press on the row, or a submit of the form, that opened it.
        onSubmit={(event) => event.stopPropagation()}
        onKeyDown={(event) => {
          rest.onKeyDown?.(event);
          if (!document.querySelector("[data-docked-panel=docked]")) keepTabInside(event);
        }}
        onMouseDown={(event) => {
          // The second press of a double click was meant for the button that opened it.
          isPressOnOverlay.current = event.target === event.currentTarget && event.detail < 2;
        }}
        onClick={(event) => {
          event.stopPropagation();
          const isOnOverlay = isPressOnOverlay.current && event.target === event.currentTarget;
          if (isOnOverlay && shouldCloseOnOverlayClick) onClose?.();
        }}
        className={cn(
          "tw:fixed tw:inset-0 tw:right-[var(--docked-width,0px)] tw:z-[calc(var(--z-modal)+var(--modal-depth,0))] tw:bg-overlay tw:outline-none tw:transition-opacity tw:duration-150 tw:data-closing:opacity-0 tw:starting:opacity-0",
          className,
        )}
      >
        <IsOuterOpening value={phase === "opening"}>
          <OnCardContext value={true}>
            <RowNameId value={undefined}>
              <Still isStill={!isOpen}>{children}</Still>
            </RowNameId>
          </OnCardContext>
        </IsOuterOpening>
      </div>
    </Activity>,
    document.body,
  );
}

/** A closing dialog keeps its last content: callers often empty it in the moment they close it. */
const Still = memo(
  ({ children }: { isStill: boolean; children?: ReactNode }) => children,
  (_, next) => next.isStill,
);
Still.displayName = "Still";
