/*
 * Holds the form fields for the budget and the destination of a campaign. They bind to the
 * surrounding form by name and read its values only to adapt: the currency of the amount, the hint
 * at the end, and whether an address is asked for.
 */
import { useTranslation } from "react-i18next";
import { MoneyField } from "@/kernel/form/MoneyField";
import { FieldRow } from "@/kit/form/Field";
import { DateField, RadioField, SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import type { CampaignWizardValues } from "./campaign-values";

/**
 * With `isLaunched`, the budget mode and the start are locked, while the amount and the end stay
 * open to change. The hint at the end shows in daily mode only, since a lifetime budget can't do
 * without an end.
 */
export function BudgetFields({ isLaunched = false }: { isLaunched?: boolean }) {
  const { t } = useTranslation("ads", { keyPrefix: "builder" });
  const { values } = useForm<CampaignWizardValues>();
  const modes = ["daily", "lifetime"].map((value) => ({ value, label: t(`budgetModes.${value}`) }));
  return (
    <>
      <FieldRow>
        <MoneyField name="budgetCents" label={t("budget")} currency={values.currency} required={t("budgetRequired")} />
        <SelectField name="budgetMode" label={t("budgetMode")} options={modes} disabled={isLaunched} required />
      </FieldRow>
      <FieldRow>
        <DateField name="startsAt" label={t("startsAt")} withTime disabled={isLaunched} />
        <DateField
          name="endsAt"
          label={t("endsAt")}
          hint={values.budgetMode === "daily" && t("endsHint")}
          withTime
          isEnd
        />
      </FieldRow>
    </>
  );
}

/**
 * The address field is there only for the kind "custom". An address typed before switching back to
 * "event" does no harm, as `destinationOf` ignores it for that kind.
 */
export function DestinationFields() {
  const { t } = useTranslation("ads", { keyPrefix: "builder" });
  const { values } = useForm<CampaignWizardValues>();
  const kinds = ["event", "custom"].map((value) => ({ value, label: t(`destinations.${value}`) }));
  return (
    <>
      <RadioField name="destinationKind" label={t("destination")} options={kinds} />
      {values.destinationKind === "custom" && (
        <TextField name="destinationUrl" label={t("destinationUrl")} inputMode="url" placeholder="https://" />
      )}
    </>
  );
}
