/*
 * Lets a promoter see and edit the billing details and bank accounts that payouts rely on. One
 * query feeds both sections, so they work from the same copy and the same version of the details.
 * Neither section mounts before that copy has loaded.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { payoutDetailsWalkthrough } from "@/kit/walkthrough/definitions/promoters";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { BankAccountsSection } from "./BankAccountsSection";
import { BillingSection } from "./BillingSection";
import { inPayoutWords } from "../commission/load-failure";
import { payoutDetailsQuery } from "./payout-details-service";

export function MyCommissionPayoutDetailsPage() {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "payoutDetails" });
  const details = useQuery(payoutDetailsQuery);
  // Waits for the data, since the sections that the walkthrough is about aren't on the page before
  // then.
  useWalkthrough(payoutDetailsWalkthrough, { enabled: !!details.data });
  return (
    <DashboardSectionShell title={t("title")} back={{ to: "/my-commission", label: t("back") }} width="focused">
      <LoadState
        of={inPayoutWords(details, t("loadFailedBody"))}
        loading={<LoadingPanel rows={6} label={t("loading")} />}
        failedTitle={t("loadFailedTitle")}
      >
        {(loaded) => (
          <>
            <BillingSection details={loaded} />
            <BankAccountsSection details={loaded} />
          </>
        )}
      </LoadState>
    </DashboardSectionShell>
  );
}
