import type { StatusLooks } from "@/kit/badges/StatusBadge";
import type { EquipmentOrder } from "../equipment";

export const progressOf = ({ progress, status }: Pick<EquipmentOrder, "progress" | "status">): string =>
  progress || status;

/** Kit that is back is as it should be. */
export const PROGRESS_LOOKS: StatusLooks = { handed_out: "orin", returned: "success" };
