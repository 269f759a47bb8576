/*
 * Renders what a person still has to do by hand after an event was cancelled or postponed: a run
 * of sentences, then a row of link buttons. Whether the event is cancelled, has sales or has
 * guests picks the sentences. The user's permissions decide which links appear, and the crew
 * permission governs sentences as well. It keeps no state and sends nothing.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { hasGuests, type Event } from "@/kernel/events/event";
import { isEventCancelled } from "@/kernel/events/event-time";
import { useMay, useMayInBrand } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { labelled } from "@/kit/values/labelled";
import { sentenceList } from "@/kit/values/sentence-list";
import { titled } from "@/kit/values/sentences";
import { holdersAddress } from "@/messaging/holders-address";
import { postUpdateAddress } from "@/social/post-update-address";
import { sectionAddress } from "@/workspace/sections";
import { REFUND_POLICIES } from "./postponement";

/** Neither refunds nor messages follow by themselves, and what was set or scheduled elsewhere stays. */
export function StillToDo({ event }: { event: Event }) {
  const { t } = useTranslation("events", { keyPrefix: "statusActions.notice" });
  const { t: ofStatus } = useTranslation("events", { keyPrefix: "statusActions" });
  const { t: ofDates } = useTranslation("events", { keyPrefix: "dates" });
  const isCancelled = isEventCancelled(event);
  // Holds the matching policy entry, or something falsy that leaves the sentence out. A stored
  // "all" yields its entry, while "disabled" is no promise and a value outside the list matches
  // nothing. A cancelled event gets no such sentence, even with a policy still stored.
  const promise =
    !isCancelled &&
    event.hasSales &&
    REFUND_POLICIES.find(({ value, isPromise }) => isPromise && value === event.postponedRefundPolicy);
  // Hooks have to run in the same order on each render, so all permissions are read up front
  // instead of inside the conditions below.
  const [mayRefund, mayWrite, mayWriteToCrew] = [
    useMay("event.orders"),
    useMay("event.messaging"),
    useMay("event.workspace"),
  ];
  const brandId = event.owner.id;
  const mayPost = useMayInBrand(brandId, "brand.social.publish");
  const link = (label: string, to: string) => (
    <Button as={Link} to={to} variant="tertiary" size="sm">
      {label}
    </Button>
  );
  // Buyers take precedence over guests, so one of the two sentences appears at most. Without any
  // permitted link the row has no children, and `empty:hidden` takes it out of the layout.
  return (
    <>
      {sentenceList(
        "",
        event.hasSales ? t("buyersToDo") : hasGuests(event) && t("guestsToDo"),
        mayWriteToCrew && t("crewToDo"),
        isCancelled && t("scheduledToDo"),
        isCancelled && mayWriteToCrew && t("paidToDo"),
        isCancelled ? t("goesOn") : ofDates("otherDatesStay"),
        promise && titled(labelled(ofStatus("refundPolicy"), ofStatus(promise.label)), ofStatus("refundPromise")),
      )}
      <div className="tw:flex tw:flex-wrap tw:gap-2 tw:empty:hidden">
        {hasGuests(event) && mayWrite && link(t("openMessaging"), holdersAddress(event.id))}
        {event.hasSales && mayRefund && link(t("openOrders"), `/event/${event.id}/orders/all`)}
        {mayWriteToCrew && link(t("openCrewMessages"), sectionAddress(event.id, "messages"))}
        {mayPost && link(t("postUpdate"), postUpdateAddress(brandId, event.id))}
      </div>
    </>
  );
}
