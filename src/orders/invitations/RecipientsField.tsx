/*
 * Edits the "recipients" value of the surrounding form as a table, with one dialog for adding or
 * changing a person and another for importing a file. The array lives in the form field; the local
 * state just says which dialog is open and for whom. Changes build a new array and pass it to
 * `set`. Above the table, the list is held against those already invited or scheduled, and those
 * found can be taken out in one go.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { RecipientImportDialog } from "@/kernel/imports/RecipientImportDialog";
import { Button } from "@/kit/actions/Button";
import { Field } from "@/kit/form/Field";
import { Icon } from "@/kit/icons/Icon";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { PersonCell } from "@/kit/table/PersonCell";
import { IssuedBefore } from "@/tickets/IssuedBefore";
import { allInvitationsQuery, scheduledInvitationsQuery, type InvitationRecipient } from "../invitation-service";
import { guestOf } from "../guest-tickets/guest-ticket-service";
import { RecipientFields } from "./invitation-fields";
import { invitationFile, invitedAmong, recipientsOf, withUsesCapped } from "./invitation-rules";

/**
 * Serves as the starting values of a new recipient and as the mark of one: `isNew` compares with
 * this very object. A copy made on opening the dialog would be taken for an existing row.
 */
const NEW_RECIPIENT: InvitationRecipient = { first_name: "", last_name: "", email: "", maxQuantity: 1, maxUses: 1 };

/** The list of those to invite, typed one by one or read from a file. */
export function RecipientsField({ eventId }: { eventId: string }) {
  const { t } = useTranslation("events");
  // Undefined keeps the dialog closed, `NEW_RECIPIENT` opens it for adding, and a row's object
  // opens it for editing that row.
  const [edited, setEdited] = useState<InvitationRecipient>();
  const [isImporting, setIsImporting] = useState(false);
  const isNew = edited === NEW_RECIPIENT;
  // Until the answer arrives, or if it fails without earlier data, this is an empty list, so
  // nobody is shown as invited before on its account. The field stays usable meanwhile.
  const invitations = useQuery(allInvitationsQuery(eventId)).data ?? [];
  // Scheduled invitations are grouped by sending, so `recipientsOf` turns them into people before
  // they join the invited ones.
  const scheduled = useQuery(scheduledInvitationsQuery(eventId)).data ?? [];

  // The table gets a search and pages above 10 recipients. Its row ids are positions in the array,
  // since two rows may carry the same email address.
  const columns: DataTableColumn<InvitationRecipient>[] = [
    {
      key: "email",
      title: t("invitation.name"),
      width: "minmax(200px, 2fr)",
      render: ({ first_name, last_name, email }) => (
        <PersonCell variant="condensed" name={`${first_name} ${last_name}`} email={email} />
      ),
    },
    { key: "maxQuantity", title: t("invitation.maxTickets"), align: "right" },
    { key: "maxUses", title: t("invitation.maxTransactions"), width: "150px", align: "right" },
  ];

  return (
    <Field<InvitationRecipient[]>
      name="recipients"
      label={t("invitation.recipients")}
      required={t("validation.importAtLeastOneRecipient")}
    >
      {({ value: recipients, set }) => (
        <div className="tw:flex tw:flex-col tw:gap-3">
          <IssuedBefore
            recipients={recipients}
            holderOf={guestOf}
            holders={invitedAmong([...invitations, ...recipientsOf(scheduled)])}
            onRemove={(again) => set(recipients.filter((each) => !again.includes(each)))}
          />
          {recipients.length ? (
            <DataTable
              aria-label={t("invitation.recipients")}
              columns={columns}
              data={recipients}
              getRowId={(_, index) => index}
              isSearchable={recipients.length > 10}
              isPaginationEnabled={recipients.length > 10}
              initialPageSize={10}
              mobileBreakpoint={560}
              rowMenu={(recipient) => [
                { label: t("invitation.edit"), onClick: () => setEdited(recipient) },
                {
                  label: t("common:remove"),
                  variant: "danger",
                  // Compares objects, not addresses: of two separate entries with the same email,
                  // the clicked one goes and the other stays.
                  onClick: () => set(recipients.filter((each) => each !== recipient)),
                },
              ]}
            />
          ) : (
            <p className="tw:rounded-card tw:border tw:border-dashed tw:border-line-field tw:p-4 tw:text-center tw:text-sm tw:text-ink-soft">
              <strong className="tw:block tw:font-medium tw:text-ink">{t("invitation.noRecipientsAdded")}</strong>
              {t("invitation.noRecipientsMessage")}
            </p>
          )}
          <div className="tw:flex tw:flex-wrap tw:gap-2">
            <Button variant="tertiary" startIcon={<Icon name="plus" />} onClick={() => setEdited(NEW_RECIPIENT)}>
              {t("invitation.addRecipient")}
            </Button>
            <Button variant="tertiary" startIcon={<Icon name="upload" />} onClick={() => setIsImporting(true)}>
              {t("invitation.uploadCsv")}
            </Button>
          </div>
          {edited && (
            <FormDialog
              title={isNew ? t("invitation.addRecipient") : t("invitation.editRecipient")}
              submitLabel={isNew ? t("invitation.add") : t("invitation.update")}
              draftName={false}
              initialValues={edited}
              onSubmit={(typed) => {
                // Applied before the row is stored, so the table shows the adjusted numbers.
                // Imported rows go straight to `set` without this step; `sendingOf` in the sending
                // form runs the same function over the whole list.
                const saved = withUsesCapped(typed);
                // A new recipient goes to the end, an edited one keeps its place. The edited row
                // is found by identity: with [a, b, c] and b edited, the result is [a, saved, c].
                // Rows must therefore not be cloned while the dialog is open, or none would match
                // and the edit would be lost.
                set(isNew ? [...recipients, saved] : recipients.map((each) => (each === edited ? saved : each)));
              }}
              onClose={() => setEdited(undefined)}
            >
              {({ values }) => <RecipientFields maxQuantity={values.maxQuantity} />}
            </FormDialog>
          )}
          {isImporting && (
            <RecipientImportDialog
              layout={invitationFile(t)}
              recipients={recipients}
              onImport={set}
              onClose={() => setIsImporting(false)}
            />
          )}
        </div>
      )}
    </Field>
  );
}
