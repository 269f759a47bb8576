import { useMutation } from "@tanstack/react-query";
import type { TFunction } from "i18next";
import { apiClient } from "@/kernel/api/api-client";
import { Roles } from "@/kernel/roles/roles";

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

export const buildTeamInvitationRoles = (t: TFunction, { canAssignProducer = false } = {}): TeamRole[] =>
  ROLES.filter((role) => canAssignProducer || role !== Roles.PRODUCER).map((value) => ({
    value,
    label: t(`common:teamInvitationRoles.${value}.title`),
    description: t(`common:teamInvitationRoles.${value}.description`),
  }));

export const useInviteToTeam = (scope: "event" | "brand", id: string) =>
  useMutation({
    mutationFn: async (values: TeamInvitationValues) =>
      (await apiClient.post<{ message?: string }>(`${scope}s/${id}/team-invitations`, values)).data,
  });
