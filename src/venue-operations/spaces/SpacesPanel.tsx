/*
 * Lists a brand's spaces and lets those who can edit add, change or remove them. The list comes
 * from `spacesQuery`; adding and editing share `SpaceDialog`, driven by the `edited` state, while
 * removal goes through `useVenueWrite` with a confirmation. Both the add button and the buttons on
 * a row depend on `canEdit`.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { currentOf } from "@/kernel/lists/current-of";
import { Button } from "@/kit/actions/Button";
import { StatusDot } from "@/kit/badges/StatusDot";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { VenueSpace } from "../work/records";
import { spacesQuery } from "./spaces";
import { useVenueWork, useVenueWrite } from "../work/venue-work";
import { SpaceDialog } from "./SpaceDialog";

export function SpacesPanel() {
  const { t } = useTranslation("venueOps");
  const { brandId, path, canEdit } = useVenueWork();
  const spaces = useQuery(spacesQuery(brandId));
  // Holds three states: undefined means no dialog, `{}` a dialog for a new space, and `{ space }`
  // one for editing that space. The wrapping object is what tells "new" from "closed"; a bare
  // `VenueSpace | undefined` couldn't.
  const [edited, setEdited] = useState<{ space?: VenueSpace }>();
  // A row calls `remove.start(space)`, and that space is what `write` and `confirm` receive. The
  // confirmation is part of `remove.dialog`, so that has to stay rendered in the panel, outside
  // the rows.
  const remove = useVenueWrite({
    write: ({ id }: VenueSpace, attempt) => apiClient.delete(`${path}/spaces/${id}`, attempt),
    success: t("spaces.removed"),
    // The title names the space, since the dialog isn't shown beside the row it belongs to.
    confirm: ({ name }) => ({
      title: t("spaces.removeTitle", { name }),
      message: t("spaces.removeBody"),
      confirmLabel: t("shared.remove"),
      tone: "danger",
    }),
  });
  // Missing parts are filtered out before joining, so no separator is left dangling: kind "Hall"
  // with capacity 0 gives just "Hall", and with 300 the count follows after " · ". When both are
  // missing the joined text is "", and `||` puts the "no details" text in its place.
  const detailsOf = ({ kind, capacity }: VenueSpace) =>
    [kind, capacity > 0 && t("spaces.capacityValue", { count: capacity })].filter(Boolean).join(" · ") ||
    t("spaces.noDetails");
  const addButton = canEdit && (
    <Button startIcon={<Icon name="plus" />} onClick={() => setEdited({})}>
      {t("spaces.add")}
    </Button>
  );

  // The dialog gets its space through `currentOf` with the query's data, not straight from the
  // clicked row. For a new space `edited.space` is undefined. Closing sets `edited` back to
  // undefined, which unmounts the dialog along with its form.
  return (
    <DashboardSectionShell actions={addButton}>
      <LoadState
        of={spaces}
        failedTitle={t("errors.load")}
        empty={<EmptyState title={t("spaces.empty.title")} description={t("spaces.empty.body")} />}
      >
        {(rows) => (
          <SurfaceCard>
            <RecordList data-walkthrough="venue-ops-spaces">
              {rows.map((space) => (
                <RecordRow
                  key={space.id}
                  title={
                    <>
                      {space.colour && <StatusDot color={space.colour} className="tw:mr-2" />}
                      {space.name}
                    </>
                  }
                  notes={detailsOf(space)}
                >
                  {canEdit && (
                    <>
                      <Button size="sm" variant="tertiary" onClick={() => setEdited({ space })}>
                        {t("shared.edit")}
                      </Button>
                      <Button size="sm" variant="ghost" data-confirms onClick={() => remove.start(space)}>
                        {t("shared.remove")}
                      </Button>
                    </>
                  )}
                </RecordRow>
              ))}
            </RecordList>
          </SurfaceCard>
        )}
      </LoadState>
      {edited && <SpaceDialog space={currentOf(spaces.data, edited.space)} onClose={() => setEdited(undefined)} />}
      {remove.dialog}
    </DashboardSectionShell>
  );
}
