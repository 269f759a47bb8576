import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { toAddOnEntries } from "./add-on";
import { useEventAddonsQuery, type EventId } from "./inventory-queries";

/** Names the add-ons that only holders of some types may buy, and everybody once those are deleted. */
export function useFreedAddOns(eventId: EventId) {
  const { t } = useTranslation("events", { keyPrefix: "eventTickets" });
  const format = useFormat();
  const addOns = useEventAddonsQuery(eventId).data ?? [];
  return (typeIds: readonly string[]): string | false => {
    const freed = toAddOnEntries(addOns).filter(
      ({ prerequisiteTicketTypeIds: needed }) => !!needed?.length && needed.every((id) => typeIds.includes(id)),
    );
    return freed.length > 0 && t("freesAddOns", { names: format.and(freed.map(({ name }) => name)) });
  };
}
