/*
 * Picks what the overview shows in place of the account part while a brand's account is being
 * opened. `AccountSetup` settles who is looking, and only an owner who may set up finances and has
 * no active account goes on to `FinancialProfileSetup`. That component loads the profile and maps
 * its status to a panel, or back to `fallback`.
 */
import { useEffect, useEffectEvent, type ReactNode } from "react";
import { useNavigate } from "react-router";
import type { Brand } from "@/kernel/brands/brand";
import { financialProfilePath } from "@/kernel/roles/financial-profile-access";
import { useMay } from "@/kernel/roles/useMay";
import { LoadState } from "@/kit/status/LoadState";
import { useBankingAccount } from "../account/useBankingAccount";
import { isWithBank } from "./profile-status";
import { SubmittedProfile } from "./SubmittedProfile";
import { useFinancialProfile, type ExistingAccount } from "./useFinancialProfile";
import { VaultStatusPanel } from "./VaultStatusPanel";

interface AccountSetupProps extends ExistingAccount {
  brand: Brand;
  /** The overview's own account part. */
  fallback: ReactNode;
  onProviderActivated: () => unknown;
  onStartIdentityCheck: () => void;
}

/** Decides who opens the brand's account, and how. Only an owner does. */
export function AccountSetup(props: AccountSetupProps) {
  const { brand, hasExistingProviderAccount, fallback } = props;
  const opensByProfile = useMay("brand.financialSetup");
  const { isActive } = useBankingAccount(brand.id);
  // This comes after the hooks, which have to run on every render whoever is looking.
  if (!brand.isOwner) return hasExistingProviderAccount ? fallback : <VaultStatusPanel kind="ownerNeeded" />;
  return opensByProfile && !isActive ? <FinancialProfileSetup {...props} /> : fallback;
}

/**
 * A component of its own, so that the profile is asked for only on this path.
 */
function FinancialProfileSetup(props: AccountSetupProps) {
  const { brand, fallback, onProviderActivated, onStartIdentityCheck } = props;
  const navigate = useNavigate();
  const { query, status, profileOnlyForExistingAccount } = useFinancialProfile(brand.id, props);
  const toWizard = () => void navigate(financialProfilePath(brand.id));

  // An effect event calls the newest callback without making it a dependency, so a parent that
  // passes a new function on each render doesn't set off the effect again.
  const tellActivated = useEffectEvent(() => void onProviderActivated());
  // A brand that already had its account hasn't just been given one, so the parent isn't told.
  const isActivated = status === "active" && !profileOnlyForExistingAccount;
  useEffect(() => {
    if (isActivated) tellActivated();
  }, [isActivated]);

  return (
    <LoadState of={query}>
      {({ application }) => {
        if (profileOnlyForExistingAccount || status === "active" || status === "not_available") return fallback;
        if (isWithBank(status))
          return <SubmittedProfile brandId={brand.id} {...{ application, status, onStartIdentityCheck }} />;
        if (status === "waiting_for_consent_setup")
          return <VaultStatusPanel kind="waiting" onReviewDetails={toWizard} />;
        // Whatever status is left leads here, so a new one would be offered the wizard until it
        // gets its own case above.
        return <VaultStatusPanel kind="setup" onContinueSetup={toWizard} />;
      }}
    </LoadState>
  );
}
