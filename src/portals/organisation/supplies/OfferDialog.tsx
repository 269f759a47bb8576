/*
 * Renders a small form in which a supplier answers one supply line with another quantity, a price
 * or a note. The line gives the starting quantity and the texts above the fields, and submitting
 * hands the values to `ask` together with the line's id. Prices are kept in cents, and a price
 * that is never filled in goes as null, not as 0.
 */
import { useHireListsFormat } from "@/artists/useHireListsFormat";
import { FormDialog } from "@/kernel/form/FormDialog";
import { MoneyField } from "@/kernel/form/MoneyField";
import { NumberField, TextAreaField } from "@/kit/form/fields";
import { useEquipmentLabels } from "@/site/useEquipmentLabels";
import type { SupplyLine } from "./supplies";
import type { useSupplyActions } from "./useSupplyActions";

interface OfferDialogProps {
  isOpen: boolean;
  /**
   * Undefined while no line is chosen, and then nothing is rendered, whatever `isOpen` says.
   */
  line?: SupplyLine;
  currency: string;
  ask: ReturnType<typeof useSupplyActions>["ask"];
  onClose: () => void;
}

/** A supplier can't bring all that is asked for, or names its price. */
export function OfferDialog({ line, currency, ask, onClose }: OfferDialogProps) {
  const { t } = useEquipmentLabels();
  const { period } = useHireListsFormat();
  // Has to stay below the hooks, which must run on each render, with or without a line.
  if (!line) return null;
  return (
    <FormDialog
      size="sm"
      title={t("supplierPage.offerTitle")}
      submitLabel={t("supplierPage.send")}
      draftPlace={`offer/${line.id}`}
      initialValues={{ quantity: line.quantity as number | null, unitCents: null as number | null, note: "" }}
      onSubmit={({ quantity, unitCents, note }) =>
        ask({ lineId: line.id, quantity: quantity ?? 0, unitCents, note: note.trim() })
      }
      onClose={onClose}
    >
      <p>{t("supplierPage.asked", { count: line.quantity, item: line.name })}</p>
      {line.period && <p>{period(line.period)}</p>}
      <NumberField name="quantity" label={t("supplierPage.quantity")} required />
      <MoneyField
        name="unitCents"
        label={t(line.list === "hospitality" ? "supplierPage.price" : "supplierPage.hirePrice")}
        currency={currency}
      />
      <TextAreaField name="note" label={t("goods.note")} rows={2} maxLength={1000} />
    </FormDialog>
  );
}
