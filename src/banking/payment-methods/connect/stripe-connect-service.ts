/*
 * Asks the server for Stripe account sessions and for the brand behind an account. A session
 * without an account id first creates an account, whose id is kept in the query cache, so that
 * later attempts for the brand reuse it. Once the brand's methods list that account,
 * forgetListedAccount drops the id, and the next request without an account creates a new one.
 * Answers are parsed, and those with empty fields are refused.
 */
import { apiClient } from "@/kernel/api/api-client";
import { contentOf, parse, record, text, type Infer } from "@/kernel/api/record";
import { queryClient } from "@/kernel/cache/query-client";
import type { BrandPaymentMethod } from "../payment-method-service";

const StripeAccountSession = record({ connectedAccountId: text, clientSecret: text, publishableKey: text });
type StripeAccountSession = Infer<typeof StripeAccountSession>;

const AccountOfBrand = record({ brandId: text, connectedAccountId: text });

/**
 * Each call posts a creation, so go through createAccountOnce, not straight here.
 */
async function createConnectedAccount(brandId: string): Promise<string> {
  const { data } = await apiClient.post(`brand/${brandId}/stripe-connect-create-account?create_new=1`);
  const { connectedAccountId } = parse(AccountOfBrand, contentOf(data));
  if (!connectedAccountId) throw new Error("stripe-connect-create-account: missing data.connectedAccountId");
  return connectedAccountId;
}

/**
 * Creating and forgetting must use the same key, or a listed account would stay cached and be
 * reused for the next one.
 */
const createdAccountKey = (brandId: string) => ["created-stripe-account", brandId];

/** One account, however often its session fails or its dialog is closed before the brand's methods list it. */
const createAccountOnce = (brandId: string) =>
  queryClient.ensureQueryData({
    queryKey: createdAccountKey(brandId),
    // Calls made while the request runs share it. The id is kept without a time limit, as no
    // component observes it. A failure stores no id and isn't retried by itself, so the next call
    // posts again.
    queryFn: () => createConnectedAccount(brandId),
    gcTime: Infinity,
    retry: false,
  });

/** Once it is listed, the list tells whether it is to be continued. */
export function forgetListedAccount(brandId: string, methods: BrandPaymentMethod[]): void {
  const queryKey = createdAccountKey(brandId);
  // Undefined if no account was created since the last one was forgotten; there is then nothing to
  // remove.
  const accountId = queryClient.getQueryData(queryKey);
  if (methods.some(({ providerAccountRef }) => providerAccountRef === accountId))
    queryClient.removeQueries({ queryKey });
}

export const StripeConnectService = {
  /** Without an account, for a new one. */
  async createAccountSession(of: { brandId: string; connectedAccountId: string }): Promise<StripeAccountSession> {
    // An empty id counts as none. With "" the created account's id is awaited and sent; a given id
    // is sent as it is and creates nothing.
    const body = { connected_account_id: of.connectedAccountId || (await createAccountOnce(of.brandId)) };
    const { data } = await apiClient.post(`brand/${of.brandId}/stripe-connect-account-session`, body);
    const session = parse(StripeAccountSession, contentOf(data));
    // The created account stays cached when this throws, so another attempt asks for a session for
    // the same account.
    if (!session.connectedAccountId || !session.clientSecret || !session.publishableKey)
      throw new Error("stripe-connect-account-session: missing connectedAccountId, clientSecret, or publishableKey");
    return session;
  },

  async lookupConnectEmailAccount(accountId: string) {
    const { data } = await apiClient.get("stripe/connect-redirect", { params: { connected_account_id: accountId } });
    const found = parse(AccountOfBrand, contentOf(data));
    // The redirect needs both values for its address, so half an answer counts as a failure.
    if (!found.brandId || !found.connectedAccountId)
      throw new Error("stripe/connect-redirect: missing brandId or connectedAccountId");
    return found;
  },
};
