/*
 * Runs sign-in, two-factor and guest draft flows against the whole API in memory, without a
 * network. Each test builds its own World, so none sees what another changed. The client carries
 * the session from answer to answer, which makes the order of the calls within a test matter.
 */
import { expect, test } from "vitest";
import { SESSION } from "../api.ts";
import { DEMO } from "../seed.ts";
import { createApi } from "../server.ts";
import { World } from "../world.ts";
import { authenticatorCode } from "./authenticator.ts";

/**
 * Acts as one browser: the session lives in the closure, so two clients are two separate visitors.
 */
function client(world = new World()) {
  const app = createApi(world);
  let session = "";
  return async (path: string, body: object) => {
    const answer = await app.request(`/api/${path}`, {
      method: "POST",
      body: JSON.stringify(body),
      headers: { [SESSION]: session },
    });
    // An answer without the header keeps the session as it was.
    session = answer.headers.get(SESSION) ?? session;
    return { status: answer.status, ...(await answer.json()) };
  };
}

test("authenticator codes are the ones that real apps show", () => {
  // The instant is 1,111,111,109 seconds, given in milliseconds. The code is compared as text
  // because its leading zero counts.
  expect(authenticatorCode("GEZDGNBVGY3TQOJQGEZDGNBVGY3TQOJQ", new Date(1_111_111_109_000))).toBe("081804");
});

test("an authenticator that is switched on guards the next sign-in", async () => {
  const post = client();
  const { password } = DEMO;
  await post("auth", DEMO);
  const { secret } = (await post("user/two-factor-auth/secret", { password })).data.attributes;
  // The code comes from the secret just issued and the present time; the same object later serves
  // to verify the sign-in.
  const change = { password, status: 1, verificationCode: authenticatorCode(secret, new Date()) };
  // The code is right here, so the refusal is due to the password alone.
  expect((await post("user/two-factor-auth/status", { ...change, password: "wrong" })).status).toBe(422);
  await post("user/two-factor-auth/status", change);

  expect((await post("auth", DEMO)).pendingTwoFactor).toBe(true);
  // Between password and code the session isn't signed in yet, so an account route answers 401.
  expect((await post("user/two-factor-auth/secret", { password })).status).toBe(401);
  expect((await post("user/two-factor-auth/verify", {})).status).toBe(422);
  expect((await post("user/two-factor-auth/verify", change)).status).toBe(200);
});

test("a guest's draft becomes an event of the brand, once", async () => {
  const world = new World();
  // The world is passed in so that the test can look up the event behind the API.
  const post = client(world);
  const { token } = (await post("guest-event-drafts/save", { values: "{}", displayName: "Try-out", templateId: "gig" }))
    .data;
  // Before sign-in the claim fails but doesn't use up the token, as the same token works two steps
  // later.
  expect((await post("guest-event-drafts/claim-into-brand", { token, brandId: "10" })).status).toBe(401);
  await post("auth", DEMO);
  const { data } = await post("guest-event-drafts/claim-into-brand", { token, brandId: "10" });
  expect(world.events.find(data.eventId)).toMatchObject({ displayName: "Try-out", ownerId: "10", flagDraft: true });
  // The second claim gets 410: the token is spent.
  expect((await post("guest-event-drafts/claim-into-brand", { token, brandId: "10" })).status).toBe(410);
});

// Each row is one run, with the address and the expected status also filling %s and %i in its
// title.
test.each([
  [DEMO.email, 200],
  ["nobody@example.com", 422],
])("asked whether %s has an account, sign-up answers %i", async (email, status) => {
  const post = client();
  expect(await post("signup/request-dashboard-access/", { data: { attributes: { email } } })).toMatchObject({ status });
});
