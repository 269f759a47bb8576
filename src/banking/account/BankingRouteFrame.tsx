/*
 * Wraps banking pages at the time the routes are defined. The lock stands outermost and the
 * account gate inside it, unless a page brings its own gate. A brand without banking skips the
 * lock, but the account gate still applies and explains why the page is closed.
 */
import type { ComponentType, ReactNode } from "react";
import { Navigate } from "react-router";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useAppSelector } from "@/kernel/store/store";
import { AccountGate } from "./AccountGate";
import { BANKING_SECTIONS, type BankingSection } from "../banking-sections";
import { VaultLockGate } from "../security/VaultLockGate";

/** Stands around every banking page. Keyed by the brand, so nothing that one brand's page began reaches another's. */
export function BankingRouteFrame({ children }: { children: ReactNode }) {
  const brand = useOpenBrand();
  const email = useAppSelector((state) => state.auth.user?.email ?? "");
  if (!brand.isBankingEnabled) return children;
  return (
    <VaultLockGate key={brand.id} brandId={brand.id} userEmail={email}>
      {children}
    </VaultLockGate>
  );
}

const isSection = (name = ""): name is BankingSection => name in BANKING_SECTIONS;

/**
 * Call it once for each route and not during a render: each call makes a new component type, and
 * React would remount the page.
 */
export function inBankingFrame(Page: ComponentType, path: string, hasOwnGate: boolean): ComponentType {
  // The first path segment that names a section wins, so a path ending in "banking/invoices" gives
  // "invoices". Without a match it is undefined, and the gate uses its general texts.
  const section = path.split("/").find(isSection);
  return function BankingPage() {
    const page = <Page />;
    return (
      <BankingRouteFrame>{hasOwnGate ? page : <AccountGate section={section}>{page}</AccountGate>}</BankingRouteFrame>
    );
  };
}

export const ToOverview = () => <Navigate to={`/brand/${useOpenBrand().id}/banking/overview`} replace />;
