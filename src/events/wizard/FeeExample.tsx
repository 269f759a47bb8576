/*
 * Shows a worked example of the booking fee taken from a real ticket type, or a note that it is
 * worked out on saving when no ticket type will serve.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { compareByStartDate } from "@/kernel/events/event-switcher";
import { useFormat } from "@/kernel/format/useFormat";
import { ticketTypesQuery } from "@/tickets/inventory-queries";
import { useEventList } from "../useEventList";
import { useWizardFields } from "./wizard-form";

/** What the booking fee comes to. Only saved tickets have one: this event's, or else those of the brand's last event. */
export function FeeExample() {
  const { t } = useTranslation("events");
  const format = useFormat();
  const { eventId, brandId } = useWizardFields().values;
  const ofBrand = useEventList().data?.filter(({ owner }) => owner.id === brandId);
  const { data: own } = useQuery(ticketTypesQuery(eventId));
  // The id is undefined until the list has loaded, or if the brand has no event in it.
  const { data: others } = useQuery(ticketTypesQuery(ofBrand?.toSorted(compareByStartDate).at(-1)?.id));
  // This event's tickets come first, so they win. A missing price or face value counts as 0 and is
  // passed over. A price of 11 with a face value of 10 gives a fee of 1.
  const type = [...(own ?? []), ...(others ?? [])].find(
    ({ price = 0, faceValue = 0 }) => faceValue && price > faceValue,
  );
  const money = (value: number) => format.money(value, type?.currency);
  return (
    <p className="tw:text-sm tw:text-ink-soft">
      {type
        ? t("wizard.essentials.feeExample", {
            price: money(type.faceValue ?? 0),
            fee: money((type.price ?? 0) - (type.faceValue ?? 0)),
          })
        : t("wizard.essentials.feeOnSaving")}
    </p>
  );
}
