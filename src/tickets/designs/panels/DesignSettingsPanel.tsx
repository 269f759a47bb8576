/*
 * Edits the settings that hold for the whole page: paper size, fonts and colours. Changes go to
 * the parent as partial settings, to be merged with the rest. The font choices join built-in fonts
 * with those of the brand kit, which may still be loading or may have failed to load; the panel
 * works in either case, and a note below the fonts tells how the kit stands.
 */
import { useId } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { FormControl } from "@/kit/form/FormControl";
import { Select } from "@/kit/select/Select";
import { toOwnPath } from "@/kit/values/web-address";
import type { BrandKit } from "../../ticket-design-service";
import type { TicketDesignSettings } from "../design-document";
import { DesignChoiceField, DesignColourField, FieldGrid } from "./design-fields";
import { BODY_FONTS, fontOptions, HEADING_FONTS } from "./font-options";

interface Props {
  settings: TicketDesignSettings;
  /**
   * Undefined while the kit is loading and after a failed load; `brandKitFontsFailed` tells the
   * two apart.
   */
  brandKitFonts?: BrandKit;
  brandKitFontsFailed?: boolean;
  onChange: (change: Partial<TicketDesignSettings>) => void;
}

export function DesignSettingsPanel({ settings, brandKitFonts, brandKitFontsFailed = false, onChange }: Props) {
  const { t } = useTranslation("ticketDesigner");
  const id = useId();
  // Here the label is always given, as a key under `fields`, since the wording differs from the
  // setting's name: `bind("mutedColor", "labelColour")` writes `mutedColor`.
  const bind = <Name extends keyof TicketDesignSettings>(name: Name, label: string) => ({
    label: t(`fields.${label}`),
    value: settings[name],
    onChange: (value: TicketDesignSettings[Name]) => onChange({ [name]: value }),
  });
  // Unlike in `bind`, `label` is already translated. The setting's name is added to the shared id,
  // so that the two selects get different ids and each label points to its own.
  function fontField(name: "fontFamily" | "headingFontFamily", label: string, builtIn: string[]) {
    // Without a kit the list is built from an empty set of kit fonts, so the built-in ones can be
    // chosen meanwhile. The current setting is passed along too, and the select's value is then
    // looked up among these options.
    const options = fontOptions(builtIn, brandKitFonts?.fonts ?? [], settings[name], t);
    return (
      <FormControl label={label} htmlFor={id + name}>
        <Select
          id={id + name}
          options={options}
          value={options.find(({ value }) => value === settings[name])}
          onChange={(option) => option && onChange({ [name]: option.value })}
        />
      </FormControl>
    );
  }

  return (
    <FieldGrid>
      <DesignChoiceField
        {...bind("pageSize", "paperSize")}
        choices={{ A4: t("fields.a4"), LETTER: t("fields.letter") }}
      />
      {fontField("fontFamily", t("fields.font"), BODY_FONTS)}
      {fontField("headingFontFamily", t("fields.headingFont"), HEADING_FONTS)}
      <BrandKitFontsNote kit={brandKitFonts} loadFailed={brandKitFontsFailed} />
      <DesignColourField {...bind("backgroundColor", "pageColour")} />
      <DesignColourField {...bind("textColor", "textColour")} />
      <DesignColourField {...bind("mutedColor", "labelColour")} />
      <p className="tw:col-span-full tw:text-xs tw:text-ink-soft">{t("designer.platformMark")}</p>
    </FieldGrid>
  );
}

function BrandKitFontsNote({ kit, loadFailed }: { kit?: BrandKit; loadFailed: boolean }) {
  const { t } = useTranslation("ticketDesigner", { keyPrefix: "brandKitFonts" });
  // Still loading: neither a kit nor a failure, so there is nothing to tell yet.
  if (!kit && !loadFailed) return null;
  const path = toOwnPath(kit?.brandKitPath);
  // An empty kit gets its own message, and a kit whose fonts are all usable shows just the title
  // and the link. For an unusable font, `t` gets two keys and takes the first that exists: a
  // reason without a translation falls back to `reasons.unreadable`, as does an empty one.
  return (
    <section className="tw:col-span-full tw:flex tw:flex-col tw:items-start tw:gap-1 tw:rounded-control tw:bg-hover tw:p-3 tw:text-sm tw:text-ink-soft">
      <h2 className="tw:font-medium tw:text-ink">{t("title")}</h2>
      {loadFailed && <p>{t("loadFailed")}</p>}
      {kit?.fonts.length === 0 && <p>{t("empty")}</p>}
      {kit?.fonts
        .filter(({ usable }) => !usable)
        .map(({ key, name, reason }) => (
          <p key={key + name}>{t([`reasons.${reason || "unreadable"}`, "reasons.unreadable"], { name })}</p>
        ))}
      {path && (
        <Link to={path} className="tw:link">
          {t("manage")}
        </Link>
      )}
    </section>
  );
}
