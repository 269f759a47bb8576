import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useBrand } from "@/kernel/brands/brand-service";
import type { Event } from "@/kernel/events/event";
import { isEventCancelled } from "@/kernel/events/event-time";
import { useMay, useMayInBrand } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { sentences } from "@/kit/values/sentences";
import { holdersAddress } from "@/messaging/holders-address";
import { sectionAddress } from "@/workspace/sections";

/** Neither refunds nor messages follow by themselves, and what was set or scheduled elsewhere stays. */
export function StillToDo({ event }: { event: Event }) {
  const { t } = useTranslation("events", { keyPrefix: "statusActions.notice" });
  const { t: ofDates } = useTranslation("events", { keyPrefix: "dates" });
  const isCancelled = isEventCancelled(event);
  const [mayRefund, mayWrite, mayWriteToCrew] = [
    useMay("event.orders"),
    useMay("event.messaging"),
    useMay("event.workspace"),
  ];
  const { isBankingEnabled } = useBrand(event.owner.id).data ?? {};
  const mayBank = useMayInBrand(event.owner.id, "brand.banking") && isBankingEnabled;
  const link = (label: string, to: string) => (
    <Button as={Link} to={to} variant="tertiary" size="sm">
      {label}
    </Button>
  );
  return (
    <>
      <p>
        {sentences(
          event.hasSales && t("buyersToDo"),
          mayWriteToCrew && t("crewToDo"),
          isCancelled ? t("goesOn") : ofDates("otherDatesStay"),
          isCancelled && mayBank && t("bankToDo"),
        )}
      </p>
      <div className="tw:flex tw:flex-wrap tw:gap-2 tw:empty:hidden">
        {event.hasSales && mayWrite && link(t("openMessaging"), holdersAddress(event.id))}
        {event.hasSales && mayRefund && link(t("openOrders"), `/event/${event.id}/orders/all`)}
        {mayWriteToCrew && link(t("openCrewMessages"), sectionAddress(event.id, "messages"))}
      </div>
    </>
  );
}
