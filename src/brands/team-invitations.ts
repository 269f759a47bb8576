import type { TFunction } from "i18next";
import { apiClient } from "@/kernel/api/api-client";
import { Roles } from "@/kernel/roles/roles";
import { useWrite } from "@/kernel/form/useWrite";

// prettier-ignore
const ROLES = ["owner", "admin", "producer", "stats", "limited_stats", "promoter", "curator", "support", "limited_support", "staff"];

export interface TeamInvitationValues {
  emails: string[];
  role: string;
}

export interface TeamRole {
  value: string;
  label: string;
  description: string;
}

export const buildTeamInvitationRoles = (
  t: TFunction,
  { canAssignProducer = false, canAssignOwner = true } = {},
): TeamRole[] =>
  ROLES.filter((role) => (canAssignProducer || role !== Roles.PRODUCER) && (canAssignOwner || role !== "owner")).map(
    (value) => ({
      value,
      label: t(`common:teamInvitationRoles.${value}.title`),
      description: t(`common:teamInvitationRoles.${value}.description`),
    }),
  );

const SCOPE_IDS = { event: "eventId", brand: "manufacturerId" };

/** `sentText` is said where the server has no words of its own. */
export const useInviteToTeam = (scope: "event" | "brand", id: string, sentText: string) =>
  useWrite({
    write: (values: TeamInvitationValues, attempt) =>
      apiClient.post<{ message?: string } | undefined>(
        "team-invitations",
        { data: { attributes: { ...values, [SCOPE_IDS[scope]]: Number(id) } } },
        attempt,
      ),
    refreshes: scope === "event" ? { eventId: id } : { brandId: id },
    success: ({ data }) => data?.message || sentText,
  });
