/*
 * Holds what the insights routes share: finding the path's account within the brand, reading the
 * number of days and building a post's link.
 */
import type { Context } from "hono";
import { Refusal } from "../../answers.ts";
import { brandFor, type RightOn } from "../../rights.ts";
import type { World } from "../../world.ts";
import { accounts, type AccountRow } from "../network/accounts.ts";
import type { PostRow } from "../network/posts.ts";

/** The brand's account that the path names. */
export function accountFor(c: Context, world: World, right: RightOn<"brand">): AccountRow {
  const { id } = brandFor(c, right);
  const account = accounts(world).find(c.req.param("accountId"));
  if (account?.brandId !== id) throw new Refusal(404, "This account doesn't exist any more");
  return account;
}

/**
 * Missing, zero or unreadable days become 28, and the rest is kept between 1 and 365: -5 gives 1
 * and 1000 gives 365.
 */
export const daysOf = (c: Context): number => Math.min(Math.max(Number(c.req.query("days")) || 28, 1), 365);

/** Where fans see a post. */
export const permalinkOf = (world: World, { account_id }: Pick<PostRow, "account_id">): string =>
  `${world.origin}/_outside/social/${account_id}`;
