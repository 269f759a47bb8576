// The terms of a deal, which an offer and a template share.
import { useTranslation } from "react-i18next";
import { MoneyField } from "@/kernel/form/MoneyField";
import { useLocale } from "@/kernel/format/useLocale";
import { currencyOptions } from "@/kernel/places/currency-options";
import { FieldRow } from "@/kit/form/Field";
import { DateField, NumberField, SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Stack } from "@/kit/layout/Stack";
import { BASES, DEAL_KINDS, hasGuarantee, hasPercent, inOtherCurrency, type OfferFormValues } from "./offer-form";

/**
 * The prefix stops at "offers" so that both `form.` texts and option labels such as
 * `dealKinds.flat` can be reached.
 */
const useOfferTexts = () => useTranslation("venueOps", { keyPrefix: "offers" }).t;

/**
 * The kind of deal decides which figures are shown: "flat" has a guarantee only, "percentage" a
 * percent and basis only, "versus" and "plus" have both. termsToBody applies the same two tests,
 * so a figure whose field is hidden is sent as null even if the form still holds one.
 */
export function DealFields() {
  const t = useOfferTexts();
  const locale = useLocale();
  // A change of currency patches more than the code: inOtherCurrency needs the values with their
  // old currency to restate the minor units, so 120,000 pence becomes 1,200 yen. It also notes
  // those amounts in `toCheck`, which makes ToCheckNotice appear.
  const { values, patch } = useForm<OfferFormValues>();
  const { currency, dealKind } = values;
  return (
    <FieldRow>
      <SelectField
        name="dealKind"
        label={t("form.dealKind")}
        required
        options={DEAL_KINDS.map((value) => ({ value, label: t(`dealKinds.${value}`) }))}
      />
      <SelectField
        name="currency"
        label={t("form.currency")}
        required
        isSearchable
        options={currencyOptions(locale)}
        onChange={(code) => patch(inOtherCurrency(values, String(code)))}
      />
      {hasGuarantee(dealKind) && <MoneyField name="guarantee" label={t("form.guarantee")} currency={currency} />}
      {hasPercent(dealKind) && (
        <>
          <NumberField
            name="percent"
            label={t("form.percent")}
            decimals={2}
            endIcon={<span aria-hidden>%</span>}
            unreadable={t("form.errors.percent")}
            check={(percent) => (percent < 0 || percent > 100) && t("form.errors.percent")}
          />
          <SelectField
            name="basis"
            label={t("form.basis")}
            required
            options={BASES.map((value) => ({ value, label: t(`bases.${value}`) }))}
          />
        </>
      )}
      <TextField name="dealType" label={t("form.dealType")} hint={t("form.dealTypeHint")} />
    </FieldRow>
  );
}

/**
 * These figures don't depend on the kind of deal and are sent with each one; only the hint on
 * expenses appears just for deals with a percent. Empty numbers are null, not 0, which is why
 * capacity and set length can start at 1.
 */
export function ShowFields() {
  const t = useOfferTexts();
  const { currency, dealKind } = useForm<OfferFormValues>().values;
  return (
    <FieldRow>
      <NumberField name="capacity" label={t("form.capacity")} min={1} />
      <NumberField name="setLength" label={t("form.setLength")} min={1} />
      <MoneyField name="ticketPrice" label={t("form.ticketPrice")} currency={currency} />
      <TextField name="ticketNotes" label={t("form.ticketNotes")} />
      <MoneyField
        name="expenses"
        label={t("form.expenses")}
        hint={hasPercent(dealKind) && t("form.expensesHint", { deal: t("dealKinds.other") })}
        currency={currency}
      />
      <MoneyField name="production" label={t("form.production")} currency={currency} />
      <MoneyField name="buyout" label={t("form.buyout")} hint={t("form.buyoutHint")} currency={currency} />
    </FieldRow>
  );
}

/** A template has no days: they belong to a show. */
export function PaymentFields({ hasDays = true }: { hasDays?: boolean }) {
  const t = useOfferTexts();
  // `guarantee` and `dealKind` are read only to limit the deposit; the two modes choose which
  // fields exist.
  const { currency, dealKind, guarantee, depositMode, agencyMode } = useForm<OfferFormValues>().values;
  // Deposit and agency fee share these modes. They live in the form alone: termsToBody turns them
  // into a percent or an amount with the other one null, and modeOf reads them back from whichever
  // is set, the percent first.
  const modes = ["none", "percent", "amount"].map((value) => ({ value, label: t(`modes.${value}`) }));
  // Shared by both percent fields. The agency one spreads it first and then puts its own texts and
  // check over it, so that order has to stay.
  const share = {
    decimals: 2,
    endIcon: <span aria-hidden>%</span>,
    required: t("form.errors.depositPercent"),
    unreadable: t("form.errors.depositPercent"),
    // Zero is refused because no deposit is the mode "none": 50 passes, 0 and 100.5 don't.
    check: (percent: number) => (percent <= 0 || percent > 100) && t("form.errors.depositPercent"),
  };
  // A fixed deposit may equal the guarantee but not exceed it: with 100,000 guaranteed, 100,000
  // passes and 120,000 fails. The limit is skipped when the guarantee is empty or the deal is
  // "percentage", where a leftover guarantee isn't sent. The day for the deposit is hidden in mode
  // "none", just as termsToBody then sends null for it.
  return (
    <Stack>
      <FieldRow>
        <SelectField name="depositMode" label={t("form.deposit")} required options={modes} />
        {depositMode === "percent" && <NumberField name="depositPercent" label={t("form.depositPercent")} {...share} />}
        {depositMode === "amount" && (
          <MoneyField
            name="deposit"
            label={t("form.depositAmount")}
            currency={currency}
            required
            check={(deposit) =>
              hasGuarantee(dealKind) && guarantee !== null && deposit > guarantee && t("form.errors.deposit")
            }
          />
        )}
      </FieldRow>
      {hasDays && (
        <FieldRow>
          {depositMode !== "none" && <DateField name="depositDue" label={t("form.depositDue")} />}
          <DateField name="balanceDue" label={t("form.balanceDue")} />
        </FieldRow>
      )}
      <FieldRow>
        <SelectField
          name="agencyMode"
          label={t("form.agencyFee")}
          hint={agencyMode !== "none" && t("form.agencyFeeHint")}
          required
          options={modes}
        />
        {agencyMode === "percent" && (
          <NumberField
            name="agencyPercent"
            label={t("form.agencyPercent")}
            {...share}
            required={t("form.errors.percent")}
            unreadable={t("form.errors.percent")}
            check={(percent) => percent > 100 && t("form.errors.percent")}
          />
        )}
        {agencyMode === "amount" && (
          <MoneyField name="agencyAmount" label={t("form.agencyAmount")} currency={currency} required />
        )}
      </FieldRow>
    </Stack>
  );
}

/**
 * Each name serves as the form value's key and as the key of its label, so a new one needs both,
 * and a line in termsOf and termsToBody to be read and sent. Blank text is sent as null.
 */
export function WordingFields() {
  const t = useOfferTexts();
  return (
    <Stack>
      {(["bonuses", "hospitality", "clauses", "cancellation", "radius"] as const).map((name) => (
        <TextAreaField key={name} name={name} label={t(`form.${name}`)} rows={2} />
      ))}
    </Stack>
  );
}
