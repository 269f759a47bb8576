import { useQuery } from "@tanstack/react-query";
import { useMemo } from "react";
import { useTranslation } from "react-i18next";
import { isStaffUser } from "@/kernel/roles/roles";
import { useAppSelector } from "@/kernel/store/store";
import { sentences } from "@/kit/values/sentences";
import { isManager, membersOf } from "./team/team-rules";
import { useTeamTexts } from "./team/team-texts";
import { teamRoleOptions, type TeamInvitationValues } from "./team-invitations";
import { membersQuery, type Team } from "./team-service";

/** Who is on a team, and what an invitation to it offers: nobody is asked twice, and a brand has one owner. */
export function useTeamMembers({ scope, id }: Team, canAssignProducer: boolean) {
  const { t, roleLabel } = useTeamTexts(scope);
  const { t: common } = useTranslation();
  const user = useAppSelector(({ auth }) => auth.user);
  // People accept their invitations elsewhere, so each visit reads the team anew.
  const people = useQuery({ ...membersQuery({ scope, id }), staleTime: 0 });
  const members = useMemo(() => membersOf({ scope, id }, people.data ?? []), [scope, id, people.data]);

  const owners = members.filter(({ role }) => role === "owner");
  const actsAsOwner = isStaffUser(user) || owners.some((owner) => owner.id === user?.id);
  const isOwnerTaken = scope === "brand" && owners.length > 0;
  /** Why a role is missing, and whose role from another team the chosen one replaces. */
  const rolesHint = ({ emails, role }: TeamInvitationValues) =>
    sentences(
      isOwnerTaken && t("ownerAlreadyTakenHint"),
      isOwnerTaken && t(actsAsOwner ? "passOwnershipOn" : "ownerHasLeft"),
      ...members
        .filter((member) => member.inheritedFrom && !isManager(member.role) && member.role !== role)
        .filter((member) => emails.includes(member.email.toLowerCase()))
        .map((member) => t("roleReplaced", { name: member.name || member.email, role: roleLabel(member.role) })),
    );
  return {
    people,
    members,
    actsAsOwner,
    invitation: {
      // A tour's list also has who has left it.
      memberEmails: members.filter(({ inheritedFrom, role }) => role && !inheritedFrom).map(({ email }) => email),
      roles: teamRoleOptions(common, { canAssignProducer, canAssignOwner: actsAsOwner && !isOwnerTaken }),
      rolesHint,
    },
  };
}
