/*
 * Shares the banking account statuses of brands among the components below one provider. It
 * fetches nothing itself: whoever learns a status stores it through setAccountStatus, and the
 * getters answer from that state.
 */
import { createContext, use, useCallback, useMemo, useState, type ReactNode } from "react";

const STATUS_NOT_FETCHED = "NOT_FETCHED";

/**
 * Record keys are strings, so 12 and "12" mean the same brand.
 */
type BrandId = string | number;

interface BankingAccountStatus {
  /** The status of each brand's banking account that this page has read. */
  accountStatus: Record<string, string>;
  setAccountStatus: (brandId: BrandId, status: string) => void;
  getAccountStatus: (brandId: BrandId) => string;
  isAccountActive: (brandId: BrandId) => boolean;
  hasFetchedStatus: (brandId: BrandId) => boolean;
}

const StatusContext = createContext<BankingAccountStatus | null>(null);

export function BankingAccountStatusProvider({ children }: { children: ReactNode }) {
  const [accountStatus, setStatuses] = useState<Record<string, string>>({});
  // An unchanged status returns the same object, which spares the consumers a render. The function
  // itself never changes, so effects can depend on it.
  const setAccountStatus = useCallback(
    (brandId: BrandId, status: string) =>
      setStatuses((known) => (known[brandId] === status ? known : { ...known, [brandId]: status })),
    [],
  );
  // Built anew only when a status changes, so a render of the provider alone doesn't reach the
  // consumers.
  const value = useMemo(() => {
    const getAccountStatus = (brandId: BrandId) => accountStatus[brandId] ?? STATUS_NOT_FETCHED;
    return {
      accountStatus,
      setAccountStatus,
      getAccountStatus,
      isAccountActive: (brandId: BrandId) => getAccountStatus(brandId) === "ACTIVE",
      hasFetchedStatus: (brandId: BrandId) => getAccountStatus(brandId) !== STATUS_NOT_FETCHED,
    };
  }, [accountStatus, setAccountStatus]);
  return <StatusContext value={value}>{children}</StatusContext>;
}

export function useBankingAccountStatus(): BankingAccountStatus {
  const status = use(StatusContext);
  if (!status) throw new Error("useBankingAccountStatus needs a BankingAccountStatusProvider around it.");
  return status;
}
