// A bank account's details, asked for as the bank's schema says. The texts are in the "banking" catalogue.
import { useEffect, useEffectEvent, useState, type ComponentProps, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { fieldErrorsOf, isAbortError, ShownFailure } from "@/kernel/api/failures";
import { Form } from "@/kernel/form/Form";
import { FormDialog } from "@/kernel/form/FormDialog";
import { claimFailure } from "@/kernel/form/untold-failures";
import type { FormOptions } from "@/kernel/form/useFormState";
import { useForm } from "@/kit/form/useForm";
import { Callout } from "@/kit/status/Callout";
import type { Beneficiary } from "./recipients/beneficiary";
import type { BeneficiarySchemaEntry } from "./beneficiary-schema";
import { buildBeneficiaryPayload, providerFieldErrors, toBeneficiaryFormValues } from "./beneficiary-values";
import type { BeneficiaryFormValues, BeneficiaryPayload } from "./beneficiary-values";
import { bankCountryCode } from "./currencies";
import { KeptInMemory } from "@/kernel/form/KeptInMemory";
import { BeneficiaryFields, usualCurrencyOf, type BeneficiaryFieldsProps } from "./recipients/BeneficiaryFields";

export interface KeptAccount {
  /** Its `name` says whose account is typed: nobody else's form may find it again. */
  kept: ComponentProps<typeof KeptInMemory<string>> & { name: string };
}

interface Options<Saved> extends BeneficiaryFieldsProps, KeptAccount {
  /** The recipient that is edited; `onSubmit` then gets only what has changed. */
  beneficiary?: Beneficiary;
  /**
   * The defaults below apply only to a new recipient; with a beneficiary they are ignored.
   */
  defaultBankCountry?: string | null;
  defaultAccountCurrency?: string | null;
  defaultEntityType?: "PERSONAL" | "COMPANY";
  defaultCompanyName?: string;
  now?: FormOptions<BeneficiaryFormValues>["now"];
  onSubmit: (body: BeneficiaryPayload) => Promise<Saved> | Saved;
  /**
   * Called after onSubmit has succeeded, in an edit as well.
   */
  onCreated?: (saved: Saved) => void;
  /** A refusal's messages by the form's paths, where the server names its fields in another way. */
  fieldErrorsOf?: (failure: unknown) => Record<string, string> | undefined;
  submitErrorMessage?: (failure: unknown) => string | undefined;
  /** They stand above the fields. */
  children?: ReactNode;
}

/**
 * An edit starts from the recipient's own values, a new account from the caller's defaults.
 */
function startingValues(options: Omit<Options<unknown>, "onCreated">): BeneficiaryFormValues {
  if (options.beneficiary) return toBeneficiaryFormValues(options.beneficiary);
  const country = bankCountryCode(options.defaultBankCountry);
  // The caller's currency wins, then the country's usual one. Without either, the field starts
  // empty.
  const currency = options.defaultAccountCurrency || (country && usualCurrencyOf(country)) || "";
  // Unless the caller names an entity type, a schemaSource makes it start as PERSONAL, and its
  // absence as COMPANY.
  return {
    nickname: "",
    transfer_methods: ["LOCAL"],
    beneficiary: {
      entity_type: options.defaultEntityType ?? (options.schemaSource ? "PERSONAL" : "COMPANY"),
      company_name: options.defaultCompanyName,
      address: { country_code: country },
      bank_details: { bank_country_code: country, account_currency: currency },
      additional_info: {},
    },
  };
}

/**
 * Holds what the plain form and the dialog share. BeneficiaryFields hands the schema up through
 * onSchema; from then on isReady is true and bodyOf can build a body.
 */
function useBeneficiaryForm<Saved>(options: Options<Saved>) {
  const { t } = useTranslation("banking");
  const [schema, setSchema] = useState<BeneficiarySchemaEntry[]>();
  const initialValues = startingValues(options);
  // Gives undefined while there is no schema. In an edit the saved values go along, so that only
  // the differences end up in the body; for a new recipient undefined goes in their place.
  const bodyOf = (values: BeneficiaryFormValues, saved = initialValues) =>
    schema && buildBeneficiaryPayload(values, schema, options.beneficiary && saved);

  // Turns a refusal into a failure with a message and, where fields are named, texts by the form's
  // paths. What can't be put into words is returned as it came.
  function inOwnWords(failure: unknown): unknown {
    // The caller's own reading comes first. The next one is asked only after null or undefined, so
    // an empty object ends the search.
    const said = options.fieldErrorsOf?.(failure) ?? fieldErrorsOf(failure) ?? providerFieldErrors(failure);
    // The form keeps transfer methods as a list, so an error on the whole list moves to its first
    // entry: "transfer_methods" becomes "transfer_methods.0". A longer path such as
    // "transfer_methods.1" doesn't match and stays.
    const fields = Object.entries(said).map(([path, text]) => [path.replace(/^transfer_methods$/, "$&.0"), text]);
    // The first field's text doubles as the message of the whole form; submitErrorMessage is asked
    // only when no field has one.
    const message = fields[0]?.[1] ?? options.submitErrorMessage?.(failure);
    if (!message || isAbortError(failure)) return failure;
    // Claimed only here, after the early return, because from now on the new failure speaks for
    // this one.
    claimFailure(failure);
    return new ShownFailure(message, { fields: fields.length ? Object.fromEntries(fields) : undefined });
  }

  // An edit is compared with the values that the form passes as saved, not with those of the
  // latest render.
  async function onSubmit(values: BeneficiaryFormValues, { saved: before }: { saved: BeneficiaryFormValues }) {
    const body = bodyOf(values, before);
    // A frame's own button can submit the form before the schema has arrived; the user is then
    // told to wait, and nothing is sent.
    if (!body) throw new ShownFailure(t("editBeneficiary.tooltipLoadingSchema"));
    try {
      const saved = await options.onSubmit(body);
      options.onCreated?.(saved);
    } catch (failure) {
      throw inOwnWords(failure);
    }
  }

  return {
    form: { initialValues, now: options.now, onSubmit, draftName: false as const },
    fields: (
      <>
        <KeptInMemory {...options.kept} />
        <BeneficiaryFields {...options} onSchema={setSchema} />
      </>
    ),
    isReady: !!schema,
    bodyOf,
  };
}

interface Reports {
  onSubmittingChange?: (isSubmitting: boolean) => void;
  onDirtyChange?: (isDirty: boolean) => void;
  onSchemaReadyChange?: (isReady: boolean) => void;
}

/**
 * Reports a value to a listener outside the form, and false once the reporting component goes
 * away, so that a frame isn't left believing that a form still submits or is dirty.
 */
function useReport(value: boolean, listener?: (value: boolean) => void): void {
  // Always calls the latest listener without making it a dependency, so an inline function from
  // the caller doesn't cause a new report at each render.
  const report = useEffectEvent((now: boolean) => listener?.(now));
  useEffect(() => {
    report(value);
    // Also runs between two values: a change from false to true reports false once more, then
    // true.
    return () => report(false);
  }, [value]);
}

/**
 * A component of its own because useForm needs the form around it, and BeneficiaryForm itself
 * stands outside the form that it renders.
 */
function Reporter({ isReady, to }: { isReady: boolean; to: Reports }) {
  const { isSubmitting, isDirty } = useForm();
  useReport(isSubmitting, to.onSubmittingChange);
  useReport(isDirty, to.onDirtyChange);
  useReport(isReady, to.onSchemaReadyChange);
  return null;
}

/** For a frame of the caller's own, whose button submits it by `formId`. */
export function BeneficiaryForm<Saved>(props: Options<Saved> & Reports & { formId: string }) {
  const { form, fields, isReady } = useBeneficiaryForm(props);
  return (
    <Form {...form} id={props.formId}>
      {props.children}
      {fields}
      <Reporter isReady={isReady} to={props} />
    </Form>
  );
}

interface DialogProps {
  title: string;
  submitLabel: string;
  formId?: string;
  /** Why the button waits, until the schema is there. */
  waitingHint?: string;
  /** Stands below the fields. */
  footnote?: string;
  /** Also called after a save. */
  onClose: () => void;
}

/** The form in a dialog, which can be saved once the schema is there and, in an edit, something has changed. */
export function BeneficiaryFormDialog<Saved>(props: Options<Saved> & DialogProps) {
  const { t } = useTranslation("banking");
  const { form, fields, isReady, bodyOf } = useBeneficiaryForm(props);
  // Becomes the button's tooltip, and goes as soon as the schema is there.
  const waiting = isReady ? undefined : (props.waitingHint ?? t("editBeneficiary.tooltipLoadingSchema"));
  // The button is off while bodyOf gives undefined or an empty object: without a schema, or in an
  // edit where nothing differs. Typing a change and taking it back therefore disables it again.
  return (
    <FormDialog
      {...form}
      id={props.formId}
      size="lg"
      staysWhileSubmitting
      title={props.title}
      submitLabel={<span title={waiting}>{props.submitLabel}</span>}
      isSubmitDisabled={(values) => !!props.disabled || !Object.keys(bodyOf(values) ?? {}).length}
      onClose={props.onClose}
    >
      {props.children}
      {fields}
      {props.footnote && <Callout>{props.footnote}</Callout>}
    </FormDialog>
  );
}
