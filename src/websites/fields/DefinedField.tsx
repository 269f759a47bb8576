/*
 * Turns a field definition into the form control that edits it. `control` picks the control by the
 * field's type, binds it to the form by `name`, and passes the brand and site ids to those that
 * need them. The result is wrapped in writing help only if a request is given, the type is a
 * written one and the field isn't marked as factual.
 */
import { useTranslation } from "react-i18next";
import { DateField, NumberField, SelectField, TextAreaField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import type { BlockFieldDef } from "../page/block-fields";
import { toSafeLink } from "../page/links";
import type { Site } from "../sites/site-records";
import { CountdownTimezonePicker } from "./CountdownTimezonePicker";
import { MailingListPicker } from "./MailingListPicker";
import { PictureField } from "./PictureField";
import { SiteEventPicker } from "./SiteEventPicker";
import { SiteTextField } from "./SiteTextField";
import { WritingHelp } from "./WritingHelp";
import type { WriteRequest } from "./write-request";

interface DefinedFieldProps {
  field: Pick<BlockFieldDef, "type" | "labelKey" | "options" | "range" | "factual" | "descriptionKey">;
  /** Where its value lies in the form. */
  name: string;
  brandId: string;
  site: Pick<Site, "id" | "eventId">;
  /**
   * Reaches the text, rich text and link controls only. A number shows its usual value instead.
   */
  placeholder?: string;
  /** What Orin is asked for when she writes this text; without it, she doesn't help. */
  writeRequest?: () => WriteRequest;
}

/**
 * A type that gets a plain text field through the default case below, but isn't listed here, is
 * offered no writing help.
 */
const WRITABLE: readonly BlockFieldDef["type"][] = ["text", "textarea", "richtext"];

/** The control for one field of a section or of an entry. */
export function DefinedField({ field, name, brandId, site, placeholder, writeRequest }: DefinedFieldProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.blockEditor.fields" });
  const { type, options = [], range, factual, descriptionKey } = field;
  const frame = { name, label: t(field.labelKey) };
  const ofSite = { brandId, siteId: site.id };

  function control() {
    switch (type) {
      case "textarea":
        return <TextAreaField {...frame} placeholder={placeholder} />;
      case "richtext":
        return <SiteTextField {...frame} {...ofSite} height={180} placeholder={placeholder} />;
      case "image":
        // The last part of the name is swapped for `descriptionKey`, so the description is stored
        // beside the picture: with the key "alt", "items.2.image" becomes "items.2.alt". Without a
        // key there is no description name.
        return (
          <PictureField
            {...frame}
            {...ofSite}
            descriptionName={descriptionKey && name.replace(/[^.]+$/, descriptionKey)}
          />
        );
      case "url":
        // The check gives the error text when `toSafeLink` returns nothing for the input, and
        // false when it returns a link.
        return (
          <TextField
            {...frame}
            inputMode="url"
            placeholder={placeholder}
            check={(text) => !toSafeLink(text) && t("badLink")}
          />
        );
      case "toggle":
      case "toggleOn":
        return <ToggleField {...frame} />;
      case "select":
        return (
          <SelectField
            {...frame}
            isClearable
            options={options.map(({ value, labelKey }) => ({ value, label: t(labelKey) }))}
          />
        );
      case "number":
        // The members of `range` become props of the number field, and `usual` also serves as the
        // placeholder. Without a range there is neither.
        return <NumberField {...frame} {...range} placeholder={range && String(range.usual)} />;
      case "date":
      case "datetime":
        return <DateField {...frame} withTime={type === "datetime"} />;
      case "event":
        return <SiteEventPicker {...frame} {...ofSite} />;
      case "timezone":
        // The picker gets the site's event, so that an empty value can be described as that
        // event's zone.
        return <CountdownTimezonePicker {...frame} eventId={site.eventId} />;
      case "mailingList":
        return <MailingListPicker {...frame} {...ofSite} />;
      // Takes "text" and whichever type has no case of its own.
      default:
        return <TextField {...frame} placeholder={placeholder} />;
    }
  }
  if (!writeRequest || factual || !WRITABLE.includes(type)) return control();
  return (
    <WritingHelp {...ofSite} name={name} request={writeRequest} isRichText={type === "richtext"}>
      {control()}
    </WritingHelp>
  );
}
