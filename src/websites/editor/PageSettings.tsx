/*
 * Edits the settings of a single page in one form. toValues flattens the page record into form
 * fields, and on submit toPageChanges turns the changed fields back into the shape that updatePage
 * is given. The type and status fields depend on each other, because a home page must stay
 * published. TellUnsaved passes on to the caller whether there are unsaved changes.
 */
import { useTranslation } from "react-i18next";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { SelectField, TextAreaField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { cleanTypedSlug } from "@/kit/values/slug";
import { PictureField } from "../fields/PictureField";
import { WritingHelp } from "../fields/WritingHelp";
import type { Site, SitePage } from "../sites/site-records";
import { SubmitRow } from "../saving/SubmitRow";
import { TellUnsaved } from "@/kernel/form/TellUnsaved";
import { usePageMutations } from "./usePageMutations";

/**
 * Keys of the page's seo map. Each has a form field of the same name with seo_ in front, so a new
 * key here also needs its line in toValues.
 */
const SEARCH_TEXTS = ["title", "description", "image"] as const;
/**
 * The map's values are of unknown type; anything but a string becomes an empty text, so that the
 * fields get strings.
 */
const textIn = (map: Record<string, unknown>, key: string) => (typeof map[key] === "string" ? map[key] : "");

/**
 * Field names are those that the update sends, hence the underscores. The lock version travels
 * among the values, so a submit carries the version that the form holds.
 */
const toValues = ({ id, title, navLabel, slug, pageType, showInNav, status, seo, lockVersion }: SitePage) => ({
  id,
  title,
  nav_label: navLabel ?? "",
  slug,
  page_type: pageType,
  show_in_nav: showInNav,
  status,
  seo_title: textIn(seo, "title"),
  seo_description: textIn(seo, "description"),
  seo_image: textIn(seo, "image"),
  version: lockVersion,
});
type PageValues = ReturnType<typeof toValues>;

/** The user's changes as the page's update takes them: the search texts lie in a map of their own. */
function toPageChanges(changes: Partial<PageValues>): Record<string, unknown> {
  // Tests for presence, not for content: a search text that was emptied is a change too and has to
  // be sent as "".
  const changed = SEARCH_TEXTS.filter((key) => `seo_${key}` in changes);
  // The seo_ fields are left out here, as they go into the nested map instead.
  const fields = Object.entries(changes).filter(([name]) => !name.startsWith("seo_"));
  // The order of the spreads matters: nav_label comes after the general fields and replaces its
  // trimmed text, so that an emptied menu name is sent as null. For example, { title: " Shop ",
  // nav_label: " ", seo_title: "Buy " } becomes { title: "Shop", nav_label: null, seo: { title:
  // "Buy" } }. Without a changed search text, no seo key is added.
  return {
    ...Object.fromEntries(fields.map(([name, value]) => [name, typeof value === "string" ? value.trim() : value])),
    ...("nav_label" in changes && { nav_label: changes.nav_label?.trim() || null }),
    ...(changed.length && {
      seo: Object.fromEntries(changed.map((key) => [key, changes[`seo_${key}`]?.trim() ?? ""])),
    }),
  };
}

interface PageSettingsProps {
  brandId: string;
  site: Site;
  page: SitePage;
  /**
   * Hides the address field, locks the type, and locks the status unless it is draft.
   */
  isHome: boolean;
  onUnsaved: (isUnsaved: boolean) => void;
}

/** A page's names, its address, who sees it, and how search engines show it. */
export function PageSettings({ brandId, site, page, isHome, onUnsaved }: PageSettingsProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.pages" });
  const { t: ofSite } = useTranslation("websiteBuilder", { keyPrefix: "settings" });
  const { t: common } = useTranslation();
  const { updatePage } = usePageMutations(brandId, site.id);
  const seo = (part: "title" | "description") => ({
    brandId,
    siteId: site.id,
    name: `seo_${part}`,
    // Describes the page by its title in the record, not by one still being typed into the form.
    request: () => ({ action: "seo", part, about: `${page.title}, ${site.name}` }) as const,
  });
  // The type list is a Set, so a page of type "standard" or "home" gets two options, while any
  // other type is added as a third and stays selectable. Choosing "home" sets the status to
  // published, and choosing another type brings back the page's own status. The status field locks
  // for a home page that is not a draft; a home page that is a draft can still be published.
  return (
    <Form
      draftName={`page:${page.id}`}
      initialValues={toValues(page)}
      onSubmit={({ version }, { changes }) => updatePage({ id: page.id, version, changes: toPageChanges(changes) })}
    >
      {({ isDirty, values, set }) => (
        <>
          <TellUnsaved onUnsaved={onUnsaved} />
          <TextField name="title" label={t("name")} required />
          <TextField name="nav_label" label={t("menuName")} placeholder={page.title} />
          {!isHome && (
            <TextField
              name="slug"
              label={t("address")}
              hint={values.slug === page.slug ? t("addressHint") : ofSite("redirects.addressChanged")}
              autoCapitalize="none"
              spellCheck={false}
              clean={cleanTypedSlug}
              required
            />
          )}
          <SelectField
            name="page_type"
            label={t("type")}
            disabled={isHome}
            options={[...new Set(["standard", "home", page.pageType || "standard"])].map((value) => ({
              value,
              label: t(`types.${value}`, { defaultValue: value }),
            }))}
            // A hidden home page would leave visitors nothing at the website's own address.
            onChange={(type) => type !== values.page_type && set("status", type === "home" ? "published" : page.status)}
          />
          <ToggleField name="show_in_nav" label={t("showInMenu")} />
          <SelectField
            name="status"
            label={t("status")}
            disabled={(isHome || values.page_type === "home") && values.status !== "draft"}
            options={["published", "draft"].map((value) => ({ value, label: t(`statuses.${value}`) }))}
            hint={values.status === "draft" && page.status !== "draft" && ofSite("redirects.addressChanged")}
          />
          <h3 className="tw:mt-2 tw:text-sm tw:font-semibold">{t("search")}</h3>
          <WritingHelp {...seo("title")}>
            <TextField name="seo_title" label={t("searchTitle")} placeholder={page.title} />
          </WritingHelp>
          <WritingHelp {...seo("description")}>
            <TextAreaField name="seo_description" label={t("searchDescription")} />
          </WritingHelp>
          <PictureField name="seo_image" label={t("searchImage")} brandId={brandId} siteId={site.id} />
          <SubmitRow>
            <SubmitButton disabled={!isDirty}>{common("saveChanges")}</SubmitButton>
          </SubmitRow>
        </>
      )}
    </Form>
  );
}
