/*
 * Edits one sponsor, or adds a new one, in a form dialog. The sponsor is turned into a draft of
 * form values, and on submit the draft goes through the sponsor writes, which create or update
 * depending on the id. The event's showcase query is named as what the write refreshes.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { UploadField } from "@/kernel/form/upload-fields";
import { useWrite } from "@/kernel/form/useWrite";
import { FieldRow } from "@/kit/form/Field";
import { SelectField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { readWebAddress } from "@/kit/values/web-address";
import type { EventSponsor } from "../event-sponsors";
import { draftOf, SPONSOR_TIERS, sponsorWrites, type SponsorDraft } from "./sponsor-writes";

interface Props {
  eventId: string;
  /**
   * Decides between adding and editing, in the title as well as in the write. The sponsor itself
   * can't decide it, because it may be missing during an edit.
   */
  sponsorId?: string;
  /** Missing for a new one, and once a colleague has removed it. */
  sponsor?: EventSponsor;
  onClose: () => void;
}

export function SponsorDialog({ eventId, sponsorId, sponsor, onClose }: Props) {
  const { t } = useTranslation("eventSponsors");
  const writes = sponsorWrites(eventId);
  const save = useWrite({
    write: (draft: SponsorDraft, attempt) => writes.save(draft, sponsorId, attempt),
    refreshes: writes.refreshes,
    success: t("saved"),
  });
  // A missing sponsor yields the defaults of a new one: empty texts, the "partner" tier, shown on
  // the event page but not on tickets.
  const initialValues = draftOf(sponsor);
  // Keeps a stored tier that isn't one of the standard ones selectable. A tier of "gold" leaves
  // the six options as they are, because the Set drops the duplicate; an unlisted one becomes a
  // seventh, labelled with its raw value if it has no translation.
  const tiers = [...new Set([...SPONSOR_TIERS, initialValues.tier])];

  return (
    <FormDialog
      title={t(sponsorId ? "edit" : "add")}
      draftPlace={sponsorId && `sponsor/${sponsorId}`}
      initialValues={initialValues}
      onSubmit={save}
      onClose={onClose}
    >
      <FieldRow>
        <TextField name="sponsorName" label={t("form.name")} maxLength={120} required isFirst />
        <SelectField
          name="tier"
          label={t("form.tier")}
          options={tiers.map((value) => ({ value, label: t(`tiers.${value}`, { defaultValue: value }) }))}
        />
      </FieldRow>
      <TextField
        name="websiteUrl"
        label={t("form.website")}
        placeholder="https://"
        inputMode="url"
        check={(typed) => !!typed.trim() && !readWebAddress(typed) && t("form.websiteInvalid")}
      />
      <UploadField
        name="logoUrl"
        label={t("form.logo")}
        hint={t("form.logoHint")}
        filetype="image"
        accept="image/png,image/jpeg"
      />
      <ToggleField name="showOnEventPage" label={t("form.showOnEventPage")} />
      <ToggleField name="showOnTickets" label={t("form.showOnTickets")} hint={t("form.showOnTicketsHint")} />
    </FormDialog>
  );
}
