/*
 * Lays out the site on a page for PrintDialog: heading, date, one SVG drawing and a key in four
 * columns. When the map has a base map, a still image of it lies underneath and sets the size of
 * the drawing, with the plan centred and turned on top. If that image fails to load, the sheet
 * falls back to the plan alone.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { PrintDialog } from "@/kit/print/PrintDialog";
import { buildSiteMapLegendEntries } from "../site-map-legend";
import type { SiteMapData } from "../site-map";
import { SiteMapIconBadge } from "../SiteMapIconBadge";
import { SiteMapShapes } from "../plan/SiteMapShapes";
import { stillMapOf } from "../plan/still-map";

/** How many pixels wide the drawing is taken to be, for its lines and names. */
const PRINT_WIDTH = 1000;

interface SiteMapPrintSheetProps {
  data: SiteMapData;
  eventName: string;
  onClose: () => void;
}

/** The site on a sheet of paper, with its key. */
export function SiteMapPrintSheet({ data: { map, items }, eventName, onClose }: SiteMapPrintSheetProps) {
  const { t } = useTranslation("eventSiteMap");
  const format = useFormat();
  // Set once on opening, so the printed date stays the same through later renders.
  const [today] = useState(() => new Date());
  const [hasGround, setHasGround] = useState(true);
  const { plan, baseMap } = map;
  // This has to come after the hooks above, which React needs in the same order on every render.
  if (!plan) return null;
  const ground = hasGround && baseMap ? stillMapOf(baseMap, plan) : undefined;
  const { width, height } = ground ?? plan;
  // Centres the plan on the ground: a plan of 600 by 400 on a ground of 1000 by 800 moves by 200
  // and 200. Without ground both sizes are equal and the shift is 0.
  const middle = `translate(${(width - plan.width) / 2} ${(height - plan.height) / 2})`;
  // Turns about the middle of the drawing. SVG applies the rightmost transform first, so the plan
  // is centred before it is turned; the other order would swing it off its place.
  const turn = ground && baseMap ? `rotate(${baseMap.placement.rotation} ${width / 2} ${height / 2})` : "";
  const entries = buildSiteMapLegendEntries(items, (icon) => t(`icons.${icon}`), format.locale);

  return (
    <PrintDialog
      title={t("print.title")}
      pageSize={width > height ? "A4 landscape" : "A4"}
      onClose={onClose}
      page={
        <main id="site-map-print-sheet" style={{ padding: "10mm" }}>
          <h1 style={{ fontSize: 20, margin: "0 0 4px" }}>{t("print.heading", { event: eventName })}</h1>
          <p style={{ fontSize: 12, margin: "0 0 10px" }}>
            {t("print.printedOn", { date: format.day(today, { dateStyle: "long" }) })}
          </p>
          <svg
            role="img"
            aria-label={t("canvas.label")}
            viewBox={`0 0 ${width} ${height}`}
            style={{ display: "block", width: "100%", maxHeight: "150mm" }}
          >
            {ground && (
              <image href={ground.address} width={width} height={height} onError={() => setHasGround(false)} />
            )}
            <g transform={`${turn} ${middle}`}>
              <image
                href={plan.imageUrl}
                width={plan.width}
                height={plan.height}
                preserveAspectRatio="none"
                opacity={ground && baseMap ? 1 - baseMap.opacity / 100 : 1}
              />
              <SiteMapShapes items={items} width={plan.width} height={plan.height} pixelSize={width / PRINT_WIDTH} />
            </g>
          </svg>
          <ul style={{ columns: 4, listStyle: "none", margin: "10px 0 0", padding: 0, fontSize: 11 }}>
            {entries.map(({ icon, colour, label, count }) => (
              <li key={`${icon} ${label}`} style={{ display: "flex", gap: 6, padding: "2px 0", breakInside: "avoid" }}>
                <SiteMapIconBadge icon={icon} colour={colour} size={14} />
                {label}
                {count > 1 && ` × ${count}`}
              </li>
            ))}
          </ul>
        </main>
      }
    >
      <p className="tw:text-ink-soft">{t("print.pdfHint")}</p>
    </PrintDialog>
  );
}
