import type { Context } from "hono";
import { userOf } from "./api.ts";
import { table } from "./table.ts";
import type { World } from "./world.ts";

const KEY_FIELDS = ["request_key", "requestKey", "idempotency_key", "idempotencyKey", "request_id"];

const results = table<{ id: string; result: unknown }>();

/**
 * Carries a write out once per key, which comes as the header "Idempotency-Key" or among the values sent: a retry gets
 * the first result again. A refused write may be retried.
 */
export function oncePerRequestKey<Result>(c: Context, world: World, write: () => Result, sent: object = {}): Result {
  const key = c.req.header("Idempotency-Key") ?? Object.entries(sent).find(([name]) => KEY_FIELDS.includes(name))?.[1];
  if (!key) return write();
  const id = `${userOf(c, world).id} ${c.req.method} ${c.req.path} ${key}`;
  return (results(world).find(id) ?? results(world).add({ id, result: write() })).result as Result;
}
