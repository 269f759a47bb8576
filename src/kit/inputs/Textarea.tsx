import type { ComponentPropsWithRef, ReactNode } from "react";
import { cn } from "../cn";
import { fieldFrame, fieldText } from "./field-frame";
import { isInvalid, useFieldAria } from "../form/form-field-context";

export interface TextareaProps extends ComponentPropsWithRef<"textarea"> {
  error?: ReactNode;
  /** Grows with its text. */
  autoResize?: boolean;
  autoResizeMaxRows?: number;
}

const heightOf = (rows: number) => `calc(${rows}lh + 18px)`;

export function Textarea({
  error,
  autoResize = false,
  autoResizeMaxRows = 16,
  rows = 3,
  disabled = false,
  className,
  style,
  ...rest
}: TextareaProps) {
  const aria = useFieldAria({ ...rest, error });
  return (
    <textarea
      {...rest}
      {...aria}
      rows={rows}
      disabled={disabled}
      style={autoResize ? { minHeight: heightOf(rows), maxHeight: heightOf(autoResizeMaxRows), ...style } : style}
      className={cn(
        fieldFrame({ disabled, invalid: isInvalid(aria["aria-invalid"]) }),
        fieldText,
        "tw:block tw:flex-none tw:bg-surface tw:py-2 tw:outline-none",
        disabled && "tw:bg-sunken",
        autoResize ? "tw:field-sizing-content tw:resize-none" : "tw:resize-y",
        className,
      )}
    />
  );
}
