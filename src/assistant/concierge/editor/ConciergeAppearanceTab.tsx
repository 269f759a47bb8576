import { useTranslation } from "react-i18next";
import { FieldRow } from "@/kit/form/Field";
import { ColorField, SelectField, TextAreaField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Card } from "@/kit/layout/Card";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { Callout } from "@/kit/status/Callout";
import { THEME_COLORS } from "./widget-form";

export function ConciergeAppearanceTab() {
  const { t } = useTranslation("concierge");
  return (
    <>
      <Card title={t("colorsTitle")} subtitle={t("colorsDescription")}>
        {/* The preview takes room from the page, so the columns follow the card and not the window. */}
        <div className="tw:grid tw:grid-cols-[repeat(auto-fill,minmax(min(12rem,100%),1fr))] tw:gap-4">
          {Object.entries(THEME_COLORS).map(([key, label]) => (
            <ColorField key={key} name={`themeConfig.${key}`} label={t(label)} />
          ))}
        </div>
      </Card>
      <Card title={t("placementTitle")} contentClassName="tw:flex tw:flex-col tw:gap-4">
        <FieldRow>
          <SelectField
            name="themeConfig.position"
            label={t("bubblePosition")}
            options={[
              { value: "bottom-right", label: t("position.bottomRight") },
              { value: "bottom-left", label: t("position.bottomLeft") },
            ]}
          />
          <TextField
            name="themeConfig.bubble_label"
            label={t("chatBubbleLabel")}
            placeholder={t("chatBubbleLabelPlaceholder")}
          />
          <TextField name="themeConfig.header_title" label={t("chatHeaderTitle")} />
          <TextField name="themeConfig.header_subtitle" label={t("chatHeaderSubtitle")} />
          <TextField
            name="themeConfig.font_family"
            label={t("fontFamily")}
            placeholder={t("fontFamilyPlaceholder")}
            hint={t("fontFamilyHint")}
          />
          <TextField name="themeConfig.border_radius" label={t("cornerRadius")} placeholder="12px" />
        </FieldRow>
        <ToggleField
          name="themeConfig.inherit_host_styles"
          label={t("inheritSiteLook")}
          hint={t("inheritSiteLookHint")}
        />
      </Card>
      <CollapsibleCard title={t("advancedStyling")} closed contentClassName="tw:flex tw:flex-col tw:gap-4">
        <Callout iconName="warning">
          <p>
            <strong>{t("headsUp")}</strong> {t("advancedStylingWarning")}
          </p>
        </Callout>
        <TextAreaField
          name="customCss"
          aria-label={t("advancedStyling")}
          rows={8}
          spellCheck={false}
          className="tw:font-mono"
        />
      </CollapsibleCard>
    </>
  );
}
