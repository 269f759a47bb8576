/*
 * Shows the controls that suit one design block, chosen by the block's type. It holds no copy of
 * the data: values are read from `block.data`, and a change goes to the parent as a field name
 * with its new value. Two small helpers, `bind` and `tick`, make that link for most of the
 * controls, while the rich text and the sponsor fields are wired by hand. The parent must write
 * the value back under the same name, or the control goes on showing the old one.
 */
import { useId } from "react";
import { useTranslation } from "react-i18next";
import { FormControl } from "@/kit/form/FormControl";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { RichTextEditor } from "@/kit/rich-text/RichTextEditor";
import type { TicketDesignBlock } from "../design-document";
import {
  DesignChoiceField,
  DesignColourField,
  DesignLinkField,
  DesignNumberField,
  DesignTextField,
  FieldGrid,
} from "./design-fields";
import { DesignImageField } from "./DesignImageField";
import { SponsorLogosEditor, SponsorSourceField } from "./sponsor-fields";

/**
 * Used here for the hint alone, where the names appear in double braces with spaces between them,
 * as in `{{first_name}} {{last_name}}`. Adding a name here changes what the hint promises, not
 * what gets filled in.
 */
const MERGE_TAGS = ["first_name", "last_name", "event_name", "event_date", "venue", "ticket_type", "order_number"];
/**
 * Each name is at once a field of the ticket's data and a translation key for its checkbox. `as
 * const` keeps the exact names, so that `data[name]` can be type-checked. The checkboxes appear in
 * this order.
 */
const TICKET_PARTS = [
  "showEventName",
  "showDate",
  "showVenue",
  "showHolder",
  "showTicketType",
  "showTicketId",
] as const;

interface Props {
  block: TicketDesignBlock;
  onChange: (name: string, value: unknown) => void;
}

export const BlockEditor = (props: Props) => (
  <FieldGrid>
    <BlockFields {...props} />
  </FieldGrid>
);

/**
 * `type` and `data` are taken apart in the parameter itself, which lets TypeScript narrow `data`
 * from a test of `type` in the switch below.
 */
