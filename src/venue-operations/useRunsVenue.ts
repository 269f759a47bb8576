import { useQuery } from "@tanstack/react-query";
import { administeredBrandsQuery } from "@/kernel/brands/brand-service";
import { isStaffUser } from "@/kernel/roles/roles";
import { useAppSelector } from "@/kernel/store/store";

/** Whether the user may open a brand's event operations, asked on the page of one of its events. */
export function useRunsVenue(brandId: string): boolean {
  const isStaff = useAppSelector(({ auth }) => isStaffUser(auth.user));
  const { data: administered } = useQuery(administeredBrandsQuery);
  return isStaff || !!administered?.includes(brandId);
}
