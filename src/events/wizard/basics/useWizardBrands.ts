import { useQuery } from "@tanstack/react-query";
import type { Brand } from "@/kernel/brands/brand";
import { brandKeys, getBrands } from "@/kernel/brands/brand-service";
import { isStaffUser } from "@/kernel/roles/roles";
import { useAppSelector } from "@/kernel/store/store";

/** Where a compact record doesn't tell the user's standing, the server decides. */
const mayCreateFor = ({ isOwner, isAdmin }: Brand) => isOwner !== false || isAdmin !== false;

/** The brands for which the user may create events; `hasOthers` when they are on the team of more. */
export function useWizardBrands(search = "", enabled = true) {
  const user = useAppSelector((state) => state.auth.user);
  const text = search.trim();
  const { data, isFetched, isLoading, isFetching, isError, refetch } = useQuery({
    queryKey: [...brandKeys.list, "compact", text, user?.id],
    queryFn: async () => (await getBrands({ compact: 1, ...(text && { search_query: text }) })).data,
    staleTime: 300_000,
    enabled,
  });
  const brands = data?.filter((brand) => isStaffUser(user) || mayCreateFor(brand)) ?? [];
  const hasNone = !!data && brands.length === 0;
  const hasOthers = !!data && brands.length < data.length;
  return { brands, hasNone, hasOthers, isFetched, isLoading, isFetching, isError, refetch };
}
