/*
 * Lays out the embed form's settings for colours, buttons and custom CSS. It keeps no values
 * itself: the text fields write to the surrounding form through their names, such as
 * themeConfig.border_radius for the corners.
 */
import { useTranslation } from "react-i18next";
import { CustomCssCard } from "@/kernel/site-widgets/CustomCssCard";
import { ThemeColors } from "@/kernel/site-widgets/ThemeColors";
import { FieldRow } from "@/kit/form/Field";
import { TextField } from "@/kit/form/TextField";
import { Card } from "@/kit/layout/Card";
import { THEME_COLORS } from "./embed-form";

export function EmbedAppearanceTab() {
  const { t } = useTranslation("eventEmbeds", { keyPrefix: "appearance" });
  // The labels are built from THEME_COLORS, so a colour added there also needs a text under
  // "colour.".
  return (
    <>
      <Card title={t("colours")}>
        <ThemeColors labels={Object.fromEntries(THEME_COLORS.map((key) => [key, t(`colour.${key}`)]))} />
      </Card>
      <Card title={t("buttons")}>
        <FieldRow>
          <TextField
            name="themeConfig.button_label"
            label={t("buttonLabel")}
            placeholder={t("buttonLabelPlaceholder")}
            hint={t("buttonLabelHint")}
          />
          <TextField name="themeConfig.border_radius" label={t("corners")} placeholder="8px" hint={t("cornersHint")} />
        </FieldRow>
      </Card>
      <CustomCssCard title={t("customCss")} warning={t("customCssWarning")} />
    </>
  );
}
