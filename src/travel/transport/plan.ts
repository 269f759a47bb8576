import { toTravelFormDateTime } from "../reservations/clock-text";
import type { Pickup, Vehicle } from "./ground-day";

/** What is chosen for a pickup, as the form holds it. */
export interface PlanForm {
  /** "" for nobody. Whoever isn't in the list of drivers goes by name, as does a vehicle. */
  driver: string;
  vehicle: string;
  drive: number | null;
  bags: number | null;
  pickupAt: string;
  version: number | null;
}

export const planOf = (pickup: Pickup): PlanForm => ({
  driver: pickup.driverId ?? pickup.driverName ?? "",
  vehicle: pickup.vehicleId ?? pickup.vehicle ?? "",
  drive: pickup.driveTime?.minutes ?? null,
  bags: pickup.bags,
  pickupAt: pickup.pickupAt ?? "",
  version: pickup.version,
});

const idOf = (chosen: string): number | null => (chosen ? Number(chosen) : null);

/** What the server is sent of a plan. A drive time that nobody has entered yet becomes an entered one. */
export function pickupChanges(form: PlanForm, start: PlanForm, { driveTime }: Pick<Pickup, "driveTime">) {
  const has = (name: keyof PlanForm) => form[name] !== start[name];
  const pickupAt = has("pickupAt") ? toTravelFormDateTime(form.pickupAt) : undefined;
  return {
    ...(has("driver") && { driver_id: idOf(form.driver) }),
    ...(has("vehicle") && { vehicle_id: idOf(form.vehicle) }),
    ...((has("drive") || driveTime?.source !== "entered") && { drive_minutes: form.drive }),
    ...(has("bags") && { bags: form.bags }),
    ...(pickupAt && /^\d{4}-/.test(pickupAt) && { pickup_at: pickupAt }),
  };
}

type Translate = (key: string, values: Record<string, string | number>) => string;

/** "Minibus 1 (seats: 8) · Drive: 40 min · 3 bags" */
export function pickupTripSummary(
  t: Translate,
  { vehicleId, vehicle, driveTime, bags }: Pick<Pickup, "vehicleId" | "vehicle" | "driveTime" | "bags">,
  vehicles: readonly Pick<Vehicle, "id" | "name" | "seats">[],
): string {
  const known = vehicles.find(({ id }) => id === vehicleId);
  return [
    known ? t("planner.vehicleSeats", { name: known.name, seats: known.seats }) : vehicle,
    driveTime &&
      t(`planner.${driveTime.source === "entered" ? "driveMinutes" : "aboutDriveMinutes"}`, {
        minutes: driveTime.minutes,
      }),
    bags !== null && t("planner.bagCount", { count: bags }),
  ]
    .filter(Boolean)
    .join(" · ");
}

/** A flight lands up to twelve hours late, or three hours early. Nothing where the number isn't one of these. */
export function signedMinutes(typed: string, isEarly: boolean): number | undefined {
  const minutes = /^\s*\d+\s*$/.test(typed) ? Number(typed) : 0;
  if (minutes < 1 || minutes > mostMinutes(isEarly)) return undefined;
  return isEarly ? -minutes : minutes;
}
export const mostMinutes = (isEarly: boolean): number => (isEarly ? 180 : 720);
