import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { sectionAddress } from "@/workspace/sections";
import { useWorkspace } from "@/workspace/useWorkspace";
import { pendingQuery } from "./lineup";

/** Whoever moves a set or takes an act off learns that the public still reads the old line-up. */
export function UnpublishedNotice() {
  const { t } = useTranslation("eventLineup");
  const { eventId, sectionName } = useWorkspace();
  const review = useQuery(pendingQuery(eventId)).data;
  if (!review?.isLive || !review.changes.hasChanges) return null;
  return (
    <Callout>
      {t("pending.changes", { count: review.changes.entries.length })}
      <Button as={Link} to={sectionAddress(eventId, "lineup")} size="sm" variant="tertiary">
        {sectionName("lineup")}
      </Button>
    </Callout>
  );
}
