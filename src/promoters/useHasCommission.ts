import { useQuery } from "@tanstack/react-query";
import { isCommissionRefused } from "./commission/commission-failures";
import { libraryQuery } from "./commission/commission-queries";
import { useTeamTenant } from "./commission/useTeamTenant";

/** Whether the open brand or event has commission. Where its record leaves that open, the library tells. */
export function useHasCommission(): boolean {
  const tenant = useTeamTenant();
  const isOpen = tenant.hasCommission && !tenant.isCommissionCertain;
  const library = useQuery({ ...libraryQuery(tenant), enabled: isOpen });
  return isOpen ? library.isFetched && !isCommissionRefused(library.error) : tenant.hasCommission;
}
