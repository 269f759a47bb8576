/*
 * Shows the form that creates a delegation for an event: its name, the ticket types with their
 * quantities, and the people who get access. Submitting takes up to two requests in a fixed order,
 * as the access call needs the id that creating returns. When only the second fails, the
 * delegation is still handed to the parent, together with the people who weren't saved. Input is
 * checked both by the single fields and by the validation of the whole form.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { notifyError } from "@/kernel/store/notices";
import { NumberField, SelectField } from "@/kit/form/fields";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { useEventEmailTemplatesQuery } from "@/messaging/email-template-service";
import { TicketField } from "@/tickets/TicketPicker";
import { createDelegation, updateDelegationAccess } from "../delegation-service";
import type { AccessEntry, InventoryDelegation } from "../delegation-service";
import { AccessField } from "./delegation-access";
import { attributesOf, GUEST_TICKET, INVITATION, NEW_ALLOCATION, validateDelegationForm } from "./delegation-form";
import type { DelegationValues } from "./delegation-form";

/**
 * Starts with one allocation row, because the form demands at least one.
 */
const BLANK: DelegationValues = { name: "", types: [NEW_ALLOCATION], access: [] };

/**
 * When unsaved is missing, all the access was saved or there was none to save.
 */
export interface Created {
  delegation: InventoryDelegation;
  /** The people whose access couldn't be saved. */
  unsaved?: AccessEntry[];
}

interface CreateDelegationDialogProps {
  eventId: string;
  onCreated: (created: Created) => void;
  onClose: () => void;
}

export function CreateDelegationDialog({ eventId, onCreated, onClose }: CreateDelegationDialogProps) {
  const { t } = useTranslation("delegations");
  const templates = useEventEmailTemplatesQuery(eventId);
  const required = t("common:required");

  const create = useWrite({
    async write(values: DelegationValues, attempt): Promise<Created> {
      // Stays outside the try: if creating fails there is nothing to hand on, so the error must
      // leave write and onCreated isn't called.
      const delegation = await createDelegation(eventId, attributesOf(values), attempt);
      try {
        // Without people there is no second request.
        if (values.access.length) await updateDelegationAccess(delegation.id, values.access, attempt);
        return { delegation };
      } catch {
        // The delegation exists by now. Letting the error out would make the whole submit look
        // failed, and sending the form again would create a second delegation. So the user is told
        // here and the result counts as created.
        notifyError(t("errors.accessSaveAfterCreateFailed"));
        return { delegation, unsaved: values.access };
      }
    },
    refreshes: { eventId },
    // No success text after a partial save, since the error notice has already been given.
    success: ({ unsaved }) => (unsaved ? undefined : t("toast.created")),
  });

  // While the templates load, or if that fails, the list has just the entry for a new one. That
  // entry's value is no template id; pressing it opens the template editor in a new tab, so the
  // half-filled form stays as it is.
  const templateOptions = [
    ...(templates.data ?? []).map(({ id, name }) => ({ value: id, label: name })),
    {
      value: "new-template",
      label: t("ticketTypes.createNewTemplate"),
      onPress: () => void open(`/event/${eventId}/email-templates/classic`, "_blank", "noopener,noreferrer"),
    },
  ];

  // In each row, at is the path that the field names are built on. An invitation needs an email
  // template; for a guest ticket that field is disabled, optional and without options. Opening the
  // template list reads the templates again, so one just made in the other tab can be chosen. A
  // quantity below 1 is refused. onCreated waits for both requests and is skipped when create
  // throws.
  return (
    <FormDialog
      title={t("formModal.createTitle")}
      size="xl"
      initialValues={BLANK}
      validate={(values) => validateDelegationForm(values, t)}
      onSubmit={async (values) => onCreated(await create(values))}
      onClose={onClose}
    >
      <TextField
        name="name"
        label={t("formModal.delegationName")}
        placeholder={t("formModal.delegationNamePlaceholder")}
        required={required}
        isFirst
      />
      <RowsField
        name="types"
        label={t("ticketTypes.sectionTitle")}
        required={t("validation.atLeastOneTicketTypeRequired")}
        newRow={NEW_ALLOCATION}
        addLabel={t("ticketTypes.addTicket")}
      >
        {(at, { isGuestTicket }) => (
          <>
            <TicketField
              name={`${at}.ticketTypeId`}
              label={t("ticketTypes.columns.ticketType")}
              placeholder={t("ticketTypes.selectTicket")}
              required={required}
              eventId={eventId}
              withTables
            />
            <SelectField
              name={`${at}.isGuestTicket`}
              label={t("ticketTypes.columns.type")}
              options={[
                { value: GUEST_TICKET, label: t("ticketTypes.guestTicket") },
                { value: INVITATION, label: t("ticketTypes.invitation") },
              ]}
            />
            <NumberField
              name={`${at}.maxQuantity`}
              label={t("ticketTypes.columns.quantity")}
              required={required}
              check={(quantity) => quantity < 1 && t("errors.validQuantity")}
            />
            <SelectField
              name={`${at}.invitationTemplateId`}
              label={t("ticketTypes.columns.emailTemplate")}
              required={!isGuestTicket && required}
              disabled={!!isGuestTicket}
              options={isGuestTicket ? [] : templateOptions}
              onOpenChange={(isOpen) => isOpen && void templates.refetch()}
            />
          </>
        )}
      </RowsField>
      <AccessField />
    </FormDialog>
  );
}
