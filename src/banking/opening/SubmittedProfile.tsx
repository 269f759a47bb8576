/*
 * Turns the status of a submitted profile into one of three panels and offers a refresh of the
 * brand's banking data. The bank's requests appear inside the panel only when the user is needed
 * and the application is at hand.
 */
import { useState } from "react";
import { refresh } from "@/kernel/cache/refresh";
import { bankingKeys } from "../banking-keys";
import type { Application } from "./profile";
import { ProviderRequestsPanel } from "./ProviderRequestsPanel";
import { VaultStatusPanel } from "./VaultStatusPanel";

interface Props {
  brandId: string;
  application: Application | null;
  status: string;
  onStartIdentityCheck: () => void;
}

/** A profile that is with the bank: being checked, asked about, or set aside. */
export function SubmittedProfile({ brandId, application, status, onStartIdentityCheck }: Props) {
  const [isRefreshing, setIsRefreshing] = useState(false);
  // A status other than these two, even an unknown one, is shown as still being checked.
  const kind = status === "needs_you" ? "needsYou" : status === "paused" ? "paused" : "checking";
  function readAgain() {
    setIsRefreshing(true);
    // `finally` also runs when the refresh fails, so the button can't stay busy.
    void refresh({ queryKey: bankingKeys.root(brandId) }).finally(() => setIsRefreshing(false));
  }
  return (
    <VaultStatusPanel kind={kind} refreshing={isRefreshing} onRefresh={readAgain}>
      {kind === "needsYou" && application && (
        <ProviderRequestsPanel {...{ brandId, application, onStartIdentityCheck }} />
      )}
    </VaultStatusPanel>
  );
}
