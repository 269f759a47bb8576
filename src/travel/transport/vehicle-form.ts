export interface VehicleTyped {
  name: string;
  seats: string;
  luggageSpace: string;
  plate: string;
  /** Of the one that is being changed. */
  version?: number;
}

const isWhole = (typed: string, least: number, most: number) =>
  /^\s*\d+\s*$/.test(typed) && Number(typed) >= least && Number(typed) <= most;

/** The first thing that is wrong with a vehicle, if anything is. */
export function vehicleProblem({ name, seats, luggageSpace }: VehicleTyped) {
  if (!name.trim()) return "name";
  if (!isWhole(seats, 1, 80)) return "seats";
  return luggageSpace.trim() && !isWhole(luggageSpace, 0, 200) ? "luggageSpace" : undefined;
}

export const readVehicle = ({ name, seats, luggageSpace, plate }: VehicleTyped) => ({
  name: name.trim(),
  seats: Number(seats),
  luggageSpace: luggageSpace.trim() ? Number(luggageSpace) : null,
  plate: plate.trim() || null,
});
