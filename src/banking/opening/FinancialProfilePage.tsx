/*
 * The page on which a brand fills in its financial profile and later sees how it stands. It first
 * reads the bank account, because whether one exists already is an input to `useFinancialProfile`,
 * and then chooses by the profile's status between the wizard, the submitted profile and a notice
 * about the account. A brand with an account from before keeps the wizard in every state of that
 * account.
 */
import { useEffect, useEffectEvent } from "react";
import { useTranslation } from "react-i18next";
import { Link, useNavigate } from "react-router";
import type { Brand } from "@/kernel/brands/brand";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { resolveClientName } from "@/kernel/client-name";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { DisclosurePanel } from "@/kit/layout/DisclosurePanel";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { vaultOverviewWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { useBankingAccount } from "../account/useBankingAccount";
import { PrimaryContactChangeForm } from "./PrimaryContactChangeForm";
import { isWithBank } from "./profile-status";
import { ProfileWizard } from "./ProfileWizard";
import { SubmittedProfile } from "./SubmittedProfile";
import { useFinancialProfile } from "./useFinancialProfile";

const overviewPath = (brandId: string) => `/brand/${brandId}/banking/overview`;

export function FinancialProfilePage() {
  const { t } = useTranslation("financialProfile");
  const brand = useOpenBrand();
  // The key mounts the content afresh when another brand is opened, so nothing typed or loaded for
  // one brand carries over to the next.
  return (
    <DashboardSectionShell
      title={t("navLabel")}
      subtitle={t("financialProfile.shell.description", { clientName: resolveClientName() })}
      width="focused"
      walkthroughId={vaultOverviewWalkthrough.anchors.account}
    >
      <FinancialProfileOnboarding key={brand.id} brand={brand} />
    </DashboardSectionShell>
  );
}

function FinancialProfileOnboarding({ brand }: { brand: Brand }) {
  const { t } = useTranslation("financialProfile", { keyPrefix: "financialProfile" });
  const bank = useBankingAccount(brand.isBankingEnabled ? brand.id : undefined);
  // Two separate facts: no account id means "no account" only when the account has been read.
  // While that read is under way or has failed, the second flag is false and the absence proves
  // nothing.
  const { query, status, profileOnlyForExistingAccount, providerSubmissionEnabled } = useFinancialProfile(brand.id, {
    hasExistingProviderAccount: !!bank.account?.account?.id,
    existingProviderAccountStateKnown: !bank.loading && !bank.error,
  });
  const navigate = useNavigate();

  // The menu's money pages open with the account.
  const readAccount = useEffectEvent(() => void (bank.account && !bank.isActive && bank.fetchAccount()));
  // Runs when the status changes and not with each new account answer, so an account that stays
  // inactive isn't read over and over. It is skipped where no account is held or it is already
  // active.
  useEffect(() => {
    if (status === "active") readAccount();
  }, [status]);

  const loading = <LoadingPanel rows={6} label={t("shell.loading")} />;
  if (brand.isBankingEnabled && bank.loading) return loading;
  // An error blocks the page only if no account is held. With an earlier answer at hand the page
  // goes on with that.
  if (bank.error && !bank.account)
    return <RetryPanel message={bank.error} isRetrying={bank.isFetching} onRetry={bank.fetchAccount} />;

  return (
    <LoadState of={query} loading={loading}>
      {(response) => {
        if (status === "not_available")
          return (
            <Card>
              <EmptyState iconName="bank" title={t("disabled.title")} description={t("disabled.description")} />
            </Card>
          );
        // Built once for the two branches below that show it.
        const wizard = <ProfileWizard brand={brand} response={response} isForBank={providerSubmissionEnabled} />;
        // Tested before the other statuses, as the profile here only adds to an account that
        // exists. With an active account the wizard is folded away under the notice; otherwise it
        // stays open.
        if (profileOnlyForExistingAccount)
          return (
            <>
              <AccountNotice brandId={brand.id} isActive={bank.isActive} />
              {bank.isActive ? <DisclosurePanel title={t("shell.details")}>{wizard}</DisclosurePanel> : wizard}
            </>
          );
        // Neither active nor with the bank means that the profile can still be filled in. The two
        // states that remain both get the form for changing the primary contact.
        if (status !== "active" && !isWithBank(status)) return wizard;
        return (
          <>
            {status === "active" ? (
              <AccountNotice brandId={brand.id} isActive />
            ) : (
              <SubmittedProfile
                brandId={brand.id}
                application={response.application}
                status={status}
                onStartIdentityCheck={() => void navigate(overviewPath(brand.id))}
              />
            )}
            <PrimaryContactChangeForm brandId={brand.id} />
          </>
        );
      }}
    </LoadState>
  );
}

/**
 * Tells how the account stands and links to the overview. An inactive account gets the warning and
 * the request to act.
 */
function AccountNotice({ brandId, isActive }: { brandId: string; isActive: boolean }) {
  const { t } = useTranslation("financialProfile", { keyPrefix: "financialProfile" });
  const clientName = resolveClientName();
  return (
    <Card>
      <EmptyState
        iconName={isActive ? "tick-circle" : "warning"}
        titleAs="h2"
        title={t(isActive ? "status.activeTitle" : "status.actionRequiredTitle")}
        description={t(isActive ? "status.activeDescription" : "status.actionRequiredDirectDescription", {
          clientName,
        })}
        actions={
          <Button as={Link} to={overviewPath(brandId)}>
            {t("actions.openVault")}
          </Button>
        }
      />
    </Card>
  );
}
