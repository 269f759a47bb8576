/*
 * Holds the dialogs that create or edit a pass type, issue passes to a list of recipients, and
 * edit a single pass. Each passes its form values to a `useWrite` action, which saves through
 * `saveTo` and names the path whose lists must be refreshed. Edits send only the changed fields
 * with the record's id, while new records send the form's values. Issuing first compares the
 * issued passes with their current state, so that a list is not knowingly issued twice.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { asListed } from "@/kernel/form/as-listed";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { FormDialog, type FormDialogProps } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { NumberField, SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Callout } from "@/kit/status/Callout";
import { FieldGroup } from "../../form/fields";
import { issuedBefore } from "../../issued-before";
import { PersonFields, RecipientFields } from "../../recipients/RecipientFields";
import { fullNameOf, holderOf, NO_RECIPIENTS, recipientsOf } from "../../recipients/recipients";
import { allPassesQuery, passesPath, passTypesPath, passTypesQuery, saveTo } from "./entry-passes";
import type { Pass, PassType } from "./entry-passes";

interface DialogProps {
  eventId: string;
  onClose: () => void;
}

/**
 * A new type starts as "member", so the required kind is already answered, and null leaves the
 * optional use limit unset.
 */
const NEW_TYPE: PassType = { id: "", name: "", description: "", type: "member", maxUsesPerEvent: null };

/**
 * Creates a pass type, or edits one if `passType` is given; that one prop also switches the title,
 * the button and the success text. On an edit, fields that were not touched are not sent back.
 */
export function PassTypeDialog({ eventId, passType, onClose }: DialogProps & { passType?: PassType }) {
  const { t } = useTranslation("events");
  const save = useWrite({
    write: (values: Partial<PassType>, attempt) => saveTo(passTypesPath(eventId), values, attempt),
    refreshes: { path: passTypesPath(eventId) },
    success: t(passType ? "multiEntryPasses.successEdited" : "multiEntryPasses.successCreated"),
  });
  return (
    <FormDialog
      title={t(passType ? "multiEntryPasses.editPassType" : "multiEntryPasses.createNewPassType")}
      submitLabel={passType ? undefined : t("multiEntryPasses.createPassType")}
      initialValues={passType ?? NEW_TYPE}
      now={asListed(passTypesQuery(eventId), passType, (saved) => saved)}
      onSubmit={(values, { changes }) => save(passType ? { ...changes, id: passType.id } : values)}
      onClose={onClose}
    >
      <TextField name="name" label={t("common:name")} required isFirst />
      <TextAreaField name="description" label={t("multiEntryPasses.descriptionLabel")} />
      <SelectField
        name="type"
        label={t("multiEntryPasses.type")}
        options={["member", "season"].map((value) => ({ value, label: t(`multiEntryPasses.kinds.${value}`) }))}
        required
      />
      <NumberField name="maxUsesPerEvent" label={t("editPass.maxUsesPerEvent")} min={1} />
    </FormDialog>
  );
}

/**
 * The form stores the type's id; the name is only what the user reads.
 */
function TypeField({ passTypes }: { passTypes: PassType[] }) {
  const { t } = useTranslation("events");
  const options = passTypes.map(({ id, name }) => ({ value: id, label: name }));
  return <SelectField name="entrypassTypeId" label={t("editPass.type")} options={options} required />;
}

/**
 * Shared by issuing and editing, so both offer the same terms. The use limit may stay empty, but a
 * number must be at least 1.
 */
function TermsFields() {
  const { t } = useTranslation("events", { keyPrefix: "editPass" });
  return (
    <>
      <NumberField name="maxUsesPerEvent" label={t("maxUsesPerEvent")} min={1} />
      <TextAreaField name="issuedByNotes" label={t("notes")} rows={2} />
    </>
  );
}

/**
 * Whether somebody already has a pass is judged within one type: a holder of type "1" does not
 * count when type "2" is being issued.
 */
const ofType = (passes: Pass[], typeId: string) => passes.filter(({ entrypassTypeId }) => entrypassTypeId === typeId);

