import { CountBadge } from "@/kit/badges/CountBadge";
import { useTeamTenant } from "../commission/useTeamTenant";
import { useWaitingCount } from "./application-service";

/** Stands beside the name of the applications tab. */
export function WaitingCount() {
  const count = useWaitingCount(useTeamTenant());
  return count > 0 && <CountBadge count={count} tone="accent" size="sm" className="tw:ml-1.5" />;
}
