import { whenWanted } from "@/kernel/when-wanted";
import { useOpened } from "@/kernel/lists/useOpened";

const CustomerDetailPanel = whenWanted(
  async () => (await import("./customers/CustomerDetailPanel")).CustomerDetailPanel,
  ["customers", "orders", "events"],
);

interface OverlayOptions {
  brandId: string;
  /** On an event's page, its `self.hasBrandCrmAccess`. When false, no customer opens. */
  hasBrandCrmAccess?: boolean;
  /** The currency that the figures open in, where the customer has paid in it. */
  currency?: string;
  /** The event of the page below; its orders also offer the ways to it. */
  primaryEventId?: string;
  /** The customers of the list below, for "previous" and "next". */
  customerIds?: readonly string[];
}

/** Shows a brand's customer over any page: `open({ id })`, with `overlay` placed in the page. */
export function useBrandCustomerOverlay({ hasBrandCrmAccess = true, customerIds = [], ...panel }: OverlayOptions) {
  const [opened, setOpened] = useOpened<{ brandId: string; id: string }>("customer");
  const { brandId } = panel;
  const id = opened?.brandId === brandId ? opened.id : undefined;
  const open = (customer: { id: string | number }): void =>
    setOpened(hasBrandCrmAccess ? { brandId, id: String(customer.id) } : undefined);
  const place = customerIds.indexOf(id ?? "");
  const stepTo = (next: string | undefined) => (place >= 0 && next ? () => open({ id: next }) : undefined);

  return {
    open,
    canOpen: hasBrandCrmAccess,
    isOpen: !!id,
    overlay: id && (
      <CustomerDetailPanel
        {...panel}
        customerId={id}
        onPrevious={stepTo(customerIds[place - 1])}
        onNext={stepTo(customerIds[place + 1])}
        onOpenBrandCustomer={(other) => open({ id: other })}
        onClose={() => setOpened(undefined)}
      />
    ),
  };
}
