/*
 * Invites people to a collective, a vendor or a venue and lets them join through a link. The
 * invitation is kept under a one-time token; each kind has a check route that only peeks at it and
 * an accept route that spends it. Accepting uses the visitor's account or creates one, and runs
 * the step that another area may have put in joinSteps for that kind. Adding the routes also sends
 * one sample invitation.
 */
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { table } from "../table.ts";
import type { UserRow, World } from "../world.ts";
import { createAccount, maskAddress } from "./accounts.ts";
import { sendMessage } from "../outside/messages.ts";
import { oneTimeTokens } from "./one-time.ts";
import { visitorOf } from "./team-invitations.ts";

const kinds = ["collective", "vendor", "venue"] as const;

export interface JoinInvitation {
  kind: (typeof kinds)[number];
  resourceId: number;
  resourceName: string;
  role: "owner" | "admin" | "member";
  email?: string;
}

/**
 * The lifetime is in minutes: 14 * 24 * 60 = 20160, which is fourteen days.
 */
const invitationsOf = (world: World) => oneTimeTokens<JoinInvitation>(world, "join invitations", 14 * 24 * 60);

/** Who has joined a collective, a vendor or a venue. */
const joinedMembersOf = table<JoinInvitation & { id: string; userId: string }>();

/** An area that keeps members of its own. `admit` may refuse; what it gives is told who has joined. */
export const joinSteps = table<{
  id: string;
  kind: JoinInvitation["kind"];
  /**
   * Works in two stages because the account may not exist yet: the outer call decides on the
   * invitation and may throw, and the function it returns gets the user afterwards.
   */
  admit: (invitation: JoinInvitation, visitor?: UserRow | null) => (user: UserRow) => void;
}>();

/** Invites somebody to a collective, a vendor or a venue; gives the link's path. */
export function inviteToJoin(world: World, invitation: JoinInvitation): string {
  const path = `/join/${invitation.kind}?token=${invitationsOf(world).issue(invitation)}`;
  const to = invitation.email ?? "anybody who has the link";
  sendMessage(world, { to, subject: `Join ${invitation.resourceName}`, link: { label: "Join", path } });
  return path;
}

export function addJoinInvitationRoutes({ app, world }: Api): void {
  const email = "sam@harbourstages.example";
  inviteToJoin(world, { kind: "collective", resourceId: 1, resourceName: "Harbour Stages", role: "member", email });

  for (const kind of kinds) {
    const open = (token: string | undefined) => {
      const invitation = invitationsOf(world).peek(token);
      // A token of another kind is refused like an unknown one, so a vendor's link doesn't work on
      // the venue routes.
      if (invitation?.kind !== kind) throw new Refusal(404, "This invitation is no longer valid. Ask for a new one.");
      return invitation;
    };

    app.post(`/api/${kind}-invitations/check`, async (c) => {
      const { resourceName, role, email } = open((await readAttributes<{ token?: string }>(c)).token);
      // The role is joined with the kind, so an "admin" of a "vendor" is shown as "vendor_admin".
      // Without an invited address the last field drops out of the JSON.
      return c.json({ data: { resourceName, role: `${kind}_${role}`, invitedEmail: email && maskAddress(email) } });
    });

    app.post(`/api/${kind}-invitations/accept`, async (c) => {
      const { token, email, password, ...name } = await readAttributes<Record<string, string | undefined>>(c);
      const invitation = open(token);
      const visitor = visitorOf(c, world);
      const [step] = joinSteps(world).all((one) => one.kind === kind);
      // Runs before the account is created and the token spent, so a refusal leaves no new account
      // and the link still works.
      const welcome = step?.admit(invitation, visitor);
      // The invited address wins over the typed one, which counts only when the invitation names
      // none.
      const account = {
        email: invitation.email ?? email,
        password,
        firstName: name.first_name,
        lastName: name.last_name,
      };
      const user = visitor ?? createAccount(world, account);
      // Spent only once there is a user, so a failed account creation doesn't use up the link.
      invitationsOf(world).spend(token);
      welcome?.(user);
      joinedMembersOf(world).create({ ...invitation, userId: user.id });
      return c.json({
        data: { [`${kind}_id`]: invitation.resourceId, account_created: !visitor, account_email: user.email },
      });
    });
  }
}
