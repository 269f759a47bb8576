import type { ComponentPropsWithoutRef } from "react";
import { cn } from "../cn";
import { globalLabelReset } from "../element-resets";
import { RequiredMark } from "./RequiredMark";

interface FormControlLabelProps extends ComponentPropsWithoutRef<"label"> {
  required?: boolean;
}

export function FormControlLabel({ required, className, children, ...rest }: FormControlLabelProps) {
  return (
    <span className="tw:flex tw:items-center tw:text-sm tw:font-medium tw:text-ink">
      <label ref={globalLabelReset} className={cn("tw:min-w-0", className)} {...rest}>
        {children}
      </label>
      {required && <RequiredMark />}
    </span>
  );
}
