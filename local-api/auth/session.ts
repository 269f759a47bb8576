/*
 * Handles sign-in, the question of who is signed in, and sign-out. Right credentials add a session
 * row to the world, and its id goes back to the client, by which sessionOf finds the row on later
 * requests. For a user with a twoFactorCode the session starts as pending, and the user's data is
 * held back until that flag is cleared.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { deleteCookie, setCookie } from "hono/cookie";
import { readAttributes, Refusal } from "../answers.ts";
import { SESSION, sessionOf, type Api } from "../api.ts";
import { findAccount } from "./accounts.ts";
import { sendCode, spendCode } from "../outside/messages.ts";
import type { UserRow, World } from "../world.ts";

/** The user without what only the server may know. */
export function toSessionUser({ password: _, twoFactorCode: __, ...user }: UserRow) {
  // The false only fills in for a row without the field, as the spread after it overrides it.
  return { hasGoogleLink: false, ...user };
}

/** Signs a user in: the session travels as a cookie, and as a header for the desktop application's pages. */
export function openSession(c: Context, world: World, user: UserRow, pendingTwoFactor = !!user.twoFactorCode): void {
  const { id } = world.sessions.add({ id: randomUUID(), userId: user.id, pendingTwoFactor });
  // The path has to match the one given to deleteCookie, or signing out would leave the cookie in
  // the browser.
  setCookie(c, SESSION, id, { path: "/", sameSite: "Lax" });
  c.header(SESSION, id);
}

/**
 * Either a password or a verification_code is enough; when both are sent, only the code counts.
 */
interface Credentials {
  email?: string;
  password?: string;
  verification_code?: string;
}

export function addSessionRoutes({ app, world }: Api): void {
  app.get("/api/verification/code", (c) => {
    const user = findAccount(world, c.req.query("email"));
    if (user) sendCode(world, user.email, "Your sign-in code");
    return c.json({ message: "Code sent" });
  });

  app.get("/api/auth", (c) => {
    const session = sessionOf(c, world);
    const user = world.users.find(session?.userId);
    if (!session || !user) throw new Refusal(401, "Unauthorized");
    // A pending session gets a normal answer and no 401, so that the page can tell "enter your
    // second code" from "sign in".
    return c.json(session.pendingTwoFactor ? { data: null, pendingTwoFactor: true } : { data: toSessionUser(user) });
  });

  app.post("/api/auth", async (c) => {
    const { email = "", password, verification_code } = await readAttributes<Credentials>(c);
    const user = findAccount(world, email);
    if (verification_code && !spendCode(world, email, verification_code))
      throw new Refusal(401, "The code is wrong or has expired", { code: "wrong_code" });
    // An unknown address and a wrong password get the same answer.
    if (!user || (!verification_code && user.password !== password))
      throw new Refusal(401, "Wrong email or password", { code: "wrong_credentials" });
    openSession(c, world, user);
    return c.json(user.twoFactorCode ? { data: null, pendingTwoFactor: true } : { data: toSessionUser(user) });
  });

  app.delete("/api/auth", (c) => {
    const session = sessionOf(c, world);
    if (session) world.sessions.remove(session.id);
    deleteCookie(c, SESSION, { path: "/" });
    return c.json({ data: null });
  });
}
