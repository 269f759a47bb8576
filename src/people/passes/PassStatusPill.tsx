/*
 * Shows where a pass stands as small badges: its status, or that it waits for approval, and beside
 * either one whether it came late.
 */
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Badge } from "@/kit/badges/Badge";
import { usePassesLabels } from "../usePassesLabels";

interface PassStatusPillProps {
  status: string;
  /** It was named after its group's cut-off. */
  late?: boolean;
  /**
   * Takes the place of the status, whatever that is.
   */
  waitsForApproval?: boolean;
}

export function PassStatusPill({ status, late, waitsForApproval }: PassStatusPillProps) {
  const { t } = usePassesLabels();
  return (
    <span className="tw:inline-flex tw:flex-wrap tw:gap-1">
      {waitsForApproval ? (
        <Badge variant="pending" text={t("waitsForApproval")} />
      ) : (
        <StatusBadge status={status} texts="eventAccreditation:statuses" />
      )}
      {late && <Badge variant="tertiary" text={t("late")} />}
    </span>
  );
}
