/* oxlint-disable jsx-a11y/no-noninteractive-element-interactions, jsx-a11y/role-has-required-aria-props --
   a combobox with a dialog that floats beside it and keeps the Tab key to itself */
import { X } from "lucide-react";
import { startTransition, Suspense, useContext, useEffect, useId, useLayoutEffect, useRef, useState } from "react";
import type { FocusEvent, KeyboardEvent, ReactNode, RefObject } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { isComposingKey } from "../browser/composing";
import { cn } from "../cn";
import { FloatingLayer } from "../popups/FloatingLayer";
import { keepTabInside } from "../dialogs/focus-trap";
import { RefusalContext } from "../form/form-field-context";
import { Input, type InputProps } from "../inputs/Input";
import { useEscape } from "../browser/useEscape";
import { useOutsidePress } from "../browser/useOutsidePress";

export interface PickerFieldProps {
  id?: string;
  name?: string;
  placeholder?: string;
  ariaLabel?: string;
  disabled?: boolean;
  error?: ReactNode;
  size?: InputProps["size"];
  isClearable?: boolean;
  className?: string;
  onBlur?: () => void;
  /** For a screen that shows the reason itself, and saves nothing meanwhile. The fields of forms do so by themselves. */
  onRefusal?: (reason: string | undefined) => void;
}

interface OwnProps {
  text: string;
  icon: ReactNode;
  popupLabel: string;
  inputMode?: InputProps["inputMode"];
  /** Receives what was typed on Enter and on leaving; without it nothing can be typed. Answers why it refuses. */
  onTyped?: (text: string) => string | undefined;
  onClear: () => void;
  /** The popup's content; the keyboard enters it at the element marked `data-picker-start`. */
  children: (close: () => void) => ReactNode;
}

/** A field that can be typed into, with a popup to pick from. Arrow Down leads into the popup, Escape back. */
export function PickerField({
  text,
  icon,
  popupLabel,
  onTyped,
  onClear,
  onBlur,
  onRefusal: ownOnRefusal,
  isClearable = false,
  ariaLabel,
  className,
  children,
  ...rest
}: PickerFieldProps & OwnProps) {
  const { t } = useTranslation();
  const popupId = useId();
  const fieldOnRefusal = useContext(RefusalContext);
  // Whoever is told shows the reason, and a refused text then stays in the field until it is mended.
  const onRefusal = ownOnRefusal ?? fieldOnRefusal;
  const [frame, setFrame] = useState<HTMLElement | null>(null);
  const [input, setInput] = useState<HTMLInputElement | null>(null);
  const popup = useRef<HTMLDivElement>(null);
  const [isOpen, setOpen] = useState(false);
  const [entries, setEntries] = useState(0);
  const [typed, setTyped] = useState<string>();
  const [refusal, setRefusal] = useState<{ reason?: string; typed: string; over: string }>();

  // In a transition the popup shows the moment its code is there; React would hold an empty fallback for a while.
  function open(entry: number): void {
    startTransition(() => {
      setOpen(true);
      setEntries(entry);
    });
  }
  function dismiss(): void {
    setOpen(false);
    setEntries(0);
  }
  function close(): void {
    input?.focus({ preventScroll: true });
    if (onRefusal) setRefusal(undefined);
    dismiss();
  }
  function applyTyped(): void {
    if (typed === undefined) return;
    setTyped(undefined);
    if (typed.trim()) setRefusal({ reason: onTyped?.(typed), typed, over: text });
    else onClear();
  }

  const refused = refusal?.over === text ? refusal.reason : undefined;
  // A tap on the submit button comes right behind the blur, before any plain effect.
  useLayoutEffect(() => {
    onRefusal?.(refused);
    return () => onRefusal?.(undefined);
  }, [onRefusal, refused]);

  useEscape(isOpen, close);
  useOutsidePress(
    isOpen,
    () => [frame, popup.current],
    () => {
      // What is typed in the popup applies on leaving its field, which has to happen before the popup goes.
      if (popup.current?.contains(document.activeElement)) close();
      else dismiss();
    },
  );

  function handleKey(event: KeyboardEvent): void {
    if (isComposingKey(event)) return;
    if (event.key === "Tab") return dismiss();
    const isEnter = event.key === "Enter";
    if (!isEnter && event.key !== "ArrowDown" && !(event.key === " " && !onTyped)) return;
    event.preventDefault();
    applyTyped();
    if (isEnter && (isOpen || typed !== undefined)) return dismiss();
    open(entries + 1);
  }

  function reportBlur({ target, relatedTarget }: FocusEvent): void {
    const staysInside = frame?.contains(relatedTarget) || popup.current?.contains(relatedTarget);
    if (staysInside || !frame?.contains(target)) return;
    // A popup that a bad line held back would come over the next fields.
    if (!isOpen) dismiss();
    onBlur?.();
  }

  return (
    <div
      ref={setFrame}
      role="presentation"
      data-field-name={rest.name}
      onBlur={reportBlur}
      onClick={(event) =>
        input?.matches(":not(:disabled)") &&
        frame?.contains(event.target instanceof Node ? event.target : null) &&
        open(entries)
      }
      className={cn("tw:min-w-0", className)}
    >
      <Input
        {...rest}
        ref={setInput}
        role="combobox"
        aria-label={ariaLabel}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        aria-controls={isOpen ? popupId : undefined}
        autoComplete="off"
        readOnly={!onTyped}
        value={typed ?? (refused && onRefusal ? refusal?.typed : text)}
        error={(!onRefusal && refused) || rest.error}
        onChange={(event) => {
          setTyped(event.target.value);
          setRefusal(undefined);
        }}
        onKeyDown={handleKey}
        onBlur={applyTyped}
        inputClassName="tw:tabular-nums"
        startIcon={icon}
        endIcon={
          isClearable &&
          text &&
          !rest.disabled && (
            <Button
              variant="transparent"
              size="fit-compact"
              className="tw:-mr-1"
              tabIndex={-1}
              aria-label={t("clear")}
              startIcon={<X size={16} />}
              onClick={(event) => {
                event.stopPropagation();
                onClear();
                close();
              }}
            />
          )
        }
      />
      {refused && !onRefusal && (
        <p role="alert" className="tw:mt-1.5 tw:text-sm tw:text-danger">
          {refused}
        </p>
      )}
      <Suspense>
        {isOpen && (
          <FloatingLayer
            show
            target={frame}
            placement="bottom-start"
            offsetValue={4}
            containerPadding={8}
            mayCoverTarget
          >
            <div
              ref={popup}
              id={popupId}
              role="dialog"
              aria-label={popupLabel}
              tabIndex={-1}
              onKeyDown={keepTabInside}
              onClick={(event) => event.stopPropagation()}
              className="tw:max-h-[calc(100dvh-16px)] tw:overflow-auto tw:rounded-card tw:bg-surface tw:text-base tw:text-ink tw:shadow-floating tw:outline-none"
            >
              {children(close)}
              {entries > 0 && <EnterPopup key={entries} popup={popup} />}
            </div>
          </FloatingLayer>
        )}
      </Suspense>
    </div>
  );
}

/** Moves the focus once the popup's content has loaded. */
function EnterPopup({ popup }: { popup: RefObject<HTMLElement | null> }) {
  useEffect(() => {
    popup.current?.querySelector<HTMLElement>("[data-picker-start]")?.focus({ preventScroll: true });
  }, [popup]);
  return null;
}
