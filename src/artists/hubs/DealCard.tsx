/*
 * Shows an act's fee, the kind of deal and the parts in which the fee falls due, marked as paid or
 * overdue. The fee comes with the booking, while the payments come from a query for the event, and
 * feeParts brings the two together. A viewer who may not see money gets a locked card instead, and
 * for them the payments aren't even requested.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { Badge } from "@/kit/badges/Badge";
import { RecordRow } from "@/kit/display/RecordList";
import { useWorkspace } from "@/workspace/useWorkspace";
import { feeParts } from "../acts/module-facts";
import type { ArtistBooking } from "../artists";
import { HubCard, HubNote } from "../HubCard";
import { paymentsDueQuery } from "../payments-due";
import { useHubFormat } from "./useHubFormat";

/**
 * Types that get a text under "deal."; any other value, the empty default included, leaves the
 * place beside the fee blank rather than showing a raw key.
 */
const DEALS = ["flat_guarantee", "versus", "plus", "door"];

interface DealCardProps {
  artist: ArtistBooking;
  dealType?: string;
  /** The viewer may not see money. */
  isHidden: boolean;
  onOpen?: () => void;
}

/** What the act is paid, and how much of it is. */
export function DealCard({ artist, dealType = "", isHidden, onOpen }: DealCardProps) {
  const { t } = useTranslation("eventHubs", { keyPrefix: "performer" });
  const { t: words } = useTranslation("eventManagement", { keyPrefix: "artists.finance" });
  const { t: contracts } = useTranslation("eventContracts");
  const format = useHubFormat();
  const { eventId, isLive } = useWorkspace();
  // May be undefined, while loading or when disabled with nothing cached, and feeParts is called
  // all the same.
  const payments = useQuery({ ...paymentsDueQuery(eventId), enabled: isLive && !isHidden }).data;
  const { performanceFeeAmount: fee, performanceFeeCurrency: currency } = artist;
  // Amounts on the booking are decimal, and the formatter takes minor units: 1500.5 in a currency
  // with two decimals goes in as 150050.
  const money = (amount: number) => format.money(decimalToMinor(amount, currency), currency);
  if (isHidden)
    return (
      <HubCard title={t("cards.money")} icon="lock">
        <HubNote>{contracts("access.body")}</HubNote>
      </HubCard>
    );
  // Parts of zero or less are dropped. A part that is both paid and overdue shows as paid, and one
  // that is neither gets no badge.
  return (
    <HubCard title={t("cards.money")} icon="money" onOpen={onOpen}>
      <RecordRow title={fee > 0 ? money(fee) : t("noFee")}>
        {DEALS.includes(dealType) && t(`deal.${dealType}`)}
      </RecordRow>
      {feeParts(artist, payments?.items)
        .filter(({ amount }) => amount > 0)
        .map(({ what, amount, dueDate, isPaid, isOverdue }) => (
          <RecordRow
            key={what}
            title={t(what, { amount: money(amount) })}
            notes={dueDate && words("due", { date: format.day(dueDate) })}
          >
            {(isPaid || isOverdue) && (
              <Badge size="small" variant={isPaid ? "success" : "danger"} text={words(isPaid ? "paid" : "overdue")} />
            )}
          </RecordRow>
        ))}
    </HubCard>
  );
}
