// The accounts at Stripe or Xendit through which a brand takes its buyers' payments.
import { queryOptions } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { contentOf, flag, id, moment, optional, parse, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";

/**
 * The shared shape of a method: the event's own record spreads these fields and adds to them, so a
 * change here reaches both.
 */
export const BrandPaymentMethod = record({
  id,
  provider: text,
  providerAccountRef: text,
  apiCode: text,
  nickname: text,
  isEligible: flag,
  isDefault: flag,
  /** Null where the server doesn't say: ask `isEmbeddedMethod`. */
  isEmbedded: optional(flag),
  canResumeOnboarding: flag,
  connectedByName: text,
  connectedAt: moment,
});
export type BrandPaymentMethod = Infer<typeof BrandPaymentMethod>;

const StripeAccountMove = record({ status: text, requiresOwnAccount: flag });
type StripeAccountMove = Infer<typeof StripeAccountMove>;

type WithProvider = Pick<BrandPaymentMethod, "provider">;
/**
 * Matches the beginning and ignores case, so "stripe", "Stripe" and "stripe_embedded" all count.
 */
export const isStripeMethod = ({ provider }: WithProvider): boolean => /^stripe/i.test(provider);
export const isXenditMethod = ({ provider }: WithProvider): boolean => /^xendit/i.test(provider);

/** Stripe's screens for it open inside the dashboard. Only a hosted account that was begun can be resumed at Stripe. */
export const isEmbeddedMethod = (method: BrandPaymentMethod): boolean =>
  isStripeMethod(method) && (method.isEmbedded ?? !(method.isEligible || method.canResumeOnboarding));

/**
 * The list query and the writes build on this one path, so they can't drift apart.
 */
export const paymentMethodsPath = (brandId: string) => `organizations/${brandId}/brand-payment-methods`;

/** Accounts are connected in other windows, so the list is read again whenever this one comes back. */
export const paymentMethodsQuery = (brandId: string) => ({
  ...listQuery({ path: paymentMethodsPath(brandId), of: BrandPaymentMethod }),
  refetchOnWindowFocus: "always" as const,
});

/** Null for a brand that needn't move. */
function normalizeStripeAccountMove(body: unknown): StripeAccountMove | null {
  const move = parse(StripeAccountMove, contentOf(body));
  // A status that isn't listed here counts as a move still to be made. The flag outweighs the
  // status: "completed" with `requiresOwnAccount` set still returns the move.
  return move.requiresOwnAccount || !["", "none", "completed"].includes(move.status) ? move : null;
}

export const stripeAccountMoveQuery = (brandId: string) =>
  queryOptions({
    queryKey: ["organizations", brandId, "stripe-account-requirement"],
    // Passing the signal on lets the request be aborted when the query is cancelled.
    queryFn: async ({ signal }) =>
      normalizeStripeAccountMove(
        (await apiClient.get(`organizations/${brandId}/stripe-account-requirement`, { signal })).data,
      ),
  });

/**
 * `accountVersion` picks the endpoint, and the other options become query parameters. Options that
 * are false or empty are left out, not sent as such.
 */
export interface ConnectLinkOptions {
  accountVersion?: "full" | "existing";
  desktop?: boolean;
  returnUrl?: string;
  createNew?: boolean;
  connectedAccountId?: string;
}

/**
 * For brand 10 with `accountVersion` "full" and `desktop` set, this gives
 * "brand/10/stripe-connect-full-link?desktop=1". Without options it gives
 * "brand/10/stripe-connect-link", with no question mark.
 */
export function stripeConnectLinkPath(brandId: string, options: ConnectLinkOptions = {}): string {
  const { accountVersion, desktop, returnUrl, createNew, connectedAccountId } = options;
  const query = new URLSearchParams();
  if (desktop) query.set("desktop", "1");
  // `URLSearchParams` encodes the address, so its own "?" and "&" don't mix with the parameters of
  // this path.
  if (returnUrl) query.set("return_url", returnUrl);
  if (createNew) query.set("create_new", "1");
  if (connectedAccountId) query.set("connected_account_id", connectedAccountId);
  const name = accountVersion ? `stripe-connect-${accountVersion}-link` : "stripe-connect-link";
  return `brand/${brandId}/${name}${query.size ? `?${query}` : ""}`;
}

/**
 * The writes take an optional attempt and pass it to the client unchanged. They don't refresh the
 * cached list, which is left to the caller.
 */
export const BrandPaymentMethodService = {
  setDefault: (brandId: string, methodId: string, attempt?: Attempt) =>
    apiClient.post(`${paymentMethodsPath(brandId)}/${methodId}/default`, undefined, attempt),
  rename: (brandId: string, methodId: string, nickname: string, attempt?: Attempt) =>
    apiClient.patch(`${paymentMethodsPath(brandId)}/${methodId}`, { data: { attributes: { nickname } } }, attempt),
  archive: (brandId: string, methodId: string, attempt?: Attempt) =>
    apiClient.delete(`${paymentMethodsPath(brandId)}/${methodId}`, attempt),
  /** As the server sent it: check it before following it. */
  async getStripeConnectLink(brandId: string, options?: ConnectLinkOptions): Promise<string | null> {
    const { data } = await apiClient.get(stripeConnectLinkPath(brandId, options));
    // An answer with an empty link becomes null, so callers have one case to test for.
    return parse(record({ connectLink: text }), contentOf(data)).connectLink || null;
  },
  createXenditAccount: (brandId: string, email: string, attempt?: Attempt) =>
    apiClient.post(`brand/${brandId}/xendit/create_managed_account`, { data: { attributes: { email } } }, attempt),
};
