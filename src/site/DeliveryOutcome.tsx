import { useForm } from "@/kit/form/useForm";
import { Callout } from "@/kit/status/Callout";
import { labelled } from "@/kit/values/labelled";
import { useDeliveryTimeLabels } from "./delivery-times";

/** Stands in a dialog for a delivery that has meanwhile come, gone or been cancelled. */
export function DeliveryOutcome({ status }: { status: string }) {
  const { t } = useDeliveryTimeLabels();
  // One's own cancellation comes back before the dialog closes.
  if (useForm().isSubmitting) return null;
  return (
    <output>
      <Callout iconName="warning">
        <p>{labelled(t("bookings.status"), t(`status.${status}`))}</p>
      </Callout>
    </output>
  );
}
