/*
 * Shows the form that adds or edits one entry of a collection, and saves it. readEntryValues turns
 * the stored entry into form values, the fields edit those by name, and on submit toEntryChanges
 * works out what createItem or updateItem sends. Which fields appear depends on the collection and
 * its type. The parent hears of unsaved edits through onUnsaved and of the end through onDone.
 */
import { useTranslation } from "react-i18next";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { TextAreaField } from "@/kit/form/fields";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { DefinedField } from "../fields/DefinedField";
import type { FieldValues } from "../fields/field-values";
import { PhotosField } from "../fields/PhotosField";
import { buildSectionWriteBrief, type WriteRequest } from "../fields/write-request";
import { SiteTextField } from "../fields/SiteTextField";
import { WritingHelp } from "../fields/WritingHelp";
import { collectionTypeOf, hasField } from "../page/collection-types";
import { ReloadedError } from "../saving/versioned-write";
import type { Site, SiteCollection, SiteCollectionItem } from "../sites/site-records";
import { SubmitRow } from "../saving/SubmitRow";
import { TellUnsaved } from "@/kernel/form/TellUnsaved";
import { useCountedForm } from "@/kernel/form/open-forms";
import { hasExcerpt, hasText, readEntryValues, toEntryChanges, type EntryValues } from "./entry-values";
import { PublishingFields } from "./PublishingFields";
import { useCollectionItemMutations } from "./useCollectionItemMutations";

interface EntryFormProps {
  brandId: string;
  site: Site;
  collection: SiteCollection;
  /** Without one, the form makes a new entry. */
  item?: SiteCollectionItem;
  /** What a new entry starts with. */
  firstFields?: FieldValues;
  onUnsaved: (isUnsaved: boolean) => void;
  /** It was saved, or the user has taken a colleague's version. */
  onDone: () => void;
}

/** An entry of any collection but news posts, which have an editor of their own. */
export function EntryForm({ item, firstFields, onUnsaved, onDone, ...of }: EntryFormProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "collectionItems" });
  const { t: common } = useTranslation();
  // What is left of the props is just what EntryFields needs, so it is spread into it whole.
  const { brandId, site, collection } = of;
  const { createItem, updateItem } = useCollectionItemMutations(brandId, site.id, collection);
  // It stands in place of its list.
  useCountedForm();

  // The update carries the version that the values were read with, not the one the item has by
  // now. That is how a colleague's save in the meantime can be noticed.
  async function save(values: EntryValues) {
    const changes = toEntryChanges(collection, values);
    try {
      // An entry without changes gives an empty object. Nothing is sent then, and the form still
      // ends through onDone below.
      if (!item) await createItem(changes);
      else if (Object.keys(changes).length) await updateItem({ id: item.id, version: values.version, changes });
    } catch (failure) {
      // The user has taken the colleague's version, so nothing is left to edit here. The failure
      // is thrown on all the same: the submit has to reject, and the onDone below must not run as
      // well.
      if (failure instanceof ReloadedError) onDone();
      throw failure;
    }
    onDone();
  }

  // The draft's name holds the collection and the entry, so that two entries don't share one:
  // entry 7 of collection 3 has "entry:3:7", a new one "entry:3:new". Saving an existing entry is
  // possible only after an edit, while a new one may be submitted from the start.
  return (
    <Form
      draftName={`entry:${collection.id}:${item?.id ?? "new"}`}
      initialValues={readEntryValues(collection, item, firstFields)}
      onSubmit={save}
    >
      {({ isDirty }) => (
        <>
          <TellUnsaved onUnsaved={onUnsaved} />
          <EntryFields {...of} />
          <PublishingFields collection={collection} />
          <SubmitRow>
            <SubmitButton disabled={!!item && !isDirty}>{item ? common("saveChanges") : t("add")}</SubmitButton>
          </SubmitRow>
        </>
      )}
    </Form>
  );
}

/** Of these, Orin writes what they are about. Nobody speaks for those who are quoted. */
const INTRODUCED = ["artists", "speakers", "team", "sponsors", "vendors", "venues", "places"];
/**
 * For this type the excerpt is shown without WritingHelp around it.
 */
const QUOTED = "testimonials";

/**
 * It reads the live values through useForm, so it has to be rendered inside the Form above.
 */
function EntryFields({ brandId, site, collection }: Pick<EntryFormProps, "brandId" | "site" | "collection">) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "collectionItems" });
  const { values } = useForm<EntryValues>();
  const { collectionType } = collection;
  const type = collectionTypeOf(collectionType);
  // i18next takes the first key that has a translation. For "team" it tries "titles.team" and
  // falls back to "titles.other".
  const textOf = (name: string) => t([`${name}.${collectionType}`, `${name}.other`]);
  const [title, excerpt, text] = [textOf("titles"), textOf("excerpts"), textOf("texts")];

  // The outer call fixes the label; the inner one builds the request from the title and excerpt of
  // the latest render. A "team" entry titled Ada asks for a bio with Ada as its subject, and a
  // type outside INTRODUCED gets a brief for a section.
  const request = (label: string) => (): WriteRequest =>
    INTRODUCED.includes(collectionType)
      ? { action: "bio", subject: values.title, kind: collectionType }
      : buildSectionWriteBrief(collectionType, label, undefined, [values.title, values.excerpt]);
  // Details are saved among the entry's fields under their own names, so a name must not be one
  // that the type has already, nor stand in two rows. The row being checked counts itself, hence
  // more than 1. The caller trims its name too, so "Size " and "Size" clash.
  const isTaken = (name: string) =>
    hasField(type, name) || values.details.filter((detail) => detail.name.trim() === name).length > 1;
  const help = { brandId, siteId: site.id };
  const excerptField = <TextAreaField name="excerpt" label={excerpt} />;
  // Field names are paths into the form's values: "fields.role" is the key role in values.fields,
  // and each row of details adds ".name" or ".value" to its own path.
  return (
    <>
      <TextField name="title" label={title} required isFirst={!values.id} />
      {hasExcerpt(collection) &&
        (collectionType === QUOTED ? (
          excerptField
        ) : (
          <WritingHelp {...help} name="excerpt" request={request(excerpt)}>
            {excerptField}
          </WritingHelp>
        ))}
      {type.hasPhotos && <PhotosField {...help} name="photos" label={t("photos")} />}
      {type.fields.map((field) => (
        <DefinedField key={field.key} field={field} name={`fields.${field.key}`} brandId={brandId} site={site} />
      ))}
      {type.hasDetails && (
        <RowsField
          name="details"
          label={t("details")}
          newRow={{ name: "", value: "" }}
          addLabel={t("addDetail")}
          removeLabel={({ name }) => t("removeDetail", { name })}
        >
          {(at) => (
            <>
              <TextField
                name={`${at}.name`}
                aria-label={t("detailName")}
                placeholder={t("detailName")}
                check={(name) => isTaken(name.trim()) && t("detailNameTaken")}
              />
              <TextField name={`${at}.value`} aria-label={t("detailValue")} placeholder={t("detailValue")} />
            </>
          )}
        </RowsField>
      )}
      {hasText(collection) && (
        <WritingHelp {...help} name="text" request={request(text)} isRichText>
          <SiteTextField {...help} name="text" label={text} height={220} />
        </WritingHelp>
      )}
    </>
  );
}
