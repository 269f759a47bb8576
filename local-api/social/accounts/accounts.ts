/*
 * Connects a brand's social accounts and serves the routes that list, change, refresh and
 * disconnect them. Connecting takes two steps: the route answers with an address where the person
 * is asked, and the account is created or renewed only once they allow it. Changes to an account
 * go through the resource, guarded by lock_version, while the status follows from connecting,
 * disconnecting and a timer.
 */
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { DAY, SECOND } from "../../clock.ts";
import { askToConnect, CONNECT_RESULTS } from "../../outside/connect.ts";
import { addResource } from "../../resource.ts";
import { brandFor } from "../../rights.ts";
import { toApiTime } from "../../times.ts";
import { accounts, newAccount, type AccountRow, type Platform } from "../network/accounts.ts";

type Scope = Pick<AccountRow, "scope_type" | "event_id" | "venue_id" | "series_id">;
interface ConnectRequest extends Partial<Scope> {
  account_id?: number;
  connection_mode?: AccountRow["connection_mode"];
}

/**
 * Two ways of connecting lead to the same network, so the mode and not the platform tells what an
 * account can do.
 */
const NETWORKS: Record<AccountRow["connection_mode"], Platform> = {
  instagram_direct: "instagram",
  facebook_linked: "instagram",
  facebook_page: "facebook",
  tiktok_business: "tiktok",
};

const scopeOf = ({ scope_type = "brand", event_id = null, venue_id = null, series_id = null }: Partial<Scope>) => {
  const scope = { scope_type, event_id, venue_id, series_id };
  // The scope type names the id that it needs: "venue" without a venue_id is refused, while
  // "brand" needs none.
  if (scope_type !== "brand" && !scope[`${scope_type}_id`])
    throw new Refusal(422, "Choose what the account stands for");
  return scope;
};

export function addAccountRoutes(api: Api): void {
  const { app, world } = api;
  const path = "brand/:brandId/social/accounts";

  app.post(`/api/${path}/connect`, async (c) => {
    const brand = brandFor(c, "brand.social.accounts");
    const sent = await readAttributes<ConnectRequest>(c);
    const known = accounts(world).find(sent.account_id);
    // An account of another brand gets the same answer as one that doesn't exist. Without an
    // account_id this is a new connection and the test is passed over.
    if (sent.account_id && known?.brandId !== brand.id) throw new Refusal(404, "This account doesn't exist any more");
    // For a known account its own mode and scope win over what was sent, so reconnecting can't
    // change either.
    const mode = known?.connection_mode ?? sent.connection_mode ?? "instagram_direct";
    const scope = scopeOf(known ?? sent);
    const authorize_url = askToConnect(c, {
      question: `May Kestrune read and answer for your account on ${NETWORKS[mode]}?`,
      // Runs when the person has chosen. Any choice but "allow" changes nothing and only shows in
      // the address returned.
      answer(choice) {
        const renewed = { status: "active", token_health: "ok", last_synced_at: toApiTime(world.now()) } as const;
        // The version goes up so that a change begun before the renewal no longer fits the
        // account.
        if (choice === "allow" && known) Object.assign(known, renewed, { lock_version: known.lock_version + 1 });
        if (choice === "allow" && !known) {
          // Counted at the moment of the answer. The number ends the username: a brand
          // "harbour-nights" with two accounts gets "harbournights2".
          const place = accounts(world).all(({ brandId }) => brandId === brand.id).length;
          const names = { username: `${brand.slug.replaceAll("-", "")}${place}`, display_name: brand.displayName };
          const own = { brandId: brand.id, platform: NETWORKS[mode], connection_mode: mode, followers_count: 120 };
          const isLinked = mode === "facebook_linked";
          const capabilities = { hashtag_search: isLinked, business_discovery: isLinked };
          accounts(world).create(newAccount(world, { ...own, ...names, ...scope, capabilities }));
        }
        return `/brand/${brand.id}/social/accounts?social_account=${CONNECT_RESULTS[choice]}`;
      },
    });
    return c.json({ data: { authorize_url } });
  });

  const { addAction } = addResource(api, {
    path,
    table: accounts,
    may: { read: "brand.social", write: "brand.social.accounts" },
    only: ["list", "read", "change"],
    fields: { scope_type: "brand", event_id: null, venue_id: null, series_id: null },
    // The key follows the scope type, so the message lands on the field that is empty.
    check: ({ scope_type, ...row }) => ({
      [`${scope_type}_id`]: scope_type !== "brand" && !row[`${scope_type}_id`] && "Choose one",
    }),
    // Inbox settings are merged over those stored, so sending one of them keeps the rest. An
    // approval setting that wasn't sent stays as it was, while a false that was sent counts.
    onChange({ inbox_settings, requires_approval }, { sent }) {
      const { inbox_settings: inbox, publishing_settings: publishing } = sent as {
        inbox_settings?: Partial<AccountRow["inbox_settings"]>;
        publishing_settings?: { require_approval?: boolean };
      };
      return {
        inbox_settings: { ...inbox_settings, ...inbox },
        requires_approval: publishing?.require_approval ?? requires_approval,
      };
    },
    version: "lock_version",
    // refusesPosts is left out of what clients get, and ids go out as numbers.
    show: ({ id, brandId, refusesPosts: _refusesPosts, ...row }) => ({
      ...row,
      id: Number(id),
      brand_id: Number(brandId),
    }),
    arrange: (rows) => rows,
  });

  addAction("refresh", (row) => {
    if (row.status !== "active") throw new Refusal(422, "Reconnect this account first");
    // The new time shows only after five seconds; the answer to the request still has the old one.
    world.clock.after(5 * SECOND, () => void (row.last_synced_at = toApiTime(world.now())));
  });
  addAction("disconnect", () => ({ status: "disconnected", token_health: "disconnected" }));

  // A sign-in that is about to expire does so.
  world.clock.after(6 * DAY, () => {
    // Looked up when the timer fires, so an account renewed before then, with its health at "ok",
    // is left alone.
    for (const row of accounts(world).all(({ token_health }) => token_health === "expiring_soon"))
      Object.assign(row, { status: "token_expired", token_health: "token_expired" });
  });
}
