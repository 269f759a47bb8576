/*
 * Shows who the hotel can contact about a booking and lets that person be edited in a dialog. The
 * hook's one result drives the whole card: its error picks between the access note and the load
 * state, its data fills both the rows and the form, and its `amend` takes the submitted values.
 * The form works with camelCase names, which are turned into snake_case just before they are sent.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { toSnakeCase } from "@/kernel/api/record";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { FieldRow } from "@/kit/form/Field";
import { PhoneField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { HotelHolder, isTravelAccessError } from "./travel-client";
import { parse } from "@/kernel/api/record";
import { labelled } from "@/kit/values/labelled";
import { useHotelHolder } from "./useTravelBooking";

interface HolderCardProps {
  eventId: string;
  reference: string;
  /**
   * Necessary but not sufficient for the edit button: the holder must also have loaded and the
   * last read must not have failed, so the dialog has values to start from.
   */
  mayChange: boolean;
}

/** The person whom the hotel asks about the booking. */
export function HolderCard({ eventId, reference, mayChange }: HolderCardProps) {
  const { t } = useTranslation("organisationTravel");
  const { t: common } = useTranslation();
  // The dialog is rendered inside the `LoadState` of this result, so it has a `person` for its
  // initial values. A kept draft passes through `parse(HotelHolder, …)` before it is used, and
  // `reference` in its place name keeps drafts of different bookings apart.
  const holder = useHotelHolder(eventId, reference);
  // Held out here because the button that opens the dialog sits in the card's header, outside the
  // loaded content.
  const [isOpen, setOpen] = useState(false);
  return (
    <Card
      title={t("holder")}
      rightAction={
        mayChange &&
        !holder.isError &&
        holder.data && (
          <Button
            size="sm"
            variant="tertiary"
            aria-label={labelled(common("edit"), t("holder"))}
            onClick={() => setOpen(true)}
          >
            {common("edit")}
          </Button>
        )
      }
    >
      {isTravelAccessError(holder.error) ? (
        <p className="tw:text-ink-soft">{t("bookerOnly")}</p>
      ) : (
        <LoadState of={holder}>
          {(person) => (
            <>
              <DefinitionList layout="rows">
                <DefinitionItem label={t("contact")}>{`${person.firstName} ${person.lastName}`}</DefinitionItem>
                <DefinitionItem label={t("email")}>{person.email || "—"}</DefinitionItem>
                <DefinitionItem label={t("phone")}>{person.phone || "—"}</DefinitionItem>
              </DefinitionList>
              <FormDialog
                isOpen={isOpen}
                title={t("holder")}
                draftPlace={`hotel-holder/${reference}`}
                initialValues={person}
                valuesOf={(copy) => parse(HotelHolder, copy)}
                onSubmit={(values) => holder.amend(toSnakeCase(values))}
                onClose={() => setOpen(false)}
              >
                <FieldRow>
                  <TextField name="firstName" label={t("first_name")} required />
                  <TextField name="lastName" label={t("last_name")} required />
                  <TextField name="email" type="email" label={t("email")} />
                  <PhoneField name="phone" label={t("phone")} />
                </FieldRow>
              </FormDialog>
            </>
          )}
        </LoadState>
      )}
    </Card>
  );
}
