/*
 * Lays out a brand's banking home and decides which stage of it to show. A brand without banking
 * gets an explanation; otherwise the account is loaded, and its state leads to the form for
 * opening one, to the account card alone, or to the full page with money, tasks and events.
 * Loading, errors and the onboarding dialog are handled in one place, and the parts below it
 * report back through callbacks.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import type { Brand } from "@/kernel/brands/brand";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useMay } from "@/kernel/roles/useMay";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { vaultOverviewWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { AccountSetup } from "../../opening/AccountSetup";
import { CreateAccountForm } from "../../opening/CreateAccountForm";
import { OnboardingDialog } from "../../opening/OnboardingDialog";
import { useBankingAccount } from "../../account/useBankingAccount";
import { FinanceHelpPanel } from "../proposals/FinanceHelpPanel";
import { AccountCard } from "./AccountCard";
import { MoneyTile } from "./MoneyTile";
import { StaffSwitch } from "./StaffSwitch";
import { AttentionTile, EventsTile, QuickActions } from "./tiles";

export function BrandBankingOverview() {
  const { t } = useTranslation("vault");
  const brand = useOpenBrand();
  // Staff get the switch whether banking is on or off. Its `key` is the brand's id, so a
  // half-filled form doesn't carry over to another brand.
  const isStaff = useMay("staff");
  return (
    <DashboardSectionShell
      title={t("home.title")}
      subtitle={t("home.subtitle")}
      documentTitle={t("banking:documentTitle.banking")}
      walkthroughId={vaultOverviewWalkthrough.anchors.intro}
    >
      {brand.isBankingEnabled ? (
        <AccountPlace brand={brand} />
      ) : (
        <Card>
          <EmptyState
            iconName="bank"
            titleAs="h2"
            title={t("banking:brandBanking.notEnabledTitle")}
            description={t("banking:brandBanking.notEnabledBody")}
          />
        </Card>
      )}
      {isStaff && <StaffSwitch key={brand.id} brand={brand} />}
    </DashboardSectionShell>
  );
}

/**
 * Loads the account and picks what stands in its place. Both the setup and the account card can
 * open the same onboarding dialog, which is why its state is held here, above them.
 */
function AccountPlace({ brand }: { brand: Brand }) {
  const { t } = useTranslation("vault");
  const { account, isActive, loading, isFetching, error, fetchAccount } = useBankingAccount(brand.id);
  const [isOnboarding, setIsOnboarding] = useState(false);
  const startIdentityCheck = () => setIsOnboarding(true);
  // Called before the early return below, as hooks must run in the same order on each render. It
  // stays off while loading, when the parts it points at aren't on the page yet.
  useWalkthrough(vaultOverviewWalkthrough, { enabled: !loading });

  if (loading)
    return (
      <Card title={t("banking:accountInfo.cardTitle")} aria-busy>
        <LoadingPanel rows={4} label={t("banking:common.loading")} />
      </Card>
    );
  // An account that isn't active yet shows its card without the tiles. This is handed to
  // `AccountSetup` as its fallback and isn't rendered here directly.
  const ownPart = account ? (
    <>
      {isActive && <HomeBody brandId={brand.id} />}
      <AccountCard brandId={brand.id} onStartIdentityCheck={startIdentityCheck} />
    </>
  ) : (
    <CreateAccountForm brand={brand} onAccountCreated={fetchAccount} />
  );
  // If loading failed and no account is known, just the retry panel appears: offering to open an
  // account would be wrong when one may exist. If an account is known despite the error, it stays
  // visible below the panel, and `AccountSetup` is told that the state is uncertain. Without an
  // error, a missing account means there is none.
  return (
    <>
      {error && <RetryPanel title={t("home.accountError")} isRetrying={isFetching} onRetry={fetchAccount} />}
      {(account || !error) && (
        <AccountSetup
          brand={brand}
          hasExistingProviderAccount={!!account}
          existingProviderAccountStateKnown={!error}
          fallback={ownPart}
          onProviderActivated={fetchAccount}
          onStartIdentityCheck={startIdentityCheck}
        />
      )}
      {isOnboarding && <OnboardingDialog brandId={brand.id} onClose={() => setIsOnboarding(false)} />}
    </>
  );
}

/**
 * Rendered for active accounts alone, so the tiles in it don't ask for balances or events before
 * then.
 */
function HomeBody({ brandId }: { brandId: string }) {
  return (
    <>
      <MoneyTile brandId={brandId} />
      <div className="tw:grid tw:gap-4 tw:lg:grid-cols-[2fr_1fr]">
        <div className="tw:grid tw:min-w-0 tw:grid-cols-1 tw:grid-rows-[auto_1fr] tw:gap-4">
          <AttentionTile brandId={brandId} />
          <EventsTile brandId={brandId} />
        </div>
        <QuickActions brandId={brandId} />
      </div>
      <FinanceHelpPanel brandId={brandId} />
    </>
  );
}
