/*
 * Asks who gets something, either one person typed in or a list read from a file. The switch sets
 * `recipients_mode` in the surrounding form, and that mode decides which fields show and which
 * people `IssuedBefore` compares with the present holders. The uploaded list is a form value too:
 * the import dialog fills it, and its rows can be removed from the table or from `IssuedBefore`.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import type { RecipientLayout } from "@/kernel/imports/recipient-file";
import { RecipientImportDialog } from "@/kernel/imports/RecipientImportDialog";
import { Button } from "@/kit/actions/Button";
import { Field, FieldRow } from "@/kit/form/Field";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { DataTable } from "@/kit/table/DataTable";
import { isValidEmail } from "@/kit/values/email-address";
import { IssuedBefore } from "../IssuedBefore";
import { fullNameOf, holderOf, type Recipient, type RecipientValues } from "./recipients";

/** A first name, a last name and an email address. `at` stands before their names in the form. */
export function PersonFields({ at = "" }: { at?: string }) {
  // With `at` as "recipient." the names become `recipient.firstName` and so on, which reach into
  // the nested `recipient` of `RecipientValues`. The prefix has to bring its own dot. The email is
  // checked in trimmed form, in step with `recipientsOf`, which trims the values it hands out.
  const { t } = useTranslation("events");
  const required = t("common:required");
  return (
    <>
      <FieldRow>
        <TextField name={`${at}firstName`} label={t("passRender.firstNameLabel")} required={required} />
        <TextField name={`${at}lastName`} label={t("passRender.lastNameLabel")} required={required} />
      </FieldRow>
      <TextField
        name={`${at}email`}
        label={t("passRender.emailLabel")}
        inputMode="email"
        required={required}
        check={(email) => !isValidEmail(email.trim()) && t("common:invalidEmail")}
      />
    </>
  );
}

interface RecipientFieldsProps {
  /**
   * Stands where the count would be while the uploaded list is empty; the typed form doesn't show
   * it.
   */
  emptyText: string;
  /** Who has the same already. */
  holders: readonly Recipient[];
}

/** The fields of `RecipientValues`. */
export function RecipientFields({ emptyText, holders }: RecipientFieldsProps) {
  const { t } = useTranslation("events", { keyPrefix: "passRender" });
  // Takes no values of its own, so this has to be rendered inside a form whose values include
  // those of `RecipientValues`.
  const { values, set } = useForm<RecipientValues>();
  const isFromFile = values.recipients_mode === "csv";
  const { recipients } = values;
  // Removes by reference, as `includes` compares objects by identity. `again` must therefore hold
  // the very objects from `recipients`; an equal copy would remove nothing. Two rows with the same
  // text are separate objects and can be removed one by one.
  const remove = (again: Recipient[]) =>
    set(
      "recipients",
      recipients.filter((each) => !again.includes(each)),
    );
  // A typed person is passed to `IssuedBefore` as a list of one and without `onRemove`, since
  // there is no row to take out. Recipients and holders both go through `holderOf`, so they are
  // compared in the same shape.
  return (
    <>
      <SegmentedSwitch
        ariaLabel={t("recipients")}
        className="tw:self-start"
        options={[
          { value: "form", label: t("tabEnterRecipient") },
          { value: "csv", label: t("tabUploadRecipients") },
        ]}
        value={values.recipients_mode}
        onChange={(mode) => set("recipients_mode", mode)}
      />
      {isFromFile ? <UploadedRecipients emptyText={emptyText} /> : <PersonFields at="recipient." />}
      <IssuedBefore
        recipients={isFromFile ? recipients : [values.recipient]}
        holderOf={holderOf}
        holders={holders.map(holderOf)}
        onRemove={isFromFile ? remove : undefined}
      />
    </>
  );
}

/**
 * Shows the form's `recipients` with the means to fill, thin out and empty the list. Changes go
 * through the field's `set`, so the list lives in the form and just the dialog's open state is
 * kept here.
 */
function UploadedRecipients({ emptyText }: { emptyText: string }) {
  const { t } = useTranslation("events");
  const [isImporting, setImporting] = useState(false);
  // In the order in which `read` takes the cells apart. A column moved here has to move there too,
  // or a last name could end up as the email.
  const columns = [
    { name: "firstName", label: t("passRender.colFirstName") },
    { name: "lastName", label: t("passRender.colLastName") },
    { name: "email", label: t("passRender.colEmail") },
  ];
  // `check` gives a message or false for each column. An empty email is reported as required, and
  // one with text that isn't an address as invalid.
  const layout: RecipientLayout<Recipient> = {
    columns,
    // The defaults cover short rows: ["Ann", "Lee"] is read with an empty email, which `check` can
    // then report, where undefined would not fit `Recipient`.
    read: ([firstName = "", lastName = "", email = ""]) => ({ firstName, lastName, email }),
    check: ({ firstName, lastName, email }) => ({
      firstName: !firstName && t("common:required"),
      lastName: !lastName && t("common:required"),
      email: !isValidEmail(email) && t(email ? "common:invalidEmail" : "common:required"),
    }),
    // The whole person is the key, so two people who share an email address but not a name stay
    // distinct.
    keyOf: ({ firstName, lastName, email }) => [firstName, lastName, email],
  };
  // Rows are identified by position because the same person may be listed twice. Paging sets in
  // above five rows: 5 fit on one page, 6 take two. What the dialog hands to `onImport` replaces
  // the whole value, so it is given the present list and has to return any rows that should stay.
  return (
    <Field<Recipient[]>
      name="recipients"
      label={t("passRender.csvHelperText")}
      required={t("validation.importAtLeastOneRecipient")}
    >
      {({ value: recipients, set }) => (
        <div className="tw:flex tw:flex-col tw:gap-3">
          <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-3">
            <Button variant="tertiary" fitContent onClick={() => setImporting(true)}>
              {t("passRender.addFromCsv")}
            </Button>
            <output className="tw:grow tw:text-ink-soft">
              {recipients.length ? t("passRender.loadedCount", { count: recipients.length }) : emptyText}
            </output>
            {recipients.length > 0 && (
              <Button variant="ghost" fitContent onClick={() => set([])}>
                {t("common:clear")}
              </Button>
            )}
          </div>
          {recipients.length > 0 && (
            <DataTable
              variant="embedded"
              aria-label={t("passRender.recipients")}
              data={recipients}
              getRowId={(_, index) => index}
              columns={[
                {
                  key: "firstName",
                  title: t("passRender.colFirstName"),
                  isMobileSummary: true,
                  renderMobile: fullNameOf,
                },
                { key: "lastName", title: t("passRender.colLastName"), isHiddenOnMobile: true },
                { key: "email", title: t("passRender.colEmail"), isMobileSummary: true },
              ]}
              isPaginationEnabled={recipients.length > 5}
              initialPageSize={5}
              pageSizeOptions={[5]}
              rowMenu={(row) => [
                { label: t("common:remove"), onClick: () => set(recipients.filter((each) => each !== row)) },
              ]}
            />
          )}
          {isImporting && (
            <RecipientImportDialog
              layout={layout}
              recipients={recipients}
              onImport={set}
              onClose={() => setImporting(false)}
            />
          )}
        </div>
      )}
    </Field>
  );
}
