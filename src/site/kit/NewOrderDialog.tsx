/*
 * Shows a form for choosing an outside team and the kit it wants, and creates the order on submit.
 * The team's id is split off from the other values, which kitOrderOf turns into the order's own
 * fields before both go to create.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { SelectField } from "@/kit/form/fields";
import { useOutsideTeamOptions } from "@/people/useOutsideTeamOptions";
import type { PriceListItem } from "../equipment";
import { kitOrderOf, NEW_KIT_ORDER } from "../kit-order";
import { KitOrderFields } from "../KitOrderFields";
import { useEquipmentLabels } from "../useEquipmentLabels";
import { useEquipmentOrderActions } from "./useEquipmentOrderActions";

interface NewOrderDialogProps {
  eventId: string;
  priceList: PriceListItem[];
  onClose: () => void;
}

/** Enters an order that an outside team has placed by phone. */
export function NewOrderDialog({ eventId, priceList, onClose }: NewOrderDialogProps) {
  const { t } = useEquipmentLabels();
  const { create } = useEquipmentOrderActions(eventId);
  const teams = useOutsideTeamOptions();
  // A price of null keeps an item off the form. The test is for null alone, so an item priced at 0
  // is still offered, free of charge.
  const offered = priceList.filter(({ priceCents }) => priceCents !== null);
  return (
    <FormDialog
      title={t("newOrder.title")}
      submitLabel={t("newOrder.confirm")}
      initialValues={{ organisationId: "", ...NEW_KIT_ORDER }}
      onSubmit={({ organisationId, ...order }) => create({ organisationId, ...kitOrderOf(order) })}
      onClose={onClose}
    >
      <SelectField name="organisationId" label={t("newOrder.team")} required {...teams} />
      <KitOrderFields items={offered} />
    </FormDialog>
  );
}
