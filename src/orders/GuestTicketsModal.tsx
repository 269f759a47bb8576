import { useId, useState } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { apiClient } from "@/kernel/api/api-client";
import { fieldErrorsOf } from "@/kernel/api/failures";
import { Callout } from "@/kit/status/Callout";
import { FileUploader } from "@/kit/files/FileUploader";
import { FormControl } from "@/kit/form/FormControl";
import { FormDialog } from "@/kit/form/FormDialog";
import { Input } from "@/kit/inputs/Input";
import { LoadState } from "@/kit/status/LoadState";
import { Select } from "@/kit/select/Select";
import { useEventTicketsQuery, useInventoryMutation } from "@/tickets/inventory-queries";
import { guestProblems, readGuestList } from "./guest-tickets/guest-list";
import type { GuestRecipient } from "./guest-tickets/guest-recipients";

interface GuestTicketsModalProps {
  isModalOpen: boolean;
  closeModal: () => void;
  event: Event;
  enableCsvUpload?: boolean;
  onIssued?: (result: { count?: number }) => void;
}

export function GuestTicketsModal({
  isModalOpen,
  closeModal,
  event,
  enableCsvUpload,
  onIssued,
}: GuestTicketsModalProps) {
  const { t } = useTranslation("events");
  const id = useId();
  const tickets = useEventTicketsQuery(event.id);
  const [ticketTypeId, setTicketTypeId] = useState("");
  const [typed, setTyped] = useState({ firstName: "", lastName: "", email: "", quantity: "1" });
  const [list, setList] = useState<ReturnType<typeof readGuestList>>();
  const [wasTried, setWasTried] = useState(false);
  const issuing = useInventoryMutation(event.id, ["tickets"], async (recipients: GuestRecipient[]) => {
    const path = `events/${event.id}/guest-tickets`;
    return (await apiClient.post<{ data: { count?: number } }>(path, { ticketTypeId, recipients })).data.data;
  });

  const guest = { ...typed, email: typed.email.trim(), quantity: Number(typed.quantity) };
  const problems = guestProblems(guest);
  const listed = list?.badLines.length ? [] : list?.guests;
  const options = (tickets.data ?? []).map((type) => ({ value: type.id, label: type.displayName }));

  function submit() {
    setWasTried(true);
    if (!ticketTypeId || (listed ? !listed.length : Object.keys(problems).length)) return;
    issuing.mutate(listed ?? [guest], {
      onSuccess(result) {
        onIssued?.(result);
        closeModal();
      },
    });
  }

  const field = (name: keyof GuestRecipient, label: string, type = "text") => (
    <FormControl
      required
      label={t(`guestTickets.${label}`)}
      htmlFor={id + name}
      error={wasTried && problems[name] && t(problems[name])}
    >
      <Input
        id={id + name}
        type={type}
        value={typed[name]}
        onChange={({ target }) => setTyped({ ...typed, [name]: target.value })}
      />
    </FormControl>
  );

  return (
    <FormDialog
      isOpen={isModalOpen}
      onClose={closeModal}
      title={t("common:quickActions.modalTitleWithName", {
        title: t("common:quickActions.issueGuestTickets"),
        name: event.displayName,
      })}
      submitLabel={t("guestTickets.issueTickets")}
      isSubmitting={issuing.isPending}
      failure={Object.values(fieldErrorsOf(issuing.error) ?? {})[0]}
      onSubmit={submit}
    >
      <LoadState of={tickets} empty={<Callout>{t("guestTickets.noTicketTypes")}</Callout>}>
        {() => (
          <FormControl
            required
            label={t("guestTickets.fieldTicketType")}
            htmlFor={id}
            error={wasTried && !ticketTypeId && t("common:required")}
          >
            <Select
              id={id}
              options={options}
              value={options.find(({ value }) => value === ticketTypeId)}
              onChange={(option) => setTicketTypeId(option?.value ?? "")}
            />
          </FormControl>
        )}
      </LoadState>
      {list ? (
        <Callout
          role="alert"
          iconName={listed?.length ? "tick-circle" : "error-circle"}
          onDismiss={() => setList(undefined)}
          dismissLabel={t("common:removeFile")}
        >
          {listed?.length
            ? t("guestTickets.recipientsLoaded", { count: listed.length })
            : t(list.badLines.length ? "guestTickets.csvBadLines" : "guestTickets.csvEmpty", {
                lines: list.badLines.slice(0, 20).join(", "),
              })}
        </Callout>
      ) : (
        <>
          <div className="tw:grid tw:items-start tw:gap-4 tw:sm:grid-cols-2">
            {field("firstName", "fieldFirstName")}
            {field("lastName", "fieldLastName")}
            {field("email", "fieldEmail", "email")}
            {field("quantity", "fieldQuantity", "number")}
          </div>
          {enableCsvUpload && (
            <FileUploader
              filetype="archive"
              accept=".csv"
              label={t("guestTickets.addFromCsv")}
              subLabel={t("guestTickets.csvColumns")}
              onFileSelect={async (file) => setList(readGuestList(await file.text()))}
            />
          )}
        </>
      )}
    </FormDialog>
  );
}
