/*
 * Draws a text area in the frame that the other fields use, with its ARIA state worked out by
 * `useFieldAria`. With `autoResize` it grows between two heights: by CSS where the browser knows
 * `field-sizing`, and otherwise by a row count estimated from its value.
 */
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

/** About as many as a text takes on a phone, for browsers before 2025, in which a field doesn't grow by itself. */
function rowsFor(text: string): number {
  // Even an empty line takes one row, and a long one a row per 40 characters begun: lines of 9 and
  // 105 characters give 1 + 3 = 4.
  return text.split("\n").reduce((rows, line) => rows + Math.max(1, Math.ceil(line.length / 40)), 0);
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
  // Also true without `autoResize`: the browser isn't asked then, and `rows` is used as given.
  const growsByItself = !autoResize || CSS.supports("field-sizing", "content");
  return (
    <textarea
      {...rest}
      {...aria}
      rows={growsByItself ? rows : Math.max(rows, rowsFor(String(rest.value ?? "")))}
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
