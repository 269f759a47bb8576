/*
 * Holds what inviting people to a team needs: the roles on offer with their texts, and the write
 * that sends the invitations. Both work for an event, a brand or a tour, and the scope decides the
 * path and the name of the id that is sent.
 */
import type { TFunction } from "i18next";
import { apiClient } from "@/kernel/api/api-client";
import { useWrite } from "@/kernel/form/useWrite";
import { commissionOfChoice } from "@/promoters/commission-choice";

/** The roles that an invitation can give. */
// prettier-ignore
export const TEAM_INVITATION_ROLES = ["owner", "admin", "producer", "stats", "limited_stats", "promoter", "curator", "support", "limited_support", "staff"];

export type TeamScope = "event" | "brand" | "tour";

export interface TeamInvitationValues {
  emails: string[];
  role: string;
  /** Counts for promoters only. */
  commission?: string;
}

export interface TeamRole {
  value: string;
  title: string;
  description: string;
  detail?: string;
}

interface RoleRules {
  canAssignProducer?: boolean;
  canAssignOwner?: boolean;
  /** A producer's form can show their role, even where nobody else may be given it. */
  currentRole?: string;
}

export function teamRoleOptions(t: TFunction, rules: RoleRules = {}): TeamRole[] {
  const { canAssignProducer = true, canAssignOwner = true, currentRole } = rules;
  // Only two roles have conditions. With `canAssignProducer` false, "producer" remains if it is
  // the current role; with `canAssignOwner` false, "owner" goes regardless of the current role.
  const isOffered = (role: string) =>
    role === "producer" ? canAssignProducer || currentRole === role : role !== "owner" || canAssignOwner;
  return TEAM_INVITATION_ROLES.filter(isOffered).map((value) => ({
    value,
    title: t(`common:teamInvitationRoles.${value}.title`),
    description: t(`common:teamInvitationRoles.${value}.description`),
    ...(value === "producer" && { detail: t("common:teamInvitationRoles.producer.detail") }),
  }));
}

/**
 * The attribute that carries the team's id: brand "10" is sent as `manufacturerId: 10`.
 */
const SCOPE_IDS = { event: "eventId", brand: "manufacturerId", tour: "tourId" } as const;

export const membersPath = (scope: TeamScope, id: string) => `${scope}/${id}/members`;

/** `sentText` is said where the server has no words of its own. */
export const useInviteToTeam = (scope: TeamScope, id: string, sentText: string) =>
  useWrite({
    isLetter: true,
    write({ emails, role, commission: choice }: TeamInvitationValues, attempt) {
      // A choice left over in the form after switching to another role is dropped here.
      const commission = role === "promoter" ? commissionOfChoice(choice) : undefined;
      const attributes = { emails, role, commission, [SCOPE_IDS[scope]]: Number(id) };
      return apiClient.post<{ message?: string } | undefined>("team-invitations", { data: { attributes } }, attempt);
    },
    refreshes: { path: membersPath(scope, id) },
    // An empty message falls back to `sentText` too, as does an answer without a body.
    success: ({ data }) => data?.message || sentText,
  });
