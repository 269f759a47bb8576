import type { Context } from "hono";
import { userOf } from "./api.ts";
import { table } from "./table.ts";
import type { World } from "./world.ts";

const keptResults = table<{ id: string; result: unknown }>();

/** Carries a write out once per "Idempotency-Key": a retry gets the first result again. A refused write may be retried. */
export function oncePerRequestKey<Result>(c: Context, world: World, write: () => Result): Result {
  const key = c.req.header("Idempotency-Key");
  if (!key) return write();
  const done = keptResults(world);
  const id = `${userOf(c, world).id} ${c.req.method} ${c.req.path} ${key}`;
  return (done.find(id) ?? done.add({ id, result: write() })).result as Result;
}
