/*
 * Carries a sign-in made in the browser back to a desktop application that listens on the loopback
 * address. The application first posts its challenge, redirect address and state, and gets a URL
 * whose fragment holds a request token. When the browser's sign-in ends, that token is swapped for
 * a short-lived code on the redirect address. The exchange route then swaps the code for a
 * session, provided the verifier hashes to the first challenge.
 */
import { createHash } from "node:crypto";
import type { Context } from "hono";
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { openSession } from "./session.ts";
import type { UserRow, World } from "../world.ts";
import { oneTimeTokens } from "./one-time.ts";

/**
 * What the application sent at the start. It is copied whole into the code's value, so the
 * exchange compares against the first request.
 */
interface Handoff {
  code_challenge: string;
  redirect_uri: string;
  state: string;
}

const requestsOf = (world: World) => oneTimeTokens<Handoff>(world, "desktop requests", 5);
const codesOf = (world: World) =>
  oneTimeTokens<Handoff & { userId: string; pendingTwoFactor: boolean }>(world, "desktop codes", 1);

/**
 * Plain http, a port and exactly /callback are required; "localhost", a query or a missing address
 * fails.
 */
export const isLoopback = (address = ""): boolean => /^http:\/\/127\.0\.0\.1:\d+\/callback$/.test(address);
export const challengeOf = (verifier = ""): string => createHash("sha256").update(verifier).digest("base64url");

/** Where a browser finds the dashboard under a name: passkeys don't work at a numeric address. */
export const namedOrigin = (c: Context): string => new URL(c.req.url).origin.replace("127.0.0.1", "localhost");

/** Ends a sign-in: with a session in this browser, or with the way back to the desktop application that asked. */
export function finishSignIn(
  c: Context,
  world: World,
  user: UserRow,
  { desktopRequest, pendingTwoFactor = !!user.twoFactorCode }: { desktopRequest?: string; pendingTwoFactor?: boolean },
) {
  if (!desktopRequest) {
    openSession(c, world, user, pendingTwoFactor);
    return c.json({ data: {} });
  }
  // Spending makes a request good for one sign-in; a used, unknown or expired one gives undefined.
  const handoff = requestsOf(world).spend(desktopRequest);
  if (!handoff) throw new Refusal(410, "This sign-in took too long. Go back to the app and try again.");
  // No session is opened on this path, so whether a second factor is pending travels with the code
  // to the exchange.
  const code = codesOf(world).issue({ ...handoff, userId: user.id, pendingTwoFactor });
  return c.json({
    data: { returnUrl: `${handoff.redirect_uri}?${new URLSearchParams({ code, state: handoff.state })}` },
  });
}

export function addDesktopHandoffRoutes({ app, world }: Api): void {
  app.post("/api/desktop-sign-in/exchange", async (c) => {
    const { code, code_verifier, redirect_uri } = await readAttributes<Record<string, string | undefined>>(c);
    // The code is spent before the checks, so a wrong verifier or redirect address uses it up as
    // well.
    const granted = codesOf(world).spend(code);
    const user = world.users.find(granted?.userId);
    if (!user || granted?.code_challenge !== challengeOf(code_verifier) || granted.redirect_uri !== redirect_uri)
      throw new Refusal(401, "This sign-in could not be confirmed. Please try again.");
    openSession(c, world, user, granted.pendingTwoFactor);
    return c.json({ data: {} });
  });

  app.post("/api/desktop-sign-in/:method{passkey|apple}", async (c) => {
    const handoff = await readAttributes<Handoff>(c);
    if (!isLoopback(handoff.redirect_uri)) throw new Refusal(422, "The return address is not the application's");
    const request = requestsOf(world).issue(handoff);
    return c.json({ data: { url: `${namedOrigin(c)}/desktop-sign-in/${c.req.param("method")}#request=${request}` } });
  });
}
