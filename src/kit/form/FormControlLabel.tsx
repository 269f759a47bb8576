/*
 * Draws a field's label, with the star in the same span as the text so that both flow as one
 * piece. The remaining props, htmlFor among them, go to the label element.
 */
import type { ComponentPropsWithoutRef } from "react";
import { cn } from "../cn";
import { globalLabelReset } from "../element-resets";
import { RequiredMark } from "./RequiredMark";

interface FormControlLabelProps extends ComponentPropsWithoutRef<"label"> {
  required?: boolean;
}

export function FormControlLabel({ required, className, children, ...rest }: FormControlLabelProps) {
  return (
    <label
      ref={globalLabelReset}
      className={cn("tw:min-w-0 tw:text-sm tw:font-medium tw:text-ink", className)}
      {...rest}
    >
      <span className="tw:min-w-0">
        {children}
        {required && <RequiredMark />}
      </span>
    </label>
  );
}
