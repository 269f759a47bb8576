import { queryOptions } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { readPage } from "@/kernel/api/page";
import { contentOf, flag, list, number, parse, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";
import { BrandPaymentMethod } from "../payment-method-service";

/** Events from before brands had payment methods name none: they say in words how they are paid. */
const EventPaymentMethod = record({
  ...BrandPaymentMethod.fields,
  id: text,
  brandPaymentMethodId: text,
  hasPaidOrders: flag,
  paymentMethod: text,
  customPaymentInfo: text,
});
export type EventPaymentMethod = Infer<typeof EventPaymentMethod>;

export const eventPaymentMethodQuery = (eventId: string) =>
  queryOptions({
    queryKey: ["event-payment-method", eventId],
    // The brand's methods change on another page, and orders arrive at any time.
    staleTime: 0,
    async queryFn({ signal }) {
      const [current, selectable] = await Promise.all([
        apiClient.get(`events/${eventId}/payment-method`, { signal }),
        apiClient.get(`events/${eventId}/selectable-payment-methods`, { signal }),
      ]);
      return {
        current: parse(EventPaymentMethod, contentOf(current.data)),
        options: contentOf(selectable.data) ? readPage(BrandPaymentMethod, selectable.data).rows : [],
      };
    },
  });

export const assignPaymentMethod = (eventId: string, methodId: string, attempt: Attempt) =>
  apiClient.put(
    `events/${eventId}/payment-method`,
    { data: { attributes: { brandPaymentMethodId: Number(methodId) } } },
    attempt,
  );

export const FIXED_QUOTA_COUNTS = [3, 6, 9, 12, 18, 24];

/** Written whole, so what this page doesn't edit goes back as it came. */
const FixedQuotaSettings = record({ enabled: flag, quotas: list(number) }, { keepsOthers: true });
export type FixedQuotaSettings = Infer<typeof FixedQuotaSettings>;

export const fixedQuotaPath = (eventId: string) => `event/${eventId}/fixed_quota/settings`;
export const fixedQuotaQuery = (eventId: string) =>
  recordQuery({ path: fixedQuotaPath(eventId), of: FixedQuotaSettings });
