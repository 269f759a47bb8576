/*
 * Gives the issuing dialog and the table the same wording for sums and for what a certificate is
 * worth, in the open event's currency.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
import { DEFAULT_CURRENCY } from "../form/figures";
import { timeSlotGroupsQuery } from "../inventory-queries";
import type { GiftCardType } from "./gift-cards";

/** How the open event's gift certificates are put into words. They have no names, only a worth. */
export function useGiftCardWords() {
  const { t } = useTranslation("events");
  const format = useFormat();
  const event = useOpenEvent();
  const groups = useQuery(timeSlotGroupsQuery(event.id));
  const currency = event.currency?.currency || DEFAULT_CURRENCY;
  // Takes major units: "35.5" in GBP becomes 3550 and reads "£35.50".
  const money = (major: string) => format.money(decimalToMinor(major, currency), currency);
  // Until the groups have loaded, or if the group isn't among them, a general word for a ticket is
  // used. Amounts are joined, as in "£25.00 or £60.00".
  const worthOf = ({ amount, ticketGroupId }: GiftCardType) =>
    ticketGroupId
      ? (groups.data?.find(({ id }) => id === ticketGroupId)?.groupName ?? t("giftCard.ticket"))
      : format.or(amount.map(money));
  return { eventId: event.id, currency, groups, money, worthOf };
}
