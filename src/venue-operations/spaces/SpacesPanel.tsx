import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { currentOf } from "@/kernel/lists/current-of";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { VenueSpace } from "../records";
import { spacesQuery } from "../spaces";
import { useVenueWork, useVenueWrite } from "../venue-work";
import { SpaceDialog } from "./SpaceDialog";

export function SpacesPanel() {
  const { t } = useTranslation("venueOps");
  const { brandId, path, canEdit } = useVenueWork();
  const spaces = useQuery(spacesQuery(brandId));
  const [edited, setEdited] = useState<{ space?: VenueSpace }>();
  const remove = useVenueWrite({
    write: ({ id }: VenueSpace, attempt) => apiClient.delete(`${path}/spaces/${id}`, attempt),
    success: t("spaces.removed"),
    confirm: ({ name }) => ({
      title: t("spaces.removeTitle", { name }),
      message: t("spaces.removeBody"),
      confirmLabel: t("shared.remove"),
      tone: "danger",
    }),
  });
  const addButton = canEdit && (
    <Button startIcon={<Icon name="plus" />} onClick={() => setEdited({})}>
      {t("spaces.add")}
    </Button>
  );

  return (
    <DashboardSectionShell actions={addButton}>
      <LoadState
        of={spaces}
        failedTitle={t("errors.load")}
        empty={<EmptyState title={t("spaces.empty.title")} description={t("spaces.empty.body")} />}
      >
        {(rows) => (
          <SurfaceCard
            as="ul"
            data-walkthrough="venue-ops-spaces"
            className="tw:divide-y tw:divide-line tw:p-0 tw:md:p-0"
          >
            {rows.map((space) => (
              <li key={space.id} className="tw:flex tw:flex-wrap tw:items-center tw:gap-3 tw:px-4 tw:py-3">
                <SpaceText space={space} />
                {canEdit && (
                  <div className="tw:flex tw:gap-2">
                    <Button size="sm" variant="tertiary" onClick={() => setEdited({ space })}>
                      {t("shared.edit")}
                    </Button>
                    <Button size="sm" variant="ghost" data-confirms onClick={() => remove.start(space)}>
                      {t("shared.remove")}
                    </Button>
                  </div>
                )}
              </li>
            ))}
          </SurfaceCard>
        )}
      </LoadState>
      {edited && <SpaceDialog space={currentOf(spaces.data, edited.space)} onClose={() => setEdited(undefined)} />}
      {remove.dialog}
    </DashboardSectionShell>
  );
}

function SpaceText({ space: { name, kind, capacity, colour } }: { space: VenueSpace }) {
  const { t } = useTranslation("venueOps", { keyPrefix: "spaces" });
  const details = [kind, capacity > 0 && t("capacityValue", { count: capacity })].filter(Boolean);
  return (
    <div className="tw:min-w-0 tw:grow tw:basis-48">
      <div className="tw:flex tw:items-center tw:gap-2 tw:font-medium">
        {colour && <span aria-hidden className="tw:size-2.5 tw:rounded-full" style={{ backgroundColor: colour }} />}
        <span className="tw:min-w-0 tw:wrap-anywhere">{name}</span>
      </div>
      <div className="tw:text-sm tw:text-ink-soft">{details.join(" · ") || t("noDetails")}</div>
    </div>
  );
}
