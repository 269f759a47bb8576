import { listOrNone } from "@/kernel/api/fallback-fields";
import { apiClient } from "@/kernel/api/api-client";
import { isAtWork } from "@/kernel/api/at-work";
import { id, number, optional, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { commissionPath, type CommissionTenant } from "../commission-paths";
import { CommissionStatementRow } from "./statement-records";

export const MOST_EVENTS = 50;

/** The server's work on one order to make statements. */
export const StatementRequest = record({
  id,
  state: text,
  payees: optional(number),
  done: number,
  statements: listOrNone(CommissionStatementRow),
  skipped: listOrNone(record({ customerId: id, name: text, currency: text, reason: text })),
});
export type StatementRequest = Infer<typeof StatementRequest>;

/** No currency means every currency, and no events every event that is signed off. */
export interface StatementOrder {
  customerIds: string[];
  currency: string | null;
  eventIds: string[];
}

export async function createStatements(brand: CommissionTenant, order: StatementOrder, key: string) {
  const { customerIds, currency, eventIds: event_ids } = order;
  const body = { request_id: `stmt-${key}`, customer_ids: customerIds.map(Number), currency, event_ids };
  return readAnswer(StatementRequest, await apiClient.post(commissionPath(brand, "statement-requests"), body));
}

export const statementRequestQuery = (brand: CommissionTenant, requestId: string) =>
  recordQuery({ path: commissionPath(brand, "statement-requests", requestId), of: StatementRequest });

/** Under a word that isn't known, it goes on until everybody has had their turn. */
export const isRunning = ({ state, done, payees }: StatementRequest): boolean =>
  isAtWork(state) || (!["done", "stopped"].includes(state) && done < (payees ?? 0));
