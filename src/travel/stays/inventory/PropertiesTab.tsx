/*
 * Lists the event's properties and lets the user add, edit and delete them. The rows come from the
 * parent, which has loaded them already, so this tab makes no query for them and has just the
 * filled and the empty list to tell apart. The add button, a row click and the row menu set what
 * is being edited, and the form stays mounted while that is set. Above the list, a hint links to
 * the event's tickets page.
 */
import { useState } from "react";
import { Trans, useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { currentOf } from "@/kernel/lists/current-of";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Icon } from "@/kit/icons/Icon";
import { EmptyState } from "@/kit/status/EmptyState";
import { DataTable } from "@/kit/table/DataTable";
import { accommodationWalkthrough } from "@/kit/walkthrough/definitions/events";
import type { Property } from "./accommodation";
import { PropertyForm } from "./PropertyForm";
import { TabToolbar } from "./TabToolbar";
import { useInventoryActions } from "./useInventoryActions";

/**
 * An empty array here means that the event has no properties, since the parent renders the tabs
 * after loading; it needs no loading state.
 */
export function PropertiesTab({ properties }: { properties: Property[] }) {
  const { t } = useTranslation("accommodation");
  const { id: eventId } = useOpenEvent();
  // The name passed in picks what the shared actions work on. Deleting begins with remove.start,
  // and what it has to ask appears through remove.dialog, which therefore has to stay in the
  // output below.
  const { save, remove } = useInventoryActions("properties");
  // Holds "new" for a property to be added, the row for one to be edited, and undefined while the
  // form is closed.
  const [edited, setEdited] = useState<Property | "new">();
  // The form and the delete dialog stand outside the choice between table and empty state, so the
  // first property can be added while there is no table yet.
  return (
    <>
      <TabToolbar
        action={
          <Button
            startIcon={<Icon name="plus" />}
            data-walkthrough={accommodationWalkthrough.anchors.addProperty}
            onClick={() => setEdited("new")}
          >
            {t("properties.addProperty")}
          </Button>
        }
      >
        <p className="tw:max-w-[80ch] tw:text-ink-soft">
          <Trans
            t={t}
            i18nKey="properties.addOnsHint"
            components={{ addOnsLink: <Link to={`/event/${eventId}/tickets`} className="tw:link" /> }}
          />
        </p>
      </TabToolbar>
      {properties.length ? (
        <DataTable
          aria-label={t("tabs.properties")}
          data={properties}
          getRowId={({ id }) => id}
          onRowClick={setEdited}
          rowMenu={(property) => [
            { label: t("common:edit"), onClick: () => setEdited(property) },
            { label: t("properties.deleteConfirmAction"), variant: "danger", onClick: () => remove.start(property) },
          ]}
          columns={[
            { key: "name", title: t("properties.columns.name"), sortable: true, width: "minmax(180px, 2fr)" },
            {
              key: "propertyType",
              title: t("properties.columns.type"),
              // The second argument is the text i18next falls back to: a type without a
              // translation appears as its raw value rather than as a key.
              render: ({ propertyType }) => t(`propertyTypes.${propertyType}`, propertyType),
            },
            {
              key: "address",
              title: t("properties.columns.address"),
              isMobileSummary: true,
              width: "minmax(200px, 3fr)",
              // The dash replaces null and undefined.
              render: ({ address }) => address ?? "—",
            },
            {
              key: "isSoldOut",
              title: t("properties.columns.status"),
              render: ({ isSoldOut }) =>
                isSoldOut ? <Badge variant="pending" text={t("properties.statusSoldOut")} /> : "—",
            },
          ]}
        />
      ) : (
        <EmptyState
          iconName="building"
          title={t("properties.emptyTitle")}
          description={t("properties.emptyDescription")}
        />
      )}
      {edited && (
        <PropertyForm property={currentOf(properties, edited)} onSave={save} onClose={() => setEdited(undefined)} />
      )}
      {remove.dialog}
    </>
  );
}
