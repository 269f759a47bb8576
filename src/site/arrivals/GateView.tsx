/*
 * Shows the people at the gate the deliveries that matter now, in groups by status, and lets them
 * find one by typing or scanning. While something is typed, one group of matches takes the place
 * of the usual ones. The bookings are fetched again at an interval, and useGate supplies the
 * buttons on each card and the dialog they open.
 */
import { useEffect, useState } from "react";
import { refresh } from "@/kernel/cache/refresh";
import { ScanField } from "@/kit/inputs/ScanField";
import { SectionTitle } from "@/kit/layout/SectionTitle";
import { EmptyState } from "@/kit/status/EmptyState";
import { searchFor, searchForCode } from "@/kit/values/typed-search";
import { useWorkspace } from "@/workspace/useWorkspace";
import { byWindow, type DeliveryBooking } from "./deliveries";
import { DeliveryCard } from "./DeliveryCard";
import { useDeliveryLabels } from "./useDeliveryLabels";
import { useGate } from "./useGate";

/**
 * Each group tests for statuses of its own, so no delivery is in two of them. An approved delivery
 * of another day is expected only if it is late, while those on site or requested show whatever
 * their day. Declined and cancelled ones are in no group and turn up only in a search.
 */
const GROUPS: [name: string, has: (booking: DeliveryBooking) => boolean][] = [
  ["expected", ({ status, late, otherDay }) => status === "approved" && (late || !otherDay)],
  ["onSite", ({ status }) => status === "arrived"],
  ["requested", ({ status }) => status === "requested"],
  ["done", ({ status, otherDay }) => (status === "departed" || status === "not_arrived") && !otherDay],
];

/** Who comes to the gate today, and who is on site. The driver's code finds a delivery of any day. */
export function GateView({ bookings }: { bookings: DeliveryBooking[] }) {
  const { t } = useDeliveryLabels();
  const gate = useGate(bookings);
  const { eventId } = useWorkspace();
  const [typed, setTyped] = useState("");
  // Deliveries become late by themselves.
  useEffect(() => {
    // Asks for the bookings again every 60 seconds. The timer is cleared on leaving the view or
    // changing the event, or the old one would go on fetching.
    const timer = setInterval(() => void refresh({ path: `event/${eventId}/deliveries/bookings` }), 60_000);
    return () => clearInterval(timer);
  }, [eventId]);
  // Spaces around a code are ignored, and a field with nothing but spaces counts as no search.
  const wanted = typed.trim();
  const [isFound, isCode] = [searchFor(wanted), searchForCode(wanted)];
  // Searches all bookings, not just those in the groups, so every status can be found here.
  const found = bookings.filter(
    ({ referenceCode, vehiclePlate, driverPhone, organisation }) =>
      isFound(organisation.name, driverPhone) || isCode(referenceCode, vehiclePlate),
  );
  const groups = wanted
    ? [{ name: "found", deliveries: found }]
    : GROUPS.map(([name, has]) => ({ name, deliveries: bookings.filter(has) }));
  // Groups without deliveries are dropped, so no heading stands over nothing. If none is left, the
  // empty state shows instead.
  const shown = groups.filter(({ deliveries }) => deliveries.length);
  return (
    <>
      <div className="tw:max-w-[560px]">
        <ScanField label={t("gate.find")} value={typed} onChange={setTyped} onEnter={setTyped} />
      </div>
      {!shown.length && (
        <EmptyState
          iconName="tours"
          title={t(wanted ? "gate.noMatch" : "gate.emptyTitle")}
          description={t(wanted ? "gate.noMatchBody" : "gate.emptyBody")}
        />
      )}
      {shown.map(({ name, deliveries }) => (
        <section key={name} aria-label={t(`gate.groups.${name}`)} className="tw:flex tw:flex-col tw:gap-3">
          <SectionTitle title={t("gate.groupCount", { group: t(`gate.groups.${name}`), count: deliveries.length })} />
          <div className="tw:grid tw:gap-3 tw:lg:grid-cols-2">
            {deliveries
              .toSorted((one, other) => byWindow(one.window, other.window))
              .map((booking) => (
                <DeliveryCard key={booking.id} showWindow booking={booking} actions={gate.stepsOn(booking)} />
              ))}
          </div>
        </section>
      ))}
      {gate.dialog}
    </>
  );
}
