/*
 * Finds the advance that belongs to an artist's booking and shows its footer actions and parts, or
 * a link to the advancing section when there is none. It reads the same per-event list query as
 * the advancing tab, so both can be served from one cache entry.
 */
import { useQuery } from "@tanstack/react-query";
import { Link } from "react-router";
import { Button } from "@/kit/actions/Button";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { sectionAddress } from "@/workspace/sections";
import { useWorkspace } from "@/workspace/useWorkspace";
import { advancesQuery } from "../advancing";
import type { ArtistBooking } from "../artists";
import { useAdvancingLabels } from "../useAdvancingLabels";
import { AdvanceFooter, AdvanceParts } from "./AdvanceDrawer";

/** An artist's advance, on their own page. */
export function ArtistAdvance({ artist }: { artist: ArtistBooking }) {
  const { t } = useAdvancingLabels();
  const { eventId, eventName, permissions } = useWorkspace();
  const canEdit = permissions.canEditArtists;
  const advances = useQuery(advancesQuery(eventId));
  const advance = advances.data?.find(({ talentBookingId }) => talentBookingId === artist.id);
  const empty = (
    <EmptyState
      iconName="document-copy"
      title={t("sheet.notStarted")}
      actions={
        <Button as={Link} to={sectionAddress(eventId, "advancing")} variant="tertiary">
          {t("sheet.start")}
        </Button>
      }
    />
  );
  // Emptiness is judged by this artist's advance, not by the list: five advances for other acts
  // still give the empty state. The parts lose editing once the advance is signed off, while the
  // footer keeps the plain permission.
  return (
    <LoadState of={advances} isEmpty={() => !advance} empty={empty}>
      {() =>
        advance && (
          <>
            <div className="tw:flex tw:flex-wrap tw:gap-2">
              <AdvanceFooter {...{ eventId, eventName, canEdit, advance }} />
            </div>
            <AdvanceParts eventId={eventId} advance={advance} canEdit={canEdit && advance.status !== "signed_off"} />
          </>
        )
      }
    </LoadState>
  );
}
