/*
 * Lists the vehicles a trader has booked and takes new bookings, each tied to a load-in time where
 * there are any. The page supplies the trader's chosen time, which the form suggests and against
 * which the booked vehicles are checked. Booking and cancelling go through the token's actions;
 * cancelling first asks in a dialog that the card draws at its end.
 */
import { Form, SubmitButton } from "@/kernel/form/Form";
import { Button } from "@/kit/actions/Button";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { FieldRow } from "@/kit/form/Field";
import { SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { comma } from "@/kit/values/sentences";
import { useTraderLabels } from "@/site/useTraderLabels";
import type { TraderCardProps, TraderVehicle } from "./trader-link";
import { useLoadInTimes } from "./useLoadInTimes";
import { useTraderPortalActions } from "./useTraderPortalActions";

/** What they drive onto the site, so that the gate expects it. */
export function TraderVehiclesCard({ token, page, vehicles }: TraderCardProps & { vehicles: TraderVehicle[] }) {
  const { t } = useTraderLabels();
  // The pending booking is compared by identity, so start must get the object from the list and
  // not a copy of it.
  const { bookVehicle, cancelVehicle } = useTraderPortalActions(token);
  // Without options the form shows no choice of time, and the booking carries the time it started
  // with.
  const { describe, options } = useLoadInTimes(page);
  // The list of times also serves the rows: a booking whose time isn't in it gets no note.
  const { readOnly, loadInSlots, loadInSlotId } = page;
  // True once the trader has chosen a time and some vehicle is booked for another one or for none.
  // With "3" chosen, a van at "1" keeps the card open so that the difference is noticed; with
  // nothing chosen there is nothing to differ from, and booked vehicles leave the card folded.
  const isAnotherTime = vehicles.some((vehicle) => loadInSlotId && vehicle.loadInSlotId !== loadInSlotId);
  return (
    <CollapsibleCard
      closed={vehicles.length > 0 && !isAnotherTime}
      title={t("portal.vehicles.title")}
      status={vehicles.length > 0 && vehicles.map(({ vehicle }) => vehicle).join(comma())}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
    >
      <RecordList>
        {vehicles.map((booking) => (
          <RecordRow
            key={booking.id}
            title={[booking.vehicle, booking.plate].filter(Boolean).join(" · ")}
            notes={loadInSlots.filter(({ id }) => id === booking.loadInSlotId).map(describe)}
          >
            {!readOnly && (
              <Button
                size="sm"
                variant="tertiary"
                isLoading={cancelVehicle.pendingInput === booking}
                onClick={() => cancelVehicle.start(booking)}
              >
                {t("portal.vehicles.cancel")}
              </Button>
            )}
          </RecordRow>
        ))}
      </RecordList>
      {!readOnly && (
        <Form
          draftName="vehicle"
          clearsOnSubmit
          initialValues={{ vehicle: "", plate: "", driverPhone: "", loadInSlotId: loadInSlotId ?? "" }}
          onSubmit={(wish) => bookVehicle(wish)}
        >
          <FieldRow>
            <TextField
              name="vehicle"
              label={t("portal.vehicles.vehicle")}
              placeholder={t("portal.vehicles.placeholder")}
              required
              maxLength={200}
            />
            <TextField name="plate" label={t("portal.vehicles.plate")} maxLength={20} />
          </FieldRow>
          <FieldRow>
            <TextField name="driverPhone" type="tel" label={t("portal.vehicles.driverPhone")} />
            {options.length > 0 && (
              <SelectField name="loadInSlotId" label={t("portal.vehicles.arrives")} options={options} required />
            )}
          </FieldRow>
          <SubmitButton variant="tertiary">{t("portal.vehicles.book")}</SubmitButton>
        </Form>
      )}
      {cancelVehicle.dialog}
    </CollapsibleCard>
  );
}
