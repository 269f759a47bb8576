/*
 * Offers currency codes in a searchable select and, as CurrencyField, ties that select to a form.
 * The field splits its props between the frame with the label and the select itself, and the
 * form's value passes through as a plain code. An empty string stands for no choice in both
 * directions.
 */
import { useTranslation } from "react-i18next";
import { Field, splitField, type FieldProps } from "@/kit/form/Field";
import { Select, type SelectOption } from "@/kit/select/Select";
import type { SelectCommonProps } from "@/kit/select/select-props";
import { BANKING_CURRENCIES } from "../currencies";

interface Choices extends Omit<SelectCommonProps<SelectOption>, "options" | "isLoading" | "error"> {
  /** All of the bank's, where none are given. */
  codes?: readonly string[];
  /** More than the code, such as "GBP · £120.00 available". */
  labelOf?: (code: string) => string;
  /**
   * Disables the select and takes over its placeholder.
   */
  loading?: boolean;
  /** The codes couldn't be loaded. */
  error?: boolean;
}

type Props = Choices & { value: string; onChange: (code: string) => void };

function CurrencySelect(props: Props) {
  // The default applies only where no codes are given. An empty list stays empty and disables the
  // select.
  const { codes = BANKING_CURRENCIES, labelOf = String, loading, error, value, onChange, ...select } = props;
  const { t } = useTranslation("banking", { keyPrefix: "common.currencySelect.placeholder" });
  // Also builds the selected option, so a code that isn't on the list is still shown.
  const optionOf = (code: string) => ({ value: code, label: labelOf(code) });
  // The first reason that holds wins, and it goes before the caller's own placeholder.
  const lack = (loading && t("loading")) || (error && t("error")) || (!codes.length && t("noneAvailable"));
  return (
    <Select<SelectOption>
      isDropdownSearchable
      {...select}
      placeholder={lack || select.placeholder || t("default")}
      disabled={select.disabled || loading || !codes.length}
      options={codes.map(optionOf)}
      value={value ? optionOf(value) : null}
      onChange={(option) => onChange(String(option?.value ?? ""))}
    />
  );
}

/**
 * Where both sides have a prop of the same name, the field's type counts.
 */
export type CurrencyFieldProps = FieldProps<string> & Omit<Choices, keyof FieldProps<string>>;

export function CurrencyField(props: CurrencyFieldProps) {
  const { t } = useTranslation("banking");
  const [frame, select] = splitField<string, CurrencyFieldProps>(props);
  return (
    <Field {...frame} label={frame.label ?? t("amountField.currency")}>
      {({ id, value, set, leave }) => (
        <CurrencySelect {...select} id={id} value={value} onChange={set} onBlur={leave} />
      )}
    </Field>
  );
}
