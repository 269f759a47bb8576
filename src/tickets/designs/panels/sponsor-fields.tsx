/*
 * Controls for the sponsor part of a ticket design: a choice of where the logos come from, and an
 * editor for a list of them. The caller holds the source and the logos, and receives each change
 * through onChange. The editor's only state is a list of React keys, which has to be reordered in
 * step with the logos. At LIMITS.logos the add button gives way to a note about the limit.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { FormControl } from "@/kit/form/FormControl";
import { TwRadioGroupField } from "@/kit/form/TwRadioGroupField";
import { Icon } from "@/kit/icons/Icon";
import { LIMITS, moved, newLogo, type SponsorLogo } from "../design-document";
import { DesignLinkField, DesignTextField, FieldGrid } from "./design-fields";
import { DesignImageField } from "./DesignImageField";
import { ListItem } from "./ListItem";

export function SponsorSourceField({
  value,
  onChange,
}: {
  value: string;
  /**
   * Gets one of two values: whatever the radio group reports other than "event" is passed on as
   * "custom".
   */
  onChange: (source: "event" | "custom") => void;
}) {
  const { t } = useTranslation("ticketDesigner", { keyPrefix: "sponsors" });
  return (
    <FormControl label={t("source")} className="tw:col-span-full">
      <TwRadioGroupField
        aria-label={t("source")}
        groups={[
          { value: "event", label: t("sourceEvent"), description: t("sourceEventHint") },
          { value: "custom", label: t("sourceCustom"), description: t("sourceCustomHint") },
        ]}
        value={value}
        onChange={(source) => onChange(source === "event" ? source : "custom")}
      />
    </FormControl>
  );
}

export function SponsorLogosEditor({
  logos,
  onChange,
}: {
  logos: SponsorLogo[];
  onChange: (logos: SponsorLogo[]) => void;
}) {
  const { t } = useTranslation("ticketDesigner", { keyPrefix: "sponsors" });
  // Logos have no ids. Their keys move with them, so that an upload and the focus stay with their logo.
  const [keys, setKeys] = useState(() => Array.from({ length: Math.max(LIMITS.logos, logos.length) }, (_, key) => key));
  return (
    <div className="tw:col-span-full tw:flex tw:flex-col tw:gap-2">
      <ol className="tw:flex tw:flex-col tw:gap-2 tw:empty:hidden">
        {logos.map((logo, index) => {
          // Takes the field's name first, so that each input gets a handler for its own property.
          // The list is copied with one logo replaced, and the caller's array is left as it was.
          const change = (name: keyof SponsorLogo) => (value: string) =>
            onChange(logos.with(index, { ...logo, [name]: value }));
          return (
            <ListItem
              key={keys[index]}
              name={logo.name || t("logoNumber", { number: index + 1 })}
              index={index}
              count={logos.length}
              removeLabel={t("remove")}
              onMove={(step) => {
                // Keys and logos take the same move, because an item is drawn with the key at its
                // position.
                setKeys(moved(keys, index, step));
                onChange(moved(logos, index, step));
              }}
              onRemove={() => {
                // The freed key goes to the end, so the list of keys keeps its length. With keys
                // 0, 1, 2, 3 and three logos, removing index 1 gives 0, 2, 3, 1: the remaining
                // logos keep 0 and 2, and the next one added takes 3.
                setKeys([...keys.toSpliced(index, 1), keys[index]!]);
                onChange(logos.toSpliced(index, 1));
              }}
            >
              <FieldGrid>
                <DesignImageField label={t("logo")} value={logo.src} onChange={change("src")} />
                <DesignTextField label={t("name")} maxLength={120} value={logo.name} onChange={change("name")} />
                <DesignLinkField
                  label={t("link")}
                  hint={t("linkHint")}
                  value={logo.linkUrl}
                  onChange={change("linkUrl")}
                />
              </FieldGrid>
            </ListItem>
          );
        })}
      </ol>
      {logos.length < LIMITS.logos ? (
        <Button
          variant="tertiary"
          size="sm"
          fitContent
          startIcon={<Icon name="plus" />}
          onClick={() => onChange([...logos, newLogo()])}
        >
          {t("add")}
        </Button>
      ) : (
        <p className="tw:text-sm tw:text-ink-soft">{t("limit", { max: LIMITS.logos })}</p>
      )}
    </div>
  );
}
