// The signed-in user's own account: profile, identity check, keys, tokens, agents with access, and its end.
import type { Context } from "hono";
import { html } from "hono/html";
import { readAttributes, Refusal, refuseFields, toResource } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { findAccount, isAddress } from "../auth/accounts.ts";
import { newToken, oneTimeTokens } from "../auth/one-time.ts";
import { outsidePage } from "../outside/frame.ts";
import { DAY } from "../clock.ts";
import { settleCommission } from "../promoters/commission/ledger.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { table, type Collection } from "../table.ts";
import { toSessionUser } from "../auth/session.ts";
import { permissions, teamOf } from "../teams.ts";
import { toApiTime } from "../times.ts";
import type { UserRow, World } from "../world.ts";

/**
 * Seven brands give five in the list and moreBrands true; exactly five give moreBrands false.
 */
const LISTED_BRANDS = 5;

/**
 * A field may be missing from the body, so every route has to supply a default or let its checks
 * cope with undefined.
 */
type Sent = Record<string, string | undefined>;

/**
 * The userId decides who may touch a row in ownRow, and which rows go when an account is deleted.
 */
interface Owned {
  id: string;
  userId: string;
}

/**
 * The days are kept beside expires_at because rotating a token counts the same period anew. They
 * are left out of the answers, as is userId.
 */
interface TokenRow extends Owned {
  name: string;
  days: number;
  expires_at: string;
  last_used_at: string | null;
}

/**
 * An app that is no agent has a row here too, with is_agent false and no approval time.
 */
interface AgentRow extends Owned {
  is_agent: boolean;
  session_name: string | null;
  app_name: string | null;
  approved_at: string | null;
  scopes: string[];
}

/**
 * The id joins the user's id and the kind of key, as in 1:webhook, so a user has one key of each
 * kind.
 */
const keysOf = table<Owned & { key: string }>();
/** A token's value is kept nowhere: no script signs in to the local API. */
const tokensOf = table<TokenRow>();

/**
 * The rows it starts with all belong to user 1; anyone else gets an empty list.
 */
export const agentSessionsOf = table<AgentRow>(() => {
  const session = { userId: "1", is_agent: true, session_name: null, app_name: null, scopes: ["events:read"] };
  return [
    { ...session, id: "agent/1", session_name: "Box office helper", approved_at: "2025-11-04 09:12:45" },
    { ...session, id: "agent/2", app_name: "Weekly sales digest", approved_at: "2026-02-17 16:40:02" },
    { ...session, id: "phone/1", app_name: "Door app", approved_at: null, is_agent: false },
  ];
});

/**
 * A missing row and another user's row get the same 404, so an answer doesn't tell whether an id
 * exists. Routes that change or remove a single row by its id go through here first.
 */
function ownRow<Row extends Owned>(c: Context, world: World, rows: Collection<Row>): Row {
  const { id } = userOf(c, world);
  const row = rows.find(c.req.param("id"));
  if (row?.userId !== id) throw new Refusal(404, "There is no such record");
  return row;
}

/**
 * Both reasons can hold at once, and an empty list means that the account may be deleted. The page
 * reads the list beforehand, and the deletion itself asks again.
 */
function deletionBlockers(world: World, { id, ksStaff }: UserRow) {
  const brands = world.brands
    .all((brand) => {
      // Disabled owners don't count: a brand whose second owner is disabled still blocks the one
      // who is left.
      const owners = teamOf(world, "brand", brand.id).filter(({ role, enabled }) => role === "owner" && enabled);
      // The length is checked because every() is true for an empty list, and a brand without
      // enabled owners would block everybody.
      return owners.length > 0 && owners.every(({ userId }) => userId === id);
    })
    .map((brand) => ({ id: brand.id, name: brand.displayName }));
  const onlyOwner = {
    code: "only_brand_owner",
    message: "You are the only owner of a brand.",
    brands: brands.slice(0, LISTED_BRANDS),
    moreBrands: brands.length > LISTED_BRANDS,
  };
  const teamAccount = { code: "kestrune_team_account", message: "This account belongs to the Kestrune team." };
  return [...(brands.length ? [onlyOwner] : []), ...(ksStaff ? [teamAccount] : [])];
}

