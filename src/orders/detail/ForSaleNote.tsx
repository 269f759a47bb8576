import { useTranslation } from "react-i18next";
import { Callout } from "@/kit/status/Callout";
import { statusOf, type OrderTicket } from "./order";

/** The door refuses a ticket that is up for resale, whoever holds it. */
export function ForSaleNote({ tickets = [] }: { tickets?: OrderTicket[] }) {
  const { t } = useTranslation("orders");
  if (!tickets.some((ticket) => statusOf(ticket) === "for sale")) return null;
  return <Callout iconName="warning">{t("modal.forSale", { blockResale: t("detail.blockResale") })}</Callout>;
}
