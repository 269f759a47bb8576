import { createHash } from "node:crypto";
import type { Page } from "playwright-core";
import { expect, test, vi } from "vitest";
import { createAccount } from "../local-api/auth/accounts.ts";
import { DEMO } from "../local-api/seed.ts";
import { signInThroughForm, signOutThroughMenu, useDashboard } from "./dashboard.ts";

// These roads cross many pages.
vi.setConfig({ testTimeout: 90_000 });

const dashboard = useDashboard();

/** A browser on a device that keeps passkeys; they need a host's name. */
async function openWithAuthenticator(): Promise<{ page: Page; origin: string }> {
  const page = await dashboard.open("/_outside/mailbox");
  const devtools = await page.context().newCDPSession(page);
  await devtools.send("WebAuthn.enable");
  await devtools.send("WebAuthn.addVirtualAuthenticator", {
    options: {
      protocol: "ctap2",
      transport: "internal",
      hasResidentKey: true,
      hasUserVerification: true,
      isUserVerified: true,
    },
  });
  // This authenticator would take the autofill's offer before anybody pressed a button.
  await page.addInitScript(() => void (PublicKeyCredential.isConditionalMediationAvailable = async () => false));
  return { page, origin: dashboard.server.url.replace("127.0.0.1", "localhost") };
}

test("a passkey is offered after a sign-in, and signs in the next time", async () => {
  const { page, origin } = await openWithAuthenticator();
  await page.goto(`${origin}/signin`);
  await signInThroughForm(page);
  await page.getByRole("button", { name: "Add a passkey" }).click();
  await page.getByText("Passkey added.").waitFor();
  await signOutThroughMenu(page);
  await page.getByRole("button", { name: "Sign in with a passkey" }).click();
  await page.getByText("The Velvet Foxes").first().waitFor();
  expect(dashboard.problems).toEqual([]);
});

test("the account lists a passkey, refuses a second on the same device, and a removed one signs in no more", async () => {
  const { page, origin } = await openWithAuthenticator();
  const email = "kit@new.example";
  createAccount(dashboard.server.world, { email, firstName: "Kit", lastName: "Reed", password: DEMO.password });
  await page.request.post(`${origin}/api/auth`, { data: { email, password: DEMO.password } });
  await page.goto(`${origin}/account`);
  const passkeys = page.getByRole("region", { name: "Passkeys", exact: true });
  await passkeys.getByRole("button", { name: "Add a passkey" }).click();
  await passkeys.getByRole("listitem").waitFor();
  await passkeys.getByRole("button", { name: "Add a passkey" }).click();
  await passkeys.getByRole("alert").getByText("already").waitFor();

  await passkeys.getByRole("button", { name: "Remove" }).click();
  await page.getByRole("dialog").getByRole("button", { name: "Remove" }).click();
  await passkeys.getByRole("listitem").waitFor({ state: "detached" });
  await signOutThroughMenu(page);
  await page.getByRole("button", { name: "Sign in with a passkey" }).click();
  await page.getByText("This passkey was removed from its account.").waitFor();
  expect(dashboard.problems).toEqual([]);
});

test("the desktop application's user adds a passkey and signs in with it in their own browser", async () => {
  const app = (await dashboard.browser.newContext({ baseURL: dashboard.server.url })).request;
  const post = async (path: string, data?: object) => (await app.post(`/api/${path}`, { data })).json();
  await post("auth", { email: "ines@promoters.example", password: DEMO.password });
  const { page } = await openWithAuthenticator();
  await page.goto((await post("user/passkeys/enrollment")).data.url);
  await page.getByRole("button", { name: "Add a passkey" }).click();
  await page.getByText("Passkey added.").waitFor();
  expect(page.url()).not.toContain("#");

  await app.delete("/api/auth");
  const [code_verifier, redirect_uri] = ["known only to the application", "http://127.0.0.1:45454/callback"];
  const code_challenge = createHash("sha256").update(code_verifier).digest("base64url");
  await page.goto(
    (await post("desktop-sign-in/passkey", { code_challenge, redirect_uri, state: "s".repeat(22) })).data.url,
  );
  await page.route(`${redirect_uri}?*`, (route) => route.fulfill({ body: "Signed in" }));
  await page.getByRole("button", { name: "Sign in with a passkey" }).click();
  await page.waitForURL(`${redirect_uri}?*`);
  expect(await page.context().cookies()).toEqual([]);

  await post("desktop-sign-in/exchange", {
    code: new URL(page.url()).searchParams.get("code"),
    code_verifier,
    redirect_uri,
  });
  expect((await (await app.get("/api/auth")).json()).data.firstName).toBe("Ines");
  expect(dashboard.problems).toEqual([]);
});
