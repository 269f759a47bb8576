// The bank's check of who is there: a code to the mailbox, in exchange for a token that is bound and expires.
import { createHash } from "node:crypto";
import type { Context } from "hono";
import { cors } from "hono/cors";
import { html } from "hono/html";
import { readAttributes, Refusal, refuseFields } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { oneTimeTokens } from "../auth/one-time.ts";
import { addOutsidePage, readForm } from "../outside/frame.ts";
import { sendCode, spendCode } from "../outside/messages.ts";
import { brandFor } from "../rights.ts";
import { USERS } from "../seed.ts";
import { table } from "../table.ts";
import type { World } from "../world.ts";
import { BANK_SDK_PATH, installBankSdk } from "./sdk-client.ts";

/** A user, and the brand or platform account that they act for. */
interface Holder {
  userId: string;
  accountId: string;
}

const TOKEN_MINUTES = 5;
const MAX_WRONG_CODES = 5;

const authCodes = (world: World) => oneTimeTokens<Holder & { challenge: string }>(world, "bank-authorisations", 5);
const sessions = (world: World) => oneTimeTokens<Holder & { wrongCodes: number }>(world, "bank-sessions", 60);
const challenges = (world: World) => oneTimeTokens<Holder>(world, "bank-challenges", 15);
const tokens = (world: World) => oneTimeTokens<Holder>(world, "bank-tokens", TOKEN_MINUTES);
const enrolled = table(() => [USERS.owner, USERS.admin].map(({ id }) => ({ id })));
const policies = table(() => [{ id: "bank", checksReads: false }]);

const isSame = (one: Holder | undefined, other: Holder) =>
  one?.userId === other.userId && one.accountId === other.accountId;

/** The bank spares reads the check, as for a customer whom it has seen lately, until this is called. */
export const checkReadsToo = (world: World, checksReads = true): void =>
  void policies(world).change("bank", { checksReads });

/** Refuses a request without a good token, with the challenge that the pages answer. `always` is for reads of secrets. */
export function requireSca(c: Context, accountId: string, { always = false } = {}): void {
  const { world } = c.var;
  const user = userOf(c, world);
  const holder = { userId: user.id, accountId };
  const isSpared = c.req.method === "GET" && !always && !policies(world).find("bank")?.checksReads;
  if (isSpared || isSame(tokens(world).peek(c.req.header("x-sca-token")), holder)) return;
  const sessionCode = challenges(world).issue(holder);
  const beside = { sca_session_code: sessionCode, user_email: user.email };
  c.header("x-sca-session-code", sessionCode);
  throw new Refusal(403, "Confirm it is you to go on", { code: "SCA_REQUIRED", beside });
}

/** The check where no request carries it, as in the assistant's tools. */
export const scaChallengeOf = (world: World, holder: Holder) => ({
  sessionCode: challenges(world).issue(holder),
  isPassedBy: (token: string) => isSame(tokens(world).peek(token), holder),
});

/** For tests of routes: the headers of a user who has just passed the check. */
export const scaHeaders = (world: World, user: { id: string } = USERS.owner, accountId = "10") => ({
  "x-sca-token": tokens(world).issue({ userId: user.id, accountId }),
});

/** The answer to a request with a `code_challenge`, with which a page starts any of the bank's components. */
export async function authoriseComponents(c: Context, accountId: string) {
  const { world } = c.var;
  const { code_challenge: challenge = "" } = await readAttributes<{ code_challenge?: string }>(c);
  refuseFields({ code_challenge: !/^[\w-]{43}$/.test(challenge) && "Required" });
  const code = authCodes(world).issue({ userId: userOf(c, world).id, accountId, challenge });
  return { authorization_code: code, env: "demo", client_id: "local" };
}

/** Who uses a component of the bank's, by the `session` of its address. */
export function componentSession(c: Context) {
  const session = sessions(c.var.world).peek(c.req.query("session"));
  if (!session) throw new Refusal(401, "This session has ended.");
  return session;
}

export function addSecurityRoutes(api: Api): void {
  const { app, world } = api;
  const emailOf = ({ userId }: Holder) => world.users.find(userId)!.email;

  app.post("/api/brand/:brandId/banking/sca/authorize", async (c) =>
    c.json(await authoriseComponents(c, brandFor(c, "brand.banking").id)),
  );

  app.get(BANK_SDK_PATH, (c) =>
    c.body(`(${installBankSdk})(document.currentScript.src)`, 200, { "Content-Type": "text/javascript" }),
  );
  // The desktop application's pages are of another origin.
  app.use("/_outside/bank/sdk/*", cors());

  app.post("/_outside/bank/sdk/session", async (c) => {
    const { authCode, codeVerifier = "" } = await readAttributes<Record<string, string | undefined>>(c);
    const granted = authCodes(world).spend(authCode);
    if (!granted || granted.challenge !== createHash("sha256").update(codeVerifier).digest("base64url"))
      throw new Refusal(401, "This authorisation isn't valid.");
    return c.json({ session: sessions(world).issue({ ...granted, wrongCodes: 0 }) });
  });

  app.post("/_outside/bank/sdk/code", (c) => {
    const session = componentSession(c);
    sendCode(world, emailOf(session), "Your Zeviz security code");
    return c.json({ isEnrolled: !!enrolled(world).find(session.userId) });
  });

  app.post("/_outside/bank/sdk/verify", async (c) => {
    const session = componentSession(c);
    const { code, scaSessionCode } = await readAttributes<Record<string, string | undefined>>(c);
    if (session.wrongCodes >= MAX_WRONG_CODES) throw new Refusal(429, "Too many wrong codes.");
    if (scaSessionCode && !isSame(challenges(world).peek(scaSessionCode), session))
      throw new Refusal(403, "This check was asked of somebody else, or too long ago.");
    if (!spendCode(world, emailOf(session), code)) {
      session.wrongCodes++;
      throw new Refusal(422, "That isn't the code we sent.");
    }
    if (enrolled(world).find(session.userId)) return c.json({ token: tokens(world).issue(session) });
    enrolled(world).add({ id: session.userId });
    return c.json({});
  });

  addSecurityPage(api);
}

function addSecurityPage(api: Api): void {
  const { app, world } = api;
  const path = "/_outside/bank-security";
  addOutsidePage(
    api,
    { name: "bank-security", title: "Bank security", about: "Choose when the bank asks for its code." },
    () => {
      const checksReads = policies(world).find("bank")?.checksReads;
      return html`<form method="post">
        <p>The bank asks for its code before money moves${checksReads ? ", and before it shows any" : ""}.</p>
        <button name="reads" value="${checksReads ? "spared" : "checked"}">
          ${checksReads ? "Show balances without it" : "Ask before showing balances too"}
        </button>
      </form>`;
    },
  );
  app.post(path, async (c) => {
    checkReadsToo(world, (await readForm(c)).reads === "checked");
    return c.redirect(path);
  });
}
