/*
 * Lets a screen that holds a plain value use the kit's select, which works with whole options. On
 * the way in, `value` is looked up among `options`; on the way out, the picked option is looked up
 * again, given to `onSelect`, and its value is wrapped like a change event for `onChange`. The
 * label, tooltip, help, error and details are arranged around the select.
 */
import { useId, type CSSProperties, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { FormControl } from "../../form/FormControl";
import { FormControlLabel } from "../../form/FormControlLabel";
import { Select as KitSelect, type SelectOption } from "../../select/Select";
import type { SelectCommonProps } from "../../select/select-props";
import { DetailAccordion } from "../DetailAccordion";
import { InfoTooltip } from "../InfoTooltip";

interface SelectProps<Option extends SelectOption> extends Omit<SelectCommonProps<SelectOption>, "options"> {
  options: readonly Option[];
  /**
   * Matched strictly, so "1" doesn't find an option with the value 1. An "" is handed on as null,
   * meaning no option.
   */
  value?: Option["value"] | null;
  /** Offered first, with the value "". */
  defaultOption?: { label: string };
  fieldKey?: string;
  required?: boolean;
  touched?: boolean;
  customError?: string;
  helperText?: ReactNode;
  tooltipText?: string;
  details?: ReactNode;
  detailsTrigger?: string;
  containerClassName?: string;
  fieldGroupStyle?: CSSProperties;
  /**
   * Carries `target.value` and nothing else of an event. `fieldKey` is passed back as given, so
   * one handler can serve several selects.
   */
  onChange?: (change: { target: { value: Option["value"] | "" } }, fieldKey?: string) => void;
  onSelect?: (option: Option | undefined) => void;
}

/** A select over a plain value, with its label, help and error. */
export function Select<Option extends SelectOption>({
  options,
  value,
  defaultOption,
  fieldKey,
  label,
  required,
  error,
  touched,
  customError,
  helperText,
  tooltipText,
  details,
  detailsTrigger,
  containerClassName,
  fieldGroupStyle,
  onChange,
  onSelect,
  id: givenId,
  ...rest
}: SelectProps<Option>) {
  const { t } = useTranslation();
  const ownId = useId();
  const id = givenId ?? ownId;
  // Brings its own `htmlFor` and required mark, as the `FormControl` below is given neither.
  // Without a label the tooltip isn't drawn either.
  const labelLine = label && (
    <>
      <FormControlLabel htmlFor={id} required={required}>
        {label}
      </FormControlLabel>
      <InfoTooltip id={`${id}_tooltip`} text={tooltipText} />
    </>
  );

  // Errors that are texts are joined with a space, so "Required" and "Pick one" read as "Required
  // Pick one". If neither is a text, `error` is passed as it is, which lets a node through.
  return (
    <FormControl
      label={labelLine}
      hint={helperText}
      error={touched && ([error, customError].filter((text) => text && typeof text === "string").join(" ") || error)}
      className={containerClassName}
      style={fieldGroupStyle}
    >
      <KitSelect<SelectOption>
        placeholder={defaultOption?.label ?? t("selectPlaceholder")}
        {...rest}
        id={id}
        options={defaultOption ? [{ value: "", label: defaultOption.label }, ...options] : options}
        value={value === "" ? null : options.find((option) => option.value === value)}
        onChange={(picked) => {
          // Gets back the caller's own `Option`, with any further fields it has. The default
          // option isn't in `options`, so picking it gives undefined to `onSelect` and "" to
          // `onChange`.
          const option = options.find((one) => one.value === picked?.value);
          onSelect?.(option);
          onChange?.({ target: { value: option?.value ?? "" } }, fieldKey);
        }}
      />
      {details && <DetailAccordion trigger={detailsTrigger}>{details}</DetailAccordion>}
    </FormControl>
  );
}
