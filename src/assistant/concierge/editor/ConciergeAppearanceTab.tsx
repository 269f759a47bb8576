/*
 * Lays out the settings for how the chat looks on the organiser's site: colours, placement,
 * wording, font and custom CSS. It keeps no state and takes no props; each field is tied to the
 * surrounding form by its name. A dotted name such as "themeConfig.bubble_label" points into the
 * widget's theme settings. Those are an open record, so a misspelt key there isn't caught by the
 * record's type. The part after the dot is in snake case, unlike the widget's other fields, and
 * has to stay as it is for saved settings to be found again.
 */
import { useTranslation } from "react-i18next";
import { CustomCssCard } from "@/kernel/site-widgets/CustomCssCard";
import { ThemeColors } from "@/kernel/site-widgets/ThemeColors";
import { FieldRow } from "@/kit/form/Field";
import { SelectField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Card } from "@/kit/layout/Card";
import { THEME_COLORS } from "./widget-form";

export function ConciergeAppearanceTab() {
  const { t } = useTranslation("concierge");
  // Keeps each colour's key and swaps its translation key for the text, so the labels are in the
  // language of the current render.
  return (
    <>
      <Card title={t("colorsTitle")} subtitle={t("colorsDescription")}>
        <ThemeColors labels={Object.fromEntries(Object.entries(THEME_COLORS).map(([key, label]) => [key, t(label)]))} />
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
      <CustomCssCard
        title={t("advancedStyling")}
        warning={
          <p>
            <strong>{t("headsUp")}</strong> {t("advancedStylingWarning")}
          </p>
        }
      />
    </>
  );
}
