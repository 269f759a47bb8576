/*
 * Takes up a proposal whose sending was interrupted and brings it to an end. While its fate is
 * unclear, submitting just sends the same proposal again; once it is known to be unconfirmed, the
 * user supplies a beneficiary id and a reason, which are reconciled first. After that the proposal
 * is either sent again or restarted as a new draft for all deposits. The stored recovery record is
 * shared by all these paths: a restart rewrites it, while discarding removes it.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { failureCode, ShownFailure } from "@/kernel/api/failures";
import { FormDialog } from "@/kernel/form/FormDialog";
import { claimFailure } from "@/kernel/form/untold-failures";
import { notifyError, notifySuccess } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { CheckboxField } from "@/kit/form/fields";
import { useBankingWrite } from "../../useBankingWrite";
import { CapitalAgreementService } from "../agreement-service";
import { BeneficiaryIdField, CapitalReasonField } from "../capital-fields";
import { LONG_REASON, type CapitalProviderDestination } from "../capital-records";
import { agreementRecovery, type AgreementRecoveryRecord } from "../capital-recovery";
import { CapitalProviderService } from "../provider-service";
import { useSendAgreement, type Proposal } from "./useSendAgreement";

/**
 * Also the type of the form's values. While the request is merely unclear the fields are not shown
 * and finish ignores these values.
 */
const BLANK = { beneficiaryId: "", reason: "", restarts: false };

interface Props {
  brandId: string;
  proposal: Proposal;
  /** The bank is known to wait with the recipient; else nobody knows what became of the request. */
  isUnconfirmed: boolean;
  /**
   * Together with an event on the request, this makes the restart checkbox available.
   */
  offersDeposits: boolean;
  onRestarted: (record: AgreementRecoveryRecord) => void;
  /** The request is sent, or given up. */
  onSettled: () => void;
  onClose: () => void;
}

/**
 * Looks through the pages one after another until the destination turns up or no cursor is left.
 * It gives undefined when nothing matches, which is also the result, after reading every page, for
 * a missing destinationId.
 */
async function findDestination(
  providerId: number,
  destinationId: number | undefined,
  cursor?: string,
): Promise<CapitalProviderDestination | undefined> {
  const { rows, nextCursor } = await CapitalProviderService.listDestinations(providerId, undefined, cursor);
  const found = rows.find(({ id }) => id === destinationId);
  return found || !nextCursor ? found : findDestination(providerId, destinationId, nextCursor);
}

/** Finishes a request for an agreement that was interrupted. */
export function RecoveryDialog(props: Props) {
  const { brandId, proposal, onRestarted, onSettled, onClose } = props;
  const { request, providerName } = proposal.record;
  const { t } = useTranslation("banking", { keyPrefix: "capitalRepayment" });
  // The prop only gives the starting value. carryOn can raise it to true later, which brings up
  // the beneficiary and reason fields in the same dialog.
  const [isUnconfirmed, setIsUnconfirmed] = useState(props.isUnconfirmed);
  const stored = agreementRecovery(brandId, proposal.beneficiaryId);
  const send = useSendAgreement(brandId);
  // Refers to the interrupted request by its original request id. The result is the
  // materialization id that restart stores in the migration.
  const reconcile = useBankingWrite({
    brandId,
    write: ({ beneficiaryId, reason }: typeof BLANK, { headers }) =>
      CapitalAgreementService.reconcileRecipient(
        brandId,
        { request_id: request.request_id, beneficiary_id: beneficiaryId.trim(), reason: reason.trim() },
        headers,
      ),
    failure: t("recipientRecovery.failed"),
  });

  // Sends the proposal unchanged, with its original request id. A falsy result means that the
  // recipient is still unconfirmed, so the dialog stays and asks for the details.
  async function carryOn() {
    if (await send(proposal)) onSettled();
    else setIsUnconfirmed(true);
  }

  // Prepares the replacement but does not send it: the new record goes to onRestarted.
  async function restart(materializationId: number) {
    notifySuccess(t("recipientRecovery.ready"), 7);
    const restartWith = await findDestination(request.capital_provider_id, request.capital_provider_destination_id);
    const migration = { sourceRequestId: request.request_id, sourceEventId: request.event_id ?? 0, materializationId };
    const record = { ...proposal.record, migration, restartWith };
    // The order matters: stored.write runs only when the destination was found and the request has
    // an event, so an incomplete restart does not overwrite the record. The 0 put in for a missing
    // event id above never gets stored, as this line throws first.
    if (!restartWith || !request.event_id || !stored.write(record)) throw new ShownFailure(t("toast.requestFailed"));
    notifySuccess(t("recipientRecovery.restarted"), 7);
    onRestarted(record);
  }

  // In the unconfirmed state the recipient is reconciled before anything else is sent. Both
  // follow-ups are awaited inside the try, so their failures reach the catch as well; the plain
  // carryOn on the first line lies outside it. When finish resolves, the form calls keepEditing.
  async function finish(values: typeof BLANK) {
    if (!isUnconfirmed) return carryOn();
    try {
      const materializationId = await reconcile(values);
      await (values.restarts ? restart(materializationId) : carryOn());
    } catch (failure) {
      // Only this code means that the request is gone, so only then is the record removed and the
      // dialog closed. Any other failure is thrown on with the record kept, which allows another
      // attempt.
      if (failureCode(failure) !== "capital_agreement_request_discarded") throw failure;
      stored.remove();
      notifyError(claimFailure(failure) ?? t("recipientRecovery.failed"), 7);
      onClose();
    }
  }

  // Drops the stored record without calling the agreement service, then reports the request as
  // settled.
  function discard() {
    stored.remove();
    onSettled();
  }

  return (
    <FormDialog
      title={t("recipientRecovery.title")}
      initialValues={BLANK}
      draftName={false}
      cancelLabel={t("recipientRecovery.later")}
      submitLabel={t("recipientRecovery.carryOn")}
      actions={({ isSubmitting }) => (
        <Button variant="tertiary" data-confirms disabled={isSubmitting} onClick={discard}>
          {t("recipientRecovery.discard")}
        </Button>
      )}
      onSubmit={(values, { keepEditing }) => finish(values).then(keepEditing)}
      onClose={onClose}
    >
      <output>{t(isUnconfirmed ? "recipientRecovery.unconfirmed" : "recipientRecovery.unclear")}</output>
      <DefinitionList layout="rows">
        <DefinitionItem label={t("provider.label")}>{providerName}</DefinitionItem>
        <DefinitionItem label={t("contractReference")}>{request.contract_reference}</DefinitionItem>
      </DefinitionList>
      {isUnconfirmed && (
        <>
          <BeneficiaryIdField />
          <CapitalReasonField least={LONG_REASON} />
          {props.offersDeposits && request.event_id && (
            <CheckboxField name="restarts" label={t("recipientRecovery.restart")} />
          )}
        </>
      )}
    </FormDialog>
  );
}
