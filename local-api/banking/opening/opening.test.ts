/*
 * Runs the two ways to a bank account through the API of the simulated world. The first test
 * answers the framed identity check and moves the clock by hand; the second tries the refusals
 * around a financial profile.
 */
import { createHash } from "node:crypto";
import { expect, it } from "vitest";
import { USERS } from "../../seed.ts";
import { signIn } from "../../test-client.ts";
import { CHECK_TAKES, openAccount } from "./identity-check.ts";

it("checks a new account in the bank's own frame, asks once, and opens it", async () => {
  const api = signIn();
  openAccount(api.world, { id: "17", businessName: "Tidewater", countryCode: "GB", email: "a@b.example" });
  // The SHA-256 of the verifier in base64url, as PKCE's S256 method has it; the session call then
  // sends the plain verifier.
  const code_challenge = createHash("sha256").update("verifier").digest("base64url");
  const authCode = (await api.post("brand/17/banking/onboarding-url", { code_challenge })).body.authorization_code;
  const { session } = (await api.post("/_outside/bank/sdk/session", { authCode, codeVerifier: "verifier" })).body;
  const answer = (values: Record<string, string>) =>
    api.app.request(`/_outside/bank/components/kyc?session=${session}`, {
      method: "POST",
      body: new URLSearchParams(values),
    });

  const statuses: string[] = [];
  const answerAll = () => answer({ a0: "1", a1: "2" });
  const wait = async () => api.world.clock.advance(CHECK_TAKES);
  // One answer of two leaves the account CREATED. Both submit it, the first wait brings the bank's
  // questions, the same two fields answer those, and the second wait opens it.
  for (const step of [() => answer({ a0: "1" }), answerAll, wait, answerAll, wait]) {
    await step();
    statuses.push((await api.get("brand/17/banking/account")).body.account.status);
  }
  expect(statuses).toEqual(["CREATED", "SUBMITTED", "ACTION_REQUIRED", "SUBMITTED", "ACTIVE"]);
});

it("keeps a profile from admins and stale saves, and never gives a tax id back", async () => {
  const api = signIn();
  const path = "brand/16/financial-profile";
  const application = { account_details: { business_details: { business_identifiers: [{ number: "12-3456789" }] } } };
  // The saved number may show only its last four digits, 6789, so the seven checked here must be
  // missing.
  expect(JSON.stringify((await api.post(path, { application })).body)).not.toContain("3456789");
  // The first save made revision 1, so 0 is stale.
  expect((await api.post(path, { application, revision: 0 })).status).toBe(409);
  expect((await api.as(USERS.admin).get(path)).status).toBe(403);
  expect((await api.post("brand/16/banking/account", {})).body.code).toBe("USE_FINANCIAL_PROFILE");
});