export function IssuePassesDialog({ eventId, passTypes, onClose }: DialogProps & { passTypes: PassType[] }) {
  const { t } = useTranslation("events");
  // Empty until the passes have loaded. This list marks the existing holders in the form and is
  // also what the check before the write compares with.
  const issued = useQuery(allPassesQuery(eventId)).data ?? [];
  // A single pass type is chosen in advance; with several, the user has to pick one.
  const entrypassTypeId = passTypes.length === 1 ? passTypes[0]!.id : "";
  // The cast widens the type: without it `typeof blank` would allow only null as the limit, and a
  // typed number would not fit.
  const blank = { ...NO_RECIPIENTS, entrypassTypeId, issuedByNotes: "", maxUsesPerEvent: null as number | null };
  const issue = useWrite({
    async write(values: typeof blank, attempt) {
      // These names deliberately hide the outer `entrypassTypeId`, which is only the preset. With
      // several types, the check and the request need the one picked in the form.
      const { entrypassTypeId, issuedByNotes, maxUsesPerEvent } = values;
      // Worked out once for both the check and the request, so the people checked are the people
      // sent.
      const recipients = recipientsOf(values);
      // A colleague may have issued the same list since.
      await checkUnchanged(allPassesQuery(eventId), issued, (now) => [
        issuedBefore(recipients, holderOf, ofType(now, entrypassTypeId).map(holderOf)),
      ]);
      // Reached only after the check has resolved; if it rejects, nothing is posted. One request
      // carries all recipients.
      return saveTo(passesPath(eventId), { entrypassTypeId, issuedByNotes, maxUsesPerEvent, recipients }, attempt);
    },
    // The number of issued passes is part of this key, so the same form values give another key
    // once the list has grown, say from 3 to 5.
    once: (values) => [eventId, values, issued.length],
    refreshes: { path: passesPath(eventId) },
    success: t("multiEntryPasses.successCreated"),
  });
  return (
    <FormDialog
      title={t("multiEntryPasses.createNewPass")}
      submitLabel={t("passRender.createButton")}
      initialValues={blank}
      onSubmit={issue}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <RecipientFields
            emptyText={t("passRender.noRecipientsMessage")}
            holders={ofType(issued, values.entrypassTypeId)}
          />
          <FieldGroup title={t("passRender.cardTitle")}>
            <TypeField passTypes={passTypes} />
            <TermsFields />
          </FieldGroup>
        </>
      )}
    </FormDialog>
  );
}

/** A name or an address alone is put right. */
const isSomebodyElse = (one: Pass, other: Pass): boolean =>
  [fullNameOf, ({ email }: Pass) => email.trim()].every(
    (read) => read(one).toLowerCase() !== read(other).toLowerCase(),
  );

/**
 * Edits one pass and warns when a pass that was already sent seems to go to another person. The
 * typed values are compared with `pass` as it was opened, ignoring case. For a sent pass of Ann
 * Lee, typing "ANN LEE" or a new address alone shows nothing; a new name together with a new
 * address shows the warning, which quotes the old address.
 */
export function EditPassDialog({
  eventId,
  pass,
  passTypes,
  now,
  onClose,
}: DialogProps & { pass: Pass; passTypes: PassType[] } & Pick<FormDialogProps<Pass>, "now">) {
  const { t } = useTranslation("events", { keyPrefix: "multiEntryPasses" });
  const save = useWrite({
    // The id comes last so that nothing in `changes` can redirect the write to another record.
    write: (changes: Partial<Pass>, attempt) => saveTo(passesPath(eventId), { ...changes, id: pass.id }, attempt),
    refreshes: { path: passesPath(eventId) },
    success: t("successEdited"),
  });
  return (
    <FormDialog
      title={t("editPass")}
      initialValues={pass}
      now={now}
      onSubmit={(_, { changes }) => save({ ...changes, ...(changes.email && { email: changes.email.trim() }) })}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <TypeField passTypes={passTypes} />
          <PersonFields />
          {pass.sentAt && isSomebodyElse(values, pass) && (
            <Callout iconName="warning">{t("formerHolder", { email: pass.email })}</Callout>
          )}
          <TermsFields />
        </>
      )}
    </FormDialog>
  );
}
