/*
 * Makes random tokens and codes, and keeps values under tokens for a limited time. All kinds share
 * one table, so the kind is put before the token in the row's id, and a token is found only under
 * the kind that issued it. Reading leaves a token usable; spending removes it.
 */
import { randomBytes, randomInt } from "node:crypto";
import { MINUTE } from "../clock.ts";
import { table } from "../table.ts";
import type { World } from "../world.ts";

export const newToken = (): string => randomBytes(32).toString("hex");
/**
 * The upper bound is excluded, so the number runs from 0 to 999999, and 42 becomes "000042".
 */
export const newCode = (): string => String(randomInt(1_000_000)).padStart(6, "0");

const tokens = table<{ id: string; value: unknown; expiresAt: number }>();

/** Tokens of one kind that stand for a value until they are spent or their minutes have passed. */
export function oneTimeTokens<Value>(world: World, kind: string, minutes: number) {
  const rows = tokens(world);
  const peek = (token: string | undefined): Value | undefined => {
    const row = rows.find(`${kind}/${token}`);
    return row && row.expiresAt > world.now().getTime() ? (row.value as Value) : undefined;
  };
  return {
    peek,
    issue(value: Value, token = newToken()): string {
      rows.add({ id: `${kind}/${token}`, value, expiresAt: world.now().getTime() + minutes * MINUTE });
      return token;
    },
    spend(token: string | undefined): Value | undefined {
      const value = peek(token);
      // The row goes even when `peek` found it expired; otherwise expired rows stay in the table.
      rows.remove(`${kind}/${token}`);
      return value;
    },
  };
}
