/*
 * Shows the order form for the items on offer, starting from a blank order, and turns the form's
 * values into an order with kitOrderOf before passing them on. The order function's result goes
 * back to the form dialog.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { kitOrderOf, NEW_KIT_ORDER } from "@/site/kit-order";
import { KitOrderFields } from "@/site/KitOrderFields";
import { useEquipmentLabels } from "@/site/useEquipmentLabels";
import type { KitOrdersData } from "./kit-orders";
import type { useOrganisationKitOrderActions } from "./useOrganisationKitOrderActions";

interface KitOrderDialogProps extends Pick<KitOrdersData, "items"> {
  isOpen: boolean;
  /**
   * Typed from the hook, so a change to its order action shows up here as a type error.
   */
  order: ReturnType<typeof useOrganisationKitOrderActions>["order"];
  onClose: () => void;
}

export function KitOrderDialog({ items, order, onClose }: KitOrderDialogProps) {
  const { t } = useEquipmentLabels();
  return (
    <FormDialog
      title={t("page.order")}
      submitLabel={t("page.send")}
      initialValues={NEW_KIT_ORDER}
      onSubmit={(values) => order(kitOrderOf(values))}
      onClose={onClose}
    >
      <KitOrderFields items={items} />
    </FormDialog>
  );
}
