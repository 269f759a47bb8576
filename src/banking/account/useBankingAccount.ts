import { queryOptions, useQuery } from "@tanstack/react-query";
import { useEffect } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { failureCode, failureStatus } from "@/kernel/api/failures";
import { optional, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { queryClient } from "@/kernel/cache/query-client";
import { bankingErrorText } from "../banking-errors";
import { bankingKeys } from "../banking-keys";
import { bankingPath } from "../requests/banking-reads";
import { useBankingAccountStatus } from "../BankingAccountStatusProvider";

const Standing = { status: text };

const BankingAccount = record({
  /** The account at the provider. */
  account: optional(record({ id: text, ...Standing }, { keepsOthers: true })),
  metadata: optional(record(Standing, { keepsOthers: true })),
  platformAccountId: text,
});
export type BankingAccount = Infer<typeof BankingAccount>;

/** In upper case. The platform's word goes before the provider's; "" without an account. */
const accountStatusOf = (account: BankingAccount | null | undefined): string =>
  (account?.metadata?.status || account?.account?.status || "").toUpperCase();

/** Null where the brand has no account. */
const bankingAccountQuery = (brandId: string) =>
  queryOptions({
    queryKey: bankingKeys.account(brandId),
    async queryFn({ signal }) {
      try {
        return readAnswer(BankingAccount, await apiClient.get(bankingPath(brandId, "account"), { signal }));
      } catch (failure) {
        if (failureStatus(failure) === 404 || failureCode(failure) === "ACCOUNT_NOT_FOUND") return null;
        throw failure;
      }
    },
  });

/** Opens the account, which every reader of it then sees. */
export async function createBankingAccount(brandId: string, body: object): Promise<BankingAccount> {
  const account = readAnswer(BankingAccount, await apiClient.post(bankingPath(brandId, "account"), body));
  queryClient.setQueryData(bankingAccountQuery(brandId).queryKey, account);
  return account;
}

/** Whether the brand has an account to use; undefined while that isn't known. Without a brand nothing is read. */
export const useHasActiveAccount = (brandId: string | undefined): boolean | undefined => {
  const { data } = useQuery({ ...bankingAccountQuery(brandId ?? "no-brand"), enabled: !!brandId });
  return brandId && data === undefined ? undefined : accountStatusOf(data) === "ACTIVE";
};

/** The brand's account, whose status also goes to the menus. Without a brand nothing is read. */
export function useBankingAccount(brandId: string | undefined) {
  const { t } = useTranslation("banking");
  const { setAccountStatus } = useBankingAccountStatus();
  const query = useQuery({ ...bankingAccountQuery(brandId ?? "no-brand"), enabled: !!brandId });
  const status = accountStatusOf(query.data);
  const isKnown = query.data !== undefined;

  useEffect(() => {
    if (brandId && isKnown) setAccountStatus(brandId, status);
  }, [brandId, isKnown, status, setAccountStatus]);

  return {
    account: query.data ?? null,
    status,
    isActive: status === "ACTIVE",
    loading: query.isPending,
    isFetching: query.isFetching,
    error: query.isError ? bankingErrorText(query.error, t("errors.loadAccount")) : null,
    fetchAccount: () => query.refetch(),
  };
}
