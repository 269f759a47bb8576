import type { useWorkspace } from "@/workspace/useWorkspace";

type Workspace = ReturnType<typeof useWorkspace>;

/** Who helps, or should have. Any other status takes their shifts, their pass and their page. */
export const ACCEPTED = ["confirmed", "completed", "no_show"];

export const isAccepted = ({ status }: { status: string }): boolean => ACCEPTED.includes(status);

/** Who isn't an owner or admin only suggests whom to accept or decline. The demonstration has nobody to ask. */
export const maySetAnyStatus = ({ isLive, permissions }: Pick<Workspace, "isLive" | "permissions">): boolean =>
  !isLive || permissions.role === "admin";

/** What usually comes next for somebody. */
export const NEXT_STATUS: Partial<Record<string, string>> = {
  applied: "confirmed",
  shortlisted: "confirmed",
  waitlisted: "confirmed",
  confirmed: "completed",
};

/** Whoever had been accepted before has lost their shifts and their pass. */
export const hasLeft = ({ status }: { status: string }): boolean => ["declined", "withdrew"].includes(status);

export const canDecline = (person: { status: string }): boolean => !hasLeft(person) && person.status !== "no_show";