export function addAccountRoutes(api: Api): void {
  addProfile(api);
  addIdentityCheck(api);
  addApiKeys(api);
  addAccessTokens(api);
  addAgentSessions(api);
}

function addProfile({ app, world }: Api): void {
  app.patch("/api/user", async (c) => {
    const user = userOf(c, world);
    const { email = "", firstName = "", lastName = "", password, confirmPassword } = await readAttributes<Sent>(c);
    // An address that nobody has falls back to the user, and the user's own address finds the
    // user, so only someone else's account makes this true.
    const isTaken = (findAccount(world, email) ?? user) !== user;
    // A field with a message is refused, one with false passes. The email and both names must come
    // with every change, since missing ones become empty. The password may be left out, but then
    // confirmPassword must be left out too, or the two differ.
    refuseFields({
      email: isAddress(email) ? isTaken && "Another account has this address." : "Please enter a valid email address",
      firstName: !firstName.trim() && "Required",
      lastName: !lastName.trim() && "Required",
      password: password !== undefined && password.length < 8 && "Your password must have at least 8 characters",
      confirmPassword: confirmPassword !== password && "The passwords do not match",
    });
    world.users.change(user.id, { email, firstName, lastName, password: password ?? user.password });
    return c.json({ data: toSessionUser(user) });
  });

  app.get("/api/user/deletion", (c) => c.json({ data: { blockers: deletionBlockers(world, userOf(c, world)) } }));

  app.delete("/api/user", async (c) => {
    const user = userOf(c, world);
    const { email } = await readAttributes<Sent>(c);
    // The user confirms by giving the account's address. An unknown or missing address doesn't
    // find this user either and is refused.
    refuseFields({ email: findAccount(world, email) !== user && "This is not your account's address." });
    // Checked again here, since the list the page has read may be out of date by now.
    if (deletionBlockers(world, user).length)
      throw new Refusal(409, "You can't delete your account yet", { code: "deletion_blocked" });
    // What their links have sold until now still earns.
    for (const { scope, scopeId } of permissions(world).all(({ userId }) => userId === user.id))
      if (scope !== "tour") settleCommission(world, { scope, id: scopeId });
    // This comes after the commission is settled, because the loop above finds the scopes through
    // the permissions removed here. A new table with rows of a user belongs in this list, or its
    // rows outlive the account.
    for (const rows of [world.sessions, permissions(world), keysOf(world), tokensOf(world), agentSessionsOf(world)])
      for (const { id } of rows.all(({ userId }) => userId === user.id)) rows.remove(id);
    world.users.remove(user.id);
    return c.json({ data: null });
  });
}

function addIdentityCheck({ app, world }: Api): void {
  // Each token stands for a user's id, so the outside page needs no session to know whose check it
  // is.
  const checks = oneTimeTokens<string>(world, "identity checks", 30);
  const page = (body: unknown) => outsidePage("Identity check", body);
  const expired = () => page(html`<p class="card">This link has expired. Start again in your account settings.</p>`);

  app.post("/api/user/identity-verification", (c) => {
    // Resolved against the request's own address, so the link leads back to the host that the
    // caller has used.
    const url = new URL(`/_outside/identity/${checks.issue(userOf(c, world).id)}`, c.req.url).href;
    return c.json({ data: { attributes: { url } } });
  });

  // Only peeks at the token: the form has no action and posts to this same address, so the token
  // must still hold after the page was opened or reloaded.
  app.get("/_outside/identity/:token", (c) => {
    const user = world.users.find(checks.peek(c.req.param("token")));
    if (!user) return c.html(expired(), 410);
    return c.html(
      page(
        html`<form method="post">
          <p>Here ${user.firstName} ${user.lastName} would photograph an identity document.</p>
          <button>Confirm my identity</button>
        </form>`,
      ),
    );
  });

  // Spends the token, so that one link confirms once; afterwards it leads to the page for expired
  // links.
  app.post("/_outside/identity/:token", (c) => {
    const user = world.users.find(checks.spend(c.req.param("token")));
    if (!user) return c.html(expired(), 410);
    user.verifyInfo = { status: "verified" };
    return c.html(page(html`<p class="card">Your identity is confirmed. You can close this tab.</p>`));
  });
}

