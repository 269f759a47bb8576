// Providers belong to the platform. Their keys name the open brand all the same, so that its lock drops them.
import { queryOptions } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { readRecord } from "@/kernel/api/loose-values";
import { readPage } from "@/kernel/api/page";
import { readAnswer } from "@/kernel/api/record";
import { bankingKey } from "../banking-keys";
import { useBankingWrite } from "../useBankingWrite";
import {
  CapitalProvider,
  CapitalProviderDestination,
  Rollout,
  TemplateAnswer,
  TemplateReview,
} from "./capital-records";
import type { TemplateRecoveryRecord } from "./capital-recovery";
import { useCursorPages } from "./cursor-pages";

/**
 * The hooks and queries below pass the brand first and then each value their request depends on,
 * so another search, currency or provider gets its own cached answer. A value added to a request
 * has to be added to its key too, or React Query would show the answer to the earlier one.
 */
export const capitalProviderKeys = {
  list: bankingKey("capital", "providers"),
  destinationRoot: bankingKey("capital", "destinations"),
  destinations: bankingKey("capital", "destinations"),
  templateRoot: bankingKey("capital", "template"),
  rollout: bankingKey("capital", "rollout"),
};

type Headers = Record<string, string>;
interface DestinationFilter {
  accountCurrency: string;
  bankCountryCode?: string;
}

const PROVIDERS = "banking/capital/providers";
/**
 * Also the base of the template paths. Provider 7 gives
 * `banking/capital/providers/7/destinations`.
 */
const destinationsPath = (providerId: number) => `${PROVIDERS}/${providerId}/destinations`;
const rolloutPath = (rolloutId: number) => `banking/capital/rollouts/${rolloutId}`;

/**
 * Shared by creating and reconciling. Both send the same request id and the same expectations from
 * the recovery record, and differ only in `step` and in what `account` adds to the body. `account`
 * is spread last, so a key it shared with the fixed fields would replace them.
 */
async function writeTemplate(step: string, change: TemplateRecoveryRecord, account: object, headers: Headers) {
  const body = {
    request_id: change.requestId,
    platform_account_id: change.platformAccountId,
    expected_current_template_id: change.expectedCurrentTemplateId,
    expected_affected_agreements: change.expectedAffectedAgreements,
    reason: change.reason,
    ...account,
  };
  // `step` may hold a slash: destination 3 of provider 7 with `templates/reconcile` ends in
  // `/7/destinations/3/templates/reconcile`.
  const path = `${destinationsPath(change.providerId)}/${change.destinationId}/${step}`;
  return readAnswer(TemplateAnswer, await apiClient.post(path, body, { headers }));
}

export const CapitalProviderService = {
  async list(search: string, signal: AbortSignal, cursor?: string) {
    // An empty search becomes `undefined`, so it is not passed on as a filter for empty text. The
    // first page is asked for without a cursor.
    const params = { search: search || undefined, cursor };
    return readPage(CapitalProvider, (await apiClient.get(PROVIDERS, { params, signal })).data);
  },
  async listDestinations(
    providerId: number,
    signal?: AbortSignal,
    cursor?: string,
    filter?: DestinationFilter,
    search = "",
  ) {
    // Both stay `undefined` without a filter, and the country does so as well when only a currency
    // is given.
    const only = { account_currency: filter?.accountCurrency, bank_country_code: filter?.bankCountryCode };
    const params = { ...only, search: search || undefined, cursor };
    const answer = await apiClient.get(destinationsPath(providerId), { params, signal });
    return readPage(CapitalProviderDestination, answer.data);
  },
  // The values go out as the caller built them. `readAnswer` takes the whole response, whereas
  // `readPage` above is handed its `data`.
  create: async (values: object) => readAnswer(CapitalProvider, await apiClient.post(PROVIDERS, values)),
  createDestination: async (providerId: number, values: object) =>
    readAnswer(CapitalProviderDestination, await apiClient.post(destinationsPath(providerId), values)),
  async readReview(providerId: number, destinationId: number, signal?: AbortSignal) {
    const path = `${destinationsPath(providerId)}/${destinationId}/template-review`;
    return readAnswer(TemplateReview, await apiClient.get(path, { signal }));
  },
  // Nests the bank details under `beneficiary`, while `reconcileTemplate` sends only an id taken
  // from the change itself.
  createTemplate: (change: TemplateRecoveryRecord, beneficiary: object, headers: Headers) =>
    writeTemplate("templates", change, { beneficiary }, headers),
  reconcileTemplate: (change: TemplateRecoveryRecord, headers: Headers) =>
    writeTemplate("templates/reconcile", change, { beneficiary_id: change.beneficiaryId }, headers),
  // Hands back the raw response, as does `reconcileRolloutItem`, so a caller that needs the
  // rollout's new state reads it through `rolloutQuery`.
  continueRolloutItem: (rolloutId: number, itemId: number, brandId: number, headers: Headers) =>
    apiClient.post(`${rolloutPath(rolloutId)}/items/${itemId}/continue`, { brand_id: brandId }, { headers }),
  reconcileRolloutItem: (rolloutId: number, itemId: number, beneficiaryId: string, headers: Headers) =>
    apiClient.post(
      `${rolloutPath(rolloutId)}/items/${itemId}/reconcile`,
      { beneficiary_id: beneficiaryId },
      { headers },
    ),
};

