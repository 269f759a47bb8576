/*
 * Draws a framed input with optional icons and step buttons, and passes remaining props on to the
 * native element. An inner ref serves the code here and is shared with the caller's ref. Stepping
 * takes one of two paths: with `onStep` the caller works out the new value, otherwise the browser
 * steps the element and an event carries the result to `onChange`.
 */
import { ChevronDown } from "lucide-react";
import {
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  type ComponentPropsWithRef,
  type MouseEvent,
  type ReactNode,
} from "react";
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { cn } from "../cn";
import { globalInputReset } from "../element-resets";
import { fieldFrame, fieldText } from "./field-frame";
import { isInvalid, useFieldAria } from "../form/form-field-context";

/**
 * The native `size`, a number of characters, makes way for the named sizes of the frame.
 */
export interface InputProps extends Omit<ComponentPropsWithRef<"input">, "size"> {
  size?: "default" | "sm";
  /** A ghost has no frame of its own: it sits inside a composite field. */
  variant?: "default" | "ghost";
  /**
   * Marks the field as invalid through its aria attributes, from which the frame takes its look;
   * the message itself is not drawn here.
   */
  error?: ReactNode;
  startIcon?: ReactNode;
  endIcon?: ReactNode;
  /**
   * Styles the input element, whereas `className` goes to the frame around it.
   */
  inputClassName?: string;
  /** Gives buttons, and the arrow keys, that step the figure up or down. */
  onStep?: (direction: 1 | -1) => void;
  /** Step buttons of a number input. */
  showControls?: boolean;
}

export function Input({
  size,
  variant,
  error,
  startIcon,
  endIcon,
  className,
  inputClassName,
  onStep,
  showControls = !!onStep,
  disabled = false,
  autoComplete,
  onChange,
  onKeyDown,
  onWheel,
  ref,
  ...rest
}: InputProps) {
  const { t } = useTranslation();
  const input = useRef<HTMLInputElement>(null);
  // The caller's ref gets the input element itself, not the frame, while `input` stays usable
  // here.
  useImperativeHandle(ref, () => input.current!, []);
  useLayoutEffect(() => globalInputReset(input.current), []);
  // These are spread after `rest` on the input, so they win over attributes of the same name
  // there.
  const aria = useFieldAria({ ...rest, error });

  // A press on the frame or an icon puts the cursor into the input. Presses on the input or on
  // another control, such as a step button, are left to that control.
  const focusInput = (event: MouseEvent) => {
    if (event.target === input.current || disabled) return;
    const ownControl = event.target instanceof Element && event.target.closest("button, a, input, [tabindex]");
    if (ownControl) return;
    // Without this the browser's own handling of the press would take the focus away again.
    event.preventDefault();
    input.current?.focus();
  };

  const step = (direction: "stepUp" | "stepDown") => (event: MouseEvent) => {
    event.preventDefault();
    event.stopPropagation();
    const element = input.current;
    if (disabled || !element) return;
    if (onStep) {
      onStep(direction === "stepUp" ? 1 : -1);
      // With `onStep` the element is not changed here: the new value has to come back through the
      // props.
      return element.focus();
    }
    try {
      // The browser applies the input's own `min`, `max` and `step`, and throws for types such as
      // text.
      element[direction]();
    } catch {
      return; // This type of input cannot step.
    }
    // Stepping by script fires no event, so without this one React would not call `onChange` and a
    // controlled input would lose the step.
    element.dispatchEvent(new Event("input", { bubbles: true }));
    element.focus();
  };

  return (
    <div
      role="presentation"
      onMouseDown={focusInput}
      className={cn(
        fieldFrame({ size, variant, disabled, invalid: isInvalid(aria["aria-invalid"]) }),
        "tw:cursor-text",
        disabled && "tw:cursor-not-allowed",
        className,
      )}
    >
      {startIcon && <span className="tw:inline-flex tw:shrink-0 tw:text-ink-faint">{startIcon}</span>}
      <input
        {...rest}
        {...aria}
        ref={input}
        disabled={disabled}
        // Into any other secret, browsers fill the password of this dashboard, also where "off" forbids it.
        autoComplete={rest.type === "password" && autoComplete !== "current-password" ? "new-password" : autoComplete}
        onChange={(event) => event && onChange?.(event)}
        onKeyDown={(event) => {
          // The caller's handler runs first and can keep the arrows for itself by preventing the
          // default.
          onKeyDown?.(event);
          if (!onStep || event.defaultPrevented || !/^Arrow(Up|Down)$/.test(event.key)) return;
          // Otherwise a number input would also step by itself, on top of `onStep`.
          event.preventDefault();
          onStep(event.key === "ArrowUp" ? 1 : -1);
        }}
        onWheel={(event) => {
          // Otherwise scrolling the page would change the number.
          if (rest.type === "number" && document.activeElement === event.currentTarget) event.currentTarget.blur();
          onWheel?.(event);
        }}
        className={cn(
          fieldText,
          "tw:h-full tw:truncate",
          showControls && "tw:[appearance:textfield] tw:[&::-webkit-inner-spin-button]:appearance-none",
          inputClassName,
        )}
      />
      {showControls && (
        <span className="tw:-mr-1.5 tw:inline-flex tw:shrink-0 tw:gap-0.5">
          {(["stepDown", "stepUp"] as const).map((direction) => (
            <Button
              key={direction}
              variant="transparent"
              size="fit-compact"
              tabIndex={-1}
              disabled={disabled}
              aria-label={t(direction === "stepUp" ? "increase" : "decrease")}
              onMouseDown={(event: MouseEvent) => event.preventDefault()}
              onClick={step(direction)}
            >
              <ChevronDown size={16} className={cn(direction === "stepUp" && "tw:rotate-180")} />
            </Button>
          ))}
        </span>
      )}
      {endIcon && <span className="tw:inline-flex tw:shrink-0 tw:text-ink-faint">{endIcon}</span>}
    </div>
  );
}
