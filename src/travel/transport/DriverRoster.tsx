/*
 * Shows the drivers of an event and the forms to add, change and remove them. `RosterList` draws
 * the rows and learns from `edited` which driver is being changed, while the form for a new driver
 * is its child. Both forms save through `transport.saveDriver`, the one with the `row` it changes
 * and the other with values alone. Name and phone are typed here only for hired drivers; crew and
 * volunteers are referred to by id. Each form reports through `onUnsaved` whether it holds
 * something.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Form } from "@/kernel/form/Form";
import { TellUnsaved } from "@/kernel/form/TellUnsaved";
import { toldApart } from "@/kernel/pickers/told-apart";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { FieldRow } from "@/kit/form/Field";
import { PhoneField, SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { crew as crewList } from "@/people/crew";
import { volunteers as volunteerList } from "@/people/volunteers";
import { useCollection } from "@/workspace/useCollection";
import type { Driver, Vehicle } from "./ground-day";
import { RosterList } from "./RosterList";
import type { GroundTransport } from "./useGroundTransport";

interface DriverRosterProps {
  drivers: Driver[];
  /**
   * Used to name a driver's usual vehicle in the list and to offer a choice of it in the edit
   * form.
   */
  vehicles: Vehicle[];
  transport: GroundTransport;
  /** Told when one of the forms begins to hold something, and when it no longer does. */
  onUnsaved: (isUnsaved: boolean) => void;
}

/** Who may drive at the event: people of the crew, volunteers, and hired drivers. */
export function DriverRoster({ drivers, vehicles, transport, onUnsaved }: DriverRosterProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "groundTransport.planner" });
  // Holds one id at most, so editing another driver takes the place of the form that was open.
  const [edited, setEdited] = useState<string>();

  // Somebody who has left the team is listed under a fixed text in place of their name. A kind
  // without a translation falls back to `other`. Whether there is a phone is asked of `hasPhone`
  // and not of `phone`, so a number that exists but isn't in the row isn't reported as missing.
  return (
    <RosterList
      title={t("drivers")}
      rows={drivers}
      empty={[t("noDriversTitle"), t("noDriversBody")]}
      nameOf={({ name, onTeam }) => (onTeam ? name : t("leftTheTeam"))}
      notesOf={({ personKind, vehicleId, phone, hasPhone }) => [
        t([`driverKinds.${personKind}`, "driverKinds.other"]),
        vehicles.find(({ id }) => id === vehicleId)?.name ?? null,
        hasPhone ? phone : t("noPhone"),
      ]}
      edited={edited}
      form={(driver) => (
        <DriverEditForm
          driver={driver}
          vehicles={vehicles}
          onUnsaved={onUnsaved}
          onSave={transport.saveDriver}
          onClose={() => setEdited(undefined)}
        />
      )}
      onEdit={({ id }) => setEdited(id)}
      onRemove={transport.removeDriver.start}
    >
      <AddDriverForm drivers={drivers} onUnsaved={onUnsaved} onSave={transport.saveDriver} />
      {transport.removeDriver.dialog}
    </RosterList>
  );
}

interface DriverEditFormProps {
  driver: Driver;
  vehicles: Vehicle[];
  onSave: GroundTransport["saveDriver"];
  onUnsaved: (isUnsaved: boolean) => void;
  onClose: () => void;
}

/**
 * Changes one driver, with a draft place of its own per driver id, so that what is typed for one
 * doesn't turn up with another.
 */
