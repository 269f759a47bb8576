/*
 * Lists an event's wristbands and badges and lets the user add, edit, switch on or off, and delete
 * them, or open what they give access to. The card keeps which credential is being edited or
 * opened, and a dialog is there as long as that is set. The writes refresh the event's
 * credentials, so the table shows changes without its rows being altered here.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { UploadField } from "@/kernel/form/upload-fields";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { MultiSelectField, SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { addOnOptionsOf } from "@/tickets/add-on";
import { addOnsQuery, ticketTypesQuery } from "@/tickets/inventory-queries";
import { ticketLabel } from "@/tickets/slot-groups";
import { useWorkspace } from "@/workspace/useWorkspace";
import { usePassesLabels } from "../usePassesLabels";
import { CredentialAccessDialog } from "./CredentialAccessDialog";
import { createCredential, CREDENTIAL_TYPES, credentialsQuery, deleteCredential } from "./credentials";
import { freshCredential, updateCredential, type Credential } from "./credentials";
import { SetupCard } from "./SetupCard";

/** The wristbands and badges of an event. */
export function CredentialsCard() {
  // Two sources of texts: this one has the credentials' own keys, while labels has those shared
  // with the rest of the passes area. A key looked up in the wrong one isn't found.
  const { t } = useTranslation("events", { keyPrefix: "credentials" });
  const labels = usePassesLabels();
  const { eventId } = useWorkspace();
  const list = useQuery(credentialsQuery(eventId));
  // Undefined means that no form is open, "new" an empty form, and a credential the form filled
  // with it.
  const [edited, setEdited] = useState<Credential | "new">();
  const [opened, setOpened] = useState<Credential>();
  const refreshes = { path: `event/${eventId}/credentials` };
  const toggle = useWrite({
    // Sends the whole credential with just active turned round, beside the record as it was saved.
    // One with active true goes out as false, its other values unchanged.
    write: (saved: Credential, attempt) =>
      updateCredential(eventId, { saved, values: { ...saved, active: !saved.active } }, attempt),
    refreshes,
    // Asks by the present state, so an active credential gets the question about deactivating. The
    // question shows through toggle.dialog, which has to stay rendered below.
    confirm: ({ active }) => ({ title: t(active ? "deactivateConfirm" : "activateConfirm") }),
  });
  // deleteCredential is handed over as it is, so it gets the credential given to start, followed
  // by the attempt. A change to its parameters has to keep that order.
  const remove = useWrite({
    write: deleteCredential,
    refreshes,
    confirm: { title: t("deleteConfirm"), confirmLabel: labels.t("actions.delete"), tone: "danger" },
  });
  return (
    <SetupCard
      title={t("title")}
      subtitle={labels.t("setup.credentialsHint")}
      list={list}
      none={t("emptyTitle")}
      add={t("createCredential")}
      onAdd={() => setEdited("new")}
      onEdit={setEdited}
      menuOf={(credential) => [
        { label: labels.t("actions.edit"), onClick: () => setEdited(credential) },
        { label: labels.t("setup.access"), onClick: () => setOpened(credential) },
        {
          label: labels.t(credential.active ? "setup.deactivate" : "setup.activate"),
          onClick: () => toggle.start(credential),
        },
        { label: labels.t("actions.delete"), variant: "danger", onClick: () => remove.start(credential) },
      ]}
      columns={[
        { key: "code", title: t("code"), sortable: true, isPrimaryTextColor: true },
        {
          key: "type",
          title: labels.t("setup.kind"),
          sortable: true,
          // The second argument is what i18next falls back on, so a type without a text of its own
          // shows as its raw value.
          value: ({ type }) => t(`types.${type}`, type),
        },
        {
          key: "active",
          title: labels.t("columns.status"),
          isMobileSummary: true,
          render: ({ active }) => (
            <StatusBadge
              status={active ? "active" : "inactive"}
              text={labels.t(active ? "setup.active" : "setup.inactive")}
            />
          ),
        },
      ]}
    >
      {toggle.dialog}
      {remove.dialog}
      {edited && (
        <CredentialForm credential={edited === "new" ? undefined : edited} onClose={() => setEdited(undefined)} />
      )}
      {opened && <CredentialAccessDialog credentialId={opened.id} onClose={() => setOpened(undefined)} />}
    </SetupCard>
  );
}

/**
 * Serves both adding and editing: without a credential it starts from the fresh defaults and takes
 * the texts for creating.
 */
function CredentialForm({ credential, onClose }: { credential: Credential | undefined; onClose: () => void }) {
  const { t } = useTranslation("events", { keyPrefix: "credentials" });
  const format = useFormat();
  const { eventId } = useWorkspace();
  // Falls back to an empty list, so the form opens at once and the ticket types join the options
  // when they arrive.
  const tickets = useQuery(ticketTypesQuery(eventId)).data ?? [];
  const addOns = useQuery(addOnsQuery(eventId));
  const save = useWrite({
    // Whether the values carry an id decides between updating and creating. An update also gets
    // the saved record beside the new values. The two answers are of no use here, hence the
    // unknown result.
    write: ({ values, saved }: Record<"values" | "saved", Credential>, attempt): Promise<unknown> => {
      // Takes the id out, because a credential that is yet to be created has none to send.
      const { id, ...draft } = values;
      return id ? updateCredential(eventId, { values, saved }, attempt) : createCredential(eventId, draft, attempt);
    },
    refreshes: { path: `event/${eventId}/credentials` },
  });
  // The options hold ids as values, and the label is made with the user's formats, so it can't be
  // prepared outside the component.
  const ticketOptions = tickets.map((type) => ({ value: type.id, label: ticketLabel(type, format) }));
  return (
    <FormDialog<Credential>
      title={t(credential ? "editCredential" : "createCredential")}
      submitLabel={t(credential ? "saveCredential" : "createCredential")}
      initialValues={credential ?? { id: "", ...freshCredential }}
      onSubmit={(values, { saved }) => save({ values, saved })}
      onClose={onClose}
    >
      <TextField name="code" label={t("code")} required isFirst />
      <SelectField
        name="type"
        label={t("selectType")}
        options={CREDENTIAL_TYPES.map((value) => ({ value, label: t(`types.${value}`) }))}
        required
      />
      <MultiSelectField name="ticketTypes" label={t("selectTicketTypes")} options={ticketOptions} />
      <MultiSelectField name="addons" label={t("selectAddons")} options={addOnOptionsOf(addOns.data)} />
      <UploadField name="imageURL" label={t("credentialImage")} filetype="image" />
    </FormDialog>
  );
}
