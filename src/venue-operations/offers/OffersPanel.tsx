/*
 * Shows the offers of a brand, or of one event, as a filterable table with the templates below it,
 * and decides which form or drawer stands over them. Two pieces of state drive this: `made` holds
 * what the offer form starts from, and `opened` holds the id of the open record. Saving the form
 * passes the saved offer's id to `opened`, which brings up its drawer. The actions from
 * useOfferActions serve both the row menu and the drawer, so their dialogs are rendered here,
 * beside both, and don't depend on the drawer being open.
 */
import { useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { useLocation } from "react-router";
import { useColumn } from "@/kernel/lists/columns";
import { useFormat } from "@/kernel/format/useFormat";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { useSpaceName } from "../spaces/useSpaceName";
import type { OfferTemplate, VenueOffer } from "../work/records";
import { NEW_OFFER, type OfferStart } from "../offer-address";
import { useVenueWork } from "../work/venue-work";
import { VenueFilterBar } from "../work/VenueFilterBar";
import { useDealText } from "./deal-text";
import { OfferDrawer } from "./OfferDrawer";
import { OfferFormDialog } from "./OfferFormDialog";
import { OFFER_STATUSES, offersQuery } from "./offers";
import { OfferTemplatesPanel } from "./OfferTemplatesPanel";
import { useOfferActions } from "./useOfferActions";

export function OffersPanel() {
  const { t } = useTranslation("venueOps");
  const { dayRange } = useFormat();
  const { brandId, canEdit, eventId } = useVenueWork();
  // The empty string stands for no status filter. Clearing the select writes it back, and the
  // lookup among the options then finds nothing, so the select gets null.
  const offers = usePagedList(offersQuery(brandId, eventId), { filters: { status: "" } });
  const opened = useOpenRecord("offer");
  // NEW_OFFER takes the place of a record's id to ask for the form, so it must not reach the
  // drawer, which needs the id of an offer.
  const isAsked = opened.id === NEW_OFFER;
  // The state is null when the navigation carried none, hence the `?.` below. The cast checks
  // nothing at run time.
  const { state } = useLocation() as { state: { offer?: OfferStart } | null };
  // Undefined means no form, while an object opens one: `{}` a blank one, `{ template }` one from
  // a template, `{ start }` one from what the navigation brought. `{ start: undefined }` still
  // opens the form, because only the outer object is tested.
  const [made, setMade] = useState<{ template?: OfferTemplate; start?: OfferStart } | undefined>(
    isAsked ? { start: state?.offer } : undefined,
  );
  // A ref, because onClose may run from the same render as onSaved, where a state would still show
  // its old value.
  const isSaved = useRef(false);
  const { actionsOf, dialogs } = useOfferActions();
  const dealText = useDealText();
  const spaceNameOf = useSpaceName();
  const column = useColumn<VenueOffer>();
  const statuses = OFFER_STATUSES.map((value) => ({ value, label: t(`offers.status.${value}`) }));
  // Without the right to edit this is `false`, which React renders as nothing.
  const addButton = canEdit && (
    <Button startIcon={<Icon name="plus" />} onClick={() => setMade({})}>
      {t("offers.add")}
    </Button>
  );
  // Within an event, an empty list keeps its filters and table; only the list without an event
  // gives way to the empty state.
  const isEmpty = offers.isEmpty && !eventId;

  return (
    <DashboardSectionShell actions={addButton}>
      {!isEmpty && (
        <VenueFilterBar
          {...offers.filterBar}
          search={{ ...offers.filterBar.search, placeholder: t("offers.filters.search") }}
        >
          <Select
            isClearable
            ariaLabel={t("offers.filters.status")}
            placeholder={t("offers.filters.all")}
            options={statuses}
            value={statuses.find(({ value }) => value === offers.filters.status) ?? null}
            onChange={(option) => offers.setFilters({ status: option?.value ?? "" })}
          />
        </VenueFilterBar>
      )}
      <LoadState
        of={offers}
        failedTitle={t("errors.load")}
        isEmpty={() => isEmpty}
        empty={<EmptyState title={t("offers.empty.title")} description={t("offers.empty.body")} />}
      >
        {() => (
          <DataTable
            {...offers.table}
            aria-label={t("offers.title")}
            onRowClick={({ id }) => opened.open(id)}
            rowMenu={actionsOf}
            emptyViewProps={{ emptyDataTitle: t("shared.noMatches"), emptyDataText: t("shared.noMatchesHint") }}
            columns={[
              {
                key: "performerName",
                title: t("offers.columns.performer"),
                width: "minmax(180px, 2fr)",
                render: ({ performerName, agentName }) => (
                  <NotedCell notes={agentName}>
                    <span className="tw:font-medium tw:text-ink">{performerName}</span>
                  </NotedCell>
                ),
              },
              {
                key: "showDate",
                title: t("offers.columns.show"),
                width: "minmax(160px, 2fr)",
                isMobileSummary: true,
                // An empty showEndDate means a show of one day, so the range then runs from
                // showDate to itself.
                render: ({ showDate, showEndDate, eventName, ...place }) => (
                  <NotedCell notes={[spaceNameOf(place), eventName]}>
                    {dayRange(showDate, showEndDate || showDate)}
                  </NotedCell>
                ),
              },
              {
                key: "dealKind",
                title: t("offers.columns.deal"),
                width: "minmax(180px, 2fr)",
                // Nobody sends an offer without seeing its sum.
                isMobileSummary: true,
                render: dealText,
              },
              column.day("expiresOn", t("offers.columns.expires"), { sortable: false }),
              {
                key: "status",
                title: t("offers.columns.status"),
                isMobileSummary: true,
                render: ({ status }) => (
                  <StatusBadge status={status} texts="venueOps:offers.status" exceptions={{ sent: "orin" }} />
                ),
              },
            ]}
          />
        )}
      </LoadState>
      <OfferTemplatesPanel onUse={(template) => setMade({ template })} />
      {made && (
        <OfferFormDialog
          {...made}
          onSaved={({ id }) => {
            // Has to be set before the form closes, as onClose reads it.
            isSaved.current = true;
            opened.open(id);
          }}
          onClose={() => {
            setMade(undefined);
            // A form that was asked for by NEW_OFFER must clear that id when it is abandoned, or
            // the id would stay open with no form to show. After a save the id has moved on to the
            // saved offer, and closing here would shut its drawer.
            if (isAsked && !isSaved.current) opened.close();
          }}
        />
      )}
      {opened.id && !isAsked && <OfferDrawer offerId={opened.id} actionsOf={actionsOf} onClose={opened.close} />}
      {dialogs}
    </DashboardSectionShell>
  );
}
