import { apiClient } from "@/kernel/api/api-client";
import { flag, id, list, parse, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { shareableAddressOf } from "@/kernel/shareable-address";
import { browserStorage } from "@/kit/browser/stored";
import { toOwnPath, toWebAddress } from "@/kit/values/web-address";

const OWNER_TYPES = ["brand", "tour", "event"] as const;

export interface ShopOwner {
  type: (typeof OWNER_TYPES)[number];
  id: string;
}

const ShopProduct = record({ id, title: text, price: text, currency: text, imageUrl: text });
const ShopifyInfo = record({ connected: flag, shopUrl: text, allProducts: list(ShopProduct), addedIds: list(text) });
export type ShopProduct = Infer<typeof ShopProduct>;
export type ShopifyInfo = Infer<typeof ShopifyInfo>;

export const shopPath = (owner: ShopOwner) => `${owner.type}/${owner.id}/shopify`;

export const shopQuery = (owner: ShopOwner) => recordQuery({ path: shopPath(owner), of: ShopifyInfo });

const post = (owner: ShopOwner, action: string, attributes: object) =>
  apiClient.post(`${shopPath(owner)}/${action}/`, { data: { attributes } });

export const offerProducts = (owner: ShopOwner, productIds: string[]) =>
  apiClient.put(`${shopPath(owner)}/products/`, { data: { attributes: { productIds } } });

export const syncProducts = (owner: ShopOwner) => post(owner, "refresh", {});

export const disconnectShop = (owner: ShopOwner) => apiClient.delete(`${shopPath(owner)}/`);

const SCHEME = /^https?:\/\//i;

export const isShopAddress = (address: string): boolean =>
  !!toWebAddress(SCHEME.test(address) ? address : `https://${address}`);

const Authorisation = record({ authUrl: text, nonce: text });

/** The last request for consent that this browser has sent off. */
const BEGUN = "ksr_shopify_request";

/** The address of Shopify's consent page. Its `state` comes back unchanged, with a value that the server takes once. */
export async function requestConsent(owner: ShopOwner, address: string, path: string): Promise<string> {
  const redirectUrl = shareableAddressOf(`/shopify/${owner.type}/redirect-url`);
  const answer = await post(owner, "connect", { shopUrl: address.replace(SCHEME, ""), redirectUrl });
  const { authUrl, nonce } = readAnswer(Authorisation, answer);
  const request = crypto.randomUUID();
  browserStorage.write(BEGUN, request);
  const state = JSON.stringify({ path, shopifyType: owner.type, id: owner.id, nonce, request });
  return `${authUrl}&state=${encodeURIComponent(state)}`;
}

const State = record({ path: text, shopifyType: text, id: text, nonce: text, request: text });

/** Anybody can write a returned state. It counts only where it names one owner of this type, and leads only to our pages. */
export function readState(typeInPath: string | undefined, json: string | null) {
  try {
    const state = parse(State, JSON.parse(json ?? ""));
    const type = OWNER_TYPES.find((each) => each === typeInPath && each === state.shopifyType);
    if (!type || !/^[\w-]+$/.test(state.id)) return null;
    const path = toOwnPath(state.path) ?? `/${type}/${state.id}/details`;
    return {
      owner: { type, id: state.id },
      nonce: state.nonce,
      back: `${path.split("#")[0]}#shopify`,
      /** False for the desktop application's too, which sends the user to the system's browser. */
      isBegunHere: !!state.request && state.request === browserStorage.read(BEGUN),
    };
  } catch {
    return null;
  }
}

export const completeConnection = (owner: ShopOwner, returned: Record<string, string>) =>
  post(owner, "authorize", returned);
