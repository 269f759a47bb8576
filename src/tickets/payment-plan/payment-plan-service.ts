import { keepPreviousData, skipToken, useQuery } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { isNotFoundError } from "@/kernel/api/http-errors";
import { flag, list, number, optional, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { requestKeyHeader } from "@/kernel/api/request-key";
import { recordQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";
import { useDebouncedValue } from "@/kit/browser/useDebouncedValue";
import { PaymentPlan } from "./payment-plan";

const PREVIEW_DELAY_MS = 300;

const planPath = (eventId: string) => `event/${eventId}/payment-plan`;

export const paymentPlanQuery = (eventId: string) => recordQuery({ path: planPath(eventId), of: PaymentPlan });

export async function savePaymentPlan(eventId: string, body: object, isNew: boolean, attempt: Attempt) {
  const path = planPath(eventId);
  const create = (key: string) => apiClient.post(path, body, { headers: requestKeyHeader(key) });
  const answer = isNew
    ? create(attempt.key)
    : apiClient.put(path, body, attempt).catch((failure: unknown) => {
        // An event without a plan may answer like one whose plan is switched off.
        if (!isNotFoundError(failure)) throw failure;
        return create(`${attempt.key}-new`);
      });
  return readAnswer(PaymentPlan, await answer);
}

/** The plan of those who buy until a day. Amounts are in major units. */
const Scenario = record({
  instalmentCount: number,
  until: text,
  isToday: flag,
  isPast: flag,
  isUnreachable: flag,
  isBelowMinimum: flag,
  downPayment: number,
  instalments: list(record({ count: number, amount: number })),
  total: number,
});
type Scenario = Infer<typeof Scenario>;

const Preview = record({
  orderTotal: number,
  tableDeposit: optional(number),
  dueAtCheckIn: optional(number),
  scenarios: list(Scenario),
});
export type Preview = Infer<typeof Preview>;

/** Asks once the request has stayed the same for a moment. The last preview stays until the next has come. */
export function usePaymentPlanPreview(eventId: string, request: object | null) {
  const settled = useDebouncedValue(request, PREVIEW_DELAY_MS);
  return useQuery({
    queryKey: ["payment-plan-preview", eventId, settled],
    queryFn: settled
      ? async ({ signal }) =>
          readAnswer(Preview, await apiClient.post(`${planPath(eventId)}/preview`, settled, { signal }))
      : skipToken,
    placeholderData: settled ? keepPreviousData : undefined,
  });
}
