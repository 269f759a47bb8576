/*
 * Edits the colours, font and width that apply to a whole email. The settings hold the stored
 * choices, which may be unset or the brand kit marker, while resolved holds the values they lead
 * to; controls show the resolved value and write single-setting patches back through onChange. The
 * brand style button is the exception: it sends the whole BRAND_STYLE patch.
 */
import { useId } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { FormControl } from "@/kit/form/FormControl";
import { Select } from "@/kit/select/Select";
import { BRAND_KIT_MARKER, BRAND_STYLE, type DesignStyleSettings } from "../design-document";
import {
  BUILT_IN_FONTS,
  CONTENT_WIDTHS,
  KIT_ROLES,
  fontNameOf,
  type BrandKit,
  type ColourSetting,
  type ResolvedEmailStyle,
} from "../design-style";
import { BrandKitBadge, DesignerColourField, DesignerSliderField, Note, PanelSection } from "./DesignerFields";

interface DesignerStylePanelProps {
  settings: DesignStyleSettings | undefined;
  resolved: ResolvedEmailStyle;
  kit: BrandKit;
  onChange: (patch: DesignStyleSettings, key?: string) => void;
}

export function DesignerStylePanel({ settings = {}, resolved, kit, onChange }: DesignerStylePanelProps) {
  const { t } = useTranslation("emailDesigner", { keyPrefix: "style" });
  const id = useId();
  // Gives each setting its own key, such as settings:linkColor, so that changes of one setting can
  // be told from changes of another.
  const set = (name: keyof DesignStyleSettings, value: unknown) => onChange({ [name]: value }, `settings:${name}`);
  // Passes the raw setting, so that the field can recognise the marker, with the resolved colour
  // as fallback. There is no reset button here, because the email style it would return to is what
  // this panel edits.
  const colour = (name: ColourSetting, label: string) => (
    <DesignerColourField
      label={label}
      value={settings[name]}
      fallback={resolved[name]}
      palette={kit.palette}
      brandColor={kit.values[KIT_ROLES[name]]}
      resettable={false}
      onChange={(value) => set(name, value)}
    />
  );

  const { bodyFont } = kit.values;
  const followsKit = settings.fontFamily === BRAND_KIT_MARKER;
  const font = followsKit ? BRAND_KIT_MARKER : resolved.fontFamily;
  // Duplicates go by value and the first entry wins, so a kit font keeps its brand label over a
  // built-in one with the same stack. The last entry keeps the current font selectable: it is
  // dropped if listed above and stays if it isn't, as with the marker when the kit has no body
  // font.
  const fonts = [
    ...(bodyFont ? [{ value: BRAND_KIT_MARKER, label: t("brandFontOption", { name: fontNameOf(bodyFont) }) }] : []),
    ...kit.fonts.map(({ name, stack }) => ({ value: stack, label: t("brandFont", { name }) })),
    ...BUILT_IN_FONTS.map((stack) => ({ value: stack, label: fontNameOf(stack) })),
    { value: font, label: fontNameOf(resolved.fontFamily) },
  ].filter(({ value }, index, all) => all.findIndex((other) => other.value === value) === index);

  return (
    <>
      {(kit.palette.length > 0 || bodyFont) && (
        <FormControl hint={t("useBrandStyleHint")}>
          <Button variant="tertiary" fullWidth onClick={() => onChange(BRAND_STYLE)}>
            {t("useBrandStyle")}
          </Button>
        </FormControl>
      )}
      <PanelSection title={t("colours")}>
        {colour("backgroundColor", t("backgroundColour"))}
        {colour("contentBackgroundColor", t("contentColour"))}
        {colour("textColor", t("textColour"))}
        {colour("linkColor", t("accentColour"))}
        <Note>{t("accentHint")}</Note>
      </PanelSection>
      <PanelSection title={t("textAndLayout")}>
        <FormControl label={t("font")} htmlFor={id} hint={t("fontHint")}>
          <Select
            id={id}
            options={fonts}
            value={fonts.find(({ value }) => value === font)}
            onChange={(option) => option && set("fontFamily", option.value)}
          />
          {followsKit && <BrandKitBadge />}
        </FormControl>
        <DesignerSliderField
          label={t("width")}
          {...CONTENT_WIDTHS}
          step={10}
          value={resolved.contentWidth}
          onChange={(width) => set("contentWidth", width)}
        />
      </PanelSection>
    </>
  );
}
