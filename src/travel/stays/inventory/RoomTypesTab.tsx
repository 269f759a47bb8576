/*
 * Lists the room types of one chosen property with their prices, and holds the form that adds or
 * edits them. PropertyChoice supplies the property and the select for the toolbar, and the rows
 * are then queried for that property. Prices arrive as decimal texts, are handled in minor units
 * by the table and the form, and leave as decimals again. That makes the event's currency code
 * part of each step, so the list passes the one it uses on to the form.
 */
import { useQuery } from "@tanstack/react-query";
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { MoneyField } from "@/kernel/form/MoneyField";
import { decimalToMinor, minorToDecimal } from "@/kernel/format/minor-units";
import { useColumn } from "@/kernel/lists/columns";
import { currentOf } from "@/kernel/lists/current-of";
import { Button } from "@/kit/actions/Button";
import { FieldRow } from "@/kit/form/Field";
import { NumberField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Icon } from "@/kit/icons/Icon";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { roomTypesQuery, type Property, type RoomType } from "./accommodation";
import { PropertyChoice } from "./PropertyChoice";
import { TabToolbar } from "./TabToolbar";
import { useInventoryActions } from "./useInventoryActions";

/** What buyers book: the rooms of one property, with their price. */
export const RoomTypesTab = ({ properties }: { properties: Property[] }) => (
  <PropertyChoice properties={properties} texts="roomTypes">
    {({ id }, choice) => <RoomTypes key={id} propertyId={id} choice={choice} />}
  </PropertyChoice>
);

/**
 * Keyed by the property's id where it is mounted, so its editing state starts afresh when another
 * property is chosen.
 */
function RoomTypes({ propertyId, choice }: { propertyId: string; choice: ReactNode }) {
  const { t } = useTranslation("accommodation");
  const { id: eventId, currency } = useOpenEvent();
  // Conversion, the money column and the form share this one code; mixing two would shift the
  // decimal point between currencies with different minor units.
  const code = currency?.currency ?? "GBP";
  const roomTypes = useQuery(roomTypesQuery(eventId, propertyId));
  const { save, remove } = useInventoryActions("roomTypes");
  // Undefined for a closed form, "new" for an addition, otherwise the row that was clicked.
  const [edited, setEdited] = useState<RoomType | "new">();
  // Given the currency so that its money column can format the minor units it is handed.
  const column = useColumn<RoomType>(code);
  return (
    <>
      <TabToolbar
        action={
          <Button startIcon={<Icon name="plus" />} onClick={() => setEdited("new")}>
            {t("roomTypes.addRoomType")}
          </Button>
        }
      >
        {choice}
      </TabToolbar>
      <LoadState
        of={roomTypes}
        failedTitle={t("errors.loadTitle")}
        empty={
          <EmptyState iconName="home" title={t("roomTypes.emptyTitle")} description={t("roomTypes.emptyDescription")} />
        }
      >
        {(rows) => (
          <DataTable
            aria-label={t("tabs.roomTypes")}
            data={rows}
            getRowId={({ id }) => id}
            onRowClick={setEdited}
            rowMenu={(row) => [
              { label: t("common:edit"), onClick: () => setEdited(row) },
              { label: t("roomTypes.deleteConfirmAction"), variant: "danger", onClick: () => remove.start(row) },
            ]}
            columns={[
              { key: "name", title: t("roomTypes.columns.name"), sortable: true, width: "minmax(180px, 2fr)" },
              {
                key: "bedType",
                title: t("roomTypes.columns.bedType"),
                width: "minmax(140px, 1.5fr)",
                // The form stores an empty bed type as null, which shows as a dash here.
                render: ({ bedType }) => bedType ?? "—",
              },
              column.count("maxOccupancy", t("roomTypes.columns.sleeps")),
              column.count("totalUnits", t("roomTypes.columns.units")),
              column.money("price", t("roomTypes.columns.pricePerNight"), {
                // The column is called "price" while the row has basePrice, so the value has to be
                // worked out here. In pounds, "120.50" becomes 12050.
                value: ({ basePrice }) => decimalToMinor(basePrice, code),
                isMobileSummary: true,
              }),
            ]}
          />
        )}
      </LoadState>
      {edited && (
        <RoomTypeForm
          propertyId={propertyId}
          currency={code}
          roomType={currentOf(roomTypes.data, edited)}
          onSave={save}
          onClose={() => setEdited(undefined)}
        />
      )}
      {remove.dialog}
    </>
  );
}

