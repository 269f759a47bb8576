/** What usually comes next for somebody. */
export const NEXT_STATUS: Partial<Record<string, string>> = {
  applied: "confirmed",
  shortlisted: "confirmed",
  waitlisted: "confirmed",
  confirmed: "completed",
};

export const canDecline = ({ status }: { status: string }): boolean =>
  !["declined", "withdrew", "no_show"].includes(status);
