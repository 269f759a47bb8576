import type { EventOwner } from "@/kernel/events/event";
import { Roles } from "@/kernel/roles/roles";

/** Whether an event's brand pays its promoters commission. */
export const ownerHasCommission = (owner: EventOwner | undefined): boolean => !!owner?.flagEnablePromoterCommission;

/** Who may open the commission page of an event's team. */
export const canManageCommission = (role: string | null | undefined, ksRole: string | null | undefined): boolean =>
  role === "owner" || role === "admin" || Roles.is_ks_support(ksRole);
