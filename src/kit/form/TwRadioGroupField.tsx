/*
 * Draws radio buttons and checks the one whose value equals the current one. It is either bound to
 * Formik through `field` and `form`, or controlled through `value` and `onChange`. It keeps no
 * choice of its own: a click only reports the new value, and the mark moves when the caller passes
 * that value back in.
 */
import type { FieldInputProps } from "formik";
import { useId, type ComponentPropsWithoutRef, type ReactNode } from "react";
import { cn } from "../cn";
import { useFieldAria } from "./form-field-context";
import { TwRadio } from "../inputs/TwRadio";

export interface RadioGroupOption<Value extends string = string> {
  value: Value;
  label: ReactNode;
  description?: ReactNode;
  /** The radio button's element id. */
  id?: string;
  /** Shown under this choice while it is the chosen one. */
  component?: ReactNode;
  disabled?: boolean;
}

interface TwRadioGroupFieldProps<Value extends string = string> extends Omit<
  ComponentPropsWithoutRef<"div">,
  "onChange"
> {
  groups?: RadioGroupOption<Value>[];
  /**
   * With null or undefined no radio is checked, since the comparison with each option is strict.
   */
  value?: Value | null;
  name?: string;
  /** The form library's binding; its value and name win. */
  field?: FieldInputProps<Value>;
  form?: { setFieldValue: (name: string, value: Value) => unknown };
  onChange?: (value: Value) => void;
  label?: ReactNode;
  disabled?: boolean;
  classNames?: { container?: string; container_item?: string; component?: string };
  removeSpacing?: boolean;
}

export function TwRadioGroupField<Value extends string = string>({
  groups = [],
  value,
  name,
  field,
  form,
  onChange,
  label,
  disabled = false,
  classNames = {},
  removeSpacing = false,
  className,
  ...rest
}: TwRadioGroupFieldProps<Value>) {
  const id = useId();
  const aria = useFieldAria(rest);
  // Browsers group radios by name, so without a field or a name the generated id keeps two groups
  // on one page apart.
  const groupName = field?.name ?? name ?? id;
  // A bound field wins even while its value is empty; `value` is then not looked at.
  const chosen = field ? field.value : value;

  const choose = (next: Value) => {
    // The result is not awaited, so `onChange` may run before Formik has finished validating the
    // new value.
    if (field) void form?.setFieldValue(field.name, next);
    onChange?.(next);
  };

  return (
    <div
      role="radiogroup"
      aria-labelledby={label ? `${id}-label` : undefined}
      {...rest}
      {...aria}
      className={cn("tw:flex tw:min-w-0 tw:flex-col", !removeSpacing && "tw:gap-3", classNames.container, className)}
    >
      {label && (
        <span id={`${id}-label`} className="tw:text-sm tw:font-medium tw:text-ink">
          {label}
        </span>
      )}
      {groups.map((group) => {
        const isChosen = group.value === chosen;
        // Stays undefined without a description, so that the radio doesn't point at an element
        // that isn't drawn.
        const description = group.description ? `${id}-${group.value}` : undefined;
        return (
          <div key={group.value} className={cn("tw:flex tw:min-w-0 tw:flex-col", classNames.container_item)}>
            <TwRadio
              id={group.id}
              name={groupName}
              value={group.value}
              label={group.label}
              checked={isChosen}
              disabled={disabled || group.disabled}
              aria-describedby={description}
              onChange={() => choose(group.value)}
            />
            {group.description && (
              <div id={description} className="tw:mt-0.5 tw:ml-7 tw:text-sm tw:text-ink-soft">
                {group.description}
              </div>
            )}
            {isChosen && group.component && (
              <div className={cn("tw:mt-3 tw:ml-7", classNames.component)}>{group.component}</div>
            )}
          </div>
        );
      })}
    </div>
  );
}
