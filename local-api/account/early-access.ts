/*
 * Lets a user with early access ask for a code and confirm with it. Both routes share one row per
 * user, which holds the time of sending, the wrong tries and the end of a block. A confirmation
 * needs a code sent before, and success removes the row.
 */
import { readAttributes, Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { MINUTE } from "../clock.ts";
import { table } from "../table.ts";

/** The code that the local platform "mails" is always the same. */
const EARLY_ACCESS_CODE = "123456";
const MOST_TRIES = 5;

interface EarlyAccessRow {
  /** The user's. */
  id: string;
  sentAt: number;
  wrongTries: number;
  blockedUntil: number;
}

const codes = table<EarlyAccessRow>();

export function addEarlyAccessRoutes({ app, world }: Api): void {
  const tooManyTries = () => new Refusal(429, "Too many tries", { code: "too_many_tries" });

  app.post("/api/me/early-access/code", (c) => {
    const { id, whatsNewEarlyAccess } = userOf(c, world);
    if (!whatsNewEarlyAccess) throw new Refusal(403, "You have no early access");
    const now = world.now().getTime();
    const { sentAt = 0, wrongTries = 0, blockedUntil = 0 } = codes(world).find(id) ?? {};
    if (now < blockedUntil) throw tooManyTries();
    if (now < sentAt + MINUTE) throw new Refusal(429, "A code was just sent", { code: "code_just_sent" });
    // The wrong tries carry over, so a new code brings no new tries.
    codes(world).add({ id, sentAt: now, wrongTries, blockedUntil });
    return c.json({ message: "Code sent" });
  });

  app.post("/api/me/early-access/confirm", async (c) => {
    const { id } = userOf(c, world);
    const { code } = await readAttributes<{ code?: string }>(c);
    const now = world.now().getTime();
    const sent = codes(world).find(id);
    if (sent && now < sent.blockedUntil) throw tooManyTries();
    if (!sent || now > sent.sentAt + 15 * MINUTE)
      throw new Refusal(422, "The code has expired", { code: "code_used_up" });
    if (code !== EARLY_ACCESS_CODE) {
      // Tries one to four get this answer; the fifth blocks for an hour.
      if (++sent.wrongTries < MOST_TRIES) throw new Refusal(422, "The code is wrong", { code: "wrong_code" });
      // The time of sending stays, so after the block the code is too old and a new one is needed.
      codes(world).change(id, { wrongTries: 0, blockedUntil: now + 60 * MINUTE });
      throw tooManyTries();
    }
    codes(world).remove(id);
    world.users.change(id, { whatsNewEarlyAccess: "confirmed" });
    return c.json({ message: "Confirmed" });
  });
}
