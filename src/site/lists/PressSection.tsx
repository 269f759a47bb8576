/*
 * Shows the event's press accreditations in the shared event list and adds one step of its own,
 * giving a badge number. That step stores the row's id, the id leads back to a record among the
 * collection's rows, and the dialog is mounted while such a record is found. Saving goes through
 * the same collection's form handler, so badge and record are written together.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { notifySuccess } from "@/kernel/store/notices";
import { useOpenRow } from "@/kernel/lists/useStaying";
import { TextField } from "@/kit/form/TextField";
import { useCollection } from "@/workspace/useCollection";
import { pressAccreditations, type PressAccreditation } from "../press-accreditations";
import { EventList } from "./EventList";

/** Who reports on the event, and may come in for it. */
export function PressSection() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "lists.press" });
  const { rows } = useCollection(pressAccreditations);
  // Holds the id and not the record, so the dialog works from what `rows` has now; undefined means
  // that no dialog is wanted.
  const [badgeFor, setBadgeFor] = useState<string>();
  const accreditation = useOpenRow(rows, badgeFor);
  return (
    <EventList
      list="press"
      notesOf={({ id, fullName }) => ({ subject: { type: "press_member", pressMemberId: id }, name: String(fullName) })}
      stepsOf={({ id }) => [{ label: t("issueBadge"), onClick: () => setBadgeFor(id) }]}
    >
      {accreditation && <IssueBadgeDialog of={accreditation} onClose={() => setBadgeFor(undefined)} />}
    </EventList>
  );
}

function IssueBadgeDialog({ of, onClose }: { of: PressAccreditation; onClose: () => void }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "lists.press" });
  const { t: listsT } = useTranslation("eventManagement", { keyPrefix: "lists" });
  const form = useCollection(pressAccreditations).formOf(of);
  return (
    <FormDialog
      size="sm"
      title={t("badgeTitle", { name: of.fullName })}
      submitLabel={t("issueBadge")}
      draftPlace={`press-badge/${of.id}`}
      {...form}
      onSubmit={async (values, submission) => {
        // Trimmed once for both uses: " P-77 " is saved and announced as "P-77", and a missing
        // value becomes an empty text.
        const badgeNumber = values.badgeNumber?.trim() ?? "";
        // Awaited before the notice, so a save that rejects doesn't announce a badge.
        await form.onSubmit({ ...values, badgeNumber }, submission);
        notifySuccess(t("badgeIssued", { number: badgeNumber }));
      }}
      onClose={onClose}
    >
      <TextField name="badgeNumber" label={listsT("fields.badgeNumber")} required={t("badgeMissing")} isFirst />
    </FormDialog>
  );
}
