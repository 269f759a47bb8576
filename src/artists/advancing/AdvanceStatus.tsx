/*
 * Shows an advance's status as a badge worded from the eventAdvancing texts.
 */
import { StatusBadge } from "@/kit/badges/StatusBadge";

export const AdvanceStatus = ({ status }: { status: string }) => (
  <StatusBadge status={status} texts="eventAdvancing:advanceStatus" />
);