interface RoomTypeFormProps {
  /**
   * A text here, as ids are in this program, but sent as a number: "12" goes into the body as 12.
   */
  propertyId: string;
  /**
   * Must be the code that the prices are stored in, as it is used both to read the price into the
   * form and to write it back.
   */
  currency: string;
  /** None for a new one. */
  roomType?: RoomType;
  /**
   * Gets the row to change together with its version, or no row at all, which stands for a new
   * room type.
   */
  onSave: ReturnType<typeof useInventoryActions>["save"];
  onClose: () => void;
}

/**
 * Fills in a room type, or the defaults for a new one: two guests, and no number of units, so that
 * one has to be entered. The property is fixed by the list behind the dialog and is not a field.
 * The version travels with the form's values and is split off on submit, to go beside the id and
 * not into the body.
 */
function RoomTypeForm({ propertyId, currency, roomType, onSave, onClose }: RoomTypeFormProps) {
  const { t } = useTranslation("accommodation", { keyPrefix: "roomTypeForm" });
  // The non-null mark on the price leans on the field being required: should that be dropped, an
  // empty price would reach the conversion to a decimal. Occupancy has a lower limit, so 0 is
  // refused and 1 passes. Name, bed type and description are trimmed, and the latter two are sent
  // as null when nothing remains.
  return (
    <FormDialog
      title={t(roomType ? "editTitle" : "createTitle")}
      draftPlace={roomType && `room-type/${roomType.id}`}
      initialValues={{
        name: roomType?.name ?? "",
        maxOccupancy: roomType?.maxOccupancy ?? 2,
        bedType: roomType?.bedType ?? "",
        totalUnits: roomType?.totalUnits ?? null,
        price: decimalToMinor(roomType?.basePrice, currency),
        description: roomType?.description ?? "",
        version: roomType?.version ?? 0,
      }}
      onSubmit={({ version, ...values }) =>
        onSave({
          row: roomType && { id: roomType.id, version },
          body: {
            property_id: Number(propertyId),
            name: values.name.trim(),
            max_occupancy: values.maxOccupancy,
            bed_type: values.bedType.trim() || null,
            total_units: values.totalUnits,
            base_price: minorToDecimal(values.price!, currency),
            description: values.description.trim() || null,
          },
        })
      }
      onClose={onClose}
    >
      <TextField
        name="name"
        label={t("name")}
        placeholder={t("namePlaceholder")}
        required={t("nameRequired")}
        isFirst
      />
      <FieldRow>
        <NumberField
          name="maxOccupancy"
          label={t("maxOccupancy")}
          unreadable={t("occupancyMin")}
          required={t("occupancyMin")}
          check={(guests) => guests < 1 && t("occupancyMin")}
        />
        <TextField name="bedType" label={t("bedType")} placeholder={t("bedTypePlaceholder")} />
        <NumberField
          name="totalUnits"
          label={t("totalUnits")}
          placeholder={t("totalUnitsPlaceholder")}
          unreadable={t("unitsRequired")}
          required={t("unitsRequired")}
        />
        <MoneyField
          name="price"
          label={t("basePriceWithCurrency", { currency })}
          placeholder={t("basePricePlaceholder")}
          currency={currency}
          unreadable={t("priceRequired")}
          required={t("priceRequired")}
        />
      </FieldRow>
      <TextAreaField name="description" label={t("description")} placeholder={t("descriptionPlaceholder")} />
    </FormDialog>
  );
}
