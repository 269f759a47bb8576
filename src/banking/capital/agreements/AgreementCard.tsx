/*
 * Shows one repayment agreement as a list item and lets a permitted user approve or reject it. The
 * state decides what appears: a pending one shows its recipient and the decision buttons, a
 * started one the full figures and the advances panel, and a rejected one neither buttons nor
 * panel. A button sets `action`, which opens the dialog for that decision; submitting calls
 * `decide`, which sends the reason and refreshes the cached agreements.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useEvent } from "@/kernel/events/event-query";
import { useFormat } from "@/kernel/format/useFormat";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { DefinitionItem } from "@/kit/display/DefinitionList";
import { NamedItem } from "@/kit/layout/NamedItem";
import { beneficiaryDisplayName, maskedAccount, useBeneficiary } from "../../recipients/beneficiary";
import { AgreementBadge, AgreementTerms, figuresOf, hasStarted } from "../agreement-display";
import { useCapitalAgreementDecision, type Decision } from "../agreement-service";
import { CapitalReasonField } from "../capital-fields";
import { formatDecimal, SHORT_REASON, type CapitalRepaymentAgreement } from "../capital-records";
import { CapitalAdvancesPanel } from "./CapitalAdvancesPanel";

interface Props {
  brandId: string;
  agreement: CapitalRepaymentAgreement;
  /**
   * Applies to recording advances, and just where the agreement has no `canRecordAdvances` of its
   * own; an explicit false there wins.
   */
  canManage: boolean;
  onDecided: () => void;
}

export function AgreementCard({ brandId, agreement, canManage, onDecided }: Props) {
  const { t } = useTranslation("banking", { keyPrefix: "capitalRepayment" });
  const format = useFormat();
  // Besides the pending state, the decision buttons hang on this permission and not on
  // `canManage`.
  const mayDecide = useMay("brand.moveMoney");
  // Unset while no dialog is open; otherwise it picks the dialog's texts and tone and the decision
  // that is sent.
  const [action, setAction] = useState<Decision["action"]>();
  // The recipient passed here must be the agreement's own, as the decision's receipt is compared
  // with it.
  const decide = useCapitalAgreementDecision(brandId, agreement.beneficiaryId, onDecided);
  const { state, currency, catchUpFrom } = agreement;
  const isPending = state === "pending";
  // The recipient's id is handed over just while the agreement is pending, since its row is shown
  // only then.
  const recipient = useBeneficiary(brandId, isPending ? agreement.beneficiaryId : "").data;
  // Names fall back in turn: agreement 12 with no provider name and no loaded recipient appears as
  // "#12".
  const provider = agreement.providerName || (recipient ? beneficiaryDisplayName(recipient) : `#${agreement.id}`);
  // The event is looked up just when the agreement lacks its name. Until it arrives,
  // `AgreementTerms` shows the text of the scope; afterwards it gets a copy with the name filled
  // in, so the agreement passed in stays unchanged.
  const event = useEvent(agreement.eventName ? null : agreement.eventId).data;
  return (
    <NamedItem
      as="li"
      aria-label={provider}
      className="tw:flex tw:flex-col tw:gap-4 tw:rounded-control tw:border tw:border-line tw:p-4"
    >
      <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
        <h3 className="tw:text-base tw:font-semibold tw:text-ink">{provider}</h3>
        <AgreementBadge state={state} />
      </div>
      <AgreementTerms agreement={event ? { ...agreement, eventName: event.displayName } : agreement}>
        {isPending && (
          <DefinitionItem label={t("recipientLabel")}>
            {recipient && `${beneficiaryDisplayName(recipient)} ${maskedAccount(recipient)}`}
          </DefinitionItem>
        )}
        {figuresOf(agreement).map(([name, decimal]) => (
          <DefinitionItem key={name} label={t(`figures.${name}`)}>
            {formatDecimal(decimal, currency)}
          </DefinitionItem>
        ))}
      </AgreementTerms>
      {hasStarted(agreement) && (
        <CapitalAdvancesPanel
          brandId={brandId}
          agreement={agreement}
          mayRecord={agreement.canRecordAdvances ?? canManage}
        />
      )}
      {isPending && mayDecide && (
        <div className="tw:flex tw:justify-end tw:gap-2">
          <Button variant="tertiary" onClick={() => setAction("reject")}>
            {t("decision.reject.action")}
          </Button>
          <Button onClick={() => setAction("approve")}>{t("decision.approve.action")}</Button>
        </div>
      )}
      {action && (
        <FormDialog
          title={t(`decision.${action}.title`)}
          tone={action === "reject" ? "danger" : "default"}
          initialValues={{ reason: "" }}
          draftName={false}
          staysWhileSubmitting
          submitLabel={t(`decision.${action}.action`)}
          onSubmit={({ reason }) => decide({ agreementId: agreement.id, action, reason: reason.trim() })}
          onClose={() => setAction(undefined)}
        >
          <p>{t(`decision.${action}.body`, { provider, most: formatDecimal(agreement.maximumRepayment, currency) })}</p>
          {action === "approve" && catchUpFrom && (
            <p>{t("decision.approve.catchUp", { from: format.moment(catchUpFrom) })}</p>
          )}
          <CapitalReasonField least={SHORT_REASON} isFirst />
        </FormDialog>
      )}
    </NamedItem>
  );
}
