/*
 * Serves the staff's list of experiences and the two steps that confirm a user's early access. The
 * first step stores when a code was sent, and the second checks the code against that row, counts
 * wrong tries and marks the user as confirmed. Both steps share one row per user in `codes`, and
 * both refuse while `blockedUntil` lies ahead.
 */
import { readAttributes, Refusal } from "./answers.ts";
import { userOf, type Api } from "./api.ts";
import { pageOf } from "./collection.ts";
import { eventResource } from "./events.ts";

/** The code that the local platform "mails" is always the same. */
const EARLY_ACCESS_CODE = "123456";
const MINUTE = 60_000;
const MOST_TRIES = 5;

interface EarlyAccessRow {
  /** The user's. */
  id: string;
  sentAt: number;
  wrongTries: number;
  blockedUntil: number;
}

/** What the frame around the pages asks for. */
export function addMeRoutes({ app, world }: Api): void {
  const experiences = world.collection("experiences", () => [{ id: "104" }]);
  const codes = world.collection<EarlyAccessRow>("earlyAccessCodes");
  const tooManyTries = () => new Refusal(429, "Too many tries", { code: "too_many_tries" });

  app.get("/api/activities", (c) => {
    const user = userOf(c, world);
    if (!user.ksStaff) throw new Refusal(403, "Only staff can list experiences");
    const events = world.events.all(({ id }) => !!experiences.find(id));
    const { rows, ...pagination } = pageOf(events, c.req.query());
    return c.json({ data: rows.map((row) => eventResource(world, row, user.id)), pagination });
  });

  app.post("/api/me/early-access/code", (c) => {
    const { id, whatsNewEarlyAccess } = userOf(c, world);
    if (!whatsNewEarlyAccess) throw new Refusal(403, "You have no early access");
    const now = world.now().getTime();
    // Without a row the zeros let a first request pass both time checks.
    const { sentAt = 0, wrongTries = 0, blockedUntil = 0 } = codes.find(id) ?? {};
    if (now < blockedUntil) throw tooManyTries();
    if (now < sentAt + MINUTE) throw new Refusal(429, "A code was just sent", { code: "code_just_sent" });
    // The wrong tries are carried over, so asking for another code doesn't give a fresh set of
    // tries.
    codes.add({ id, sentAt: now, wrongTries, blockedUntil });
    return c.json({ message: "Code sent" });
  });

  app.post("/api/me/early-access/confirm", async (c) => {
    const { id } = userOf(c, world);
    const { code } = await readAttributes<{ code?: string }>(c);
    const now = world.now().getTime();
    const sent = codes.find(id);
    if (sent && now < sent.blockedUntil) throw tooManyTries();
    if (!sent || now > sent.sentAt + 15 * MINUTE)
      throw new Refusal(422, "The code has expired", { code: "code_used_up" });
    if (code !== EARLY_ACCESS_CODE) {
      // The count goes up before it is compared: wrong tries one to four get `wrong_code`, and the
      // fifth sets it back to 0 and blocks for an hour. By then the code is past its 15 minutes,
      // so the user has to ask for a new one.
      if (++sent.wrongTries < MOST_TRIES) throw new Refusal(422, "The code is wrong", { code: "wrong_code" });
      codes.change(id, { wrongTries: 0, blockedUntil: now + 60 * MINUTE });
      throw tooManyTries();
    }
    // With the row gone the same code can't be confirmed twice; a second attempt is answered as
    // expired.
    codes.remove(id);
    world.users.change(id, { whatsNewEarlyAccess: "confirmed" });
    return c.json({ message: "Confirmed" });
  });
}
