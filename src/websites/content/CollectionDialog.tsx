/*
 * Creates a collection of entries or changes the settings of an existing one. The collection is
 * turned into form values whose names are those of the written fields, so the form's values or
 * changes can go to the mutations as they are. While the user types, the fields below show a
 * preview of the address at which the entries will have their pages.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { SelectField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { DisclosurePanel } from "@/kit/layout/DisclosurePanel";
import { cleanTypedSlug, slugify } from "@/kit/values/slug";
import { COLLECTION_TYPES } from "../page/collection-types";
import { clearFailedWrites } from "../saving/useSaveStatus";
import type { Site, SiteCollection } from "../sites/site-records";
import { useCollectionMutations } from "./useCollectionMutations";

interface CollectionDialogProps {
  brandId: string;
  site: Site;
  /** Without one, a new one is made. */
  collection?: SiteCollection;
  /**
   * Called with the new collection once it has been created, and not after an edit.
   */
  onCreated?: (collection: SiteCollection) => void;
  onClose: () => void;
}

/**
 * A missing collection gives the values of a new one: type "artists", no detail pages, and the
 * rest empty. The id is there only for an existing collection.
 */
const toValues = (collection?: SiteCollection) => ({
  id: collection?.id,
  name: collection?.name ?? "",
  collection_type: collection?.collectionType ?? "artists",
  slug: collection?.slug ?? "",
  route_prefix: collection?.routePrefix ?? "",
  has_detail_pages: collection?.hasDetailPages ?? false,
});
type CollectionValues = ReturnType<typeof toValues>;

/** Names a list of content, and says where its entries have their pages. */
export function CollectionDialog({ brandId, site, collection, onCreated, onClose }: CollectionDialogProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "collections" });
  const { createCollection, updateCollection } = useCollectionMutations(brandId, site.id);
  return (
    <FormDialog<CollectionValues>
      size="sm"
      title={t(collection ? "modal.editTitle" : "modal.createTitle")}
      submitLabel={t(collection ? "modal.save" : "modal.create")}
      initialValues={toValues(collection)}
      onSubmit={async ({ id: _, ...values }, { changes }) => {
        // An edit sends only the fields that changed. For a new collection all values are sent
        // except the id, which it doesn't have yet. If creating fails, the error passes on and
        // onCreated isn't reached.
        if (collection) await updateCollection({ id: collection.id, changes });
        else onCreated?.(await createCollection(values));
      }}
      onClose={() => {
        // Forgets the site's failed writes of collections, so that they don't outlast the dialog
        // in which they arose.
        clearFailedWrites(site.id, "collections");
        onClose();
      }}
    >
      <CollectionFields site={site} collection={collection} />
    </FormDialog>
  );
}

/**
 * Leaves an empty text empty, as this is what makes the address fall back on the slug. Otherwise
 * the result has exactly one slash in front: if cleaning leaves "//tour/dates", it becomes
 * "/tour/dates".
 */
const toPrefix = (typed: string) => typed && `/${cleanTypedSlug(typed, "-", "/").replace(/^\/+/, "")}`;

function CollectionFields({ site, collection }: Pick<CollectionDialogProps, "site" | "collection">) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "collections" });
  const { t: ofSite } = useTranslation("websiteBuilder", { keyPrefix: "settings" });
  // Choosing a type also sets has_detail_pages, on for "blog_posts" and off for the others, and so
  // overrides what the toggle said before. On an existing collection this can't happen, because
  // its type is locked.
  const { values, set } = useForm<CollectionValues>();
  // As soon as the prefix of an existing collection differs from the saved one, the hint under it
  // changes from the preview to the notice on changed addresses.
  const { name, slug, route_prefix: prefix, has_detail_pages: hasPages } = values;
  // The prefix brings its own slash, so one at the end of the site's address would be doubled.
  const base = (site.primaryUrl ?? "").replace(/\/$/, "");
  // The prefix wins over the slug, and the slug over the name. With the slug "tour" and no prefix
  // the path reads "/tour/…"; with the prefix "/live" it reads "/live/…", whatever the slug.
  const address = `${base}${prefix || `/${slug || slugify(name)}`}/…`;
  return (
    <>
      <TextField name="name" label={t("modal.name")} placeholder={t("modal.namePlaceholder")} required isFirst />
      <SelectField
        name="collection_type"
        label={t("modal.type")}
        hint={collection && t("modal.typeLocked")}
        disabled={!!collection}
        options={Object.keys(COLLECTION_TYPES).map((value) => ({ value, label: t(`types.${value}`) }))}
        // News is there to be read.
        onChange={(type) => set("has_detail_pages", type === "blog_posts")}
      />
      <ToggleField name="has_detail_pages" label={t("modal.detailPages")} hint={t("modal.detailPagesHint")} />
      <DisclosurePanel title={t("modal.advanced")}>
        <div className="tw:flex tw:flex-col tw:gap-4">
          <TextField
            name="slug"
            label={t("modal.slug")}
            hint={t("modal.slugHint")}
            placeholder={t("modal.slugPlaceholder")}
            clean={cleanTypedSlug}
          />
          {hasPages && (
            <TextField
              name="route_prefix"
              label={t("modal.routePrefix")}
              hint={
                collection && prefix !== collection.routePrefix
                  ? ofSite("redirects.addressChanged")
                  : t("modal.addressPreview", { address })
              }
              placeholder={t("modal.routePrefixPlaceholder")}
              clean={toPrefix}
            />
          )}
        </div>
      </DisclosurePanel>
    </>
  );
}
