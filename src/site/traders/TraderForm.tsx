/*
 * Adds a trader or edits an existing one in a single dialog, depending on whether a trader is
 * passed in. The traders collection supplies the form's values and its save, and the dialog wraps
 * that save to report the id of a new trader. The email and pitch fee fields are components of
 * their own because they read the live form values to warn about the effects of a change, so they
 * must be rendered inside the dialog's form.
 */
import { useQuery } from "@tanstack/react-query";
import { useContractStays } from "@/artists/useContractStays";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Field, FieldRow } from "@/kit/form/Field";
import { CheckboxField, NumberField, SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Select } from "@/kit/select/Select";
import { isValidEmail } from "@/kit/values/email-address";
import { sentences } from "@/kit/values/sentences";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { traderSetupQuery } from "../trader-setup";
import { traders, type TradeFee, type Trader } from "../traders";
import { useTraderLabels } from "../useTraderLabels";
import { KINDS } from "../trader-kinds";

interface TraderFormProps {
  /** None to add one. */
  trader?: Trader;
  onAdded?: (id: string) => void;
  onClose: () => void;
}

export function TraderForm({ trader, onAdded, onClose }: TraderFormProps) {
  const { vendorsT: t, kindLabel } = useTraderLabels();
  // A new trader starts with food as the kind.
  const form = useCollection(traders).formOf(trader, { kind: "food" });

  return (
    <FormDialog
      {...form}
      onSubmit={async (values, submission) => {
        // This handler replaces the one spread in from form, so it has to call that one itself,
        // and the spread must stay above it to be overridden.
        const saved = await form.onSubmit(values, submission);
        // Reached only once the save has succeeded; if it throws, onAdded isn't called. Edits
        // never call it.
        if (!trader) onAdded?.(saved.id);
      }}
      title={trader ? t("drawer.edit") : t("add.title")}
      submitLabel={trader ? undefined : t("add.confirm")}
      onClose={onClose}
    >
      <TextField name="businessName" label={t("fields.businessName")} required isFirst={!trader} />
      <FieldRow>
        <SelectField
          name="kind"
          label={t("fields.kind")}
          options={KINDS.map((value) => ({ value, label: kindLabel(value) }))}
        />
        <TextAreaField name="offering" label={t("fields.offering")} rows={1} autoResize />
      </FieldRow>
      <FieldRow>
        <TextField name="contactName" label={t("fields.contactName")} />
        <TextField name="phone" label={t("fields.phone")} type="tel" />
      </FieldRow>
      <FieldRow>
        <EmailField trader={trader} />
        <TextField name="website" label={t("fields.website")} />
      </FieldRow>
      <FieldRow>
        <PitchFeeField trader={trader} />
        <NumberField name="powerAmps" label={t("fields.powerAmps")} hint={t("fields.powerAmpsHint")} />
      </FieldRow>
      <CheckboxField name="needsWater" label={t("fields.needsWater")} />
    </FormDialog>
  );
}

function EmailField({ trader }: { trader?: Trader }) {
  const { vendorsT: t } = useTraderLabels();
  const { values } = useForm<Trader>();
  // Set only when the trader has both a page and an email. The hint then appears as soon as the
  // typed address differs from the saved one, and goes away if the old one is typed back.
  const email = trader?.page && trader.email;
  return (
    <TextField
      name="email"
      label={t("fields.email")}
      type="email"
      hint={!!email && values.email !== email && t("eventManagement:oldPageLink", { email })}
      check={(typed) => !!typed && !isValidEmail(typed) && t("common:invalidEmail")}
    />
  );
}

function PitchFeeField({ trader }: { trader?: Trader }) {
  const { vendorsT: t, money } = useTraderLabels();
  const { eventId } = useWorkspace();
  const { data: setup } = useQuery(traderSetupQuery(eventId));
  const { values } = useForm<Trader>();
  // Fees are compared by id, so clearing the fee counts as a change and choosing the saved one
  // again doesn't. A new trader never counts as changed, which keeps both warnings away when
  // adding.
  const isChanged = !!trader && values.pitchFee?.id !== trader.pitchFee?.id;
  const contractStays = useContractStays(({ salesVendorId }) => salesVendorId === trader?.id, isChanged);
  // Open invoices for a share of sales don't depend on the pitch fee, so they don't raise this
  // warning.
  const mayEndInvoice =
    isChanged && trader.invoices.some(({ status, purpose }) => status === "open" && purpose !== "sales_share");
  // The list is empty until the setup has loaded. The field's current fee is still shown
  // meanwhile, because its option is built from the form value and not looked up here.
  const fees = (setup?.fees ?? []).filter(({ kind }) => kind === "pitch");
  const optionOf = (fee: TradeFee) => ({
    value: fee.id,
    label: [fee.name, money(fee.priceCents, fee.currency)].filter(Boolean).join(" · "),
  });
  // The form holds the whole fee, while the select works with ids, so a choice is looked up in
  // fees again. Clearing the select finds no fee and stores null.
  return (
    <Field<TradeFee | null>
      name="pitchFee"
      label={t("fees.pitch")}
      hint={sentences(contractStays, mayEndInvoice && t("fees.openInvoice"))}
    >
      {({ id, value, set }) => (
        <Select
          id={id}
          isClearable
          placeholder={t("apply.choose")}
          options={fees.map(optionOf)}
          value={value ? optionOf(value) : null}
          onChange={(option) => set(fees.find((fee) => fee.id === option?.value) ?? null)}
        />
      )}
    </Field>
  );
}
