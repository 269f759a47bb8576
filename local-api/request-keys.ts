import type { Context } from "hono";
import { Refusal } from "./answers.ts";
import { userOf } from "./api.ts";
import { table } from "./table.ts";
import type { World } from "./world.ts";

export const KEY_FIELDS = ["request_key", "requestKey", "idempotency_key", "idempotencyKey", "request_id"];

const results = table<{ id: string; content: string; result: unknown }>();

// Between a write and its retry, the record may have been read again.
const contentOf = (sent: object) =>
  JSON.stringify(sent, (name, value) => (/version|revision/i.test(name) ? null : value));

/** Carries a write out once, whatever way it comes. `id` names the sender, the kind of write and its key. */
export function onceFor<Result>(world: World, id: string, write: () => Result, sent: object): Result {
  const content = contentOf(sent);
  const known = results(world).find(id) ?? results(world).add({ id, content, result: write() });
  if (known.content !== content)
    throw new Refusal(409, "This was already sent with other details", { code: "request_key_reused" });
  return known.result as Result;
}

/**
 * Carries a write out once per key, which comes as the header "Idempotency-Key" or among the values sent: a retry gets
 * the first result again. A refused write may be retried. The sender is the signed-in user, or the link that `openLink`
 * has opened.
 */
export function oncePerRequestKey<Result>(c: Context, world: World, write: () => Result, sent: object = {}): Result {
  const key = c.req.header("Idempotency-Key") ?? Object.entries(sent).find(([name]) => KEY_FIELDS.includes(name))?.[1];
  if (!key) return write();
  const sender = c.var.link?.id ?? userOf(c, world).id;
  return onceFor(world, `${sender} ${c.req.method} ${c.req.path} ${key}`, write, sent);
}
