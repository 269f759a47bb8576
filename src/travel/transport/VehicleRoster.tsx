/*
 * Lists the vehicles with their notes, and opens one form either in place of a row or below the
 * list for a new vehicle. What is open lives in `edited`: undefined for nothing, "new", or the id
 * of a vehicle. The form checks what was typed with `vehicleProblem`, turns it into values with
 * `readVehicle` and awaits `transport.saveVehicle` before it closes. Removing goes through
 * `transport.removeVehicle`, whose dialog is rendered among the children of the list.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { FieldRow } from "@/kit/form/Field";
import { NumberField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Form } from "@/kernel/form/Form";
import { TellUnsaved } from "@/kernel/form/TellUnsaved";
import { Callout } from "@/kit/status/Callout";
import type { Vehicle } from "./ground-day";
import { RosterList } from "./RosterList";
import type { GroundTransport } from "./useGroundTransport";
import { readVehicle, vehicleProblem, type VehicleTyped } from "./vehicle-form";

interface VehicleRosterProps {
  vehicles: Vehicle[];
  transport: GroundTransport;
  /** Told when one of the forms begins to hold something, and when it no longer does. */
  onUnsaved: (isUnsaved: boolean) => void;
}

/** The cars and buses, with their seats and their room for bags. */
export function VehicleRoster({ vehicles, transport, onUnsaved }: VehicleRosterProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "groundTransport.planner" });
  // Only one form is open at a time.
  const [edited, setEdited] = useState<string>();
  // Serves a finished save and a cancel alike. After a new vehicle it also brings the add button
  // back.
  const close = () => setEdited(undefined);

  // The words for an empty list are held back while the form for a new vehicle is open. In a row's
  // notes a luggage space of 0 is still told, since only null leaves it out.
  return (
    <RosterList
      title={t("vehicles")}
      rows={vehicles}
      empty={edited !== "new" && [t("noVehiclesTitle"), t("noVehiclesBody")]}
      nameOf={({ name }) => name}
      notesOf={({ seats, luggageSpace, plate }) => [
        t("seatCount", { count: seats }),
        luggageSpace !== null && t("bagSpace", { count: luggageSpace }),
        plate,
      ]}
      edited={edited}
      form={(vehicle) => (
        <VehicleForm vehicle={vehicle} onUnsaved={onUnsaved} onSave={transport.saveVehicle} onClose={close} />
      )}
      onEdit={({ id }) => setEdited(id)}
      onRemove={transport.removeVehicle.start}
    >
      {edited === "new" ? (
        <VehicleForm onUnsaved={onUnsaved} onSave={transport.saveVehicle} onClose={close} />
      ) : (
        <Button size="sm" variant="tertiary" fitContent onClick={() => setEdited("new")}>
          {t("addVehicle")}
        </Button>
      )}
      {transport.removeVehicle.dialog}
    </RosterList>
  );
}

interface VehicleFormProps {
  /** None for a new one. */
  vehicle?: Vehicle;
  /**
   * Awaited before the form closes, so a promise that rejects leaves the form open.
   */
  onSave: GroundTransport["saveVehicle"];
  onUnsaved: (isUnsaved: boolean) => void;
  onClose: () => void;
}

/**
 * Without a vehicle it starts with no name and four seats, and saves a new one. With a vehicle it
 * starts from that one's values and saves a change to it.
 */
function VehicleForm({ vehicle, onSave, onUnsaved, onClose }: VehicleFormProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "groundTransport.planner" });
  const { t: common } = useTranslation("eventManagement", { keyPrefix: "logistics" });
  // Turns true at the first submit and stays so. Until then an empty name isn't complained of;
  // from then on the callout follows the current values.
  const [wasTried, setTried] = useState(false);
  // The keys are what `vehicleProblem` can return, so a further problem there needs its words
  // here.
  const words = {
    name: t("vehicleNameRequired"),
    seats: common("errors.invalid_seats"),
    luggageSpace: common("errors.invalid_luggage_space"),
  };
  return (
    <Form<VehicleTyped>
      draftPlace={vehicle && `vehicle/${vehicle.id}`}
      initialValues={{
        name: vehicle?.name ?? "",
        seats: vehicle?.seats ?? 4,
        luggageSpace: vehicle?.luggageSpace ?? null,
        plate: vehicle?.plate ?? "",
        version: vehicle?.version,
      }}
      onSubmit={async (typed, { keepEditing }) => {
        setTried(true);
        // Nothing is sent while there is a problem. This check is also what lets `readVehicle`
        // assert that `seats` isn't null.
        if (vehicleProblem(typed)) return keepEditing();
        // The version comes from the form's values and not from the `vehicle` prop, which may be
        // newer if the list was read again while the form was open. For a new vehicle `row` is
        // undefined, and the version is never looked at.
        await onSave({ row: vehicle && { ...vehicle, version: typed.version! }, values: readVehicle(typed) });
        return onClose();
      }}
    >
      {({ values, isSubmitting }) => {
        // One problem is shown at a time, in the order in which they are checked: with an empty
        // name and 90 seats it is the name, and the seats come up once there is a name.
        const problem = wasTried && vehicleProblem(values);
        return (
          <div className="tw:flex tw:flex-col tw:gap-4">
            <TellUnsaved onUnsaved={onUnsaved} />
            <FieldRow>
              <TextField isFirst name="name" label={t("vehicleName")} placeholder={t("vehicleNamePlaceholder")} />
              <TextField name="plate" label={t("plate")} />
              <NumberField name="seats" label={t("seats")} unreadable={words.seats} />
              <NumberField name="luggageSpace" label={t("luggageSpace")} unreadable={words.luggageSpace} />
            </FieldRow>
            {problem && (
              <Callout iconName="warning" role="alert">
                {words[problem]}
              </Callout>
            )}
            <div className="tw:flex tw:gap-2">
              <Button type="submit" size="sm" isLoading={isSubmitting}>
                {vehicle ? common("save") : t("addVehicle")}
              </Button>
              <Button size="sm" variant="tertiary" onClick={onClose}>
                {common("cancel")}
              </Button>
            </div>
          </div>
        );
      }}
    </Form>
  );
}
