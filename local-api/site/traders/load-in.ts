// When traders arrive to set up, and with what.
import { noNumber, noText, workspaceTable, type WorkspaceRow } from "../../workspace/collection.ts";
import { seedLoadInSlots, seedTraders } from "../seed-traders.ts";

export const loadInSlotFields = { label: noText, starts_at: "", ends_at: "", capacity: 1 };
export const loadInSlots = workspaceTable(loadInSlotFields, seedLoadInSlots);

/**
 * A vehicle has an arrival time of its own, which can differ from its trader's; bookedOn therefore
 * looks at both.
 */
export const vehicleFields = {
  sales_vendor_id: 0,
  /** When it comes. */
  load_in_slot_id: noNumber,
  vehicle: "",
  plate: noText,
  driver_phone: noText,
};
export type TraderVehicleRow = WorkspaceRow & typeof vehicleFields;
/**
 * Each seeded trader with a slot gets one van in it, under the trader's own id, which stays unique
 * with one van each.
 */
export const vehicleBookings = workspaceTable(vehicleFields, (world) =>
  seedTraders(world).flatMap(({ id, eventId, load_in_slot_id: slot }) =>
    slot ? [{ id, eventId, sales_vendor_id: Number(id), load_in_slot_id: slot, vehicle: "Van" }] : [],
  ),
);
