export interface VehicleTyped {
  name: string;
  seats: number | null;
  luggageSpace: number | null;
  plate: string;
  /** Of the one that is being changed. */
  version?: number;
}

/** The first thing that is wrong with a vehicle, if anything is. */
export function vehicleProblem({ name, seats, luggageSpace }: VehicleTyped) {
  if (!name.trim()) return "name";
  if (!seats || seats > 80) return "seats";
  return luggageSpace && luggageSpace > 200 ? "luggageSpace" : undefined;
}

export const readVehicle = ({ name, seats, luggageSpace, plate }: VehicleTyped) => ({
  name: name.trim(),
  seats: seats!,
  luggageSpace,
  plate: plate.trim() || null,
});
