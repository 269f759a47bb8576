import { useContext, useId, type ReactNode } from "react";
import { cn } from "../cn";
import { FormFieldContext } from "../form/form-field-context";
import { Hint } from "../popups/Hint";
import { Toggle, type ToggleProps } from "./Toggle";

export interface SwitchFieldProps extends Omit<ToggleProps, "onText" | "offText" | "subText" | "direction"> {
  label: ReactNode;
  /** What the setting does. */
  description?: ReactNode;
  /** A remark under it, such as why it can't be changed. */
  note?: ReactNode;
}

/** One setting: the switch, and after it its name and explanation. Inside a form, take `ToggleField`. */
export function SwitchField({ label, description, note, className, id: givenId, ...rest }: SwitchFieldProps) {
  const { describedBy } = useContext(FormFieldContext);
  const ownId = useId();
  const id = givenId ?? ownId;
  return (
    <div className={cn("tw:flex tw:min-w-0 tw:items-start tw:gap-2.5", className)}>
      <Toggle id={id} aria-describedby={cn(`${id}-about`, describedBy)} className="tw:shrink-0" {...rest} />
      <div className="tw:min-w-0">
        <label htmlFor={id} className={cn(rest.disabled ? "tw:text-ink-faint" : "tw:cursor-pointer tw:text-ink")}>
          {label}
        </label>
        <div id={`${id}-about`}>
          {description && <div className="tw:text-sm tw:text-ink-soft">{description}</div>}
          {note && <Hint text={note} className="tw:mt-1" />}
        </div>
      </div>
    </div>
  );
}
