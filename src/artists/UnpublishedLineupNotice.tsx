import { useQuery } from "@tanstack/react-query";
import { Link } from "react-router";
import { Button } from "@/kit/actions/Button";
import { sectionAddress } from "@/workspace/sections";
import { useWorkspace } from "@/workspace/useWorkspace";
import { pendingQuery } from "./lineup/lineup";
import { PendingChanges } from "./lineup/PendingChanges";

/** Whoever moves a set or takes an act off learns that the public still reads the old line-up. */
export function UnpublishedLineupNotice() {
  const { eventId, sectionName } = useWorkspace();
  const review = useQuery(pendingQuery(eventId)).data;
  if (!review?.isLive || !review.changes.hasChanges) return null;
  return (
    <PendingChanges review={review}>
      <Button as={Link} to={sectionAddress(eventId, "lineup")} size="sm" variant="tertiary">
        {sectionName("lineup")}
      </Button>
    </PendingChanges>
  );
}
