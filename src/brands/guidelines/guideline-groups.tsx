/*
 * Renders the four groups of guidelines fields: identity, colours, fonts and logos. They have to
 * stand inside a form holding `GuidelinesValues`, since the fields bind by paths such as
 * "identity.tagline". The three list groups also read the form's current values, unsaved rows
 * included, to decide what a new row starts with and whether to show the empty note.
 */
import { useTranslation } from "react-i18next";
import { UploadField } from "@/kernel/form/upload-fields";
import { FieldRow } from "@/kit/form/Field";
import { CheckboxField, ColorField, SelectField, TextAreaField } from "@/kit/form/fields";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { COLOUR_ROLES, FONT_USES, LOGO_KINDS } from "../brand-guidelines";
import type { BrandColour, BrandFont, BrandLogo } from "../brand-guidelines";
import { firstFreeKind, guidelineKinds, isKindTakenByOther, type GuidelinesValues } from "./guidelines";

const Intro = ({ children }: { children: string }) => <p className="tw:text-ink-soft">{children}</p>;
const Empty = ({ children }: { children: string }) => <p className="tw:text-ink-faint">{children}</p>;

export function BrandIdentityTab() {
  const { t } = useTranslation("brandGuidelines", { keyPrefix: "identity" });
  return (
    <>
      <Intro>{t("intro")}</Intro>
      <TextField name="identity.tagline" label={t("tagline")} />
      <TextAreaField name="identity.about" label={t("about")} />
      <FieldRow>
        <TextAreaField name="identity.audience" label={t("audience")} placeholder={t("audiencePlaceholder")} />
        <TextAreaField name="identity.tone" label={t("tone")} placeholder={t("tonePlaceholder")} />
      </FieldRow>
    </>
  );
}

export function BrandColoursTab() {
  const { t } = useTranslation("brandGuidelines", { keyPrefix: "colours" });
  // The first colour added starts as "primary" and later ones as "accent". A colour without a name
  // is called by its hex value in the remove label.
  const { colors } = useForm<GuidelinesValues>().values;
  const roles = COLOUR_ROLES.map((value) => ({ value, label: t(`roles.${value}`) }));
  return (
    <>
      <Intro>{t("intro")}</Intro>
      {colors.length === 0 && <Empty>{t("empty")}</Empty>}
      <RowsField<BrandColour>
        name="colors"
        newRow={{ hex: "#000000", name: "", role: colors.length ? "accent" : "primary" }}
        addLabel={t("add")}
        removeLabel={({ name, hex }) => t("remove", { name: name || hex })}
      >
        {(at) => (
          <>
            <ColorField name={`${at}.hex`} label={t("colour")} required />
            <TextField name={`${at}.name`} label={t("name")} placeholder={t("namePlaceholder")} />
            <SelectField name={`${at}.role`} label={t("role")} options={roles} />
          </>
        )}
      </RowsField>
    </>
  );
}

/**
 * Choosing another file unticks the licence, because a confirmation holds for the file it was
 * given for. The name is required without a file or once the licence is ticked. An uploaded font
 * still unconfirmed may thus be nameless, and the page's refusal has a wording for that.
 */
export function BrandTypographyTab() {
  const { t } = useTranslation("brandGuidelines", { keyPrefix: "typography" });
  const { values, set } = useForm<GuidelinesValues>();
  const uses = FONT_USES.map((value) => ({ value, label: t(`uses.${value}`) }));
  // A new font starts with the first use that no font has yet: with one "heading" font present it
  // gets "body". When all are in use it gets "other".
  const use = FONT_USES.find((each) => !values.typography.some((font) => font.use === each)) ?? "other";
  return (
    <>
      <Intro>{t("intro")}</Intro>
      {values.typography.length === 0 && <Empty>{t("empty")}</Empty>}
      <RowsField<BrandFont>
        name="typography"
        newRow={{ name: "", use, url: "", licenceConfirmed: false }}
        addLabel={t("add")}
        removeLabel={({ name }) => t("remove", { name: name.trim() || t("unnamedFont") })}
      >
        {(at, font) => (
          <>
            <div className="tw:flex tw:flex-col tw:gap-3">
              <TextField name={`${at}.name`} label={t("name")} required={!font.url || font.licenceConfirmed} />
              <SelectField name={`${at}.use`} label={t("use")} options={uses} />
            </div>
            <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-3">
              <UploadField
                name={`${at}.url`}
                label={t("file")}
                subLabel={t("fileHint")}
                filetype="archive"
                accept={[".ttf", ".otf", ".woff", ".woff2"]}
                onChange={() => set(`${at}.licenceConfirmed`, false)}
              />
              {font.url && <CheckboxField name={`${at}.licenceConfirmed`} label={t("licence")} />}
            </div>
          </>
        )}
      </RowsField>
    </>
  );
}

/**
 * Keeps the logos to one row per kind. Each row's select leaves out the kinds that other rows
 * hold, and when no known kind is free, `max` equals the number taken, so no further row can be
 * added.
 */
export function BrandAssetsTab() {
  const { t } = useTranslation("brandGuidelines", { keyPrefix: "assets" });
  // Worked out from the form's values on each render, so changing or removing one logo at once
  // alters what the other rows may choose.
  const taken = guidelineKinds(useForm<GuidelinesValues>().values.logos);
  const free = firstFreeKind(LOGO_KINDS, taken);
  // A stored kind is plain text and may be one without a translation; it is then shown as it
  // stands.
  const nameOf = (kind: string) => t(`kinds.${kind}`, { defaultValue: kind });
  // The row's own kind has to be among its options, or the select couldn't show it. It is added to
  // the known kinds, and the `Set` drops the duplicate when it is one of them. With logos
  // "primary" and "dark", the "dark" row offers "light", "dark" and "icon".
  const kindsFor = (current: string) =>
    [...new Set([...LOGO_KINDS, current])]
      .filter((kind) => !isKindTakenByOther(kind, current, taken))
      .map((value) => ({ value, label: nameOf(value) }));
  return (
    <>
      <Intro>{t("intro")}</Intro>
      {taken.length === 0 && <Empty>{t("empty")}</Empty>}
      <RowsField<BrandLogo>
        name="logos"
        newRow={{ kind: free ?? "", url: "" }}
        max={free ? undefined : taken.length}
        addLabel={t("add")}
        removeLabel={({ kind }) => t("remove", { name: nameOf(kind) })}
      >
        {(at, { kind }) => (
          <>
            <SelectField name={`${at}.kind`} label={t("kind")} options={kindsFor(kind)} />
            <UploadField name={`${at}.url`} label={t("image")} required={t("imageNeeded")} />
          </>
        )}
      </RowsField>
    </>
  );
}