function DriverEditForm({ driver, vehicles, onSave, onUnsaved, onClose }: DriverEditFormProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "groundTransport" });
  const { t: common } = useTranslation("eventManagement", { keyPrefix: "logistics" });
  // Decides three things together: which fields are drawn, which values are saved, and whether an
  // empty name blocks the button.
  const isHired = driver.personKind === "external";
  return (
    <Form
      draftPlace={`driver/${driver.id}`}
      initialValues={{
        name: driver.name,
        phone: driver.phone ?? "",
        vehicleId: driver.vehicleId ?? "",
        notes: driver.notes ?? "",
        version: driver.version,
      }}
      onSubmit={async ({ name, phone, vehicleId, notes, version }) => {
        // For crew and volunteers these two are left out altogether, not sent as null, since their
        // details stand on their own record. A phone of blanks only is trimmed to nothing and
        // saved as null.
        const own = isHired ? { name: name.trim(), phone: phone.trim() || null } : {};
        // The version comes from the form's values and not from the `driver` prop, which may have
        // been refreshed since the form was filled. The empty choice of vehicle and empty notes
        // are saved as null.
        await onSave({
          row: { ...driver, version },
          values: { ...own, vehicleId: vehicleId || null, notes: notes.trim() || null },
        });
        // Reached only once the save has succeeded. After a failure the form stays open with what
        // was typed.
        onClose();
      }}
    >
      {({ values, isSubmitting }) => (
        <div className="tw:flex tw:flex-col tw:gap-4">
          <TellUnsaved onUnsaved={onUnsaved} />
          {isHired ? (
            <FieldRow>
              <TextField isFirst name="name" label={t("planner.driverName")} />
              <PhoneField name="phone" label={t("planner.driverPhone")} />
            </FieldRow>
          ) : (
            <p className="tw:text-ink-soft">{t("planner.detailsOnRecord", { name: driver.name })}</p>
          )}
          <FieldRow>
            <SelectField
              name="vehicleId"
              label={t("planner.usualVehicle")}
              options={[
                { value: "", label: t("planner.noUsualVehicle") },
                ...vehicles.map(({ id, name }) => ({ value: id, label: name })),
              ]}
            />
            <TextField name="notes" label={t("form.notes")} />
          </FieldRow>
          <div className="tw:flex tw:gap-2">
            <Button type="submit" size="sm" isLoading={isSubmitting} disabled={isHired && !values.name.trim()}>
              {common("save")}
            </Button>
            <Button size="sm" variant="tertiary" onClick={onClose}>
              {common("cancel")}
            </Button>
          </div>
        </div>
      )}
    </Form>
  );
}

/**
 * Holds the fields of every kind at once; on submit only those that belong to the chosen kind are
 * sent.
 */
const NEW_DRIVER = { kind: "crew", person: "", name: "", phone: "" };

/** Somebody of the crew or the volunteers by name, or a hired driver with their details. */
function AddDriverForm({
  drivers,
  onSave,
  onUnsaved,
}: Pick<DriverEditFormProps, "onSave" | "onUnsaved"> & { drivers: Driver[] }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "groundTransport.planner" });
  const crew = useCollection(crewList).rows;
  // Volunteers with any other status can't be chosen as drivers.
  const volunteers = useCollection(volunteerList).rows.filter(({ status }) => status === "confirmed");
  // Keyed by the values of the `kind` field. There is no entry for `external`, hence the fallback
  // to an empty list where the options are made. Volunteers have their `fullName` renamed, so that
  // both lists share one shape.
  const people: Record<string, { id: string; name: string; email: string | null; role: string | null }[]> = {
    crew,
    volunteer: volunteers.map(({ fullName, ...volunteer }) => ({ ...volunteer, name: fullName })),
  };
  // Compares whole names, not ids, so anybody whose name is already on the roster is left out of
  // the choice.
  const isKnown = (name: string) => drivers.some((driver) => driver.name === name);
  return (
    <Form
      clearsOnSubmit
      draftName={false}
      initialValues={NEW_DRIVER}
      onSubmit={async ({ kind, person, name, phone }) => {
        // Built anew for the chosen kind, so a name typed before switching to the crew isn't sent
        // along. Switching also empties `person`, as an id from the crew would mean nothing among
        // the volunteers.
        const values =
          kind === "external"
            ? { personKind: kind, name: name.trim(), phone: phone.trim() || null }
            : { personKind: kind, personId: person };
        // Without a `row` there is no driver to change, so these values stand for a new one.
        await onSave({ values });
      }}
    >
      {({ values, isSubmitting, set }) => (
        <div
          className={cn(
            "tw:grid tw:items-end tw:gap-3 tw:rounded-control tw:border tw:border-line tw:p-3",
            values.kind === "external" ? "tw:sm:grid-cols-2" : "tw:sm:grid-cols-[1fr_2fr_auto]",
          )}
        >
          <TellUnsaved onUnsaved={onUnsaved} />
          <SelectField
            name="kind"
            label={t("addFrom")}
            options={["crew", "volunteer", "external"].map((value) => ({ value, label: t(`driverKinds.${value}`) }))}
            onChange={() => set("person", "")}
          />
          {values.kind === "external" ? (
            <>
              <TextField name="name" label={t("driverName")} />
              <PhoneField name="phone" label={t("driverPhone")} />
            </>
          ) : (
            <SelectField
              isSearchable
              name="person"
              label={t("driverName")}
              options={toldApart(
                (people[values.kind] ?? [])
                  .filter(({ name }) => !isKnown(name))
                  .map(({ id, name, email, role }) => ({ value: id, label: name, email, role })),
              )}
            />
          )}
          <Button
            type="submit"
            variant="tertiary"
            isLoading={isSubmitting}
            disabled={values.kind === "external" ? !values.name.trim() : !values.person}
          >
            {t("addDriver")}
          </Button>
        </div>
      )}
    </Form>
  );
}
