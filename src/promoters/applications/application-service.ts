import { useQuery } from "@tanstack/react-query";
import { parse } from "@/kernel/api/record";
import { pagedQuery, recordQuery } from "@/kernel/cache/queries";
import { looksAgainAfter } from "@/kernel/cache/query-client";
import type { CommissionTenant } from "../commission-paths";
import { ApplicationListFacts, PromoterApplication, PromoterApplicationDetail } from "./application";

/** How often a list or an application is read again while the server works on it. */
export const POLL_MS = 2500;

export const applicationsPath = ({ scope, id }: CommissionTenant) => `${scope}s/${id}/promoter-applications`;

/** A decision reaches the team and its commission too. */
export const allOf = ({ scope, id }: CommissionTenant) => (scope === "brand" ? { brandId: id } : { eventId: id });

export const applicationsQuery = (tenant: CommissionTenant) =>
  pagedQuery({
    path: applicationsPath(tenant),
    of: PromoterApplication,
    names: { eventId: "event_id", order: "sort" },
  });

export const applicationQuery = (tenant: CommissionTenant, id: string) =>
  recordQuery({ path: `${applicationsPath(tenant)}/${id}`, of: PromoterApplicationDetail });

/** How many applications wait for review; 0 until that is known. */
export function useWaitingCount(tenant: CommissionTenant): number {
  const source = applicationsQuery(tenant);
  const { data } = useQuery({
    queryKey: [...source.key, "counts"],
    queryFn: async ({ signal }) =>
      parse(ApplicationListFacts, (await source.fetchPage({ page: 1, pageSize: 1 }, signal)).meta),
    refetchInterval: (query) => looksAgainAfter(query) || (!!query.state.data?.isDeciding && POLL_MS),
    staleTime: 0,
  });
  return data?.counts.applied ?? 0;
}
