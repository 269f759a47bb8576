/*
 * Lets users add passkeys, sign in with them and remove them, using WebAuthn. Adding and signing
 * in take two calls each: one issues a challenge stored with its purpose, the other spends it and
 * checks what the browser sent back. Signing in also verifies a signature with the stored public
 * key, then ends like other sign-ins, possibly on the way back to a desktop application. Somebody
 * without a session in this browser can add a passkey with an enrollment token instead.
 */
import { createHash, createPublicKey, verify } from "node:crypto";
import type { Context } from "hono";
import type { PasskeyAssertion, PasskeyAttestation } from "../../src/auth/passkeys/passkey.ts";
import { readAttributes, Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { nameOf } from "../names.ts";
import { table } from "../table.ts";
import { toApiTime } from "../times.ts";
import type { UserRow } from "../world.ts";
import { finishSignIn, namedOrigin } from "./desktop-handoff.ts";
import { oneTimeTokens } from "./one-time.ts";

interface PasskeyRow {
  /**
   * The credential's own id as the browser sends it; signing in finds the account by this alone.
   */
  id: string;
  userId: string;
  name: string;
  /**
   * Base64url of the key in DER form, as createPublicKey is told below.
   */
  publicKey: string;
  createdAt: string;
}

const bytes = (text = ""): Buffer => Buffer.from(text, "base64url");
const sha256 = (data: Buffer | string): Buffer => createHash("sha256").update(data).digest();
const USER_VERIFIED = 0b100;
/**
 * The COSE numbers of the two signature algorithms; the options offer this one first.
 */
const ES256 = -7;
const RS256 = -257;

/** The host of the page that asks, which may be a development server's in front of this one. */
const hostOf = (c: Context): string => new URL(c.req.header("Origin") ?? c.req.url).hostname;

const refused = () => new Refusal(401, "This passkey could not be confirmed. Try again, or use your password.");

function checkSignature({ publicKey }: PasskeyRow, sent: PasskeyAssertion, host: string): void {
  const data = bytes(sent.authenticatorData);
  const key = createPublicKey({ key: bytes(publicKey), format: "der", type: "spki" });
  // The signature covers the authenticator data followed by the hash of the client data, so both
  // must be joined in this order and from the bytes as sent.
  const signed = Buffer.concat([data, sha256(bytes(sent.clientDataJSON))]);
  // The data begins with the 32-byte hash of the host, and the flags follow at index 32. Flags of
  // 0b101 pass, since 0b101 & 0b100 is not zero, while 0b001 fails. Data that is too short counts
  // as having no flags.
  const isForUs = data.subarray(0, 32).equals(sha256(host)) && (data[32] ?? 0) & USER_VERIFIED;
  if (!isForUs || !verify("sha256", signed, key, bytes(sent.signature))) throw refused();
}

const passkeys = table<PasskeyRow>();

export function addPasskeyRoutes({ app, world }: Api): void {
  const challenges = oneTimeTokens<string>(world, "passkey challenges", 30);
  const enrollments = oneTimeTokens<string>(world, "passkey enrollments", 10);
  const passkeysOf = (user: UserRow) => passkeys(world).all((passkey) => passkey.userId === user.id);

  function checkClientData(c: Context, clientDataJSON: string, type: string, purpose: string): void {
    // Missing client data is read as an empty object, so it ends in the refusal below rather than
    // in a parse error.
    const said: Record<string, string | undefined> = JSON.parse(bytes(clientDataJSON).toString() || "{}");
    // The stored purpose must match, so a challenge issued for signing in can't add a passkey. It
    // is spent even when a later check fails, and a new try needs new options.
    const isAsked = challenges.spend(said.challenge) === purpose;
    if (!isAsked || said.type !== type || said.origin !== c.req.header("Origin")) throw refused();
  }

  /** Who adds a passkey: the signed-in user, or the one whom the desktop application sent to this browser. */
  async function enrolling(c: Context): Promise<UserRow> {
    const { enrollment } = await readAttributes<{ enrollment?: string }>(c);
    // Only peeks, because the options call and the saving call both come through here with the
    // same token.
    const user = enrollment ? world.users.find(enrollments.peek(enrollment)) : userOf(c, world);
    if (!user) throw new Refusal(410, "This link is no longer valid. Start again from the app.");
    return user;
  }

  app.post("/api/passkeys/sign-in/options", (c) =>
    c.json({ data: { challenge: challenges.issue("sign-in"), rpId: hostOf(c), userVerification: "required" } }),
  );

  app.post("/api/passkeys/sign-in", async (c) => {
    const { desktopRequest, ...sent } = await readAttributes<PasskeyAssertion & { desktopRequest?: string }>(c);
    checkClientData(c, sent.clientDataJSON, "webauthn.get", "sign-in");
    const passkey = passkeys(world).find(sent.id);
    const user = world.users.find(passkey?.userId);
    if (!passkey || !user) throw new Refusal(401, "This passkey was removed from its account. Use your password.");
    checkSignature(passkey, sent, hostOf(c));
    // A passkey is two factors already: the device, and the finger or face that unlocks it.
    return finishSignIn(c, world, user, { desktopRequest, pendingTwoFactor: false });
  });

  app.get("/api/user/passkeys", (c) =>
    c.json({ data: passkeysOf(userOf(c, world)).map(({ id, name, createdAt }) => ({ id, name, createdAt })) }),
  );

  // Needs a session where it is asked for; the URL then works for ten minutes in a browser that
  // has none.
  app.post("/api/user/passkeys/enrollment", (c) =>
    c.json({ data: { url: `${namedOrigin(c)}/passkeys/add#enrollment=${enrollments.issue(userOf(c, world).id)}` } }),
  );

  app.post("/api/user/passkeys/options", async (c) => {
    const user = await enrolling(c);
    const handle = Buffer.from(user.id).toString("base64url");
    // The user's id is part of the challenge's purpose, so the answer can't be saved for somebody
    // else. Listing the passkeys the user already has keeps an authenticator from being added
    // twice.
    return c.json({
      data: {
        challenge: challenges.issue(`add ${user.id}`),
        rp: { id: hostOf(c), name: "Kestrune" },
        user: { id: handle, name: user.email, displayName: nameOf(user) },
        pubKeyCredParams: [ES256, RS256].map((alg) => ({ type: "public-key", alg })),
        excludeCredentials: passkeysOf(user).map(({ id }) => ({ type: "public-key", id })),
        authenticatorSelection: { residentKey: "required", userVerification: "required" },
      },
    });
  });

  app.post("/api/user/passkeys", async (c) => {
    const user = await enrolling(c);
    const sent = await readAttributes<PasskeyAttestation & { enrollment?: string }>(c);
    checkClientData(c, sent.clientDataJSON, "webauthn.create", `add ${user.id}`);
    // An id that is already stored is refused whoever owns it, as a second row would make it
    // unclear whose account it opens.
    if (!sent.publicKey || passkeys(world).find(sent.id)) throw refused();
    // Spent only after the checks, so a failed try can be repeated from the same link. For a
    // signed-in user there is no enrollment, and nothing is found to spend.
    enrollments.spend(sent.enrollment);
    const name = /iPhone|iPad|Android|Windows|Mac|Linux/.exec(c.req.header("User-Agent") ?? "")?.[0] ?? "Passkey";
    passkeys(world).add({
      id: sent.id,
      userId: user.id,
      name,
      publicKey: sent.publicKey,
      createdAt: toApiTime(world.now()),
    });
    return c.json({ data: { id: sent.id } });
  });

  app.delete("/api/user/passkeys/:id", (c) => {
    const id = c.req.param("id");
    // Another user's passkey gets the same answer as one that doesn't exist.
    if (passkeys(world).find(id)?.userId !== userOf(c, world).id) throw new Refusal(404, "This passkey doesn't exist");
    passkeys(world).remove(id);
    return c.json({ data: null });
  });
}
