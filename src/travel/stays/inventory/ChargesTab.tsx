/*
 * Lists the charges of one chosen property and opens a form to add or edit them. PropertyChoice
 * settles which property is meant and hands over its select, which Charges places in its toolbar.
 * The list itself comes from the charges query, while a second query for the property's room types
 * supplies names for one column and choices for the form. A click on a row, the row menu and the
 * add button all write the same piece of state, and the form is open for as long as that state is
 * set. Saving and deleting go through the shared inventory actions.
 */
import { useQuery } from "@tanstack/react-query";
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
import { currentOf } from "@/kernel/lists/current-of";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Icon } from "@/kit/icons/Icon";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { chargesQuery, roomTypesQuery, type Charge, type Property } from "./accommodation";
import { ChargeForm } from "./ChargeForm";
import { PropertyChoice } from "./PropertyChoice";
import { TabToolbar } from "./TabToolbar";
import { useInventoryActions } from "./useInventoryActions";

/** The taxes and fees that come to a stay at one property. */
export const ChargesTab = ({ properties }: { properties: Property[] }) => (
  <PropertyChoice properties={properties} texts="charges">
    {({ id }, choice) => <Charges key={id} propertyId={id} choice={choice} />}
  </PropertyChoice>
);

/**
 * Turns a charge's calc into the last part of its text key, so "per_person" is worded by
 * charges.applied.perGuest. "percent" has no entry here, and that absence is what sends it to the
 * percentage wording in applied.
 */
const APPLIED = {
  per_stay: "perStay",
  per_night: "perNight",
  per_person: "perGuest",
  per_person_per_night: "perGuestPerNight",
} as const;

/**
 * Mounted with the property's id as its key, so choosing another property builds it anew and an
 * open form for the former one does not carry over.
 */
function Charges({ propertyId, choice }: { propertyId: string; choice: ReactNode }) {
  const { t } = useTranslation("accommodation");
  const format = useFormat();
  const { id: eventId, currency } = useOpenEvent();
  // The same code has to serve the table's amounts and the form, as the minor units of an amount
  // mean nothing without their currency. An event without one falls back to pounds.
  const code = currency?.currency ?? "GBP";
  const charges = useQuery(chargesQuery(eventId, propertyId));
  // Neither loading nor failure of this query is shown: the list of charges appears without it,
  // and until it has data the form gets an empty list of room types.
  const roomTypes = useQuery(roomTypesQuery(eventId, propertyId)).data ?? [];
  const { save, remove } = useInventoryActions("charges");
  // Undefined keeps the form closed, "new" opens it for adding, and a charge opens it for editing.
  const [edited, setEdited] = useState<Charge | "new">();

  // Words how a charge is reckoned. A fixed kind reads amount and ignores rate; a calc without an
  // entry in APPLIED reads rate, and there appliesToFees picks between two texts. A "per_night"
  // charge thus gets charges.applied.perNight with its money, and a "percent" one with the flag
  // set gets charges.applied.percentWithFees with its number.
  function applied({ calc, rate, amount, appliesToFees }: Charge): string {
    const fixed = APPLIED[calc as keyof typeof APPLIED];
    if (fixed) return t(`charges.applied.${fixed}`, { amount: format.money(decimalToMinor(amount, code), code) });
    return t(`charges.applied.${appliesToFees ? "percentWithFees" : "percent"}`, { rate: format.number(Number(rate)) });
  }

  return (
    <>
      <TabToolbar
        action={
          <Button startIcon={<Icon name="plus" />} onClick={() => setEdited("new")}>
            {t("charges.addCharge")}
          </Button>
        }
      >
        {choice}
      </TabToolbar>
      <LoadState
        of={charges}
        failedTitle={t("errors.loadTitle")}
        empty={
          <EmptyState iconName="receipt" title={t("charges.emptyTitle")} description={t("charges.emptyDescription")} />
        }
      >
        {(rows) => (
          <DataTable
            aria-label={t("tabs.charges")}
            data={rows}
            getRowId={({ id }) => id}
            onRowClick={setEdited}
            rowMenu={(row) => [
              { label: t("common:edit"), onClick: () => setEdited(row) },
              { label: t("charges.deleteConfirmAction"), variant: "danger", onClick: () => remove.start(row) },
            ]}
            columns={[
              { key: "name", title: t("charges.columns.name"), sortable: true, width: "minmax(160px, 1.5fr)" },
              { key: "kind", title: t("charges.columns.kind"), render: ({ kind }) => t(`charges.kinds.${kind}`) },
              {
                key: "applied",
                title: t("charges.columns.applied"),
                isMobileSummary: true,
                width: "minmax(200px, 2.5fr)",
                render: (row) => (
                  <NotedCell notes={row.includedInPrice && t("charges.includedInPriceNote")}>{applied(row)}</NotedCell>
                ),
              },
              {
                key: "appliesTo",
                title: t("charges.columns.appliesTo"),
                width: "minmax(140px, 1.5fr)",
                // An empty roomTypeId means the whole property. An id that is not among the loaded
                // room types gets the unknown text, which also shows while the room types are
                // still on their way.
                render: ({ roomTypeId }) =>
                  roomTypeId
                    ? (roomTypes.find(({ id }) => id === roomTypeId)?.name ?? t("charges.roomTypeUnknown"))
                    : t("charges.wholeProperty"),
              },
              {
                key: "active",
                title: t("charges.columns.status"),
                render: ({ active }) => (
                  <StatusBadge status={active ? "active" : "inactive"} texts="accommodation:charges.statuses" />
                ),
              },
            ]}
          />
        )}
      </LoadState>
      {edited && (
        <ChargeForm
          propertyId={propertyId}
          currency={code}
          roomTypes={roomTypes}
          charge={currentOf(charges.data, edited)}
          onSave={save}
          onClose={() => setEdited(undefined)}
        />
      )}
      {remove.dialog}
    </>
  );
}