export const useCapitalProviders = (brandId: string, search = "") =>
  useCursorPages({
    queryKey: capitalProviderKeys.list(brandId, search),
    read: (signal, cursor) => CapitalProviderService.list(search, signal, cursor),
  });

/** Reads nothing while `providerId` is 0. */
export function useCapitalProviderDestinations(brandId: string, providerId: number, currency = "", search = "") {
  // An empty currency means no filter at all, and "EUR" is sent as `account_currency`. The object
  // is new on each render, which does no harm because the key holds the plain string instead.
  const filter = currency ? { accountCurrency: currency } : undefined;
  const list = useCursorPages({
    queryKey: capitalProviderKeys.destinations(brandId, providerId, currency, search),
    read: (signal, cursor) => CapitalProviderService.listDestinations(providerId, signal, cursor, filter, search),
    enabled: providerId > 0,
  });
  // The flags differ in what silence means. Managing is refused only by an explicit `false` on the
  // first page. One page saying `false` makes routing unavailable for the whole list, and one page
  // saying `true` makes it configured. With no pages yet, routing therefore counts as available
  // but not configured.
  return {
    ...list,
    // A page of destinations may say nothing about rights.
    canManage: readRecord(list.pages[0]?.meta.permissions).can_manage !== false,
    routingAvailable: list.pages.every(({ meta }) => meta.routing_available !== false),
    routingConfigured: list.pages.some(({ meta }) => meta.routing_configured === true),
  };
}

export const templateReviewQuery = (brandId: string, providerId: number, destinationId: number) =>
  queryOptions({
    queryKey: capitalProviderKeys.templateRoot(brandId, providerId, destinationId),
    // React Query aborts this signal when the query is cancelled, which lets the request stop with
    // it.
    queryFn: ({ signal }) => CapitalProviderService.readReview(providerId, destinationId, signal),
  });

export const rolloutQuery = (brandId: string, rolloutId: number) =>
  queryOptions({
    queryKey: capitalProviderKeys.rollout(brandId, rolloutId),
    queryFn: async ({ signal }) => readAnswer(Rollout, await apiClient.get(rolloutPath(rolloutId), { signal })),
  });

export interface TemplateWrite {
  change: TemplateRecoveryRecord;
  /** The bank details. Without them the change is reconciled by its `beneficiaryId`. */
  account?: object;
}

/** The security check is the platform account's, not the brand's. */
export const useCreateCapitalTemplate = (brandId: string, platformAccountId: string, failure: string) =>
  useBankingWrite({
    brandId,
    platformAccountId,
    failure,
    // The choice rests on `account` being present, not on what it holds: an empty object would
    // still create. The headers come from the write hook and must reach either call.
    write: ({ change, account }: TemplateWrite, { headers }) =>
      account
        ? CapitalProviderService.createTemplate(change, account, headers)
        : CapitalProviderService.reconcileTemplate(change, headers),
  });
