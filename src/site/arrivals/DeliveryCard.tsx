/*
 * Draws one delivery as a card: the team and its code, badges, what comes and with which vehicle,
 * the contact, and the times or the reason that fit its status. It holds no state and decides
 * nothing about what can be done. The menu and the buttons are handed in ready made, which lets
 * the list and the gate use the same card with different actions.
 */
import type { ReactNode } from "react";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { PhoneLink } from "@/kit/phone/PhoneLink";
import { comma } from "@/kit/values/sentences";
import type { DeliveryBooking } from "./deliveries";
import { useDeliveryLabels } from "./useDeliveryLabels";

interface DeliveryCardProps {
  booking: DeliveryBooking;
  /**
   * Off unless asked for, so a caller that already shows the window around the card need not
   * repeat it.
   */
  showWindow?: boolean;
  menu?: ReactNode;
  actions?: ReactNode;
}

export function DeliveryCard({ booking, showWindow = false, menu, actions }: DeliveryCardProps) {
  const { t, windowLabel, timeLabel } = useDeliveryLabels();
  const { organisation, referenceCode, status, approval, arrivedAt, departedAt, statusReason } = booking;
  const { carrier, driverPhone } = booking;
  // Empty parts are dropped before joining, so a plate alone stands without a dot. With neither
  // part the result is an empty string, and the line is left out.
  const vehicle = [booking.vehicle, booking.vehiclePlate].filter(Boolean).join(" · ");
  // Names are shown only while the delivery is requested, even if the approval still lists some
  // later. A booking without an approval gives an empty list.
  const waitingFor = status === "requested" ? (approval?.waitingFor ?? []) : [];
  // A statusReason is shown for these two endings only; in any other status it stays off the card.
  const hasEnded = status === "declined" || status === "cancelled";
  // The departure time sits inside the arrival line, so it appears only when there is an arrival
  // time too.
  return (
    <SurfaceCard as="article" aria-label={organisation.name} className="tw:flex tw:flex-col tw:gap-3">
      <div className="tw:flex tw:items-start tw:justify-between tw:gap-3">
        <div className="tw:min-w-0">
          <h3 className="tw:text-base tw:font-semibold tw:wrap-anywhere">{organisation.name}</h3>
          <p className="tw:font-mono tw:tracking-widest tw:wrap-normal">{referenceCode}</p>
        </div>
        <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-end tw:gap-1.5">
          {booking.late && <Badge variant="danger" text={t("booking.late")} />}
          {booking.otherDay && <Badge variant="pending" text={t("booking.otherDay")} />}
          <StatusBadge status={status} texts="eventDeliveries:status" exceptions={{ approved: "orin" }} />
          {menu}
        </div>
      </div>
      <div className="tw:flex tw:flex-col tw:gap-1 tw:text-sm tw:wrap-anywhere tw:text-ink-soft">
        {showWindow && <p className="tw:font-medium tw:text-ink">{windowLabel(booking.window)}</p>}
        {booking.contents && <p className="tw:text-ink">{booking.contents}</p>}
        {vehicle && <p>{vehicle}</p>}
        {(carrier || driverPhone) && (
          <p>
            {carrier}
            {carrier && driverPhone && " · "}
            {driverPhone && <PhoneLink phone={driverPhone} />}
          </p>
        )}
        {waitingFor.length > 0 && <p>{t("booking.waitingFor", { names: waitingFor.join(comma()) })}</p>}
        {arrivedAt && (
          <p>
            {[
              t("booking.arrivedAt", { time: timeLabel(arrivedAt) }),
              departedAt && t("booking.departedAt", { time: timeLabel(departedAt) }),
            ]
              .filter(Boolean)
              .join(" · ")}
          </p>
        )}
        {hasEnded && statusReason && <p>{t("booking.reason", { reason: statusReason })}</p>}
      </div>
      {actions && <div className="tw:flex tw:flex-wrap tw:gap-2">{actions}</div>}
    </SurfaceCard>
  );
}