function addApiKeys({ app, world }: Api): void {
  const keys = keysOf(world);
  // Both methods end in the same answer. POST first stores a new key under the fixed id, in place
  // of the former one, while GET creates nothing and answers null until there is a key.
  app.on(["GET", "POST"], "/api/user/api-keys/:kind", (c) => {
    const user = userOf(c, world);
    const kind = c.req.param("kind");
    if (!["general", "webhook", "revenue"].includes(kind)) throw new Refusal(404, "There is no such kind of key");
    if (kind === "revenue" && !user.isSuperAdmin) throw new Refusal(403, "Revenue keys are for super administrators");
    const id = `${user.id}:${kind}`;
    if (c.req.method === "POST") keys.add({ id, userId: user.id, key: newToken() });
    // The answer holds the key in plain text, which no cache may keep.
    c.header("Cache-Control", "no-store");
    return c.json({ data: { attributes: { key: keys.find(id)?.key ?? null } } });
  });
}

function addAccessTokens({ app, world }: Api): void {
  const base = "/api/user/personal-access-tokens";
  const tokens = tokensOf(world);
  const inDays = (days: number) => toApiTime(world.now().getTime() + days * DAY);
  // Takes out the fields that are for the server alone; whatever is given as more goes on top.
  const resourceOf = ({ userId: _, days: __, ...token }: TokenRow, more?: object) =>
    toResource("personal_access_token", { ...token, ...more });
  // The value is made for the answer and not stored, so it can be seen on creating or rotating a
  // token but not in the list.
  const withValue = (token: TokenRow) => resourceOf(token, { access_token: `pat_${newToken()}` });

  app.get(base, (c) => {
    const { id } = userOf(c, world);
    return c.json({ data: tokens.all(({ userId }) => userId === id).map((token) => resourceOf(token)) });
  });

  app.post(base, async (c) => {
    const userId = userOf(c, world).id;
    const { name = "", expires_in_days: days = 0 } = await readAttributes<{ name?: string; expires_in_days?: number }>(
      c,
    );
    // The range is tested as a negated whole so that anything that doesn't compare as a number
    // fails as well: "abc" is neither at least 1 nor at most 365. Missing days become 0 and are
    // refused too.
    refuseFields({
      name: !name.trim() && "Required",
      expires_in_days: !(days >= 1 && days <= 365) && "A token lasts from 1 to 365 days.",
    });
    // Only the row is made under the request key. The value is added outside, so each answer
    // carries one.
    const token = oncePerRequestKey(c, world, () =>
      tokens.create({ userId, name, days, expires_at: inDays(days), last_used_at: null }),
    );
    return c.json({ data: withValue(token) }, 201);
  });

  app.post(`${base}/:id/rotate`, (c) => {
    const token = ownRow(c, world, tokens);
    // The full period starts again from now: a token of 30 days that is rotated on day 20 lasts
    // until day 50. The row keeps its id and name.
    token.expires_at = inDays(token.days);
    return c.json({ data: withValue(token), meta: { rotation: { old_token_expires_at: inDays(1) } } });
  });

  app.delete(`${base}/:id`, (c) => {
    // ownRow throws before anything is removed if the token isn't the user's.
    tokens.remove(ownRow(c, world, tokens).id);
    return c.json({ data: null });
  });
}

function addAgentSessions({ app, world }: Api): void {
  const sessions = agentSessionsOf(world);
  app.get("/api/oauth/sessions", (c) => {
    const { id } = userOf(c, world);
    const own = sessions.all(({ userId }) => userId === id);
    return c.json({ data: own.map(({ userId: _, ...session }) => toResource("oauth_session", session)) });
  });

  // The ids of the first rows contain a slash, which has to arrive encoded for the route to match,
  // as in agent%2F1.
  app.delete("/api/oauth/sessions/:id", (c) => {
    sessions.remove(ownRow(c, world, sessions).id);
    return c.json({ data: null });
  });
}
