/*
 * Lists the equipment of an event with its price, limit and availability, and lets those who may
 * edit change an offer. A click on a row or its menu stores the row's id, which opens
 * `OfferDialog` for that item. The price carries two facts: null means the item isn't offered,
 * while zero means it is offered for free. The list and the dialog both keep to that reading.
 */
import { useState } from "react";
import { FormDialog } from "@/kernel/form/FormDialog";
import { MoneyField } from "@/kernel/form/MoneyField";
import { parse } from "@/kernel/api/record";
import { useColumn } from "@/kernel/lists/columns";
import { useOpenRow } from "@/kernel/lists/useStaying";
import { ToggleField, NumberField } from "@/kit/form/fields";
import { DataTable } from "@/kit/table/DataTable";
import { labelled } from "@/kit/values/labelled";
import { PriceListItem } from "../equipment";
import { useEquipmentLabels } from "../useEquipmentLabels";
import { useEquipmentOrderActions } from "./useEquipmentOrderActions";

interface PriceListProps {
  eventId: string;
  items: PriceListItem[];
  mayEdit: boolean;
}

/** What outside teams may order, and what it costs them. */
export function PriceList({ eventId, items, mayEdit }: PriceListProps) {
  const { t, format } = useEquipmentLabels();
  const column = useColumn<PriceListItem>();
  const [editedId, setEditedId] = useState<string>();
  // State holds just the id, and the row is looked up among the current `items`, so the dialog
  // isn't tied to the copy that was clicked.
  const edited = useOpenRow(items, editedId);
  const priceOf = ({ priceCents, currency }: PriceListItem) => {
    // Null has to be told apart before the truthiness test below, as zero is falsy too: null reads
    // as not offered, 0 as free, and 800 is formatted as money in the item's currency.
    if (priceCents === null) return t("offer.none");
    return priceCents ? format.money(priceCents, currency) : t("offer.free");
  };
  return (
    <>
      <DataTable
        aria-label={t("priceList.title")}
        data={items}
        getRowId={({ id }) => id}
        initialSort={{ key: "name", direction: "asc" }}
        onRowClick={mayEdit ? ({ id }) => setEditedId(id) : undefined}
        rowMenu={mayEdit ? ({ id }) => [{ label: t("offer.title"), onClick: () => setEditedId(id) }] : undefined}
        columns={[
          {
            key: "name",
            title: t("pickList.item"),
            sortable: true,
            width: "minmax(200px, 3fr)",
            isPrimaryTextColor: true,
          },
          {
            key: "priceCents",
            title: t("offer.price"),
            sortable: true,
            isMobileSummary: true,
            align: "right",
            render: priceOf,
          },
          column.count("limit", t("offer.limit"), { width: "minmax(140px, 1fr)" }),
          column.count("available", t("offer.available")),
        ]}
      />
      {edited && <OfferDialog eventId={eventId} item={edited} onClose={() => setEditedId(undefined)} />}
    </>
  );
}

function OfferDialog({ eventId, item, onClose }: { eventId: string; item: PriceListItem; onClose: () => void }) {
  const { t } = useEquipmentLabels();
  const { updateOffer } = useEquipmentOrderActions(eventId);
  // `isOffered` exists only in the form and is derived from the price: null gives false, 0 gives
  // true. A newer copy of the item goes through the same function, so the switch can't disagree
  // with its price.
  const valuesOf = (offer: PriceListItem) => ({ ...offer, isOffered: offer.priceCents !== null });
  // On saving, the switch wins over the amount: switched off it sends null, even if a price was
  // typed before, and switched on with an empty price it sends 0, which is free. The version sent
  // is the form's own, because `item` may have been refreshed since the form took its values.
  return (
    <FormDialog
      size="sm"
      title={labelled(t("offer.title"), item.name)}
      submitLabel={t("offer.save")}
      initialValues={valuesOf(item)}
      valuesOf={(copy) => valuesOf(parse(PriceListItem, copy))}
      onSubmit={({ isOffered, priceCents, limit, version }) =>
        updateOffer({ item: { ...item, version }, input: { priceCents: isOffered ? (priceCents ?? 0) : null, limit } })
      }
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <ToggleField name="isOffered" label={t("offer.isOffered")} />
          {values.isOffered && (
            <>
              <MoneyField
                name="priceCents"
                label={t("offer.eventPrice")}
                hint={t("offer.priceHint")}
                currency={item.currency}
              />
              <NumberField name="limit" label={t("offer.limit")} min={1} />
            </>
          )}
        </>
      )}
    </FormDialog>
  );
}
