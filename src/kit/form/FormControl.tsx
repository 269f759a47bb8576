import { CircleAlert } from "lucide-react";
import {
  useContext,
  useId,
  useLayoutEffect,
  useMemo,
  useRef,
  type ComponentPropsWithoutRef,
  type ReactNode,
} from "react";
import { cn } from "../cn";
import { FormFieldContext } from "./form-field-context";
import { FormControlLabel } from "./FormControlLabel";
import { Hint } from "../popups/Hint";
import { RequiredMark } from "./RequiredMark";

export interface FormControlProps extends ComponentPropsWithoutRef<"div"> {
  label?: ReactNode;
  /** A quiet line between the label and the input. */
  subLabel?: ReactNode;
  htmlFor?: string;
  required?: boolean;
  hint?: ReactNode;
  /** Any truthy value marks the input invalid; a text is shown as well. */
  error?: ReactNode;
  /** Holds the error back while it is false. */
  touched?: boolean;
}

/** The frame of a form field: label, input, hint and error, tied together for assistive technology. */
export function FormControl({
  label,
  subLabel,
  htmlFor,
  required = false,
  hint,
  error: givenError,
  touched = true,
  className,
  children,
  ...rest
}: FormControlProps) {
  const error = touched && givenError;
  const id = useId();
  const outer = useContext(FormFieldContext);
  const message = typeof error === "string" ? error : "";
  const messageLine = useRef<HTMLParagraphElement>(null);
  // Read out while somebody types here. Those of a refused form would be read one after the other, without their fields.
  useLayoutEffect(() => {
    const line = messageLine.current;
    line?.setAttribute("aria-live", line.parentElement?.contains(document.activeElement) ? "polite" : "off");
  }, [message]);
  const describedBy =
    [outer.describedBy, hint && `${id}-hint`, message && `${id}-error`].filter(Boolean).join(" ") || undefined;
  // A frame without a label only adds messages to the field of the frame around it.
  const isInvalid = Boolean(error) || (!label && outer.error);
  const state = useMemo(
    () => ({ error: isInvalid, required: required || undefined, describedBy }),
    [isInvalid, required, describedBy],
  );

  return (
    <div className={cn("tw:flex tw:min-w-0 tw:flex-col tw:gap-1.5", className)} {...rest}>
      {typeof label === "string" && label ? (
        <FormControlLabel htmlFor={htmlFor} required={required}>
          {label}
        </FormControlLabel>
      ) : (
        label && (
          <span className="tw:flex tw:items-center tw:text-sm tw:font-medium tw:text-ink">
            {label}
            {required && <RequiredMark />}
          </span>
        )
      )}
      {subLabel && <Hint text={subLabel} className="tw:-mt-1" />}
      <FormFieldContext value={state}>{children}</FormFieldContext>
      {hint && <Hint id={`${id}-hint`} text={hint} />}
      {message && (
        <p
          ref={messageLine}
          id={`${id}-error`}
          className="tw:flex tw:scroll-my-3 tw:items-start tw:gap-1.5 tw:text-xs tw:text-danger tw:transition-[opacity,translate] tw:duration-200 tw:starting:-translate-y-1 tw:starting:opacity-0"
        >
          <CircleAlert aria-hidden size={14} className="tw:mt-px tw:shrink-0" />
          <span className="tw:min-w-0 tw:break-words">{message}</span>
        </p>
      )}
    </div>
  );
}
