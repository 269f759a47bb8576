/*
 * Runs the bank's check from end to end through the API, against a route that exists just for
 * these tests. `startCheck` goes as far as the emailed code, and each test then verifies it or
 * fails to. A new world for each start keeps codes, sessions and the clock apart.
 */
import { createHash } from "node:crypto";
import { expect, test } from "vitest";
import type { AddRoutes } from "../api.ts";
import { MINUTE } from "../clock.ts";
import { lastMessageTo } from "../outside/messages.ts";
import { USERS } from "../seed.ts";
import { createApi } from "../server.ts";
import { signIn } from "../test-client.ts";
import { World } from "../world.ts";
import { requireSca } from "./security.ts";

/**
 * It has to be a POST, as `requireSca` lets a GET through by default.
 */
const addGuarded: AddRoutes = ({ app }) =>
  void app.post("/api/guarded/:id", (c) => {
    requireSca(c, c.req.param("id"));
    return c.json({});
  });

/**
 * The challenge is made from "the verifier" whatever is passed here, so another argument gives a
 * pair that doesn't match.
 */
async function startCheck(codeVerifier = "the verifier") {
  const world = new World();
  const api = signIn(USERS.owner, world, createApi(world, addGuarded));
  const code_challenge = createHash("sha256").update("the verifier").digest("base64url");
  const { body } = await api.post("brand/10/banking/sca/authorize", { code_challenge });
  const started = await api.post("/_outside/bank/sdk/session", { authCode: body.authorization_code, codeVerifier });
  const step = (name: string, values = {}) =>
    api.post(`/_outside/bank/sdk/${name}?session=${started.body.session}`, values);
  await step("code");
  return { api, started, step, code: lastMessageTo(world, USERS.owner.email)?.code };
}

test("the code from the mailbox buys a token for this user and brand, for five minutes", async () => {
  const { api, step, code } = await startCheck();
  const refused = await api.post("guarded/10");
  expect(refused).toMatchObject({ status: 403, body: { code: "SCA_REQUIRED", user_email: USERS.owner.email } });
  const { token } = (await step("verify", { code, scaSessionCode: refused.body.sca_session_code })).body;
  const statusOf = async (client = api, brandId = "10") =>
    (await client.post(`guarded/${brandId}`, {}, { "x-sca-token": token })).status;

  // The token is good for the owner on brand 10, but not for the owner on brand 11 or for the
  // admin on brand 10.
  expect([await statusOf(), await statusOf(api, "11"), await statusOf(api.as(USERS.admin))]).toEqual([200, 403, 403]);
  api.world.clock.advance(5 * MINUTE);
  expect(await statusOf()).toBe(403);
});

test("an authorisation is no use without its verifier, nor a session after five wrong codes", async () => {
  expect((await startCheck("another")).started.status).toBe(401);
  const { step, code } = await startCheck();
  for (let tries = 0; tries < 5; tries++) expect((await step("verify", { code: "wrong" })).status).toBe(422);
  // The wrong codes are counted before the code is looked at, so after five of them even the right
  // one gets 429.
  expect((await step("verify", { code })).status).toBe(429);
});
