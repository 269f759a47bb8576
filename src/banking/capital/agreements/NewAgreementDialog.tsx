/*
 * Collects the terms of a new repayment agreement and proposes it. The form starts from a blank
 * draft or from a stored request that is being restarted; PartyFields and TermFields edit that one
 * shared draft, and propose turns it into a request and sends it. A send that returns true ends
 * there. With any other result the form is kept and the proposal is handed to onInterrupted, so
 * that the caller can settle it before another is made.
 */
import { useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { claimFailure } from "@/kernel/form/untold-failures";
import { FieldRow } from "@/kit/form/Field";
import { CheckboxField, DateField, NumberField, RadioField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { AmountField } from "../../money/AmountField";
import { reuseOrNewRequest, type RequestIdentity } from "../../requests/request-ids";
import type { CapitalConfig } from "../agreement-service";
import { CapitalReasonField } from "../capital-fields";
import { SHORT_REASON } from "../capital-records";
import { agreementRecovery, type AgreementRecoveryRecord } from "../capital-recovery";
import { isFixedTooHigh, newDraft, restartedDraft, toRequest, type AgreementDraft } from "./agreement-draft";
import { PartyFields, type Parties } from "./PartyFields";
import { useSendAgreement, type Proposal } from "./useSendAgreement";

/**
 * Earliest catch-up moment when the configuration names none, given in UTC.
 */
const HISTORY_START = "2024-01-01T00:00:00Z";

interface Props extends Parties {
  /** The stored request that this one takes the place of. */
  restarted?: AgreementRecoveryRecord;
  /**
   * isUnconfirmed is true when the send came back with false, and false when it failed while a
   * stored record of the same request remained.
   */
  onInterrupted: (proposal: Proposal, isUnconfirmed: boolean) => void;
  onClose: () => void;
}

export function NewAgreementDialog({ restarted, onInterrupted, onClose, ...parties }: Props) {
  const { t } = useTranslation("banking", { keyPrefix: "capitalRepayment" });
  const { brandId, config, recipient, defaultCurrency } = parties;
  // Worked out once on mount, so later changes to restarted, config or recipient do not replace
  // what the user has typed.
  const [initialValues] = useState(() =>
    restarted ? restartedDraft(restarted) : newDraft(config, recipient ? "existing" : "provider", defaultCurrency),
  );
  const send = useSendAgreement(brandId);
  // Lives across submits without causing a render. Each submit passes the previous identity on
  // together with the JSON of the draft, which is how an unchanged draft can keep its request id.
  const identity = useRef<RequestIdentity>(undefined);

  async function propose(draft: AgreementDraft, { keepEditing }: { keepEditing: () => void }) {
    identity.current = reuseOrNewRequest(identity.current, JSON.stringify(draft), "capital_agreement");
    const request = toRequest(draft, identity.current.requestId);
    // beneficiaryId is null when the recipient is to be made from a provider's destination.
    // Together with brandId it selects the recovery record, so the lookup after a failure must use
    // this same value.
    const proposal = {
      beneficiaryId: draft.recipientType === "existing" && recipient ? recipient.id : null,
      record: { request, providerName: draft.provider?.displayName ?? "", migration: restarted?.migration },
    };
    // The recovery record tells two kinds of failure apart. If it carries this request's id, the
    // failure becomes "unclear" and the flow goes on below; if there is no record or it belongs to
    // another request, the failure is thrown on and onInterrupted is not called.
    const outcome = await send(proposal).catch((failure: unknown) => {
      // A changed draft would be a second proposal, so the one that may exist is settled first.
      if (agreementRecovery(brandId, proposal.beneficiaryId).read()?.request.request_id !== request.request_id)
        throw failure;
      claimFailure(failure);
      return "unclear";
    });
    // The comparison with true is needed because "unclear" is truthy as well and must not pass for
    // success.
    if (outcome === true) return;
    keepEditing();
    // The negation maps false to true (unconfirmed) and "unclear" to false.
    onInterrupted(proposal, !outcome);
  }

  return (
    <FormDialog
      title={t("propose")}
      size="lg"
      initialValues={initialValues}
      draftName={false}
      submitLabel={t("propose")}
      onSubmit={propose}
      onClose={onClose}
    >
      {({ isSubmitting }) => (
        <fieldset disabled={isSubmitting} className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
          <PartyFields {...parties} />
          <TermFields config={config} />
        </fieldset>
      )}
    </FormDialog>
  );
}

/**
 * Shows the fields that fit the current draft. The split type decides between a fixed amount and a
 * percentage, and toRequest later reads only the one that was chosen.
 */
function TermFields({ config }: { config: CapitalConfig }) {
  const { t } = useTranslation("banking", { keyPrefix: "capitalRepayment" });
  const { values } = useForm<AgreementDraft>();
  // Fixed limit for the date picker. The check on the field takes a fresh time instead, so a
  // moment that passes while the form is open is accepted. That check negates a range test, so an
  // unreadable date fails too: comparisons with an invalid Date are false.
  const [now] = useState(() => new Date());
  // The || lets an empty configured start fall back as well, not just a missing one.
  const earliest = new Date(config.capitalCatchUpHistoryStart || HISTORY_START);
  const splits = (["percentage", "fixed"] as const).map((value) => ({ value, label: t(`split.${value}`) }));
  return (
    <>
      <TextField name="contractReference" label={t("contractReference")} required />
      <RadioField name="splitType" label={t("splitLabel")} options={splits} />
      <FieldRow>
        {values.splitType === "fixed" ? (
          <AmountField
            name="fixedValue"
            label={t("fixedValue")}
            currency={values.currency}
            required
            check={() => isFixedTooHigh(values) && t("fixedTooHigh")}
          />
        ) : (
          <NumberField
            name="percentage"
            label={t("percentage")}
            min={0.01}
            max={100}
            decimals={2}
            endIcon={<span aria-hidden>%</span>}
            required
          />
        )}
        <AmountField name="maximumRepayment" label={t("figures.totalToRepay")} currency={values.currency} required />
      </FieldRow>
      {config.capitalCatchUpEnabled && values.repaymentSource === "vault_deposits" && (
        <ToggleField name="catchUpEnabled" label={t("catchUpToggle")} hint={t("catchUpHint")} />
      )}
      {values.catchUpEnabled && (
        <DateField
          name="catchUpFromLocal"
          label={t("catchUpFrom")}
          withTime
          required
          minDate={earliest}
          maxDate={now}
          check={(typed) => !(new Date(typed) >= earliest && new Date(typed) <= new Date()) && t("catchUpInvalid")}
        />
      )}
      <CapitalReasonField least={SHORT_REASON} />
      <CheckboxField name="acknowledged" label={t("acknowledge")} required={t("acknowledgeNeeded")} />
    </>
  );
}
