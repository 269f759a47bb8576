import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { profileQuery } from "./profile-service";
import { existingAccountMode, financialProfileStatus, isBeingChecked } from "./profile-status";
import { isProviderEnabled, submissionOf } from "./profile-status";

export interface ExistingAccount {
  hasExistingProviderAccount: boolean;
  /** The account was read without a failure. */
  existingProviderAccountStateKnown: boolean;
}

/** The brand's profile and what may be done with it. It follows the bank's check for a while. */
export function useFinancialProfile(brandId: string, account: ExistingAccount) {
  const query = usePolledQuery(profileQuery(brandId), {
    isBusy: (response) => isBeingChecked(financialProfileStatus(response)),
  });
  return {
    query,
    status: financialProfileStatus(query.data, { hasExistingAccount: account.hasExistingProviderAccount }),
    ...existingAccountMode({
      ...account,
      providerEnabled: isProviderEnabled(query.data),
      providerSubmission: submissionOf(query.data),
    }),
  };
}
