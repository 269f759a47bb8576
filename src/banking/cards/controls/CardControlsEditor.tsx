// The fields of a form that holds a `CardControlsDraft` as `controls`.
import { useState, type ReactNode } from "react";
import { getI18n, useTranslation } from "react-i18next";
import { currencySymbol } from "@/kernel/format/currencies";
import { useLocale } from "@/kernel/format/useLocale";
import { Field, FieldRow } from "@/kit/form/Field";
import { DateField, ToggleField } from "@/kit/form/fields";
import { TextField, type TextFieldProps } from "@/kit/form/TextField";
import { TwRadioGroupField } from "@/kit/form/TwRadioGroupField";
import { useField, useForm } from "@/kit/form/useForm";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { CurrencyField } from "../../money/CurrencySelect";
import { LIMIT_FIELDS, WAYS_TO_PAY, type CardControlsDraft, type ControlErrors } from "./card-controls";
import { MerchantCategoryPicker } from "./MerchantCategoryPicker";

/** For a form's `validate`. */
export const controlMessages = (errors: ControlErrors) =>
  Object.fromEntries(
    Object.entries(errors).map(([name, key]) => [`controls.${name}`, getI18n().t(`vaultCards:${key}`)]),
  );

/**
 * A titled block of related fields, with the hint as its subtitle.
 */
export const FieldGroup = ({ title, hint, children }: { title: string; hint?: string; children: ReactNode }) => (
  <div className="tw:flex tw:flex-col tw:gap-3">
    <SectionHeader level={3} title={title} subtitle={hint} />
    {children}
  </div>
);

/**
 * The currency and one amount for each of `LIMIT_FIELDS`, all optional on their own, as the
 * placeholder shows. The last `Field` draws no input: it is there for the error under
 * `controls.limits`, which concerns the amounts together and so belongs to none of the inputs. It
 * has to sit inside a form whose values are under `controls`.
 */
export function CardLimitFields({ currencies }: { currencies: readonly string[] }) {
  const { t } = useTranslation("vaultCards", { keyPrefix: "controls.limits" });
  return (
    <div className="tw:flex tw:flex-col">
      <div className="tw:grid tw:grid-cols-2 tw:items-start tw:gap-4 tw:md:grid-cols-5">
        <CurrencyField name="controls.currency" codes={currencies} className="tw:col-span-2 tw:md:col-span-1" />
        {LIMIT_FIELDS.map((name) => (
          <TextField key={name} name={`controls.${name}`} label={t(name)} placeholder={t("none")} inputMode="decimal" />
        ))}
      </div>
      <Field name="controls.limits">{() => null}</Field>
    </div>
  );
}

/**
 * Used in two places with different props: the rules form leaves the amount optional and shows a
 * placeholder, while the limits form makes it required after a change of currency.
 */
export function CashLimitField(props: Pick<TextFieldProps, "required" | "placeholder">) {
  const { t } = useTranslation("vaultCards", { keyPrefix: "controls.cash" });
  const locale = useLocale();
  // Taken from the form and not from the card, so the symbol beside the amount follows the
  // currency as soon as another one is picked.
  const { currency } = useForm<{ controls: CardControlsDraft }>().values.controls;
  return (
    <TextField
      {...props}
      name="controls.cashMonthly"
      label={t("limit")}
      startIcon={<span aria-hidden>{currencySymbol(currency, locale)}</span>}
      inputMode="decimal"
    />
  );
}

/**
 * Connects the category picker to the form and keeps the text of a code that is still being typed,
 * which the picker itself doesn't store.
 */
function CategoriesField() {
  const { t } = useTranslation();
  const name = "controls.merchantCategories";
  // Kept apart from the field's value, which holds only the codes already added.
  const [typed, setTyped] = useState("");
  // Text that was typed but not added isn't among the codes, so a save would silently leave it
  // out. This check reports it as an error of the field instead: "58" left in the input gives the
  // message, while blanks alone are trimmed away and give none.
  useField(name, () => !!typed.trim() && t("form.tagNotAdded"));
  // The picker is no form field of its own, so it has to be told when a submit is running.
  const { isSubmitting } = useForm();
  return (
    <Field<string[]> name={name}>
      {({ value, set }) => (
        <MerchantCategoryPicker codes={value} onChange={set} typed={typed} onType={setTyped} disabled={isSubmitting} />
      )}
    </Field>
  );
}

/** All but the limits. */
export function CardControlsEditor() {
  const { t } = useTranslation("vaultCards", { keyPrefix: "controls" });
  // The values are read for the hint that appears while cash is switched off. The fields below
  // write straight into the draft, apart from the usage choice: the draft has a boolean
  // `singleUse`, the radio group has the words "single" and "multiple", and the conversion is done
  // both ways in place.
  const { values, isSubmitting: disabled } = useForm<{ controls: CardControlsDraft }>();
  return (
    <div className="tw:flex tw:flex-col tw:gap-6">
      <FieldGroup title={t("usage.title")}>
        <Field<boolean> name="controls.singleUse">
          {({ id, value, set }) => (
            <TwRadioGroupField
              id={id}
              aria-label={t("usage.title")}
              groups={(["multiple", "single"] as const).map((usage) => ({ value: usage, label: t(`usage.${usage}`) }))}
              value={value ? "single" : "multiple"}
              disabled={disabled}
              onChange={(usage) => set(usage === "single")}
            />
          )}
        </Field>
      </FieldGroup>
      <FieldGroup title={t("methods.title")}>
        <FieldRow>
          {[...WAYS_TO_PAY, "international" as const].map((way) => (
            <ToggleField key={way} name={`controls.${way}`} label={t(`methods.${way}`)} disabled={disabled} />
          ))}
        </FieldRow>
      </FieldGroup>
      <FieldGroup title={t("cash.title")}>
        <ToggleField
          name="controls.cashAllowed"
          label={t("cash.allowed")}
          hint={values.controls.cashAllowed ? undefined : t("cash.off")}
          disabled={disabled}
        >
          <CashLimitField placeholder={t("limits.none")} />
        </ToggleField>
      </FieldGroup>
      <FieldGroup title={t("categories.title")}>
        <CategoriesField />
      </FieldGroup>
      <FieldGroup title={t("dates.title")} hint={t("dates.hint")}>
        <FieldRow>
          <DateField name="controls.activeFrom" label={t("dates.from")} placeholder={t("dates.anyDay")} />
          <DateField name="controls.activeTo" label={t("dates.to")} placeholder={t("dates.anyDay")} />
        </FieldRow>
      </FieldGroup>
    </div>
  );
}
