import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Callout } from "@/kit/status/Callout";
import { eventPaymentMethodQuery } from "./payment-methods/event/event-payment-service";
import { paymentMethodDisplayName } from "./payment-methods/method-readings";

/** Says that an event's own bank account may get nothing, as its buyers pay into an account at a provider. */
export function DirectPaymentNotice({ eventId }: { eventId: string }) {
  const { t } = useTranslation("events", { keyPrefix: "payoutDetails" });
  const method = useQuery(eventPaymentMethodQuery(eventId)).data?.current;
  if (!method?.isEligible || method.isEmbedded) return null;
  return <Callout iconName="warning">{t("paidDirectly", { method: paymentMethodDisplayName(method) })}</Callout>;
}
