/*
 * Adds a second step to sign-in and manages its settings. A user's twoFactorCode tells whether the
 * step is on, while a separate row holds the authenticator secret and the phone. The verify route
 * clears the pending flag of a session, after an app code or a texted one. Switching the step on
 * takes two calls: one gets the secret, the next sends a code made from it.
 */
import type { Context } from "hono";
import QRCode from "qrcode";
import { readAttributes, Refusal } from "../answers.ts";
import { sessionOf, userOf, type Api } from "../api.ts";
import { table } from "../table.ts";
import type { UserRow, World } from "../world.ts";
import { authenticatorCode, isAuthenticatorCode, newSecret } from "./authenticator.ts";
import { sendCode, spendCode } from "../outside/messages.ts";
import { newToken } from "./one-time.ts";

/**
 * The id is the user's own, so a user has one row at most.
 */
interface SecondFactor {
  id: string;
  secret?: string;
  phone?: string;
  phoneVerified?: boolean;
}

const secondFactors = table<SecondFactor>(() => [{ id: "2", phone: "+447700900142", phoneVerified: true }]);

/**
 * Adds an empty row on first use, so callers can always write to what they get.
 */
function secondFactorOf(world: World, { id }: UserRow): SecondFactor {
  const rows = secondFactors(world);
  return rows.find(id) ?? rows.add({ id });
}

/** What the user's authenticator app shows now; a seeded account's always shows the same. */
export function currentAuthenticatorCode(world: World, user: UserRow): string | undefined {
  const { secret } = secondFactorOf(world, user);
  return secret ? authenticatorCode(secret, world.now()) : user.twoFactorCode;
}

type Sent = Record<string, string | undefined>;

const wrongCode = () =>
  new Refusal(422, "That code did not work. Enter the newest code, then try again.", { code: "wrong_code" });

export function addTwoFactorRoutes({ app, world }: Api): void {
  const answer = (c: Context, attributes: object = {}, message?: string) => c.json({ data: { attributes }, message });

  // Serves the routes between the password and the second factor. It reads the session itself and
  // accepts one that is still pending.
  function waiting(c: Context) {
    const session = sessionOf(c, world);
    const user = world.users.find(session?.userId);
    if (!session || !user) throw new Refusal(401, "Unauthorized");
    return { session, user, factor: secondFactorOf(world, user) };
  }

  /** Changes to the protection of an account ask for its password again. */
  async function confirmed(c: Context) {
    const user = userOf(c, world);
    const sent = await readAttributes<Sent>(c);
    if (sent.password !== user.password) throw new Refusal(422, "That password is not correct.");
    return { user, sent, factor: secondFactorOf(world, user) };
  }

  // Once there is a secret, only codes made from it count. Without one, the code must equal the
  // user's fixed twoFactorCode, and a missing or empty code fails.
  const isAppCode = (user: UserRow, { secret }: SecondFactor, code: string | undefined) =>
    secret ? isAuthenticatorCode(secret, code, world.now()) : !!code && code === user.twoFactorCode;

  app.post("/api/user/two-factor-auth/verify", async (c) => {
    const { session, user, factor } = waiting(c);
    const { verificationCode: code } = await readAttributes<Sent>(c);
    // Called only when the app code fails, so signing in with the app leaves a texted code
    // unspent. An unverified phone is no way in.
    const isTextedCode = () => !!factor.phoneVerified && spendCode(world, factor.phone ?? "", code);
    if (!isAppCode(user, factor, code) && !isTextedCode()) throw wrongCode();
    // The session keeps its id, so the client's cookie stays good.
    world.sessions.change(session.id, { pendingTwoFactor: false });
    return answer(c);
  });

  app.post("/api/user/two-factor-auth/code-via-sms", (c) => {
    const { phone, phoneVerified } = waiting(c).factor;
    if (!phone || !phoneVerified) throw new Refusal(422, "This account has no phone number for sign-in codes.");
    sendCode(world, phone, "Your sign-in code");
    return answer(c);
  });

  app.get("/api/user/two-factor-auth/status", (c) => {
    const user = userOf(c, world);
    const { secret, phone, phoneVerified = false } = secondFactorOf(world, user);
    const status = user.twoFactorCode ? 1 : 0;
    // Without a secret the status decides: 1 gives true for a user with just a fixed code, 0 gives
    // false.
    return answer(c, { status, secretConfigured: !!(secret ?? status), phone, phoneVerified, smsAvailable: true });
  });

  app.post("/api/user/two-factor-auth/secret", async (c) => {
    const { user, sent, factor } = await confirmed(c);
    // An existing secret is given out again unless a reset is asked for, so opening the page once
    // more doesn't cut off an app that is already set up.
    if (sent.reset || !factor.secret) factor.secret = newSecret();
    const address = `otpauth://totp/Kestrune:${encodeURIComponent(user.email)}?secret=${factor.secret}&issuer=Kestrune`;
    return answer(c, { secret: factor.secret, qr: await QRCode.toDataURL(address, { margin: 1, scale: 5 }) });
  });

  app.post("/api/user/two-factor-auth/status", async (c) => {
    const { user, sent, factor } = await confirmed(c);
    const isOn = Number(sent.status) === 1;
    // Switching on takes a current code as well as the password, which proves that the app has the
    // secret. Switching off takes the password alone.
    if (isOn && !isAppCode(user, factor, sent.verificationCode)) throw wrongCode();
    if (!isOn) factor.secret = undefined;
    // A random token marks the step as on for a user who had no code; an existing code is kept.
    world.users.change(user.id, { twoFactorCode: isOn ? (user.twoFactorCode ?? newToken()) : undefined });
    return answer(c);
  });

  app.post("/api/user/phone", async (c) => {
    const factor = secondFactorOf(world, userOf(c, world));
    const { number = "" } = await readAttributes<Sent>(c);
    // An optional plus and 7 to 15 digits, with no spaces: "+447700900142" passes, "07700 900142"
    // doesn't.
    if (!/^\+?\d{7,15}$/.test(number)) throw new Refusal(422, "Enter a mobile number with its country code.");
    // A new number starts unverified, even if the one before it was verified, so no sign-in codes
    // go to it yet.
    Object.assign(factor, { phone: number, phoneVerified: false });
    return answer(c);
  });

  app.post("/api/user/phone/verify", async (c) => {
    const factor = secondFactorOf(world, userOf(c, world));
    if (!factor.phone) throw new Refusal(422, "Save a phone number first.");
    // One route does both steps: without a code it sends one, with a code it goes on to check it.
    if ((await readAttributes<Sent>(c)).code === undefined)
      return answer(c, { devCode: sendCode(world, factor.phone, "Verify your number") }, "Verification code sent");
    // The password is checked before spendCode runs, so a wrong one leaves the code unspent.
    if (!spendCode(world, factor.phone, (await confirmed(c)).sent.code)) throw wrongCode();
    factor.phoneVerified = true;
    return answer(c);
  });

  app.post("/api/user/phone/clear-verification", async (c) => {
    // The number itself is kept and can be verified again.
    (await confirmed(c)).factor.phoneVerified = false;
    return answer(c);
  });
}
