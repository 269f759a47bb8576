/** A key for one attempt of a write. A retry sends the same key, so that the server carries the write out once. */
export const newRequestKey = (): string =>
  // Pages served over plain HTTP have no `randomUUID`.
  globalThis.crypto?.randomUUID?.() ?? `desk-${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 12)}`;

export const requestKeyHeader = (key: string | undefined): Record<string, string> =>
  key ? { "Idempotency-Key": key } : {};
