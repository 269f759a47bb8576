import { readRecord } from "./loose-values";

/** A key for one attempt of a write. A retry sends the same key, so that the server carries the write out once. */
export const newRequestKey = (): string =>
  // Pages served over plain HTTP have no `randomUUID`.
  globalThis.crypto?.randomUUID?.() ?? `desk-${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 12)}`;

/** Some writes are known again by their body alone. */
export function withRequestKey(body: unknown, key: string): unknown {
  if (!(body instanceof FormData)) return { request_key: key, ...readRecord(body) };
  if (!body.has("request_key")) body.append("request_key", key);
  return body;
}

export const requestKeyHeader = (key: string | undefined): Record<string, string> =>
  key ? { "Idempotency-Key": key } : {};
