/*
 * Renders the card with a brand's name, address and image and, depending on domain and viewer, its
 * descriptions and the exclusive switch. The fields find their values in the surrounding form by
 * name, so the card keeps no state of its own and needs that form around it. The address field is
 * wired by hand, as it combines the slug with the name and with a configured prefix.
 */
import { useTranslation } from "react-i18next";
import { appConfig } from "@/kernel/config";
import { RichTextField, UploadField } from "@/kernel/form/upload-fields";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { getWhiteLabelConfig } from "@/kernel/frame/white-label";
import { Clipboard } from "@/kit/actions/Clipboard";
import { AutoSlugField } from "@/kit/form/AutoSlugField";
import { TextAreaField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useField, useForm } from "@/kit/form/useForm";
import { Card } from "@/kit/layout/Card";
import { brandEditAnchors } from "@/kit/walkthrough/definitions/brands";
import type { BrandValues } from "./brand-values";

interface NameSectionProps {
  /**
   * True while a brand is being made, when the slug takes its suggestion from the name.
   */
  isNew: boolean;
  isVlDomain: boolean;
}

/** What stands before the slug in a brand's address. */
function brandUrlPrefix(isNew: boolean): string {
  // Making and editing are looked up as separate pages, so their prefixes can differ.
  const page = getWhiteLabelConfig()[isNew ? "/brand/:id/sub-brand" : "/brand/:id/details"];
  // A configuration may lack the page or any level below it; the result is then undefined and the
  // default applies.
  const configured = page?.children?.BrandForm?.behavior?.baseURL;
  return typeof configured === "string" ? configured : `${appConfig.API_CONSUMER}/brand/`;
}

/**
 * An existing brand passes null as its suggestion, so renaming it leaves its address alone:
 * "lantern-comedy-club" stays when the name becomes "Lantern Laughs". Its copy button joins prefix
 * and slug into the whole address.
 */
function SlugField({ isNew, isVlDomain }: NameSectionProps) {
  const { t } = useTranslation("brands");
  // The name is read from the shared form values, which is how typing in the name field reaches
  // the suggestion here.
  const { values, set } = useForm<BrandValues>();
  const { id, value, error, leave } = useField<string>("slug");
  const prefix = brandUrlPrefix(isNew);
  return (
    <div data-field-name="slug">
      <AutoSlugField
        id={id}
        required
        label={t("brandForm.urlLabel")}
        baseUrl={prefix}
        value={value}
        suggestion={isNew ? values.displayName : null}
        separator={isVlDomain ? "" : "-"}
        error={error}
        changedHint={!isNew && t("common:linkChanged")}
        onChange={(slug) => set("slug", slug)}
        inputProps={{
          name: "slug",
          onBlur: leave,
          endIcon: !isNew && <Clipboard text={prefix + value} iconSize={16} />,
        }}
      />
    </div>
  );
}

export function NameSection(props: NameSectionProps) {
  const { t } = useTranslation("brands");
  // Needed only for the exclusive switch, which is shown to super admins. For others the stored
  // setting stays as it is, because a field that hasn't changed is left out of a save.
  const { user } = useFrameNavigation().viewer;
  return (
    <Card
      id="scroll-to-brand-name-details"
      title={t("brandForm.title")}
      icon="brands"
      data-walkthrough={brandEditAnchors.name}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
    >
      <TextField name="displayName" label={t("brandForm.nameLabel")} required isFirst={props.isNew} />
      <SlugField {...props} />
      {props.isVlDomain && (
        <>
          <RichTextField name="description" label={t("brandForm.descriptionLabel")} />
          <TextAreaField name="shortDescription" label={t("brandForm.shortDescriptionLabel")} />
        </>
      )}
      <UploadField
        name="imageURL"
        filetype="image"
        label={t("brandImages.title")}
        hint={t("brandImages.squareImageLabel")}
      />
      {user.isSuperAdmin && (
        <ToggleField
          name="exclusive"
          label={t("brandForm.makeExclusiveToggle")}
          hint={t("brandForm.makeExclusiveSubText")}
        />
      )}
    </Card>
  );
}
