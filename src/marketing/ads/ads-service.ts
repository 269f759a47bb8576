/*
 * Holds the addresses, cached queries and writes of a brand's advertising. Request paths are built
 * by adsPath for reads and writes alike, so the paths that campaignReads lists as stale are the
 * ones the campaign and performance queries were made with. A campaign is saved through
 * saveCampaign; launching and resuming go through runCampaign, which compares the budget first and
 * then passes on to actOnCampaign. What comes back from an action is a result for each network,
 * not a campaign.
 */
import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer, readSaved, toSnakeCase } from "@/kernel/api/record";
import { listQuery, pagedQuery, recordQuery } from "@/kernel/cache/queries";
import { looksAgainAfter, queryClient } from "@/kernel/cache/query-client";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import type { Attempt } from "@/kernel/form/useWrite";
import { AdCreative, AdNetworkAccount, AdNetworkDescriptor, AdsCampaign, AdsPerformance } from "./ads-records";
import { readDeploymentResults, TRANSITIONAL_DEPLOYMENT_STATUSES } from "./ads-records";

export const ADS_STALE_TIME = 30_000;

/**
 * A path for the API, without a leading slash; campaignsAddress and those built on it are
 * addresses of pages in the app.
 */
export const adsPath = (brandId: string, rest: string) => `brands/${brandId}/ads/${rest}`;
export const campaignsAddress = (brandId: string) => `/brand/${brandId}/ads/campaigns`;
export const draftAddress = (brandId: string, id: string) => `${campaignsAddress(brandId)}/new?draft=${id}`;

/** Of a campaign that hasn't run there are no results to open with. */
export const campaignAddress = (brandId: string, { id, status }: AdsCampaign) =>
  `${campaignsAddress(brandId)}/${id}${status === "draft" || status === "scheduled" ? "?tab=networks" : ""}`;

/** What a change of a campaign makes stale. */
export const campaignReads = (brandId: string) => ({
  path: [adsPath(brandId, "campaigns"), adsPath(brandId, "performance")],
});

export const useAdNetworks = (brandId: string) =>
  useQuery(listQuery({ path: adsPath(brandId, "networks"), of: AdNetworkDescriptor }));

/**
 * Until the networks have loaded, or for one that isn't listed or has an empty name, the key
 * itself is the label.
 */
export function useNetworkLabel(brandId: string) {
  const { data } = useAdNetworks(brandId);
  return (key: string) => data?.find(({ network }) => network === key)?.displayName || key;
}

export const useAdNetworkAccounts = (brandId: string) =>
  useQuery(listQuery({ path: adsPath(brandId, "accounts"), of: AdNetworkAccount }));

/**
 * Where a network has several accounts the last one listed counts; without any the answer is
 * undefined.
 */
export const accountOn = (accounts: AdNetworkAccount[], key: string) =>
  accounts.findLast(({ network }) => network === key);

export const useAdCreatives = (brandId: string) =>
  useQuery({ ...listQuery({ path: adsPath(brandId, "creatives"), of: AdCreative }), staleTime: ADS_STALE_TIME });

export const campaignsQuery = (brandId: string) => pagedQuery({ path: adsPath(brandId, "campaigns"), of: AdsCampaign });

export const campaignQuery = (brandId: string, id: string) =>
  recordQuery({ path: adsPath(brandId, `campaigns/${encodeURIComponent(id)}`), of: AdsCampaign });

export const useAdsCampaign = (brandId: string, id: string) =>
  useQuery({
    ...campaignQuery(brandId, id),
    staleTime: ADS_STALE_TIME,
    refetchOnWindowFocus: true,
    // Polls every five seconds while a deployment is queued or deploying, unless looksAgainAfter
    // already gives an interval. Once they have all settled this yields false, which stops the
    // polling.
    refetchInterval: (query) =>
      looksAgainAfter(query) ||
      (!!query.state.data?.deployments.some(({ status }) => TRANSITIONAL_DEPLOYMENT_STATUSES.includes(status)) && 5000),
  });

/**
 * The earlier figures stay in view as placeholder data while those for changed params load.
 */
export const useAdsPerformance = (brandId: string, params: Record<string, string | undefined>) =>
  useQuery({
    ...recordQuery({ path: adsPath(brandId, "performance"), of: AdsPerformance, params }),
    staleTime: 60_000,
    refetchOnWindowFocus: true,
    placeholderData: keepPreviousData,
  });

/** A field that is left out stays as it is; null empties it. */
export interface AdsCampaignInput {
  name?: string;
  objective?: AdsCampaign["objective"];
  eventId?: number | null;
  networks?: string[];
  currency?: string;
  budgetMode?: AdsCampaign["budgetMode"];
  budgetCents?: number | null;
  startsAt?: string | null;
  endsAt?: string | null;
  destinationUrl?: string | null;
  notes?: string | null;
  suppressPurchasers?: boolean;
  status?: "draft" | "scheduled";
  creativeId?: number | null;
  /**
   * The version that the edit was based on; it travels with the changed fields as
   * expected_version.
   */
  expectedVersion?: number;
}

/** Creates the campaign where it has no id yet. */
export async function saveCampaign(brandId: string, id: string | null, input: AdsCampaignInput, attempt: Attempt) {
  const body = { data: { attributes: toSnakeCase(input) } };
  const path = adsPath(brandId, "campaigns");
  // An empty id counts as none, so it creates a campaign too.
  if (!id) return readAnswer(AdsCampaign, await apiClient.post(path, body, attempt));
  const answer = await apiClient.patch(`${path}/${id}`, body, attempt);
  // Where the answer to the patch holds no campaign to read, it is fetched instead. The staleTime
  // of 0 makes that a real request; a cached copy could still be the one from before the save.
  return (
    readSaved(AdsCampaign, answer, undefined) ?? queryClient.fetchQuery({ ...campaignQuery(brandId, id), staleTime: 0 })
  );
}

export type LifecycleAction = "deploy" | "pause" | "resume";

/** Starts it on its networks, at the budget that the user has read, or stops it. */
export async function runCampaign(brandId: string, campaign: AdsCampaign, action: LifecycleAction, attempt: Attempt) {
  // A pause commits no money, so it goes out without the extra check. For the others the action is
  // sent only if the check passes: a user who has read 6,000 cents doesn't launch at a colleague's
  // 60,000. The mode is compared only along with a budget, and an empty currency counts as not
  // given.
  if (action !== "pause")
    await checkUnchanged(campaignQuery(brandId, campaign.id), campaign, ({ budgetMode, budgetCents, currency }) => [
      budgetCents === undefined ? undefined : budgetMode,
      budgetCents,
      currency || undefined,
    ]);
  return actOnCampaign(brandId, campaign.id, action, attempt);
}

/**
 * The action is the last part of the path, so its spelling has to match the endpoint's. A network
 * that refuses doesn't make this throw: it comes back as a result with ok false, which the caller
 * has to look for.
 */
export async function actOnCampaign(
  brandId: string,
  id: string,
  action: LifecycleAction | "creative" | "budget",
  attempt: Attempt,
  body: object = {},
) {
  const answer = await apiClient.post(adsPath(brandId, `campaigns/${id}/${action}`), body, attempt);
  return readDeploymentResults(answer.data);
}
