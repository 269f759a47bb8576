import { StatusBadge } from "@/kit/badges/StatusBadge";

export const AdvanceStatus = ({ status }: { status: string }) => (
  <StatusBadge
    status={status}
    texts="eventAdvancing:advanceStatus"
    exceptions={{ ready_for_signoff: "pending", signed_off: "success" }}
  />
);
