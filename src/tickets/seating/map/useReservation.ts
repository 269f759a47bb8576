/*
 * Keeps a seat reservation in step in two places: a Redux slice that the screen reads and a stored
 * record that outlives a reload. Mounting and `catchUp` copy the record into the slice, while
 * `reserve`, `release` and `expire` go through `keep`, which writes both. The two server calls
 * come before `keep`, so a failed request leaves the local reservation as it was.
 */
import { createAction, type UnknownAction } from "@reduxjs/toolkit";
import { useCallback, useEffect } from "react";
import { useTranslation } from "react-i18next";
import { refresh } from "@/kernel/cache/refresh";
import { useWrite } from "@/kernel/form/useWrite";
import { rootReducer, useAppDispatch, useAppSelector } from "@/kernel/store/store";
import { showToast } from "@/kit/popups/toast";
import { forgetReservation, keepReservation, runningReservation } from "@/orders/guest-seating";
import { SEAT_STATUSES } from "../renderer/seat-map-data";
import { releaseSeats, reserveSeats, seatsPath } from "./seat-service";
import { relationsOf, type LiveSeatMap } from "./useSeatMap";

interface SeatReservation {
  eid: string;
  reservationId: string;
  reservedSeats: string[];
  tierId: string;
  /** In minutes, from `ttlStart` by this browser's clock. */
  ttl: number;
  ttlStart: number;
}

declare module "@/kernel/store/store" {
  interface LazySlices {
    guesttickets: SeatReservation | null;
  }
}

const reservationChanged = createAction<SeatReservation | null>("guesttickets/reservationChanged");

// The slice joins the root reducer when this module is first imported. Until then the state has no
// such key.
rootReducer.inject({
  reducerPath: "guesttickets",
  reducer: (held: SeatReservation | null = null, action: UnknownAction) =>
    reservationChanged.match(action) ? action.payload : held,
});

/**
 * The seats that the organiser holds at this event. The tab's storage carries them over a reload, and to the guest form,
 * which needs them for as long as it is open.
 */
export function useReservation(eventId: string, map: LiveSeatMap, isIssuing: boolean) {
  const { t } = useTranslation("events", { keyPrefix: "seatMap" });
  const dispatch = useAppDispatch();
  const userId = useAppSelector(({ auth }) => auth.user?.id ?? "");
  // The slice has room for one reservation, so one that belongs to another event reads as null
  // here.
  const reservation = useAppSelector(({ guesttickets }) => (guesttickets?.eid === eventId ? guesttickets : null));
  const refreshes = { path: seatsPath(eventId) };

  /** Issuing guest tickets ends a reservation, on whichever page it happens. */
  const catchUp = useCallback(() => {
    const kept = runningReservation(eventId, userId)?.details as SeatReservation | undefined;
    dispatch(reservationChanged(kept ?? null));
  }, [dispatch, eventId, userId]);
  useEffect(catchUp, [catchUp]);

  // The answer that told of their tickets may be lost.
  const isOver = !isIssuing && !!reservation?.reservedSeats.some((id) => map.statuses[id] === SEAT_STATUSES.BOOKED);
  useEffect(() => {
    if (!isOver) return;
    forgetReservation();
    dispatch(reservationChanged(null));
  }, [isOver, dispatch]);

  // Null or an empty seat list ends the reservation in both places. Otherwise the minutes become
  // an end time: a `ttl` of 10 gives `ttlStart` plus 600,000 ms.
  function keep(next: SeatReservation | null): void {
    if (next?.reservedSeats.length)
      keepReservation(next.reservationId, {
        eventId,
        userId,
        expiresAt: next.ttlStart + next.ttl * 60_000,
        tickets: {
          ticketTypeID: relationsOf(map, next.tierId)[0]?.ticket_type_id ?? "",
          quantity: next.reservedSeats.length,
        },
        details: next,
      });
    else forgetReservation();
    dispatch(reservationChanged(next?.reservedSeats.length ? next : null));
  }

  const reserve = useWrite({
    async write(seats: string[], attempt) {
      const held = await reserveSeats(eventId, { seats, reservationId: reservation?.reservationId }, attempt);
      // The answer replaces the earlier reservation whole, and its minutes are counted from its
      // arrival.
      keep({ ...held, eid: eventId, ttlStart: Date.now() });
    },
    refreshes,
  });

  const release = useWrite({
    async write(seats: string[] | undefined) {
      if (!reservation) return;
      await releaseSeats(eventId, reservation.reservationId, seats);
      // Releasing b from a, b and c leaves a and c. Without `seats` the test is falsy for each id,
      // so the list empties and `keep` forgets the reservation. `ttlStart` is carried over, so a
      // partial release doesn't extend the time.
      keep({ ...reservation, reservedSeats: reservation.reservedSeats.filter((id) => seats && !seats.includes(id)) });
    },
    refreshes,
  });

  function expire(): void {
    // No release is sent. The local copy goes first, and the refresh then fetches the seats'
    // state.
    keep(null);
    showToast(t("expired"), "warning");
    void refresh(refreshes);
  }

  return { reservation, reserve, release, expire, catchUp };
}
