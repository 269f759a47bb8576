/*
 * Lists the holds of a brand, or of one event when the work is narrowed to it, with filters, a
 * menu for each row and a button for placing a new hold. The paged list owns the filter state and
 * hands it to both the filter bar and the table. Pressing a row opens the hold by its id, while
 * the row menu and its dialogs come from useHoldActions. Placing is the one dialog whose open
 * state is kept here.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { HOLD_STATUSES } from "../work/records";
import { spacesQuery } from "../spaces/spaces";
import { useVenueWork } from "../work/venue-work";
import { VenueFilterBar } from "../work/VenueFilterBar";
import { HoldBadge } from "./HoldBadge";
import { HoldFormDialog } from "./HoldFormDialog";
import { holdsQuery } from "./holds";
import { useHoldActions } from "./useHoldActions";
import { useHoldTexts } from "./useHoldTexts";

/**
 * The real statuses stand between two wider choices. This is the order in the select, and each
 * value is also the last part of a translation key under holds.filters, so a new status needs a
 * text there.
 */
const SHOWN = ["active", ...HOLD_STATUSES, "all"] as const;

export function HoldsPanel() {
  const { t } = useTranslation("venueOps");
  const { brandId, canEdit, eventId } = useVenueWork();
  // Starts with "active", which is also what the select falls back to when its choice is cleared,
  // so the status filter set from here is never blank.
  const holds = usePagedList(holdsQuery(brandId, eventId), { filters: { status: "active" } });
  const { open } = useOpenRecord("hold");
  const { actionsOf, dialogs } = useHoldActions();
  const { namesOf, spaceNameOf, deadlineOf } = useHoldTexts();
  const [isPlacing, setPlacing] = useState(false);
  const statuses = SHOWN.map((value) => ({ value, label: t(`holds.filters.${value}`) }));
  // False for someone who may not edit, and React draws nothing for that.
  const placeButton = canEdit && (
    <Button startIcon={<Icon name="plus" />} onClick={() => setPlacing(true)}>
      {t("holds.place")}
    </Button>
  );
  // An empty list for one event may only mean that the event has no holds, so it goes to the table
  // with its text about no matches. The larger empty state is kept for the whole brand.
  const isEmpty = holds.isEmpty && !eventId;
  // True only once the spaces have arrived and there are none. While they load, undefined === 0 is
  // false, so the advice to add a space doesn't flash up.
  const hasNoSpace = useQuery(spacesQuery(brandId)).data?.length === 0;
  // Without a space nothing can be held, so the way to the spaces comes before the text about
  // having no holds.
  const empty = hasNoSpace ? (
    <EmptyState
      title={t("calendar.noSpaces.title")}
      description={t("calendar.noSpaces.body")}
      actions={
        canEdit && (
          <Button as={Link} to={`/brand/${brandId}/event-operations/spaces`}>
            {t("spaces.add")}
          </Button>
        )
      }
    />
  ) : (
    <EmptyState title={t("holds.empty.title")} description={t("holds.empty.body")} />
  );

  // Rows in the table can be there while the dialog for placing is closed; mounting that dialog
  // only when it is wanted gives it fresh initial values each time. The button for it is hidden as
  // long as the brand is known to have no space.
  return (
    <DashboardSectionShell actions={!hasNoSpace && placeButton}>
      <VenueFilterBar
        {...holds.filterBar}
        search={{ ...holds.filterBar.search, placeholder: t("holds.filters.search") }}
      >
        <Select
          ariaLabel={t("holds.filters.status")}
          options={statuses}
          value={statuses.find(({ value }) => value === holds.filters.status)}
          onChange={(option) => holds.setFilters({ status: option?.value ?? "active" })}
        />
      </VenueFilterBar>
      <LoadState of={holds} failedTitle={t("errors.load")} isEmpty={() => isEmpty} empty={empty}>
        {() => (
          <DataTable
            {...holds.table}
            aria-label={t("holds.title")}
            onRowClick={({ id }) => open(id)}
            rowMenu={actionsOf}
            emptyViewProps={{ emptyDataTitle: t("shared.noMatches"), emptyDataText: t("shared.noMatchesHint") }}
            columns={[
              {
                key: "holdFor",
                title: t("holds.columns.holdFor"),
                width: "minmax(180px, 2fr)",
                render: ({ holdFor, eventName }) => (
                  <NotedCell notes={eventName}>
                    <span className="tw:font-medium tw:text-ink">{holdFor}</span>
                  </NotedCell>
                ),
              },
              {
                key: "startsOn",
                title: t("holds.columns.dates"),
                width: "minmax(160px, 2fr)",
                isMobileSummary: true,
                // The note takes spaceNameOf directly, without the general wording that namesOf
                // puts in when the name is blank, so an unknown space isn't given a made-up label
                // here.
                render: (hold) => <NotedCell notes={spaceNameOf(hold)}>{namesOf(hold).dates}</NotedCell>,
              },
              {
                key: "status",
                title: t("holds.columns.status"),
                isMobileSummary: true,
                // For status "hold" the badge shows the rank instead of the status, so a second
                // hold can be told from a first one in the list.
                render: (hold) => <HoldBadge hold={hold} />,
              },
              { key: "expiresOn", title: t("holds.columns.expires"), render: deadlineOf },
            ]}
          />
        )}
      </LoadState>
      {isPlacing && <HoldFormDialog onClose={() => setPlacing(false)} />}
      {dialogs}
    </DashboardSectionShell>
  );
}
