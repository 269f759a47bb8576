/*
 * Signs users in through Google and Apple, and unlinks Google. A sign-in route looks up the
 * identity behind the credential it was sent, gets the account for it, marks the provider as
 * linked and leaves the rest to finishSignIn. In the identity store, spend uses a credential up,
 * while peek leaves it there for another try.
 */
import { createHash } from "node:crypto";
import type { Context } from "hono";
import { readAttributes, Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { findAccount, providerAccount } from "./accounts.ts";
import { challengeOf, finishSignIn } from "./desktop-handoff.ts";
import { identitiesOf, type Identity } from "./outside-providers.ts";

const readForm = async (c: Context) => Object.fromEntries(new URLSearchParams(await c.req.text()));
const unconfirmed = (provider: string) =>
  new Refusal(401, `${provider} did not confirm this sign-in. Please try again.`);

export function addProviderRoutes({ app, world }: Api): void {
  function signInWithGoogle(c: Context, identity: Identity | undefined) {
    if (!identity) throw unconfirmed("Google");
    const user = providerAccount(world, identity);
    return finishSignIn(c, world, world.users.change(user.id, { hasGoogleLink: true }), {});
  }

  app.post("/api/oauth/google/cb", async (c) =>
    signInWithGoogle(c, identitiesOf(world, "google").spend((await readForm(c)).credential)),
  );

  app.post("/api/oauth/google/desktop_cb", async (c) => {
    const { code, code_verifier, redirect_uri } = await readForm(c);
    const identity = identitiesOf(world, "google").spend(code);
    // The stored challenge must equal the one derived from the verifier, which only the
    // application that began the sign-in knows. A missing identity already fails this first
    // comparison, so the second can read redirect_uri without a check.
    const isTheirs = identity?.code_challenge === challengeOf(code_verifier) && identity.redirect_uri === redirect_uri;
    return signInWithGoogle(c, isTheirs ? identity : undefined);
  });

  app.delete("/api/oauth/google", (c) => {
    world.users.change(userOf(c, world).id, { hasGoogleLink: false });
    return c.json({ data: null });
  });

  app.post("/api/oauth/apple", async (c) => {
    const sent = await readAttributes<Record<string, string | undefined>>(c);
    const { idToken, nonce = "", firstName, lastName, desktopRequest } = sent;
    const identities = identitiesOf(world, "apple");
    // Only peeked at, because the request may be refused below for want of a name and then come
    // again with the same token.
    const identity = identities.peek(idToken);
    // The identity holds the SHA-256 hash of the nonce in hex, the request the nonce itself. An
    // unknown token compares undefined with a hash and is refused here too.
    if (identity?.nonce !== createHash("sha256").update(nonce).digest("hex")) throw unconfirmed("Apple");
    // Apple's token holds no name, and a new account needs one.
    if (!findAccount(world, identity.email) && !(firstName && lastName))
      throw new Refusal(422, "Enter your name", { code: "name_required" });
    identities.spend(idToken);
    const user = providerAccount(world, { email: identity.email, firstName, lastName });
    return finishSignIn(c, world, world.users.change(user.id, { hasAppleLink: true }), { desktopRequest });
  });
}
