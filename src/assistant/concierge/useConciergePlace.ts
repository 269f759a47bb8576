import { useParams, useSearchParams } from "react-router";
import { useMay } from "@/kernel/roles/useMay";
import type { ConciergeScope } from "../concierge-widgets";

export const PLATFORM_BASE = "/intelligence/concierge";

/**
 * Where a concierge page stands. Below a brand it works on that brand. Elsewhere it works on the brand picked in
 * `?brand=`; without that parameter staff are in the platform's mode, so that no earlier choice can linger.
 */
export function useConciergePlace() {
  const { id } = useParams();
  const picked = useSearchParams()[0].get("brand");
  const isStaff = useMay("staff");
  const brandId = id ?? (/^[\w-]+$/.test(picked ?? "") ? picked! : "");
  const scope: ConciergeScope = brandId ? { kind: "brand", brandId } : { kind: "platform" };
  const base = id ? `/brand/${id}${PLATFORM_BASE}` : PLATFORM_BASE;
  const search = id || picked === null ? "" : `?brand=${brandId}`;
  return {
    brandId,
    scope,
    isStaff,
    isBelowBrand: !!id,
    mode: isStaff && !id && picked === null ? ("platform" as const) : ("brand" as const),
    /** Another page of the same family, about the same brand. */
    addressOf: (page: string) => `${base}/${page}${search}`,
  };
}
