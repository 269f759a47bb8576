/*
 * Runs the dialogs for managing capital providers' accounts as one flow, showing one step at a
 * time. The steps object holds the current view and moves between views, while the chosen provider
 * is kept here so that it outlasts each step. Any view without a case of its own falls to the
 * overview.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useBankingAccount } from "../account/useBankingAccount";
import { AccountStep } from "./accounts/AccountStep";
import { ConfirmStep } from "./accounts/ConfirmStep";
import { OverviewStep } from "./accounts/OverviewStep";
import { ReconcileStep } from "./accounts/ReconcileStep";
import { RolloutStep } from "./accounts/RolloutStep";
import { useAccountSteps } from "./accounts/useAccountSteps";
import type { Named } from "./capital-fields";
import { openRollouts } from "./capital-recovery";
import { NewDestinationDialog, NewProviderDialog } from "./provider-dialogs";

interface Props {
  brandId: string;
  onClose: () => void;
  /** The provider to start with. */
  provider?: Named | null;
  /** For a caller that waits for an account: called in place of the return to the overview. */
  onComplete?: () => void;
}

/** Capital providers, their destinations, and the bank account that each destination is repaid into. */
export function CapitalProviderAccountsModal({ brandId, onClose, onComplete, provider: first = null }: Props) {
  const { t } = useTranslation("banking", { keyPrefix: "capitalProviderAccounts" });
  // Empty until the account is known; the account step refuses to save without it.
  const platformAccountId = useBankingAccount(brandId).account?.platformAccountId ?? "";
  const steps = useAccountSteps(brandId, platformAccountId, onComplete);
  // Worked out on the first render only. Without a given provider, it takes the one of the last
  // open rollout, so that unfinished work comes up first.
  const [provider, setProvider] = useState(() => first ?? openRollouts.all().at(-1)?.provider ?? null);
  const { step, toOverview } = steps;

  // onCreated only selects the new provider; the way back to the overview is onClose. A new
  // destination returns there on both.
  switch (step.view) {
    case "provider":
      return (
        <NewProviderDialog
          brandId={brandId}
          success={t("providerCreated")}
          failure={t("providerCreateError")}
          onCreated={setProvider}
          onClose={toOverview}
        />
      );
    case "destination":
      return (
        <NewDestinationDialog
          brandId={brandId}
          providerId={step.providerId}
          success={t("destinationCreated")}
          failure={t("destinationCreateError")}
          onCreated={toOverview}
          onClose={toOverview}
        />
      );
    case "account":
      return <AccountStep steps={steps} {...step} />;
    case "confirm":
      return <ConfirmStep steps={steps} {...step} />;
    case "reconcile":
      return <ReconcileStep steps={steps} pending={step.pending} onClose={onClose} />;
    case "rollout":
      return <RolloutStep steps={steps} rolloutId={step.rolloutId} onClose={onClose} />;
    default:
      return <OverviewStep steps={steps} provider={provider} onChoose={setProvider} onClose={onClose} />;
  }
}
