import { useQuery } from "@tanstack/react-query";
import type { Brand } from "@/brands/brand";
import { brandKeys, getBrands } from "@/brands/brand-service";
import { useAppSelector } from "@/kernel/store/store";

const NONE: Brand[] = [];

export function useWizardBrands(search = "", enabled = true) {
  const userId = useAppSelector((state) => state.auth.user?.id);
  const text = search.trim();
  const { data, isFetched, isLoading, isFetching, isError, refetch } = useQuery({
    queryKey: [...brandKeys.list, "compact", text, userId],
    queryFn: async () => (await getBrands({ compact: 1, ...(text && { search_query: text }) })).data,
    staleTime: 300_000,
    enabled,
  });
  return { brands: data ?? NONE, hasNone: data?.length === 0, isFetched, isLoading, isFetching, isError, refetch };
}
