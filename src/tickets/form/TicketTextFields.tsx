/*
 * Collects the texts that go with a type, from its description to its badge and tags. The inputs
 * write to the form through their names; the badge switch alone is local state, started from
 * whether there is a badge text. The category field needs an event id and is left out without one.
 */
import { useState } from "react";
import { RichTextField } from "@/kernel/form/upload-fields";
import { TextField } from "@/kit/form/TextField";
import { TagsField } from "@/kit/form/fields";
import { FieldRow } from "@/kit/form/Field";
import { TicketCategoryField } from "../categories/TicketCategoryField";
import { FieldGroup, FlagField, Setting } from "./fields";
import { uploadPdfPicture } from "./pdf-pictures";
import type { SectionProps } from "./TicketMainFields";
import { useTicketFields } from "./useTicketFields";

export function TicketTextFields({ kind, context }: SectionProps) {
  const { t, values, change, typeLabel } = useTicketFields(kind);
  // The switch can't simply follow the text: just after it is turned on the text is still empty,
  // and it would spring back to off. The text is read for the first render only.
  const [hasBadge, setHasBadge] = useState(!!values.badgeText);
  return (
    <FieldGroup title={t("tickets.groups.texts")}>
      {context.eventId && <TicketCategoryField eventId={context.eventId} />}
      <RichTextField
        name="description"
        label={t("common:description")}
        placeholder={t("tickets.enterDescription")}
        height={180}
      />
      <RichTextField
        name="ticketText"
        label={t("tickets.additionalTextOnTicketPdf")}
        placeholder={t("tickets.enterAdditionalText")}
        height={180}
        disableEmbeds
        uploadImage={uploadPdfPicture}
      />
      <FlagField
        name="flagHideDate"
        label={t("tickets.hideDateOnTicketPdf", { typeLabel })}
        description={t("tickets.hideDateOnTicketPdfSubText", { typeLabel })}
      />
      <Setting
        label={t("tickets.showBadgeOnTicketType")}
        isOn={hasBadge}
        onChange={(isOn) => {
          setHasBadge(isOn);
          // Clears the text in both directions, so that a closed setting leaves no badge behind.
          change({ badgeText: "" });
        }}
      >
        <FieldRow>
          <TextField name="badgeText" label={t("tickets.badgeText")} />
        </FieldRow>
      </Setting>
      <TagsField
        name="tags"
        label={t("common:tags")}
        hint={t("tickets.tagsDescription")}
        placeholder={t("tickets.addTag")}
      />
    </FieldGroup>
  );
}
