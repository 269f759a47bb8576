/*
 * Edits a news post in a dialog, from its first draft to its publication. The entry is turned into
 * form values, and on submit the values are turned back into changes, which create a post or
 * update the one given. Which button submits decides the status, while a publishing time in the
 * future makes the main button speak of scheduling.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { FieldRow } from "@/kit/form/Field";
import { TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { DefinedField } from "../fields/DefinedField";
import { buildSectionWriteBrief, type WriteRequest } from "../fields/write-request";
import { SiteTextField } from "../fields/SiteTextField";
import { WritingHelp } from "../fields/WritingHelp";
import { collectionTypeOf } from "../page/collection-types";
import { useConflictChoice } from "../saving/ConflictChoiceProvider";
import { clearFailedWrites } from "../saving/useSaveStatus";
import type { Site, SiteCollection, SiteCollectionItem } from "../sites/site-records";
import { readEntryValues, toEntryChanges, type EntryValues } from "./entry-values";
import { PublishingFields } from "./PublishingFields";
import { useCollectionItemMutations } from "./useCollectionItemMutations";

interface ArticleEditorProps {
  brandId: string;
  site: Site;
  collection: SiteCollection;
  /** Without one, a new post is written. */
  item?: SiteCollectionItem;
  onClose: () => void;
}

/** Writes a news post, and publishes it now or at a time. */
export function ArticleEditor({ brandId, site, collection, item, onClose }: ArticleEditorProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "collectionItems" });
  const { t: common } = useTranslation();
  // The dialog is keyed by this entry's token. When the token changes, the form is mounted anew
  // and starts from the values of the entry as it is then.
  const { reloadTokens } = useConflictChoice();
  const { createItem, updateItem } = useCollectionItemMutations(brandId, site.id, collection);
  const isPublished = item?.status === "published";

  // The status comes from the button and not from the form: the main button gives no intent and so
  // means "published", the other one sends "draft". A post with a later time is therefore saved as
  // "published" too, and its publishAt tells that it is scheduled.
  async function save(values: EntryValues, status: string) {
    const changes = toEntryChanges(collection, { ...values, status });
    // A new post is created even if nothing was filled in beyond what the form requires. An
    // existing one is written only if something differs, together with the version that the form
    // was opened with.
    if (!item) await createItem(changes);
    else if (Object.keys(changes).length) await updateItem({ id: item.id, version: values.version, changes });
  }

  return (
    <FormDialog<EntryValues>
      key={reloadTokens[`item:${item?.id}`]}
      size="lg"
      title={t(item ? "article.edit" : "article.new")}
      draftName={`article:${collection.id}:${item?.id ?? "new"}`}
      initialValues={readEntryValues(collection, item)}
      onSubmit={(values, { intent = "published" }) => save(values, intent)}
      submitLabel={({ publishAt }) =>
        isPublished ? common("saveChanges") : t(isLater(publishAt) ? "article.schedule" : "article.publish")
      }
      actions={({ submit, isSubmitting }) => (
        <Button variant="tertiary" disabled={isSubmitting} onClick={() => submit("draft")}>
          {t(isPublished ? "article.backToDraft" : "article.saveDraft")}
        </Button>
      )}
      onClose={() => {
        // Failed writes of entries are forgotten on closing, for the whole site and not just for
        // this post.
        clearFailedWrites(site.id, "items");
        onClose();
      }}
    >
      <ArticleFields brandId={brandId} site={site} collection={collection} />
    </FormDialog>
  );
}

/**
 * An empty time means now, so it isn't later; nor is an unreadable one, since its NaN is not
 * greater than any number. The label is worked out at drawing, so it can lag behind the clock.
 */
const isLater = (time: string) => !!time && new Date(time).getTime() > Date.now();

/**
 * Must be drawn inside the FormDialog, whose values useForm hands over here.
 */
function ArticleFields({ brandId, site, collection }: Pick<ArticleEditorProps, "brandId" | "site" | "collection">) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "collectionItems" });
  const { values } = useForm<EntryValues>();
  // The first field of the collection type is taken as the cover and is stored under
  // "fields.cover"; the others follow as facts. Whoever reorders the type's fields must leave the
  // cover in first place.
  const [cover, ...facts] = collectionTypeOf(collection.collectionType).fields;
  // Returns a function, so the brief is put together when help is asked for, from the title and
  // excerpt as last drawn.
  const ask = (label: string) => (): WriteRequest =>
    buildSectionWriteBrief(collection.collectionType, label, undefined, [values.title, values.excerpt]);
  const help = { brandId, siteId: site.id };
  return (
    <>
      <TextField name="title" label={t("titles.blog_posts")} required isFirst={!values.id} />
      <WritingHelp {...help} name="excerpt" request={ask(t("excerpts.blog_posts"))}>
        <TextAreaField name="excerpt" label={t("excerpts.blog_posts")} />
      </WritingHelp>
      <DefinedField field={cover!} name="fields.cover" brandId={brandId} site={site} />
      <WritingHelp {...help} name="text" request={ask(t("texts.other"))} isRichText>
        <SiteTextField {...help} name="text" label={t("texts.other")} height={360} />
      </WritingHelp>
      <FieldRow>
        {facts.map((field) => (
          <DefinedField key={field.key} field={field} name={`fields.${field.key}`} brandId={brandId} site={site} />
        ))}
        <PublishingFields collection={collection} withoutStatus />
      </FieldRow>
    </>
  );
}
