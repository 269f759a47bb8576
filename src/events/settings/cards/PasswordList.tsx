/*
 * Lists the event's passwords within the settings form, and adds, changes or deletes them. The
 * rows come from a query and not from the form's values; each write goes out on its own and then
 * refreshes that query. The form is involved in two ways only: it gets a check under the name
 * "passwords", and its sales end date is read for a note. `draft` drives the dialog: undefined is
 * closed, a draft with an `id` changes a password, one without creates it.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { hasPassed } from "@/kernel/events/event-time";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { DateField } from "@/kit/form/fields";
import { FormControl } from "@/kit/form/FormControl";
import { TextField } from "@/kit/form/TextField";
import { useField, useForm } from "@/kit/form/useForm";
import { LoadState } from "@/kit/status/LoadState";
import { labelled } from "@/kit/values/labelled";
import { clockTime, toFormClock } from "../../form/wall-clock";
import { deletePassword, passwordsQuery, savePassword, type AccessPassword, type PasswordDraft } from "../passwords";
import type { Settings } from "../settings-values";
import { AddButton } from "./AddButton";
import { Note } from "./Note";

/** The passwords that open the sale. They are saved at once; the form around them can't be saved without one. */
export function PasswordList() {
  const { t } = useTranslation("events");
  const format = useFormat();
  const event = useOpenEvent();
  const query = passwordsQuery(event.id);
  const passwords = useQuery(query);
  const [draft, setDraft] = useState<PasswordDraft>();
  // Gives the form an error, not a value. While the list is loading, `data` is undefined and there
  // is no error; only a loaded list of no rows has one. Expired rows count too, so they satisfy
  // this check.
  const { error } = useField(
    "passwords",
    () => passwords.data?.length === 0 && t("eventSettings.addAtLeastOnePassword"),
  );

  const works = ({ expiresAt }: AccessPassword) => !hasPassed(expiresAt, event.timezone);
  const { salesEndDate } = useForm<Settings>().values;
  // True when sales are still to end and each password expires before that. With expiries on 1 and
  // 5 June and sales ending on 10 June it is true; an expiry on 12 June makes it false. The length
  // is tested first because `every` is true of an empty list. The end date is the form's, so an
  // unsaved change counts.
  const isOutlasted =
    !!passwords.data?.length &&
    !hasPassed(salesEndDate, event.timezone) &&
    passwords.data.every(({ expiresAt }) => clockTime(expiresAt) < clockTime(salesEndDate));

  const refreshes = { queryKey: query.queryKey };
  const save = useWrite({
    write: (values: PasswordDraft, attempt) => savePassword(event.id, values, attempt),
    refreshes,
    success: t("passwords.saved"),
  });
  const remove = useWrite({
    write: (row: AccessPassword) => deletePassword(event.id, row),
    refreshes,
    // Other passwords count only if they still work: of two, where the other has expired, deleting
    // this one asks with the "last" message.
    confirm: ({ id }) => ({
      title: t("passwords.deleteTitle"),
      message: t(
        passwords.data?.some((other) => other.id !== id && works(other))
          ? "passwords.deleteMessage"
          : "passwords.deleteLastMessage",
      ),
      confirmLabel: t("passwords.delete"),
      tone: "danger",
    }),
  });

  return (
    <>
      <FormControl data-field-name="passwords" error={error} className="tw:gap-3">
        <LoadState of={passwords} empty={<Note>{t("passwords.noPasswords")}</Note>}>
          {(rows) => (
            <RecordList isFramed aria-label={t("passwords.existingPasswords")}>
              {rows.map((row) => (
                <RecordRow
                  key={row.id}
                  title={row.password}
                  notes={labelled(
                    t(works(row) ? "passwords.expires" : "passwords.expired"),
                    row.expiresAt ? format.venueTime(row.expiresAt) : t("passwords.never"),
                  )}
                  rowMenu={[
                    {
                      label: t("passwords.changeExpiry"),
                      // The stored expiry is turned into the form's clock format for the date
                      // field. The spread keeps the `id`, which locks the password's text in the
                      // dialog.
                      onClick: () => setDraft({ ...row, expiresAt: toFormClock(row.expiresAt) }),
                    },
                    { label: t("passwords.delete"), variant: "danger", onClick: () => remove.start(row) },
                  ]}
                />
              ))}
            </RecordList>
          )}
        </LoadState>
        {isOutlasted && <Note>{t("passwords.allExpire")}</Note>}
        <AddButton onClick={() => setDraft({ password: "", expiresAt: "" })}>{t("passwords.create")}</AddButton>
      </FormControl>
      {draft && (
        <FormDialog
          title={t(draft.id ? "passwords.changeExpiry" : "passwords.create")}
          size="sm"
          initialValues={draft}
          draftName={false}
          onSubmit={save}
          onClose={() => setDraft(undefined)}
        >
          <TextField name="password" label={t("passwords.password")} required isFirst disabled={!!draft.id} />
          <DateField name="expiresAt" label={t("passwords.expires")} hint={t("passwords.expiresHint")} withTime isEnd />
        </FormDialog>
      )}
      {remove.dialog}
    </>
  );
}