function BlockFields({ block: { type, data }, onChange }: Props) {
  const { t } = useTranslation("ticketDesigner", { keyPrefix: "fields" });
  const id = useId();
  // `name` picks the field to read and write, and `label` only the wording, which falls back to
  // the field's own name. So `bind(data, "color", "textColour")` reads and writes `color` under
  // the label for `textColour`. The object is passed in as `of` because its type is known only
  // inside each case.
  const bind = <Data, Name extends keyof Data & string>(of: Data, name: Name, label: string = name) => ({
    label: t(label),
    value: of[name],
    onChange: (value: Data[Name]) => onChange(name, value),
  });
  // One name serves as React key, translation key and field to write, so a new checkbox needs a
  // translation under `fields` with exactly the name of its data field.
  const tick = (name: string, checked: boolean) => (
    <TwCheckbox
      key={name}
      label={t(name)}
      checked={checked}
      className="tw:col-span-full"
      onChange={({ target }) => onChange(name, target.checked)}
    />
  );
  // The keys are the values that get stored and the texts are only labels. The header's `layout`
  // and the `align` of headings, texts and images share this object, so a new key would be offered
  // in all of them.
  const aligned = { left: t("alignLeft"), center: t("alignCentre"), right: t("alignRight") } as Record<string, string>;
  // The first text labels the button that takes a colour away, the second stands there when none
  // is set. Without `emptyNote` the field would say that a default colour is in use, which is
  // wrong for a background that is simply absent.
  const noBackground = { emptyLabel: t("noColour"), emptyNote: t("noColour") };
  const mergeTags = (
    <>
      {t("mergeTagsHint")} <code className="tw:select-text">{MERGE_TAGS.map((tag) => `{{${tag}}}`).join(" ")}</code>
    </>
  );

  switch (type) {
    case "header":
      return (
        <>
          <DesignImageField {...bind(data, "logo")} offerBrandLogo />
          <DesignTextField {...bind(data, "title")} />
          <DesignTextField {...bind(data, "subtitle")} hint={mergeTags} />
          <DesignChoiceField {...bind(data, "layout")} choices={aligned} />
          <DesignColourField {...bind(data, "backgroundColor", "backgroundColour")} {...noBackground} />
          <DesignColourField {...bind(data, "textColor", "textColour")} emptyLabel={t("useDesignColour")} />
          <DesignNumberField {...bind(data, "logoHeight")} min={5} max={50} unit={t("mm")} />
        </>
      );
    // The three colours have no `emptyLabel`, so they can be changed here but not taken away.
    case "ticket":
      return (
        <>
          {tick("showOrderLine", data.showOrderLine)}
          <DesignChoiceField<string>
            {...bind(data, "codePosition")}
            choices={{ left: t("codeLeft"), right: t("codeRight") }}
          />
          <fieldset className="tw:col-span-full tw:flex tw:min-w-0 tw:flex-col tw:items-start tw:gap-2.5">
            <legend className="tw:mb-2 tw:text-sm tw:font-medium">{t("showOnTicket")}</legend>
            {TICKET_PARTS.map((name) => tick(name, data[name]))}
          </fieldset>
          <DesignImageField {...bind(data, "stubImage")} offerBrandLogo />
          <DesignColourField {...bind(data, "cardColor", "cardColour")} />
          <DesignColourField {...bind(data, "stubColor", "stubColour")} />
          <DesignColourField {...bind(data, "borderColor", "borderColour")} />
        </>
      );
    // Both types share alignment, size and colour; only the text itself differs, plain in `text`
    // or rich in `html`. The size limit differs as well: 30 typed into a heading is reported at
    // once, but in a text block it is held back and becomes 24 when the field loses focus.
    case "heading":
    case "text":
      return (
        <>
          {type === "heading" ? (
            <DesignTextField {...bind(data, "text", "headingText")} hint={mergeTags} />
          ) : (
            <FormControl label={t("text")} hint={mergeTags} htmlFor={id} className="tw:col-span-full">
              <RichTextEditor
                id={id}
                aria-label={t("text")}
                height={160}
                disableEmbeds
                value={data.html}
                onChange={(html) => onChange("html", html)}
              />
            </FormControl>
          )}
          <DesignChoiceField {...bind(data, "align")} choices={aligned} />
          <DesignNumberField
            {...bind(data, "size", "textSize")}
            min={6}
            max={type === "text" ? 24 : 60}
            unit={t("pt")}
          />
          <DesignColourField {...bind(data, "color", "textColour")} emptyLabel={t("useDesignColour")} />
        </>
      );
    case "image":
      return (
        <>
          <DesignImageField {...bind(data, "src", "image")} offerBrandLogo />
          <DesignNumberField {...bind(data, "width", "imageWidth")} min={5} max={100} unit={t("percentOfPage")} />
          <DesignChoiceField {...bind(data, "align")} choices={aligned} />
          <DesignLinkField {...bind(data, "linkUrl", "link")} hint={t("linkHint")} />
          <DesignTextField {...bind(data, "alt", "altText")} />
        </>
      );
    // The logo editor is hidden while the source is "event". Switching the source reports `source`
    // alone, so `logos` isn't emptied from here and the list can show again after switching back.
    case "sponsors":
      return (
        <>
          <SponsorSourceField value={data.source} onChange={(source) => onChange("source", source)} />
          {data.source !== "event" && (
            <SponsorLogosEditor logos={data.logos} onChange={(logos) => onChange("logos", logos)} />
          )}
          <DesignTextField {...bind(data, "title", "sponsorsTitle")} />
          <DesignNumberField {...bind(data, "perRow", "logosPerRow")} min={1} max={6} />
          <DesignColourField {...bind(data, "backgroundColor", "rowColour")} {...noBackground} />
          {tick("showNames", data.showNames)}
        </>
      );
    // Steps of 0.25 match the lower limit, so a line can go from 0.25 up to 8 points but not down
    // to nothing.
    case "line":
      return (
        <>
          <DesignChoiceField<string>
            {...bind(data, "style", "lineStyle")}
            choices={{ solid: t("solid"), dashed: t("dashed") }}
          />
          <DesignNumberField {...bind(data, "thickness")} min={0.25} max={8} step={0.25} unit={t("pt")} />
          <DesignColourField {...bind(data, "color", "lineColour")} />
        </>
      );
    case "space":
      return <DesignNumberField {...bind(data, "height", "spaceHeight")} min={1} max={150} unit={t("mm")} />;
  }
}
