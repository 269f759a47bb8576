/*
 * Lists the invitations waiting for the signed-in user's address, and lets the user accept or
 * decline them. Accepting needs proof that the address is theirs: one route mails a code, and the
 * accept route spends it and remembers the address it proved. Later invitations to that address
 * then need no code.
 */
import type { Context } from "hono";
import { readAttributes, Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { sameAddress } from "../auth/accounts.ts";
import { sendCode, spendCode } from "../outside/messages.ts";
import { newToken } from "../auth/one-time.ts";
import { teamInvitationsOf } from "../auth/team-invitations.ts";
import { DAY } from "../clock.ts";
import { table } from "../table.ts";
import { joinTeam, recordOf } from "../teams.ts";
import { toApiTime } from "../times.ts";
import type { UserRow } from "../world.ts";

const RESEND_MS = 30_000;
/**
 * Counted per code sent, as sending another starts again from zero.
 */
const MOST_TRIES = 5;

/** A proof is worth nothing for an address that the user has taken since. */
const proofs = table<{ id: string; sentAt: number; wrongTries: number; provedAddress?: string }>();

/** The invitations to the signed-in user's address. Whoever accepts one without its link proves the address by a code. */
export function addMyInvitationRoutes({ app, world }: Api): void {
  teamInvitationsOf(world).add({
    id: newToken().slice(0, 32),
    resourceType: "brand",
    resourceId: "11",
    role: "promoter",
    email: "ines@promoters.example",
    status: "pending",
    invitedBy: "Mara Lindqvist",
    sentAt: toApiTime(world.now().getTime() - 2 * DAY),
  });

  // An invitation's own id is its link's secret, so the list numbers them instead.
  const waitingFor = (user: UserRow) =>
    teamInvitationsOf(world)
      .all()
      .flatMap((row, place) => {
        // An invitation whose brand or event can't be found is left out, even while it is pending.
        const resource = recordOf(world, row.resourceType, row.resourceId);
        const isMine = row.status === "pending" && !!row.email && sameAddress(row.email, user.email);
        // The number is the place in the whole table, taken before filtering. Accepting number 2
        // therefore leaves number 5 as it was, so a list already on screen stays usable.
        return isMine && resource ? { number: place + 1, row, resource } : [];
      });

  function invitationOf(c: Context) {
    // Searches only this user's waiting invitations, so somebody else's number gets the same
    // refusal as one already answered.
    const found = waitingFor(userOf(c, world)).find(({ number }) => number === Number(c.req.param("id")));
    if (!found) throw new Refusal(409, "This invitation isn't waiting any more", { code: "not_waiting" });
    return found;
  }

  app.get("/api/me/invitations", (c) =>
    c.json({
      data: waitingFor(userOf(c, world)).map(({ number, row, resource }) => ({
        id: number,
        resource: row.resourceType,
        resource_id: Number(resource.id),
        resource_name: resource.displayName,
        brand_name: world.brands.find(String(resource.ownerId))?.displayName ?? null,
        role: row.role,
        invited_by: row.invitedBy ?? null,
        sent_at: row.sentAt ?? null,
      })),
    }),
  );

  app.post("/api/me/invitations/code", (c) => {
    const { id, email } = userOf(c, world);
    const now = world.now().getTime();
    // A user with no code yet counts as sent at 0, far enough back to pass.
    if (now < (proofs(world).find(id)?.sentAt ?? 0) + RESEND_MS)
      throw new Refusal(429, "A code was just sent", { code: "code_recently_sent" });
    proofs(world).add({ id, sentAt: now, wrongTries: 0 });
    sendCode(world, email, "Confirm your email address");
    return c.body(null, 204);
  });

  app.post("/api/me/invitations/:id/accept", async (c) => {
    const user = userOf(c, world);
    const { row, resource } = invitationOf(c);
    const { code } = await readAttributes<{ code?: string }>(c);
    const proof = proofs(world).find(user.id);
    // Compared with the present address, so a changed one needs a new code, as does a user with no
    // proof at all.
    if (proof?.provedAddress !== user.email) {
      if (!code || !proof) throw new Refusal(422, "Confirm your email address first", { code: "code_required" });
      // Checked before the code is looked at: after five wrong codes, even the right one is
      // refused until another is sent.
      if (proof.wrongTries >= MOST_TRIES) throw new Refusal(429, "Too many tries");
      if (!spendCode(world, user.email, code)) {
        proof.wrongTries++;
        throw new Refusal(422, "The code is wrong", { code: "wrong_code" });
      }
      proof.provedAddress = user.email;
    }
    // The role and the team come from the stored invitation, not from the request.
    joinTeam(world, user.id, row.resourceType, resource.id, row.role);
    row.status = "accepted";
    return c.body(null, 204);
  });

  app.post("/api/me/invitations/:id/decline", (c) => {
    // Declining asks for no code. The status takes the invitation off the list, since only pending
    // ones are waiting.
    invitationOf(c).row.status = "disabled";
    return c.body(null, 204);
  });
}
