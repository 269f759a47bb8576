import { Roles } from "@/kernel/roles/roles";

/** Who may open the commission page of an event's team. */
export const canManageCommission = (role: string | null | undefined, ksRole: string | null | undefined): boolean =>
  role === "owner" || role === "admin" || Roles.is_ks_support(ksRole);
