/*
 * Lets somebody who can't sign in set a new password through a mailed link. One route issues a
 * token and mails it, one tells the page whether that token still works, and the last spends it,
 * stores the password and ends the user's sessions. They share one token store, in which a token
 * stands for a user id.
 */
import { readAttributes, Refusal, refuseFields } from "../answers.ts";
import type { Api } from "../api.ts";
import { findAccount, passwordProblem } from "./accounts.ts";
import { sendMessage } from "../outside/messages.ts";
import { oneTimeTokens } from "./one-time.ts";

export function addPasswordResetRoutes({ app, world }: Api): void {
  const resets = oneTimeTokens<string>(world, "password resets", 60);
  function userOfLink(token: string | undefined) {
    const user = world.users.find(resets.peek(token));
    if (!user) throw new Refusal(410, "This reset link is no longer valid", { code: "invalid_token" });
    return user;
  }

  app.post("/api/auth/restore-password", async (c) => {
    const user = findAccount(world, (await readAttributes<{ email?: string }>(c)).email);
    // The reply below is the same with or without an account, so it doesn't give away whether the
    // address is registered.
    if (user) {
      const link = { label: "Choose a new password", path: `/reset-password?token=${resets.issue(user.id)}` };
      sendMessage(world, { to: user.email, subject: "Reset your password", link });
    }
    const message = "If this address has an account, a link to reset its password is on its way. It works for an hour.";
    return c.json({ success: true, message });
  });

  app.post("/api/auth/reset-password/check", async (c) => {
    userOfLink((await readAttributes<{ token?: string }>(c)).token);
    return c.json({ success: true, message: "The link is valid" });
  });

  app.post("/api/auth/reset-password", async (c) => {
    const { token, password, repeatPassword } = await readAttributes<Record<string, string | undefined>>(c);
    const user = userOfLink(token);
    refuseFields({
      password: passwordProblem(password),
      repeatPassword: password !== repeatPassword && "The passwords do not match",
    });
    // Spent only once both fields have passed, so a mistyped repeat leaves the link usable for
    // another try.
    resets.spend(token);
    world.users.change(user.id, { password });
    // Whoever was signed in under the old password, on whatever device, has to sign in again.
    for (const session of world.sessions.all((each) => each.userId === user.id)) world.sessions.remove(session.id);
    return c.json({ success: true, message: "Your password is changed. Sign in with the new one." });
  });
}
