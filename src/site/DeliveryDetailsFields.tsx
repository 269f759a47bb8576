/*
 * Lays out the inputs for a delivery's contents, vehicle, plate, carrier and driver's phone. It
 * keeps no values itself: the fields are tied by name to the form around them, so each name has to
 * match a key in that form's values. None of the fields is marked as required.
 */
import { FieldRow } from "@/kit/form/Field";
import { PhoneField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useDeliveryTimeLabels } from "./delivery-times";

/** What a delivery brings, in what vehicle, and who drives it. Its form starts with `draftOfDelivery`. */
export function DeliveryDetailsFields() {
  const { t } = useDeliveryTimeLabels();
  return (
    <>
      <TextField name="contents" label={t("bookings.contents")} maxLength={500} />
      <FieldRow>
        <TextField
          name="vehicle"
          label={t("bookings.vehicle")}
          placeholder={t("bookings.vehiclePlaceholder")}
          maxLength={100}
        />
        <TextField name="vehiclePlate" label={t("bookings.plate")} maxLength={20} />
      </FieldRow>
      <FieldRow>
        <TextField name="carrier" label={t("bookings.carrier")} maxLength={100} />
        <PhoneField name="driverPhone" label={t("bookings.phone")} />
      </FieldRow>
    </>
  );
}
