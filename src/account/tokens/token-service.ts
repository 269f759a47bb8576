import { apiClient } from "@/kernel/api/api-client";
import { readRecord, readResource, readText, unwrapData } from "@/kernel/api/loose-values";
import { field } from "@/kernel/api/record";
import { readWhole } from "@/kernel/api/whole-list";
import type { Attempt } from "@/kernel/form/useWrite";

/** A personal access token, without its value. Moments are UTC texts. */
export interface AccessToken {
  id: string;
  name: string;
  expiresAt?: string;
  /** Null until it was used. */
  lastUsedAt?: string | null;
}

/** A token just made or replaced: the only time that its value is known. */
export interface NewToken extends AccessToken {
  value: string;
  /** Until when the value that it replaces still works. */
  oldTokenExpiresAt?: string;
}

export const TOKEN_LIFETIMES_IN_DAYS = [30, 90, 365];

const BASE = "/user/personal-access-tokens";
const pathOf = ({ id }: AccessToken) => `${BASE}/${encodeURIComponent(id)}`;

function toToken(resource: unknown, knownName = ""): AccessToken {
  const { id, name, expires_at, last_used_at } = readResource(resource);
  return {
    id: String(id),
    name: readText(name) || knownName,
    expiresAt: readText(expires_at),
    lastUsedAt: last_used_at === null ? null : readText(last_used_at),
  };
}

/** Nothing when the answer lacks the token's value. */
function toNewToken(body: unknown, knownName: string): NewToken | null {
  const resource = unwrapData(body);
  const value = readText(readResource(resource).access_token);
  const { rotation } = readRecord(readRecord(resource).meta ?? readRecord(body).meta);
  const oldTokenExpiresAt = readText(readRecord(rotation).old_token_expires_at);
  return value ? { ...toToken(resource, knownName), value, oldTokenExpiresAt } : null;
}

export const listTokens = (): Promise<AccessToken[]> =>
  readWhole({ of: field(toToken), ask: (params) => apiClient.get(BASE, { params }) });

export async function createToken(
  { name, days }: { name: string; days: number },
  attempt: Attempt,
): Promise<NewToken | null> {
  const attributes = { name: name.trim(), expires_in_days: days };
  return toNewToken((await apiClient.post(BASE, { data: { attributes } }, attempt)).data, attributes.name);
}

export const rotateToken = async (token: AccessToken, attempt: Attempt): Promise<NewToken | null> =>
  toNewToken((await apiClient.post(`${pathOf(token)}/rotate`, undefined, attempt)).data, token.name);

export const revokeToken = (token: AccessToken) => apiClient.delete(pathOf(token));
