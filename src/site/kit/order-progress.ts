/*
 * Tells how far an order is by its `progress`, or by its `status` when that is empty or missing.
 */
import type { EquipmentOrder } from "../equipment";

export const progressOf = ({ progress, status }: Pick<EquipmentOrder, "progress" | "status">): string =>
  progress || status;
