import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { SelectField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import { seatMapsKey } from "../page/seat-maps/seat-maps-key";
import { fetchSeatMaps } from "../seating/seat-map-service";

/** Attaches one of the event's seat maps to the type; there is no field until the event has one. */
export function SeatMapField({ eventId }: { eventId: string }) {
  const { t } = useTranslation("events", { keyPrefix: "seatMap" });
  const { data: maps } = useQuery({
    queryKey: seatMapsKey(eventId),
    queryFn: () => fetchSeatMaps(eventId),
    enabled: !!eventId,
  });
  const { values } = useForm<{ seatMapId: string }>();
  if (!maps?.length) return null;
  return (
    <SelectField
      name="seatMapId"
      label={t("attach")}
      hint={values.seatMapId && t("attachHint")}
      placeholder={t("notAttached")}
      isClearable
      options={maps.map(({ id, name }) => ({ value: String(id), label: name }))}
    />
  );
}
