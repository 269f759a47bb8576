import type { StatusLooks } from "@/kit/badges/StatusBadge";

export const VOLUNTEER_LOOKS: StatusLooks = {
  shortlisted: "orin",
  waitlisted: "pending",
  no_show: "danger",
};

/** What usually comes next for somebody. */
export const NEXT_STATUS: Partial<Record<string, string>> = {
  applied: "confirmed",
  shortlisted: "confirmed",
  waitlisted: "confirmed",
  confirmed: "completed",
};

export const canDecline = ({ status }: { status: string }): boolean =>
  !["declined", "withdrew", "no_show"].includes(status);
