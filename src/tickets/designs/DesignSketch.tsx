/*
 * Draws a design in miniature, with bars for text and boxes for pictures. The frame sets the
 * page's background and text colour, and each block in turn becomes a small shape in its own
 * colours. Artwork layers, wording and real images are left out, so nothing has to be loaded.
 */
import { QrCode } from "lucide-react";
import { cn } from "@/kit/cn";
import type { TicketDesignBlock, TicketDesignDocument, TicketDesignSettings } from "./design-document";

/**
 * Painted in the current text colour, so a bar takes the page's colour unless something around it,
 * such as a header with its own `textColor`, sets another.
 */
const bar = (width: string) => (
  <span className={cn("tw:block tw:h-1 tw:rounded-full tw:bg-current tw:opacity-60", width)} />
);

function sketchOf({ type, data }: TicketDesignBlock, { mutedColor }: TicketDesignSettings) {
  switch (type) {
    // `layout` goes straight into `justify-content`, so "left" puts the bar at the left. An empty
    // colour sets no style, and the page's shows through.
    case "header":
      return (
        <span
          className={cn("tw:flex tw:py-2", data.backgroundColor && "tw:rounded-xs tw:px-1.5")}
          style={{ backgroundColor: data.backgroundColor, color: data.textColor, justifyContent: data.layout }}
        >
          {bar("tw:w-1/2")}
        </span>
      );
    // The stub with the code comes second in the markup, and "left" reverses the row instead of
    // needing other markup.
    case "ticket":
      return (
        <span
          className={cn(
            "tw:flex tw:overflow-hidden tw:rounded-xs tw:border",
            data.codePosition === "left" && "tw:flex-row-reverse",
          )}
          style={{ backgroundColor: data.cardColor, borderColor: data.borderColor }}
        >
          <span className="tw:flex tw:grow tw:flex-col tw:gap-1 tw:p-1.5">
            {bar("tw:w-4/5")}
            {bar("tw:w-1/2")}
          </span>
          <span className="tw:px-1 tw:py-2" style={{ backgroundColor: data.stubColor }}>
            <QrCode size={16} />
          </span>
        </span>
      );
    // Sponsors get three boxes however many logos they have, and an image gets one.
    case "sponsors":
    case "image":
      return (
        <span className="tw:flex tw:justify-center tw:gap-1">
          {(type === "image" ? [1] : [1, 2, 3]).map((place) => (
            <span
              key={place}
              className="tw:h-3 tw:grow tw:rounded-xs tw:opacity-30"
              style={{ backgroundColor: mutedColor }}
            />
          ))}
        </span>
      );
    case "line":
      return (
        <span
          className="tw:block tw:border-t"
          style={{ borderColor: data.color, borderTopStyle: data.style === "dashed" ? "dashed" : "solid" }}
        />
      );
    // A space draws nothing itself, but its wrapper stays in the column and so still adds a gap.
    default:
      return type !== "space" && bar(type === "heading" ? "tw:w-2/5" : "tw:w-full tw:opacity-25");
  }
}

/** A design's blocks and colours in miniature, to tell designs apart without drawing each. */
export const DesignSketch = ({ document: { settings, blocks } }: { document: TicketDesignDocument }) => (
  <span
    aria-hidden
    className="tw:flex tw:h-31 tw:w-22 tw:shrink-0 tw:flex-col tw:gap-1.5 tw:overflow-hidden tw:rounded-tag tw:p-1.5 tw:ring-1 tw:ring-line-strong"
    style={{ backgroundColor: settings.backgroundColor, color: settings.textColor }}
  >
    {blocks.map((block) => (
      <span key={block.id}>{sketchOf(block, settings)}</span>
    ))}
  </span>
);
