import { randomBytes, randomInt } from "node:crypto";
import type { World } from "../world.ts";

export const newToken = (): string => randomBytes(32).toString("hex");
export const newCode = (): string => String(randomInt(1_000_000)).padStart(6, "0");

/** Tokens of one kind that stand for a value until they are spent or their minutes have passed. */
export function oneTimeTokens<Value>(world: World, kind: string, minutes: number) {
  const rows = world.collection<{ id: string; value: Value; expiresAt: number }>(`one-time ${kind}`);
  const peek = (token: string | undefined): Value | undefined => {
    const row = rows.find(token);
    return row && row.expiresAt > world.now().getTime() ? row.value : undefined;
  };
  return {
    peek,
    issue: (value: Value, token = newToken()): string =>
      rows.add({ id: token, value, expiresAt: world.now().getTime() + minutes * 60_000 }).id,
    spend(token: string | undefined): Value | undefined {
      const value = peek(token);
      rows.remove(String(token));
      return value;
    },
  };
}
