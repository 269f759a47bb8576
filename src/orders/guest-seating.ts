// The two ways in which guest tickets get seats: picked on the provider's chart, or held by a running reservation.
import type { ReactNode } from "react";
import { readRecord } from "@/kernel/api/loose-values";
import { hasSignedOutSince, onSignOut } from "@/kernel/session/sign-out-steps";
import { tabStorage } from "@/kit/browser/stored";

/** A seat as the chart reports it. */
export interface ChartSeat {
  id: string;
  label: string;
  category: string;
}

export interface SeatCategory {
  category: string;
  ticketTypes: { ticketType: string; label: string }[];
}

export interface SeatPick {
  activeId: string;
  setActiveId: (id: string) => void;
  seats: { id: string }[];
  setSeats: (seats: ChartSeat[]) => void;
}

/** What the guest ticket form needs of an event's seat chart. */
export interface GuestSeating {
  /** The season's event that the form starts with; "main" stands for all nights. */
  activeId?: string;
  /** The provider's id of one of the season's events. */
  chartEventIdOf: (activeId: string) => string;
  /** Names a seat with the night that it was picked for. */
  forNight?: (seat: string, activeId: string) => string;
  categories: SeatCategory[];
  /** Seats that were picked before the form opened. */
  seats?: ChartSeat[];
  /** Draws the chart of a night, which reports all selected seats at every change. */
  renderChart?: (pick: SeatPick) => ReactNode;
  /** Runs before the tickets are issued; a failure stops that. */
  prepareGuestSeats: (
    eventId: string,
    seats: { ticketTypeId: string; label: string }[],
    activeId: string,
  ) => Promise<unknown>;
}

interface Reservation {
  eventId: string;
  userId: string;
  /** In milliseconds since the epoch. */
  expiresAt: number;
  /** What the guest form starts with. */
  tickets?: { ticketTypeID: string; quantity: number };
  /** What the seat map page needs to show it again. */
  details?: object;
}

const ID = "reservationId";
const ABOUT = "reservationAbout";

/**
 * Remembers the seats that the organiser holds, for the next guest tickets of that event. Only in this tab: another one may
 * hold seats for another guest.
 */
export function keepReservation(id: string, about: Reservation): void {
  tabStorage.write(ID, id);
  tabStorage.write(ABOUT, JSON.stringify({ ...about, keptAt: Date.now() }));
}

export function forgetReservation(): void {
  tabStorage.remove(ID);
  tabStorage.remove(ABOUT);
}

onSignOut(forgetReservation);

export const runningReservation = (eventId: string, userId: string | undefined): Reservation | null =>
  runningReservationId(eventId, userId) ? (tabStorage.readJson(ABOUT) as Reservation) : null;

export function runningReservationId(eventId: string, userId: string | undefined): string | null {
  const about = readRecord(tabStorage.readJson(ABOUT));
  // The sign-out may have happened on a page that never loaded this module.
  const isRunning = Number(about.expiresAt) > Date.now() && !hasSignedOutSince(Number(about.keptAt));
  if (!isRunning) forgetReservation();
  return isRunning && about.eventId === eventId && about.userId === userId ? tabStorage.read(ID) : null;
}
