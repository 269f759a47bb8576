// The guided set-up of a brand's Meta pixel, in which the platform holds the connection to Meta.
import { apiClient } from "@/kernel/api/api-client";
import { flag, id, mainList, oneOrNull, optional, readAnswer, record, text } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";
import { PendingAdAccount } from "../ads/ads-records";

export const pixelBase = (brandId: string) => `brands/${brandId}/platform-pixels`;

const Named = record({ id, name: text });

/**
 * The flag is also accepted as connected, and being optional it keeps "not sent" apart from false.
 */
export const pixelStatusQuery = (brandId: string) =>
  recordQuery({
    path: `${pixelBase(brandId)}/status`,
    of: record(
      { isConnected: optional(flag), status: oneOrNull("connected"), accountName: text, pixelId: text },
      { otherNames: { isConnected: "connected" } },
    ),
  });

export const accountPixelsQuery = (brandId: string) =>
  recordQuery({ path: `${pixelBase(brandId)}/pixels`, of: record({ pixels: mainList(Named) }) });

/**
 * The selection is what the consent hands back in the address. selectAccount has to send the same
 * one along with the account chosen from this list.
 */
export const pendingAccountsQuery = (brandId: string, selection: string) =>
  recordQuery({
    path: `${pixelBase(brandId)}/pending-accounts`,
    params: { selection },
    of: record({ accounts: mainList(PendingAdAccount) }),
  });

/**
 * The names in data aren't converted here: externalAccountId is passed on as it is written.
 */
const post = (brandId: string, name: string, data: object, attempt: Attempt) =>
  apiClient.post(`${pixelBase(brandId)}/${name}`, { data }, attempt);

/**
 * The calls follow the order of the set-up: startAuthorize gives the address for the consent,
 * selectAccount settles the ad account, and provisionPixel then takes the id of a pixel that was
 * listed or that createPixel has just answered with.
 */
export const PlatformPixelsApi = {
  startAuthorize: async (brandId: string) =>
    readAnswer(record({ authorizeUrl: text }), await apiClient.get(`${pixelBase(brandId)}/authorize`)).authorizeUrl,
  selectAccount: (brandId: string, selection: string, externalAccountId: string, attempt: Attempt) =>
    post(brandId, "select-account", { selection, externalAccountId }, attempt),
  createPixel: async (brandId: string, name: string, attempt: Attempt) =>
    readAnswer(record({ pixel: Named }), await post(brandId, "pixels", { name }, attempt)).pixel,
  provisionPixel: (brandId: string, pixelId: string, attempt: Attempt) =>
    post(brandId, "provision", { pixelId }, attempt),
};
