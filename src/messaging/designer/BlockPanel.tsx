/*
 * Shows the settings of one block and reports each edit as a field name with its new value. The
 * block's type picks the fields, and the spacing sliders follow for every type. Nothing is stored
 * here: values are read from the block, and the parent has to apply an edit and pass the block in
 * again for it to show. The resolved style and the brand kit only supply the fallback colours,
 * palette and logo that the fields offer.
 */
import { useTranslation } from "react-i18next";
import { SwitchField } from "@/kit/inputs/SwitchField";
import type { DesignBlock } from "../design-document";
import {
  KIT_ROLES,
  blockColour,
  inkOn,
  spacingOf,
  type BrandKit,
  type ColourSetting,
  type ResolvedEmailStyle,
} from "../design-style";
import {
  DesignerAlignField,
  DesignerChoiceField,
  DesignerColourField,
  DesignerImageField,
  DesignerLinkField,
  DesignerSliderField,
  DesignerSocialLinks,
  DesignerTextBlockEditor,
  DesignerTextField,
  Note,
  PanelSection,
} from "./DesignerFields";

interface BlockPanelProps {
  block: DesignBlock;
  style: ResolvedEmailStyle;
  kit: BrandKit;
  /**
   * The field is a key of the block's data and the value is untyped, so whoever applies it can't
   * rely on the compiler to match the two.
   */
  onChange: (field: string, value: unknown) => void;
}

