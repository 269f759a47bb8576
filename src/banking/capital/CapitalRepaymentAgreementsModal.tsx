/*
 * Lists a brand's capital repayment agreements, or one beneficiary's, and leads to proposing a new
 * one. One view state picks between the list, the draft and the recovery of an interrupted
 * proposal. A stored recovery record decides the first view, so unfinished work comes up before
 * the list. From there an interrupted draft leads to the recovery, and a restart leads from the
 * recovery back to a draft.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Icon } from "@/kit/icons/Icon";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { sentenceGap } from "@/kit/values/sentences";
import { beneficiaryCurrency, beneficiaryDisplayName, type Beneficiary } from "../recipients/beneficiary";
import { currenciesForCountry } from "../currencies";
import { capitalConfigQuery, useCapitalAgreements } from "./agreement-service";
import { offersDeposits } from "./agreements/agreement-draft";
import { AgreementCard } from "./agreements/AgreementCard";
import { NewAgreementDialog } from "./agreements/NewAgreementDialog";
import { RecoveryDialog } from "./agreements/RecoveryDialog";
import type { Proposal } from "./agreements/useSendAgreement";
import { agreementRecovery, findAgreementRecovery, type AgreementRecoveryRecord } from "./capital-recovery";

/**
 * `restarted` carries the record that a draft is filled from; a draft without it starts anew.
 */
type View =
  | { name: "list" }
  | { name: "draft"; restarted?: AgreementRecoveryRecord }
  | { name: "recovery"; proposal: Proposal; isUnconfirmed: boolean };

function firstView(brandId: string, recipientId: string | undefined): View {
  // Without a given beneficiary, a record that the brand left open decides whose recovery is
  // shown. With none either, null stands for the record kept without a beneficiary.
  const beneficiaryId = recipientId ?? findAgreementRecovery(brandId)?.beneficiaryId ?? null;
  const record = agreementRecovery(brandId, beneficiaryId).read();
  if (!record) return { name: "list" };
  // A record with restartWith was already on its way to a new draft, so it goes on there; one
  // without it has to be settled in the recovery first.
  if (record.restartWith) return { name: "draft", restarted: record };
  return { name: "recovery", proposal: { beneficiaryId, record }, isUnconfirmed: false };
}

interface Props {
  brandId: string;
  /** Without one, the dialog is about all of the brand's agreements. */
  beneficiary?: Beneficiary;
  onClose: () => void;
}

export function CapitalRepaymentAgreementsModal({ brandId, beneficiary, onClose }: Props) {
  const { t } = useTranslation("banking");
  const brand = useOpenBrand();
  const settings = useQuery(capitalConfigQuery());
  const agreements = useCapitalAgreements(brandId, beneficiary?.id ?? null);
  // Storage is read on the first render only. Another beneficiary passed in later wouldn't change
  // the view, so a caller has to mount the dialog anew for it.
  const [view, setView] = useState(() => firstView(brandId, beneficiary?.id));
  const config = settings.data;
  const recipient = beneficiary && { id: beneficiary.id, name: beneficiaryDisplayName(beneficiary) };
  const toList = () => setView({ name: "list" });

  // Both this view and the recovery need the settings. Until these arrive, the list dialog below
  // shows their loading state, and the kept view then opens by itself.
  if (config && view.name === "draft")
    return (
      <NewAgreementDialog
        {...{ brandId, config, recipient }}
        defaultCurrency={
          (beneficiary && beneficiaryCurrency(beneficiary)) || currenciesForCountry(brand.country)[0] || ""
        }
        restarted={view.restarted}
        onInterrupted={(proposal, isUnconfirmed) => setView({ name: "recovery", proposal, isUnconfirmed })}
        onClose={() => {
          // Closing a restarted draft gives up the restart, or the next opening would lead
          // straight back to it. Storage is read again because the record may have changed since
          // the draft opened: one that no longer has restartWith is kept, as firstView would open
          // it as a recovery.
          if (view.restarted && agreementRecovery(brandId, null).read()?.restartWith)
            agreementRecovery(brandId, null).remove();
          toList();
        }}
      />
    );

  // Settling returns to the list, while closing leaves the whole dialog. The record isn't removed
  // here, so the recovery can come up again at the next opening.
  if (config && view.name === "recovery")
    return (
      <RecoveryDialog
        brandId={brandId}
        proposal={view.proposal}
        isUnconfirmed={view.isUnconfirmed}
        offersDeposits={offersDeposits(config)}
        onRestarted={(restarted) => setView({ name: "draft", restarted })}
        onSettled={toList}
        onClose={onClose}
      />
    );

  // With a beneficiary, the right to manage and loaded settings are enough. Without one, the
  // settings must also allow provider templates, as there is no recipient to propose to.
  const mayPropose =
    agreements.canManage && !!config && !!(recipient || config.capitalProviderBeneficiaryTemplatesEnabled);
  // The settings load before the agreements are shown, so a failure of either has its own state.
  // The hint about the revenue account looks only at the rows loaded so far, so it can first
  // appear after showing more.
  return (
    <BaseModal
      isOpen
      size="lg"
      title={recipient ? t("capitalRepayment.titleFor", { name: recipient.name }) : t("capitalRepayment.title")}
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" onClick={onClose}>
            {t("common.buttonClose")}
          </Button>
          {mayPropose && (
            <Button
              variant={agreements.data?.length ? "tertiary" : "primary"}
              startIcon={<Icon name="plus" />}
              onClick={() => setView({ name: "draft" })}
            >
              {t("capitalRepayment.propose")}
            </Button>
          )}
        </>
      }
    >
      <LoadState of={settings}>
        {() => (
          <LoadState
            of={agreements}
            empty={
              <EmptyState
                iconName="money"
                title={t("capitalRepayment.empty")}
                description={t("capitalRepayment.emptyBody")}
              />
            }
          >
            {(rows) => (
              <>
                <ul className="tw:flex tw:flex-col tw:gap-3">
                  {rows.map((agreement) => (
                    <AgreementCard
                      key={agreement.id}
                      brandId={brandId}
                      agreement={agreement}
                      canManage={agreements.canManage}
                      onDecided={onClose}
                    />
                  ))}
                </ul>
                <ShowMoreButton of={agreements} />
                {rows.some(({ repaymentSource }) => repaymentSource === "vault_deposits") && (
                  <p className="tw:mt-3 tw:text-sm tw:text-ink-soft">
                    {t("capitalRepayment.revenueAccount")}
                    {sentenceGap()}
                    <Link className="tw:link" to={`/brand/${brandId}/banking/global-accounts?capitalRevenueOnly=1`}>
                      {t("capitalRepayment.chooseRevenueAccount")}
                    </Link>
                  </p>
                )}
              </>
            )}
          </LoadState>
        )}
      </LoadState>
    </BaseModal>
  );
}
