/*
 * Defines the cached reads of a tenant's commission data: the library of structures, the default,
 * and the promoters with their events. Each pairs a path from `commissionPath` with the record
 * that parses the response, as pages through `pagedQuery` or as one object through `recordQuery`.
 */
import { queryOptions } from "@tanstack/react-query";
import { parse } from "@/kernel/api/record";
import { pagedQuery, recordQuery } from "@/kernel/cache/queries";
import { commissionPath, type CommissionTenant } from "../commission-paths";
import {
  CommissionAssignment,
  CommissionEvent,
  CommissionPromoter,
  CommissionStructure,
  LibraryFacts,
  PromoterCommissionPerson,
} from "./commission-records";

export const structuresQuery = (tenant: CommissionTenant) =>
  pagedQuery({ path: commissionPath(tenant, "structures"), of: CommissionStructure });

/** A library's counts and currencies, whatever page of it is shown. */
export function libraryQuery(tenant: CommissionTenant) {
  // Building on the list's own key means that invalidating the structures by that key refreshes
  // these facts too.
  const { key, fetchPage } = structuresQuery(tenant);
  return queryOptions({
    queryKey: [...key, "facts"],
    // The facts are in the page's `meta`, so a page of one row is enough to get them.
    queryFn: async ({ signal }) => parse(LibraryFacts, (await fetchPage({ page: 1, pageSize: 1 }, signal)).meta),
  });
}

export const structureQuery = (tenant: CommissionTenant, structureId: string) =>
  recordQuery({ path: commissionPath(tenant, "structures", structureId), of: CommissionStructure });

export const commissionDefaultQuery = (tenant: CommissionTenant) =>
  recordQuery({ path: commissionPath(tenant, "default"), of: CommissionAssignment });

export const commissionPromotersQuery = (tenant: CommissionTenant) =>
  pagedQuery({
    path: commissionPath(tenant, "promoters"),
    of: CommissionPromoter,
    // The filter's value has a prefix before the id: "structure:3" sends "3". With no filter, or
    // no colon in it, the split has no second part and the parameter is undefined.
    toParams: ({ structure, ...usual }) => ({ ...usual, structure_id: String(structure ?? "").split(":")[1] }),
  });

export const promoterCommissionQuery = (tenant: CommissionTenant, customerId: string) =>
  recordQuery({ path: commissionPath(tenant, "promoters", customerId), of: PromoterCommissionPerson });

/** The events in which a promoter has earned, which come in pages inside their record. */
export const promoterEventsQuery = (tenant: CommissionTenant, customerId: string) =>
  pagedQuery({ path: commissionPath(tenant, "promoters", customerId), of: CommissionEvent, at: "events" });
