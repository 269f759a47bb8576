/*
 * Shows the status of a directory listing, but marks one that is in the directory with changes
 * waiting as submitted, under a text of its own.
 */
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { useTraderLabels } from "../useTraderLabels";
import type { DirectoryRow } from "./directory";

export function ListingBadge({ row }: { row: Pick<DirectoryRow, "status" | "inDirectory" | "hasChanges"> }) {
  const { t, listingStatus } = useTraderLabels();
  const waits = row.inDirectory && row.hasChanges;
  return (
    <StatusBadge
      status={waits ? "submitted" : row.status}
      text={waits ? t("directory.status.liveWithChange") : listingStatus(row.status)}
    />
  );
}