function BlockFields({ block, style, kit, onChange }: BlockPanelProps) {
  const { t } = useTranslation("emailDesigner", { keyPrefix: "fields" });
  // Ties an input to one key of the block's data. The key is checked against that block type's
  // data, so a misspelt name fails to compile. For a heading, bind(block.data, "level") reads the
  // level and reports a change as onChange("level", value).
  const bind = <Data, Name extends keyof Data & string>(data: Data, name: Name) => ({
    value: data[name],
    onChange: (value: unknown) => onChange(name, value),
  });
  // The argument is the document setting that a block's colour follows while it has none of its
  // own. The fallback is that setting as resolved, whereas brandColor comes straight from the kit
  // and is null if the brand lacks it.
  const colour = (follows: ColourSetting) => ({
    fallback: style[follows],
    brandColor: kit.values[KIT_ROLES[follows]],
    palette: kit.palette,
  });
  // Shared by the button, event card and ticket blocks, the same three whose empty link
  // collectDesignIssues reports as an error. An image's link is optional and has its own label and
  // hint.
  const buttonLink = { label: t("buttonLink"), hint: t("buttonLinkHint"), required: true };

  // Each case narrows the block's type, which is what lets bind check the field names. That is why
  // the data is read inside the cases and not once above them.
  switch (block.type) {
    case "heading":
      return (
        <>
          <DesignerTextField label={t("headingText")} withMergeFields {...bind(block.data, "text")} />
          <DesignerChoiceField
            label={t("headingSize")}
            labels={{ h1: t("sizeLarge"), h2: t("sizeMedium"), h3: t("sizeSmall") }}
            {...bind(block.data, "level")}
          />
          <DesignerAlignField {...bind(block.data, "align")} />
          <DesignerColourField label={t("textColour")} {...colour("textColor")} {...bind(block.data, "color")} />
        </>
      );
    case "text":
      return (
        <>
          <DesignerTextBlockEditor blockId={block.id} {...bind(block.data, "html")} />
          <DesignerAlignField {...bind(block.data, "align")} />
          <DesignerColourField label={t("textColour")} {...colour("textColor")} {...bind(block.data, "color")} />
        </>
      );
    // The text colour's fallback must come after the colour spread, as it replaces the document's
    // text colour with ink that suits the button. That ink is worked out from the button's
    // resolved colour, so a white button offers "#111111". The switch has its own handler because
    // it passes the new state as second argument, where bind would forward the first.
    case "button": {
      const { data } = block;
      return (
        <>
          <DesignerTextField label={t("buttonText")} withMergeFields {...bind(data, "text")} />
          <DesignerLinkField {...buttonLink} {...bind(data, "href")} />
          <DesignerAlignField {...bind(data, "align")} />
          <SwitchField
            label={t("fullWidth")}
            checked={!!data.fullWidth}
            onChange={(_, isOn) => onChange("fullWidth", isOn)}
          />
          <DesignerSliderField label={t("cornerRounding")} max={30} {...bind(data, "borderRadius")} />
          <DesignerColourField label={t("buttonColour")} {...colour("linkColor")} {...bind(data, "backgroundColor")} />
          <DesignerColourField
            label={t("buttonTextColour")}
            {...colour("textColor")}
            fallback={inkOn(blockColour(data.backgroundColor, style, "linkColor"))}
            {...bind(data, "textColor")}
          />
        </>
      );
    }
    // The logo is null unless the guidelines gave an http or https address. The source field may
    // hold the brand logo's marker instead of an address, and in that case collectDesignIssues
    // asks for no alt text.
    case "image":
      return (
        <>
          <DesignerImageField
            label={t("image")}
            offerBrandLogo
            brandLogo={kit.values.logoUrl}
            {...bind(block.data, "src")}
          />
          <DesignerTextField label={t("altText")} hint={t("altTextHint")} {...bind(block.data, "alt")} />
          <DesignerLinkField label={t("imageLink")} hint={t("imageLinkHint")} {...bind(block.data, "href")} />
          <DesignerSliderField
            label={t("imageWidth")}
            unit="%"
            min={10}
            max={100}
            {...bind(block.data, "widthPercent")}
          />
          <DesignerAlignField {...bind(block.data, "align")} />
        </>
      );
    // The line follows the link colour, not the text colour, until it gets a colour of its own.
    case "divider":
      return (
        <>
          <DesignerColourField label={t("lineColour")} {...colour("linkColor")} {...bind(block.data, "color")} />
          <DesignerSliderField label={t("lineThickness")} min={1} max={10} {...bind(block.data, "thickness")} />
        </>
      );
    case "spacer":
      return <DesignerSliderField label={t("spaceHeight")} min={8} max={120} {...bind(block.data, "height")} />;
    // Only the gap is set here. The blocks inside the columns are blocks with data of their own,
    // and this case doesn't touch them.
    case "columns":
      return (
        <DesignerSliderField label={t("columnGap")} hint={t("columnsHint")} max={48} {...bind(block.data, "gap")} />
      );
    case "event_card": {
      const { data } = block;
      return (
        <>
          <Note>{t("eventCardHint")}</Note>
          <DesignerTextField label={t("eventName")} withMergeFields {...bind(data, "name")} />
          <DesignerTextField label={t("eventDate")} withMergeFields {...bind(data, "dateText")} />
          <DesignerTextField label={t("eventVenue")} withMergeFields {...bind(data, "venueText")} />
          <DesignerImageField label={t("eventImage")} {...bind(data, "imageSrc")} />
          <DesignerTextField label={t("buttonText")} {...bind(data, "ctaText")} />
          <DesignerLinkField {...buttonLink} {...bind(data, "ctaHref")} />
          <DesignerColourField
            label={t("backgroundColour")}
            {...colour("backgroundColor")}
            {...bind(data, "backgroundColor")}
          />
        </>
      );
    }
    // The only colour offered is the background's. The button has no colour field, which is why a
    // hint about its colour sits with its text.
    case "ticket_cta": {
      const { data } = block;
      return (
        <>
          <DesignerTextField label={t("ctaHeadline")} withMergeFields {...bind(data, "headline")} />
          <DesignerTextField label={t("ctaSubtext")} withMergeFields {...bind(data, "subtext")} />
          <DesignerTextField label={t("buttonText")} hint={t("ctaButtonColourHint")} {...bind(data, "buttonText")} />
          <DesignerLinkField {...buttonLink} {...bind(data, "href")} />
          <DesignerColourField
            label={t("backgroundColour")}
            {...colour("backgroundColor")}
            {...bind(data, "backgroundColor")}
          />
        </>
      );
    }
    case "social":
      return (
        <>
          <DesignerAlignField {...bind(block.data, "align")} />
          <DesignerColourField
            label={t("linkTextColour")}
            {...colour("linkColor")}
            {...bind(block.data, "linkColor")}
          />
          <DesignerSocialLinks {...bind(block.data, "links")} />
        </>
      );
    // Turning the unsubscribe link off only hides the field for its text. The text stays in the
    // data, so it is there again when the link is turned back on. The same switch decides whether
    // collectDesignIssues counts this footer as carrying the link, and an empty postal address
    // leads to a warning there for marketing designs.
    case "footer": {
      const { data } = block;
      return (
        <>
          <DesignerTextField label={t("senderName")} withMergeFields {...bind(data, "companyName")} />
          <DesignerTextField
            label={t("postalAddress")}
            hint={t("postalAddressHint")}
            multiline
            {...bind(data, "addressText")}
          />
          <SwitchField
            label={t("showUnsubscribe")}
            checked={data.showUnsubscribe}
            onChange={(_, isOn) => onChange("showUnsubscribe", isOn)}
          />
          {data.showUnsubscribe && (
            <DesignerTextField label={t("unsubscribeText")} {...bind(data, "unsubscribeText")} />
          )}
          <DesignerColourField label={t("textColour")} {...colour("textColor")} {...bind(data, "color")} />
        </>
      );
    }
    // A content area ends up here, as it has no fields of its own. BlockPanel still shows its
    // spacing.
    default:
      return null;
  }
}

export function BlockPanel(props: BlockPanelProps) {
  const { block, onChange } = props;
  const { t } = useTranslation("emailDesigner", { keyPrefix: "fields" });
  // The sliders show the spacing in effect, not the stored value. A heading with no padding set
  // shows 10 and a spacer 0, and nothing is written to the block until a slider reports a change.
  const [above, below] = spacingOf(block);
  return (
    <>
      <BlockFields {...props} />
      <PanelSection title={t("spacing")}>
        <DesignerSliderField
          label={t("spaceAbove")}
          max={80}
          value={above}
          onChange={(to) => onChange("paddingTop", to)}
        />
        <DesignerSliderField
          label={t("spaceBelow")}
          max={80}
          value={below}
          onChange={(to) => onChange("paddingBottom", to)}
        />
      </PanelSection>
    </>
  );
}
