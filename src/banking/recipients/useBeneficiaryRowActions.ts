/*
 * Offers the trust steps of a recipient as menu entries and carries out the chosen one.
 * `trustActionsOf` decides which entries appear, and a click hands the recipient and action to one
 * shared `useBankingWrite`. That write supplies the dialog, posts the step and refreshes the
 * brand's recipients. The caller has to render the returned `dialog` beside its rows, or the
 * question has nowhere to appear.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { failureStatus } from "@/kernel/api/failures";
import { refresh } from "@/kernel/cache/refresh";
import { beneficiaryKeys } from "../banking-keys";
import { bankingPath } from "../requests/banking-reads";
import { beneficiaryDisplayName, maskedAccount, type Beneficiary } from "./beneficiary";
import { useBankingWrite } from "../useBankingWrite";
import { trustActionsOf, trustStepOf, type TrustAction } from "./trust";

const toneOf = (action: TrustAction) => (action === "reject" || action === "revoke" ? ("danger" as const) : undefined);

export const beneficiaryPath = (brandId: string, id: string): string =>
  bankingPath(brandId, `beneficiaries/${encodeURIComponent(id)}`);

interface Step {
  recipient: Beneficiary;
  action: TrustAction;
}

/** A recipient's menu entries about trust, and the dialog in which each asks first. */
export function useBeneficiaryRowActions(brandId: string, may: { revoke: boolean; reviewPromoters: boolean }) {
  const { t } = useTranslation("banking");
  const all = { queryKey: beneficiaryKeys.all(brandId) };
  const step = useBankingWrite({
    brandId,
    async write({ recipient, action }: Step, attempt) {
      // These two decide on a waiting request and must name it. `trustActionsOf` offers them only
      // where that id is set.
      const body = action === "approve" || action === "reject" ? { action_id: recipient.trust.id } : {};
      try {
        await apiClient.post(`${beneficiaryPath(brandId, recipient.id)}/trust/${action}`, body, attempt);
      } catch (failure) {
        // Somebody else was quicker.
        if (failureStatus(failure) === 409) void refresh(all);
        // Thrown on even after the refresh, so that the write still counts as failed.
        throw failure;
      }
    },
    refreshes: all,
    summary: ({ recipient, action }) => ({
      kind: action === "request" || action === "approve" ? "trustRecipient" : "otherAction",
      payeeName: beneficiaryDisplayName(recipient),
    }),
    // `name` picks only the texts. Resolving a review reads "resolveReview" here while the path
    // above still posts "revoke".
    confirm({ recipient, action }) {
      const name = trustStepOf(recipient, action);
      const about = { name: beneficiaryDisplayName(recipient), account: maskedAccount(recipient) };
      return {
        title: t(`beneficiaryTrust.${name}.title`),
        message: t(`beneficiaryTrust.${name}.message`, about),
        confirmLabel: t(`beneficiaryTrust.menu.${name}`),
        tone: toneOf(action),
      };
    },
    success: (_, { recipient, action }) => t(`beneficiaryTrust.${trustStepOf(recipient, action)}.done`),
    failure: t("beneficiaryTrust.failed"),
  });

  // The first entry is `false` unless a promoter's details may be reviewed, so callers must skip
  // it. For promoters no trust steps follow.
  const beneficiaryRowActions = (recipient: Beneficiary) => [
    !!recipient.promoterRecipient &&
      may.reviewPromoters && {
        id: "review-promoter-recipient",
        label: t("beneficiaries.promoterReview"),
        to: `/brand/${brandId}/team/commission/payouts/bank-details`,
      },
    ...trustActionsOf(recipient, may.revoke).map((action) => ({
      id: `${action}-trust`,
      label: t(`beneficiaryTrust.menu.${trustStepOf(recipient, action)}`),
      variant: toneOf(action),
      onClick: () => step.start({ recipient, action }),
    })),
  ];
  return { beneficiaryRowActions, dialog: step.dialog };
}
