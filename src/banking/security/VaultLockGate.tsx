/*
 * Shows a card with an unlock button in place of a brand's banking pages for as long as
 * useVaultLock reports them locked. The hook owns all the state: the button calls its unlock, and
 * the pages come back once locked turns false.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { useVaultLock } from "./useVaultLock";

interface VaultLockGateProps {
  brandId: string;
  userEmail: string;
  timeoutMs?: number;
  children: ReactNode;
}

export function VaultLockGate({ brandId, userEmail, timeoutMs, children }: VaultLockGateProps) {
  const { t } = useTranslation("vaultSca");
  // Without a timeoutMs the hook falls back to its own default of five minutes.
  const { locked, unlocking, unlockFailed, unlock } = useVaultLock(brandId, userEmail, timeoutMs);
  // While locked the children aren't rendered at all, so their queries can't refill the cache that
  // the lock has emptied.
  if (!locked) return children;
  return (
    <DashboardSectionShell title={t("banking:brandBanking.heading")}>
      <Card>
        <EmptyState
          iconName="clock-2"
          title={t("lock.title")}
          titleAs="h2"
          description={t("lock.body")}
          actions={
            <div className="tw:flex tw:flex-col tw:items-center tw:gap-4">
              {unlockFailed && (
                <Callout iconName="error-circle" role="alert">
                  {t("lock.failed")}
                </Callout>
              )}
              <Button disabled={unlocking} onClick={unlock}>
                {t(unlocking ? "lock.unlocking" : "lock.unlock")}
              </Button>
            </div>
          }
        />
      </Card>
    </DashboardSectionShell>
  );
}
