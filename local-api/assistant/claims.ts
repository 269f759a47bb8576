// An outside agent asks to act for a user, who approves it with the code that the agent shows.
import { randomInt, randomUUID } from "node:crypto";
import { html } from "hono/html";
import { agentSessionsOf } from "../account/account.ts";
import { readAttributes, Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { MINUTE } from "../clock.ts";
import { addOutsidePage, readForm } from "../outside/frame.ts";
import { USERS } from "../seed.ts";
import { table } from "../table.ts";
import { toApiTime } from "../times.ts";
import type { World } from "../world.ts";

/**
 * The wrong code that reaches this number is itself answered as unavailable, so four can be
 * corrected.
 */
const MOST_WRONG_CODES = 5;

/**
 * The status isn't stored: statusOf works it out from sessionId, wrongCodes and expiresAt, and the
 * routes change the first two on the row itself.
 */
interface ClaimRow {
  /** The attempt's token. */
  id: string;
  agentName: string;
  /**
   * Kept trimmed and in lower case, so a user's address must be lowered before it is compared.
   */
  email: string;
  code: string;
  expiresAt: Date;
  wrongCodes: number;
  /**
   * Set once the user has approved, and kept when that session is gone.
   */
  sessionId?: string;
}

const claims = table<ClaimRow>();

/**
 * The code is kept as text of six digits, since 42 has to be shown and compared as “000042”. The
 * claim stays open for ten minutes of the world's clock.
 */
export const startClaim = (world: World, agentName: string, email: string): ClaimRow =>
  claims(world).add({
    id: randomUUID(),
    agentName,
    email: email.trim().toLowerCase(),
    code: String(randomInt(1_000_000)).padStart(6, "0"),
    expiresAt: new Date(world.now().getTime() + 10 * MINUTE),
    wrongCodes: 0,
  });

/**
 * The order matters. A session comes first, so an approved claim still reads as claimed after its
 * ten minutes, and as revoked once the session can't be found. Too many wrong codes come before
 * the time, so a locked claim doesn't turn into an expired one.
 */
function statusOf(world: World, { sessionId, wrongCodes, expiresAt }: ClaimRow): string {
  if (sessionId) return agentSessionsOf(world).find(sessionId) ? "claimed" : "revoked";
  if (wrongCodes >= MOST_WRONG_CODES) return "locked";
  return expiresAt > world.now() ? "pending" : "expired";
}

const unavailable = (status: 404 | 409) => new Refusal(status, "The claim is not open", { code: "claim_unavailable" });

export function addClaimRoutes(api: Api): void {
  const { app, world } = api;

  // Only the first eight characters of the token go out as the reference. The address keeps its
  // first letter and its domain: “ada” before the @ becomes “a•••”. The revision goes from 1 to 2
  // on approval.
  function answerOf(claim: ClaimRow, email: string) {
    const status = statusOf(world, claim);
    const attributes = {
      registration_reference: claim.id.slice(0, 8),
      agent_name: claim.agentName,
      masked_email: claim.email.replace(/(?<=^.)[^@]*/, "•••"),
      status,
      expires_at: toApiTime(claim.expiresAt),
      is_for_you: claim.email === email,
      already_claimed_by_you: claim.email === email && status === "claimed",
      revision: claim.sessionId ? 2 : 1,
    };
    return { data: { type: "agent_claim", id: attributes.registration_reference, attributes } };
  }

  app.get("/api/agent/identity/claim", (c) => {
    const { email } = userOf(c, world);
    const claim = claims(world).find(c.req.query("claim_attempt_token"));
    if (!claim) throw unavailable(404);
    return c.json(answerOf(claim, email.toLowerCase()));
  });

  app.post("/api/agent/identity/claim", async (c) => {
    const user = userOf(c, world);
    const { claim_attempt_token, user_code } = await readAttributes<Record<string, string | undefined>>(c);
    const claim = claims(world).find(claim_attempt_token);
    // A claim meant for someone else gets the same answer as an unknown token, so the reply
    // doesn't tell that it exists.
    if (claim?.email !== user.email.toLowerCase()) throw unavailable(404);
    if (statusOf(world, claim) !== "pending") throw unavailable(409);
    // The count goes up before it is compared. Wrong codes one to four get 422; the fifth makes it
    // 5, which is no longer below the limit, so it gets 409 and the claim is locked from then on.
    if (user_code !== claim.code)
      throw ++claim.wrongCodes < MOST_WRONG_CODES
        ? new Refusal(422, "The code is wrong", { code: "invalid_user_code" })
        : unavailable(409);
    // Storing the session's id is what closes the claim: a second approval no longer finds it
    // pending and gets 409.
    claim.sessionId = agentSessionsOf(world).create({
      userId: user.id,
      is_agent: true,
      session_name: claim.agentName,
      app_name: null,
      scopes: ["events:read"],
      approved_at: toApiTime(world.now()),
    }).id;
    return c.json(answerOf(claim, claim.email));
  });

  const about = "An AI agent that asks to act for a user, and shows the link and the code for that.";
  addOutsidePage(
    api,
    { name: "agent", title: "Outside agent", about },
    () =>
      html`<form method="post">
          <label>The agent's name <input name="name" value="Tour planner" required /></label>
          <label>The user's email <input name="email" type="email" value="${USERS.owner.email}" required /></label>
          <button>Ask for access</button>
        </form>
        ${claims(world)
          .all()
          .toReversed()
          .map(
            (claim) =>
              html`<article>
                <h2>${claim.agentName}</h2>
                <small>${claim.email}: ${statusOf(world, claim)}</small>
                <p><a href="/agent/claim?token=${claim.id}" target="_blank">Approve me</a> with this code:</p>
                <code>${claim.code}</code>
              </article>`,
          )}`,
  );
  // The 303 makes the browser fetch the page again with GET, so reloading it doesn't start another
  // claim.
  app.post("/_outside/agent", async (c) => {
    const { name = "", email = "" } = await readForm(c);
    startClaim(world, name, email);
    return c.redirect(c.req.path, 303);
  });
}
