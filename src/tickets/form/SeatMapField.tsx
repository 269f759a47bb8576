/*
 * Offers the event's seat maps as an optional choice, stored in the form as seatMapId.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useEvent } from "@/kernel/events/event-query";
import { SelectField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import { sentences } from "@/kit/values/sentences";
import { seatMapsKey } from "../page/seat-maps/seat-maps-key";
import { fetchSeatMaps } from "../seating/seat-map-service";

/** Attaches one of the event's seat maps to the type; there is no field until the event has one. */
export function SeatMapField({ eventId, wasWithout }: { eventId: string; wasWithout: boolean }) {
  const { t } = useTranslation("events");
  const { data: event } = useEvent(eventId);
  // Without an event id no request is made, and the field stays away.
  const { data: maps } = useQuery({
    queryKey: seatMapsKey(eventId),
    queryFn: () => fetchSeatMaps(eventId),
    enabled: !!eventId,
  });
  const { values } = useForm<{ seatMapId: string }>();
  // Covers loading and failure too, as maps is undefined until a fetch succeeds.
  if (!maps?.length) return null;
  // Stays falsy until the event has loaded. The extra warning also needs a map to be chosen,
  // because the whole hint depends on seatMapId.
  const hasSoldWithout = wasWithout && event?.hasSales;
  return (
    <SelectField
      name="seatMapId"
      label={t("seatMap.attach")}
      hint={values.seatMapId && sentences(t("seatMap.attachHint"), hasSoldWithout && t("ticket.seatMap.soldBefore"))}
      placeholder={t("seatMap.notAttached")}
      isClearable
      options={maps.map(({ id, name }) => ({ value: String(id), label: name }))}
    />
  );
}
