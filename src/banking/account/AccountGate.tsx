/*
 * Reads the open brand's banking account and either passes its children through untouched or draws
 * a titled shell with the reason in their place. The reasons are tried in a fixed order: banking
 * switched off, loading, a failed read, no account, and last an account that isn't active. The
 * section only affects the title and some of the texts.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { titleKey } from "@/kernel/frame/navigation/nav-item";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { BANKING_SECTIONS, type BankingSection } from "../banking-sections";
import { accountGateStatusMessage } from "./banking-status";
import { useBankingAccount } from "./useBankingAccount";

/** Draws a money page once the brand's account is known to be active, and until then says why it doesn't. */
export function AccountGate({ section, children }: { section?: BankingSection; children: ReactNode }) {
  const { t } = useTranslation("banking");
  const brand = useOpenBrand();
  // Without banking the id is undefined, which keeps the account from being read.
  const { account, status, isActive, loading, isFetching, error, fetchAccount } = useBankingAccount(
    brand.isBankingEnabled ? brand.id : undefined,
  );
  // This comes before the error check, so a failed refetch doesn't take the page away while the
  // last known account is active.
  if (isActive) return children;

  // Two sections have their own wording; the others share the general one. For "invoices" the
  // missing account is explained by `wrapper.invoices.noAccount`.
  const texts = `wrapper.${section === "invoices" || section === "transactions" ? section : "accountGate"}`;
  const toOverview = (
    <Button as={Link} variant="tertiary" to={`/brand/${brand.id}/banking/overview`}>
      {t("wrapper.accountGate.toOverview")}
    </Button>
  );
  const notice = (title: string, description: string, actions?: ReactNode) => (
    <Card>
      <EmptyState iconName="bank" title={title} titleAs="h2" description={description} actions={actions} />
    </Card>
  );

  // The order matters. A query that is switched off stays pending, so a brand without banking
  // would show the loading panel for good if `loading` were tested first. A failed first read
  // leaves `account` null, so `error` has to come before the test for a missing account.
  function reason() {
    if (!brand.isBankingEnabled) return notice(t("wrapper.bankingNotEnabled"), t("wrapper.contactSupport"));
    if (loading) return <LoadingPanel rows={4} label={t("wrapper.loading")} />;
    if (error) {
      const title = t(section === "invoices" ? "wrapper.invoices.errorTitle" : "wrapper.errorPrefix");
      return <RetryPanel title={title} message={error} isRetrying={isFetching} onRetry={fetchAccount} />;
    }
    if (!account) return notice(t("createAccount.noAccountTitle"), t(`${texts}.noAccount`), toOverview);
    return notice(t(`${texts}.accountNotActive`), accountGateStatusMessage(status), toOverview);
  }

  const title = section ? t(`nav:${titleKey(BANKING_SECTIONS[section][1])}`) : t("brandBanking.heading");
  return <DashboardSectionShell title={title}>{reason()}</DashboardSectionShell>;
}
