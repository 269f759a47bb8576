/*
 * Shows the fields for an entry's status, publishing time and slug, within a form that holds
 * EntryValues. They follow the live values, so choosing another status can add or remove the time
 * at once. Some hints compare those values with the entry as it was opened.
 */
import { useTranslation } from "react-i18next";
import { DateField, SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { cleanTypedSlug } from "@/kit/values/slug";
import type { SiteCollection } from "../sites/site-records";
import type { EntryValues } from "./entry-values";

interface PublishingFieldsProps {
  collection: SiteCollection;
  /** The buttons that save the entry choose its status. */
  withoutStatus?: boolean;
}

/** Whether and since when visitors see an entry, and at which address. */
export function PublishingFields({ collection, withoutStatus }: PublishingFieldsProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "collectionItems" });
  const { t: ofSite } = useTranslation("websiteBuilder", { keyPrefix: "settings" });
  const { status, slug, opened } = useForm<EntryValues>().values;
  // A status besides the usual two stays selectable: "archived" gives three options, "draft" just
  // two. Without a translation it is shown as it is stored.
  const statuses = [...new Set(["published", "draft", status])];
  // The status warns only when an entry that wasn't a draft on opening is now set to one, and the
  // slug only when it differs from the opened one. A new entry has nothing opened, so neither
  // warns.
  return (
    <>
      {!withoutStatus && (
        <SelectField
          name="status"
          label={t("status")}
          options={statuses.map((value) => ({ value, label: t(`statuses.${value}`, { defaultValue: value }) }))}
          hint={
            collection.hasDetailPages &&
            status === "draft" &&
            opened &&
            opened.status !== "draft" &&
            ofSite("redirects.addressChanged")
          }
        />
      )}
      {(withoutStatus || status === "published") && (
        <DateField name="publishAt" label={t("publishAt")} hint={t("publishAtHint")} withTime />
      )}
      {collection.hasDetailPages && (
        <TextField
          name="slug"
          label={t("address")}
          hint={!opened || slug === opened.slug ? t("addressHint") : ofSite("redirects.addressChanged")}
          autoCapitalize="none"
          spellCheck={false}
          clean={cleanTypedSlug}
        />
      )}
    </>
  );
}
