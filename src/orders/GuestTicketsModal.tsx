import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { apiClient } from "@/kernel/api/api-client";
import { Callout } from "@/kit/status/Callout";
import { FileUploader } from "@/kit/files/FileUploader";
import { LoadState } from "@/kit/status/LoadState";
import { useEventTicketsQuery } from "@/tickets/inventory-queries";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { FieldRow } from "@/kit/form/Field";
import { NumberField, SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { guestProblems, readGuestList } from "./guest-tickets/guest-list";
import type { GuestRecipient } from "./guest-tickets/guest-recipients";

interface GuestTicketsModalProps {
  isModalOpen: boolean;
  closeModal: () => void;
  event: Event;
  enableCsvUpload?: boolean;
  onIssued?: (result: { count?: number }) => void;
}

interface Values extends GuestRecipient {
  ticketTypeId: string;
  /** A file's guests, which take the place of the typed one. */
  list: ReturnType<typeof readGuestList> | null;
}

const BLANK: Values = { ticketTypeId: "", firstName: "", lastName: "", email: "", quantity: 1, list: null };

export function GuestTicketsModal({
  isModalOpen,
  closeModal,
  event,
  enableCsvUpload,
  onIssued,
}: GuestTicketsModalProps) {
  const { t } = useTranslation("events");
  const tickets = useEventTicketsQuery(event.id);
  const issue = useWrite({
    write: ({ ticketTypeId, list, ...guest }: Values, attempt) => {
      const body = { ticketTypeId, recipients: list?.guests ?? [{ ...guest, email: guest.email.trim() }] };
      return apiClient.post<{ data: { count?: number } }>(`events/${event.id}/guest-tickets`, body, attempt);
    },
    refreshes: { eventId: event.id },
    onSuccess: ({ data }) => onIssued?.(data.data),
  });

  function listProblem({ guests, badLines }: NonNullable<Values["list"]>) {
    if (badLines.length) return t("guestTickets.csvBadLines", { lines: badLines.slice(0, 20).join(", ") });
    return guests.length ? undefined : t("guestTickets.csvEmpty");
  }

  const validate = (values: Values) => ({
    ticketTypeId: !values.ticketTypeId && t("common:required"),
    ...(values.list
      ? { list: listProblem(values.list) }
      : Object.fromEntries(Object.entries(guestProblems(values)).map(([name, key]) => [name, t(key)]))),
  });

  return (
    <FormDialog
      isOpen={isModalOpen}
      title={t("common:quickActions.modalTitleWithName", {
        title: t("common:quickActions.issueGuestTickets"),
        name: event.displayName,
      })}
      submitLabel={t("guestTickets.issueTickets")}
      initialValues={BLANK}
      validate={validate}
      onSubmit={issue}
      onClose={closeModal}
    >
      {({ values: { list }, patch }) => (
        <>
          <LoadState of={tickets} empty={<Callout>{t("guestTickets.noTicketTypes")}</Callout>}>
            {(types) => (
              <SelectField
                name="ticketTypeId"
                label={t("guestTickets.fieldTicketType")}
                required
                options={types.map((type) => ({ value: type.id, label: type.displayName }))}
              />
            )}
          </LoadState>
          {list ? (
            <div data-field-name="list">
              <Callout
                role="alert"
                iconName={listProblem(list) ? "error-circle" : "tick-circle"}
                onDismiss={() => patch({ list: null })}
                dismissLabel={t("common:removeFile")}
              >
                {listProblem(list) ?? t("guestTickets.recipientsLoaded", { count: list.guests.length })}
              </Callout>
            </div>
          ) : (
            <>
              <FieldRow>
                <TextField name="firstName" label={t("guestTickets.fieldFirstName")} required />
                <TextField name="lastName" label={t("guestTickets.fieldLastName")} required />
                <TextField name="email" type="email" label={t("guestTickets.fieldEmail")} required />
                <NumberField name="quantity" label={t("guestTickets.fieldQuantity")} required />
              </FieldRow>
              {enableCsvUpload && (
                <FileUploader
                  filetype="archive"
                  accept=".csv"
                  label={t("guestTickets.addFromCsv")}
                  subLabel={t("guestTickets.csvColumns")}
                  onFileSelect={async (file) => patch({ list: readGuestList(await file.text()) })}
                />
              )}
            </>
          )}
        </>
      )}
    </FormDialog>
  );
}
