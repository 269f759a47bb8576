import type { Placement } from "@floating-ui/react";
import {
  cloneElement,
  useId,
  useRef,
  useState,
  type ComponentPropsWithoutRef,
  type KeyboardEvent,
  type MouseEvent,
  type ReactElement,
  type ReactNode,
} from "react";
import { plainLetters } from "../values/slug";
import { cn } from "../cn";
import { FloatingLayer } from "../popups/FloatingLayer";
import { useEscape } from "../browser/useEscape";
import { useOutsidePress } from "../browser/useOutsidePress";

const ENTRIES = "[role^=menuitem], a[href], button:not(:disabled)";
const entriesOf = (menu: Element | null) => [...(menu?.querySelectorAll<HTMLElement>(ENTRIES) ?? [])];

/** The entry that a key leads to: the arrows go round, a letter finds the next entry that starts with it. */
function entryAfterKey(entries: HTMLElement[], key: string): HTMLElement | undefined {
  const at = entries.findIndex((entry) => entry === document.activeElement);
  if (key === "ArrowDown") return entries[(at + 1) % entries.length];
  if (key === "ArrowUp") return entries.at(Math.max(at, 0) - 1);
  if (key === "Home") return entries[0];
  if (key === "End") return entries.at(-1);
  if (!/^\S$/u.test(key)) return undefined;
  return [...entries.slice(at + 1), ...entries.slice(0, at + 1)].find((entry) =>
    plainLetters(entry.textContent.trim()).startsWith(plainLetters(key)),
  );
}

export type MenuTrigger = ReactElement<ComponentPropsWithoutRef<"button">>;

interface MenuProps {
  /** A button; the menu adds its handlers and its state for screen readers. */
  trigger: MenuTrigger;
  /** The menu's name, where it isn't the trigger's. */
  label?: string;
  placement?: Placement;
  onOpenChange?: (isOpen: boolean) => void;
  className?: string;
  /** `MenuEntry` elements. Choosing one closes the menu, unless it is a tick box. */
  children: ReactNode;
}

/** A button with its menu: what every menu of the kit is made of. */
export function Menu({ trigger, label, placement = "bottom-end", onOpenChange, className, children }: MenuProps) {
  const id = useId();
  const triggerId = trigger.props.id ?? `${id}-trigger`;
  const menu = useRef<HTMLDivElement>(null);
  const [opened, setOpened] = useState<{ by: HTMLElement; startsAt: number } | null>(null);

  function open(by: HTMLElement, startsAt = 0) {
    setOpened({ by, startsAt });
    onOpenChange?.(true);
  }
  function close() {
    if (menu.current?.contains(document.activeElement)) opened?.by.focus({ preventScroll: true });
    setOpened(null);
    onOpenChange?.(false);
  }
  useEscape(opened !== null, close);
  useOutsidePress(opened !== null, () => [opened?.by, menu.current], close);

  function onKeyDown(event: KeyboardEvent) {
    // Tab then goes on from the trigger.
    if (event.key === "Tab") return close();
    if (event.ctrlKey || event.metaKey || event.altKey) return;
    const next = entryAfterKey(entriesOf(menu.current), event.key);
    if (!next) return;
    event.preventDefault();
    event.stopPropagation();
    next.focus();
  }
  function onClick(event: MouseEvent) {
    // A choice is not a press on the row or card that holds the menu.
    event.stopPropagation();
    const entry = event.target instanceof Element ? event.target.closest(ENTRIES) : null;
    if (entry && !entry.matches("[aria-disabled=true], [role=menuitemcheckbox]")) close();
  }

  return (
    <>
      {/* oxlint-disable-next-line react/refs -- the handlers read the ref only when they run */}
      {cloneElement(trigger, {
        id: triggerId,
        "aria-haspopup": "menu",
        "aria-expanded": opened !== null,
        "aria-controls": opened ? id : undefined,
        onClick(event: MouseEvent<HTMLButtonElement>) {
          trigger.props.onClick?.(event);
          event.preventDefault();
          event.stopPropagation();
          if (opened) close();
          else open(event.currentTarget);
        },
        onKeyDown(event: KeyboardEvent<HTMLButtonElement>) {
          trigger.props.onKeyDown?.(event);
          if (opened || (event.key !== "ArrowDown" && event.key !== "ArrowUp")) return;
          event.preventDefault();
          open(event.currentTarget, event.key === "ArrowUp" ? -1 : 0);
        },
      })}
      {opened && (
        <FloatingLayer
          show
          target={opened.by}
          placement={placement}
          offsetValue={4}
          containerPadding={8}
          onEntered={() => (entriesOf(menu.current).at(opened.startsAt) ?? menu.current)?.focus()}
        >
          <div
            ref={menu}
            id={id}
            role="menu"
            tabIndex={-1}
            aria-label={label}
            aria-labelledby={label ? undefined : triggerId}
            onKeyDown={onKeyDown}
            onClick={onClick}
            className={cn(
              // At most half the window high, so that it always fits above or below its trigger.
              "tw:flex tw:max-h-[calc(50dvh-32px)] tw:max-w-80 tw:min-w-44 tw:flex-col tw:overflow-y-auto tw:overscroll-contain tw:rounded-card tw:bg-surface tw:p-1 tw:text-base tw:font-normal tw:text-ink tw:shadow-floating tw:outline-none",
              className,
            )}
          >
            {children}
          </div>
        </FloatingLayer>
      )}
    </>
  );
}

export interface MenuEntryProps extends ComponentPropsWithoutRef<"button"> {
  startIcon?: ReactNode;
  variant?: "default" | "danger";
}

/** One entry. The keyboard still reaches a disabled one, so that it can be found and explained. */
export function MenuEntry({ startIcon, variant, disabled, onClick, className, children, ...rest }: MenuEntryProps) {
  return (
    <button
      type="button"
      role="menuitem"
      tabIndex={-1}
      aria-disabled={disabled || undefined}
      onClick={disabled ? undefined : onClick}
      onMouseMove={(event) => event.currentTarget.focus({ preventScroll: true })}
      {...rest}
      className={cn(
        "tw:flex tw:min-h-8 tw:w-full tw:shrink-0 tw:items-center tw:gap-2.5 tw:rounded-control tw:px-2.5 tw:py-1.5 tw:text-left tw:focus:bg-hover tw:focus-visible:-outline-offset-2 tw:pointer-coarse:min-h-11",
        variant === "danger" && "tw:text-danger tw:focus:bg-danger-soft",
        className,
        disabled && "tw:cursor-not-allowed tw:text-ink-disabled tw:focus:bg-hover",
      )}
    >
      {startIcon && <span className="tw:inline-flex tw:shrink-0 tw:opacity-75">{startIcon}</span>}
      <span className="tw:min-w-0 tw:flex-1 tw:wrap-anywhere">{children}</span>
    </button>
  );
}
