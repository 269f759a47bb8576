/*
 * Shows and edits the people who may act for a delegation. A saved person appears as a fixed row
 * with a button for the link, while a new one gets text fields, and the entry's id tells the two
 * apart. The dialog doesn't simply send what was typed: on saving it fetches the current list,
 * merges the user's edits into it and sends the result as the new list. This keeps people whom
 * somebody else added while the dialog was open.
 */
import { useTranslation } from "react-i18next";
import { queryClient } from "@/kernel/cache/query-client";
import { withEdits } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { notifyError } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { copyAndTell } from "@/kit/actions/copy-text";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Icon } from "@/kit/icons/Icon";
import { PersonCell } from "@/kit/table/PersonCell";
import { isValidEmail } from "@/kit/values/email-address";
import { sentences } from "@/kit/values/sentences";
import { delegationsPath, delegationsQuery, updateDelegationAccess } from "../delegation-service";
import type { AccessEntry, InventoryDelegation } from "../delegation-service";
import { validateAccess } from "./delegation-form";

/** A saved entry, with the button that copies its link. */
export function AccessPerson({ entry: { firstName, lastName, email, link } }: { entry: AccessEntry }) {
  const { t } = useTranslation("delegations", { keyPrefix: "access" });
  // An entry can come without a link. The user is then told so, and the clipboard keeps what it
  // had.
  async function copy() {
    if (!link) notifyError(t("errors.linkNotAvailable"));
    else await copyAndTell(link, t("success.linkCopied"), t("errors.copyFailed"));
  }
  return (
    <div className="tw:flex tw:min-w-0 tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
      <PersonCell variant="condensed" name={`${firstName} ${lastName}`.trim()} email={email} />
      <Button variant="tertiary" size="xs" startIcon={<Icon name="copy" />} onClick={copy}>
        {t("tooltips.copyLink")}
      </Button>
    </div>
  );
}

/**
 * The starting values of an added row. An entry without an id counts as not yet saved, which gives
 * it text fields and leaves it out of the known people on saving.
 */
const NEW_ENTRY: AccessEntry = { id: "", firstName: "", lastName: "", email: "", link: "" };

/**
 * Must be rendered inside a form whose values hold an access list, as it reads that list from the
 * form and not from props.
 */
export function AccessField({ hint }: { hint?: string | false }) {
  const { t } = useTranslation("delegations");
  const { access } = useForm<{ access: AccessEntry[] }>().values;
  // False when each entry has been saved. One new entry is enough for the note that new people get
  // no email and that their link can't be copied yet. A hint from the caller goes first.
  const onNewPeople =
    access.some(({ id }) => !id) && sentences(t("access.getNoEmail"), t("access.tooltips.copyLinkDisabled"));
  return (
    <RowsField
      name="access"
      label={t("access.title")}
      hint={hint || onNewPeople}
      newRow={NEW_ENTRY}
      addLabel={t("access.addUser")}
    >
      {(at, entry) =>
        entry.id ? (
          <AccessPerson entry={entry} />
        ) : (
          <>
            <TextField name={`${at}.firstName`} label={t("access.columns.firstName")} required />
            <TextField name={`${at}.lastName`} label={t("access.columns.lastName")} />
            <TextField
              name={`${at}.email`}
              type="email"
              label={t("access.columns.emailAddress")}
              required
              clean={(text) => text.trim()}
              check={(email) => !isValidEmail(email) && t("common:invalidEmail")}
            />
          </>
        )
      }
    </RowsField>
  );
}

/** The links are the server's: without them, a person who was added before a lost answer is known again. */
const peopleIn = (access: AccessEntry[]) => ({ people: access.map((entry) => ({ ...entry, link: "" })) });

interface ManageAccessDialogProps {
  eventId: string;
  delegation: InventoryDelegation;
  /** People who were typed, but couldn't be saved with the new delegation. */
  unsaved?: AccessEntry[];
  onClose: () => void;
}

export function ManageAccessDialog({ eventId, delegation, unsaved, onClose }: ManageAccessDialogProps) {
  const { t } = useTranslation("delegations");
  const save = useWrite({
    async write({ values, saved }: Record<"values" | "saved", AccessEntry[]>, attempt) {
      // A staleTime of 0 makes React Query fetch instead of answering from the cache, whose list
      // may lack a colleague's latest change.
      const delegations = await queryClient.fetchQuery({ ...delegationsQuery(eventId), staleTime: 0 });
      const now = delegations.find(({ id }) => id === delegation.id)?.access ?? [];
      // People left over from a failed creation are among the dialog's starting values but have no
      // id. Counted as known, they would look unedited and not as additions to the server's list.
      const known = saved.filter(({ id }) => id);
      // Merges three lists: what the server has now, what was saved when the dialog opened, and
      // what the form holds. If the dialog opened with A, the user added B and a colleague added
      // C, the result holds A, B and C. Sending the form's list alone would drop C.
      const { people } = withEdits(peopleIn(now), peopleIn(known), peopleIn(values));
      return updateDelegationAccess(delegation.id, people, attempt);
    },
    refreshes: { path: delegationsPath(eventId) },
    success: t("toast.accessSaved"),
  });
  return (
    <FormDialog
      title={t("formModal.manageAccessTitle", { delegationName: delegation.name })}
      size="lg"
      // The links let anybody in, so they stay out of the storage.
      draftName={false}
      initialValues={{ access: unsaved ?? delegation.access }}
      validate={({ access }) => ({ access: validateAccess(access, t) })}
      onSubmit={(values, { saved }) => save({ values: values.access, saved: saved.access })}
      onClose={onClose}
    >
      {({ values: { access } }) => <AccessField hint={!access.length && t("access.emptyState")} />}
    </FormDialog>
  );
}
