/*
 * Turns one block of the design into the markup that previews it on the canvas. `BlockView`
 * switches on the block's type, resolves its colours against the brand's style and hands the texts
 * to `Line`, which shows merge tokens as chips. Where a block lacks what it needs, a picture or a
 * working link for example, a fallback or `Placeholder` takes its place. The component is
 * memoised, so an edit must hand in a new block object to be drawn; changing one in place would go
 * unseen.
 */
import { ImageIcon } from "lucide-react";
import { memo, type CSSProperties, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { toWebAddress } from "@/kit/values/web-address";
import { BRAND_LOGO_MARKER, SOCIAL_PLATFORMS, testLink, type DesignBlock } from "../design-document";
import { HEADING_SIZES, blockColour, inkOn, type ResolvedEmailStyle } from "../design-style";
import { DesignHtmlView, MergeTokenText } from "./DesignHtmlView";

/**
 * Leaves the colour out, so that a title inside a panel inherits the ink chosen for the panel's
 * background.
 */
const headingFont = (style: ResolvedEmailStyle, fontSize: number): CSSProperties => ({
  fontFamily: style.headingFontFamily,
  fontSize,
  fontWeight: "bold",
  lineHeight: 1.3,
});

/**
 * Shared with the input for typing in place, so that a heading keeps its look while it is edited.
 * A level without a size of its own gets that of h2.
 */
export const headingLook = ({ data }: DesignBlock<"heading">, style: ResolvedEmailStyle): CSSProperties => ({
  ...headingFont(style, HEADING_SIZES[data.level] ?? HEADING_SIZES.h2),
  color: blockColour(data.color, style, "textColor"),
  textAlign: data.align,
});

function Line({ text, style }: { text: string; style?: CSSProperties }) {
  return (
    <div style={style}>
      <MergeTokenText text={text} />
    </div>
  );
}

/**
 * `style` comes last so that a caller can replace the defaults: a full-width button turns
 * `inline-block` into `block`, and its own text colour replaces the ink derived from `fill`.
 */
function ButtonLook({ text, fill, style }: { text: string; fill: string; style?: CSSProperties }) {
  const look = { display: "inline-block", padding: "12px 24px", fontWeight: "bold", borderRadius: 6 };
  return <Line text={text} style={{ ...look, textAlign: "center", background: fill, color: inkOn(fill), ...style }} />;
}

/** Stands for what the email doesn't show yet. */
export function Placeholder({ children }: { children: ReactNode }) {
  return (
    <div className="tw:flex tw:min-h-20 tw:flex-col tw:items-center tw:justify-center tw:gap-1 tw:rounded-card tw:border tw:border-dashed tw:border-line-strong tw:bg-canvas tw:p-3 tw:text-center tw:font-sans tw:text-sm tw:text-ink-soft">
      {children}
    </div>
  );
}

/**
 * Without a usable address this returns the empty result of `toWebAddress` itself. Callers catch
 * it with `??`, so it has to be null or undefined there; an empty string would suppress their
 * fallback. The image isn't draggable because the browser would otherwise drag the picture instead
 * of the block around it.
 */
const picture = (src: string | null, alt: string, width: number) => {
  const address = toWebAddress(src);
  return (
    address && (
      <img
        src={address}
        alt={alt}
        draggable={false}
        className="tw:inline tw:align-top"
        style={{ width: `${width}%` }}
      />
    )
  );
};

/** A block as the email will show it. The canvas draws columns itself. */
export const BlockView = memo(function BlockView({ block, style }: { block: DesignBlock; style: ResolvedEmailStyle }) {
  const { t } = useTranslation("emailDesigner");
  // Resolves the background first, since the text colour is derived from it and has to follow when
  // the block or the brand changes it.
  const panel = (colour: string | undefined): CSSProperties => {
    const background = blockColour(colour, style, "backgroundColor");
    return { padding: 20, borderRadius: 8, background, color: inkOn(background) };
  };

  switch (block.type) {
    case "heading":
      return <Line text={block.data.text || t("canvas.emptyText")} style={headingLook(block, style)} />;
    case "text":
      return (
        <div style={{ color: blockColour(block.data.color, style, "textColor") }}>
          <DesignHtmlView html={block.data.html} linkColor={style.linkColor} />
        </div>
      );
    case "button": {
      const { text, backgroundColor, textColor, borderRadius, fullWidth } = block.data;
      const fill = blockColour(backgroundColor, style, "linkColor");
      // The ink that suits `fill` goes in as the last argument, so `fill` has to be resolved
      // before the text colour.
      const color = blockColour(textColor, style, "textColor", inkOn(fill));
      return (
        <ButtonLook text={text} fill={fill} style={{ color, borderRadius, ...(fullWidth && { display: "block" }) }} />
      );
    }
    case "image": {
      const { src, alt, widthPercent } = block.data;
      const { logoUrl, name } = style.brand;
      // The marker stands for the brand's logo and is no address, so it is compared before
      // `picture` sees it. With a logo, an empty `alt` becomes the brand's name; without one, the
      // name itself is drawn as a 24px heading.
      if (src === BRAND_LOGO_MARKER)
        return (
          picture(logoUrl, alt || name, widthPercent) ?? (
            <Line text={name} style={{ ...headingFont(style, 24), color: style.linkColor }} />
          )
        );
      return (
        picture(src, alt, widthPercent) ?? (
          <Placeholder>
            <ImageIcon size={20} aria-hidden />
            {t("issues.image_missing_source")}
          </Placeholder>
        )
      );
    }
    case "divider": {
      const colour = blockColour(block.data.color, style, "linkColor");
      return <div style={{ borderTop: `${block.data.thickness}px solid ${colour}` }} />;
    }
    case "spacer":
      return <div style={{ height: block.data.height }} />;
    // The picture's wrapper hides itself when `picture` returns nothing, so a card without an
    // image has no stray margin above its title.
    case "event_card": {
      const { imageSrc, name, dateText, venueText, ctaText, backgroundColor } = block.data;
      return (
        <div style={panel(backgroundColor)}>
          <div className="tw:mb-4 tw:empty:hidden">{picture(imageSrc, "", 100)}</div>
          <Line text={name} style={headingFont(style, 20)} />
          <Line text={dateText} />
          <Line text={venueText} />
          <ButtonLook text={ctaText} fill={style.linkColor} style={{ marginTop: 16 }} />
        </div>
      );
    }
    case "ticket_cta": {
      const { headline, subtext, buttonText, backgroundColor } = block.data;
      return (
        <div style={{ ...panel(backgroundColor), textAlign: "center" }}>
          <Line text={headline} style={headingFont(style, 20)} />
          <Line text={subtext} />
          <ButtonLook text={buttonText} fill={style.linkColor} style={{ marginTop: 16 }} />
        </div>
      );
    }
    case "social": {
      // A link counts once its address passes the test: of three platforms with one good address,
      // one is drawn, and with none the placeholder says so.
      const links = block.data.links.filter(({ url }) => testLink(url) === "ok");
      if (links.length === 0) return <Placeholder>{t("issues.social_missing_links")}</Placeholder>;
      const color = blockColour(block.data.linkColor, style, "linkColor");
      // Underlined text rather than anchors, so a click selects the block and opens no page. The
      // platform is the key and has to be unique within the block.
      return links.map(({ platform }) => (
        <u key={platform} className="tw:mx-2 tw:inline-block" style={{ color }}>
          {SOCIAL_PLATFORMS[platform] ?? platform}
        </u>
      ));
    }
    case "footer": {
      const { companyName, addressText, showUnsubscribe, unsubscribeText, color } = block.data;
      return (
        <div style={{ fontSize: 12, textAlign: "center", color: blockColour(color, style, "textColor") }}>
          <Line text={companyName} style={{ fontWeight: "bold" }} />
          <Line text={addressText} style={{ whiteSpace: "pre-line" }} />
          {showUnsubscribe && <u>{unsubscribeText || t("defaults.unsubscribe")}</u>}
        </div>
      );
    }
    case "content":
      return (
        <Placeholder>
          <strong>{t("blocks.content.name")}</strong>
          {t("blocks.content.description")}
        </Placeholder>
      );
    // Catches types that have no case above, so that an unfamiliar block still shows up and can be
    // selected. Columns would land here too if the canvas didn't take them first.
    default:
      return <Placeholder>{t("canvas.unknownBlock")}</Placeholder>;
  }
});
